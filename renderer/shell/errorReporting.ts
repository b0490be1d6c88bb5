/*
 * Turns errors and promise rejections that nothing else caught into incident reports, and keeps
 * the renderer context fresh by pushing it at startup and every 15 seconds.
 */
import { pushRendererContext, reportRendererIncident } from '../data/incidents';

const CONTEXT_PUSH_INTERVAL = 15_000;

/** Reports uncaught errors, and regularly sends the page's diagnostic context to the main process. */
export function startErrorReporting(): void {
  window.addEventListener('error', ({ error, message, filename, lineno, colno }) => {
    const place = { filename: filename || null, line: lineno || null, column: colno || null };
    // `error` can be missing, so the message stands in. Without the `catch`, a failed report would
    // raise `unhandledrejection` and be reported again.
    reportRendererIncident('renderer-window-error', error ?? message, place).catch(() => {});
  });
  window.addEventListener('unhandledrejection', ({ reason }) => {
    reportRendererIncident('renderer-unhandled-rejection', reason, {}, false).catch(() => {});
  });

  pushRendererContext();
  setInterval(pushRendererContext, CONTEXT_PUSH_INTERVAL);
}
