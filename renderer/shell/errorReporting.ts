import { pushRendererContext, reportRendererIncident } from '../data/incidents';

const CONTEXT_PUSH_INTERVAL = 15_000;

/** Reports what no other part of the page catches, and keeps the main process informed about the page. */
export function startErrorReporting(): void {
  window.addEventListener('error', ({ error, message, filename, lineno, colno }) => {
    const place = { filename: filename || null, line: lineno || null, column: colno || null };
    reportRendererIncident('renderer-window-error', error ?? message, place).catch(() => {});
  });
  window.addEventListener('unhandledrejection', ({ reason }) => {
    reportRendererIncident('renderer-unhandled-rejection', reason, {}, false).catch(() => {});
  });

  pushRendererContext();
  setInterval(pushRendererContext, CONTEXT_PUSH_INTERVAL);
}
