/*
 * Creates the main window and connects its events to the watchdog, the close guard and the
 * diagnostics. The window is stored in the shared state and gets its listeners before the page
 * starts to load; the menu and the watchdog follow. Page events tell the watchdog whether there is
 * a page to monitor, and failures are passed to it for handling. Window events cover hangs,
 * visibility and closing.
 */
import type { Diagnostics } from '../diagnostics/Diagnostics';
import type { MainProcessState } from '../MainProcessState';
import type { DesktopShell, ShellWindow } from '../shell/DesktopShell';
import { sendToPage } from '../sendToPage';
import type { PageWatchdog } from '../watchdog/PageWatchdog';
import { ApplicationMenu } from './applicationMenu';
import type { CloseGuard } from './closeGuard';

export const WINDOW_SIZE = { width: 1320, height: 925 };

export interface MainWindowDependencies {
  shell: DesktopShell;
  state: MainProcessState;
  diagnostics: Diagnostics;
  watchdog: PageWatchdog;
  closeGuard: CloseGuard;
  pageUrl: string;
  helpUrl: string;
  env: Record<string, string | undefined>;
  onClosed(): void;
}

export function createMainWindow(main: MainWindowDependencies): void {
  const { shell, state, watchdog } = main;
  // Both flags may still be set from an earlier window. A leftover confirmation would let the new
  // window close without asking the page.
  state.closeConfirmed = false;
  state.closeGuardReady = false;

  const window = shell.createWindow({
    ...WINDOW_SIZE,
    bridgeEnvironment: { TVK_QA_IDENTITY_UPLOAD: main.env.TVK_QA_IDENTITY_UPLOAD },
  });
  state.mainWindow = window;
  // Listeners are attached before `loadUrl`, so that no event of the first load is missed.
  listenToPage(window, main);
  listenToWindow(window, main);
  window.loadUrl(main.pageUrl);

  shell.setApplicationMenu(new ApplicationMenu(window, shell, main.helpUrl).buildMenu());
  watchdog.startWatchdog();
}

function listenToPage(
  window: ShellWindow,
  { shell, state, diagnostics, watchdog }: MainWindowDependencies,
): void {
  const { log } = diagnostics;

  window.on('bridge-script-error', (bridgeScriptPath, { name, message, stack }) =>
    diagnostics.recordIncident('page-bridge-script-error', { bridgeScriptPath, name, message, stack }),
  );
  // `once` limits this to the first finished load; a later reload does not deliver the callback
  // address again.
  window.once('load-finished', () => {
    if (state.pendingCallbackUrl) sendToPage(state, 'oauth-callback-url', state.pendingCallbackUrl);
  });
  window.on('load-finished', () => watchdog.setPageReady(true));
  // A new load replaces the page. The close guard must wait until the new page reports ready, or
  // it would hold the window open for a page that cannot answer yet.
  window.on('load-started', () => {
    watchdog.slot.invalidate();
    state.closeGuardReady = false;
    watchdog.setPageReady(false);
  });
  window.on('load-failed', ({ isMainFrame, ...failure }) => {
    const wasAborted = failure.errorCode === -3;
    // Failures inside subframes, aborted loads and anything during shutdown do not mean that the
    // main page is broken.
    if (!isMainFrame || wasAborted || state.shuttingDown) return;
    watchdog
      .handleRendererFailure('renderer-main-frame-load-failed', failure)
      .catch((error) => log.error('[diagnostics] failed to handle renderer load error', error));
  });
  window.on('page-gone', (details) => {
    // The page process is expected to end during shutdown, so this is not treated as a crash.
    if (state.shuttingDown) return;
    watchdog.slot.invalidate();
    watchdog.setPageReady(false);
    watchdog.handleRendererFailure('renderer-process-gone', { details }).catch((error: Error) => {
      log.error('[diagnostics] failed to handle renderer crash', error);
      // The last resort if even the failure handling fails: with the page gone, the terminal is
      // the place left to tell the operator.
      const remedy = 'Timing continues. To open the window again, start TVK in another terminal.';
      process.stderr.write(`The window of TVK has closed unexpectedly: ${error.message}\n${remedy}\n`);
    });
  });
  window.on('open-window', (url) => {
    if (!/^https?:/i.test(url)) return;
    shell.openInBrowser(url).catch((error) => {
      log.warn('[window] failed to open a link', error);
      // The page receives the address, so that it can react to the link that did not open.
      sendToPage(state, 'link-not-opened', url);
    });
  });
}

function listenToWindow(window: ShellWindow, main: MainWindowDependencies): void {
  const { shell, diagnostics, watchdog, closeGuard } = main;

  window.on('unresponsive', () => {
    // A hang is not handled while the watchdog does not consider the page monitorable.
    if (!watchdog.isPageMonitorable()) return;
    watchdog
      .handleRendererFailure(
        'renderer-unresponsive',
        { processMetrics: shell.processMetrics() },
        { unresponsive: true },
      )
      .catch((error) => diagnostics.log.error('[diagnostics] failed to handle renderer hang', error));
  });
  window.on('responsive', () => {
    watchdog.restartMonitoring();
    diagnostics.mergeSessionContext({
      renderer: { responsive: true, recoveredAt: new Date().toISOString() },
    });
  });
  // `as const` keeps the literal event names, which a plain string array would widen to `string`.
  for (const notice of ['hide', 'minimize', 'show', 'restore'] as const) {
    window.on(notice, () => watchdog.restartMonitoring());
  }
  window.on('ready-to-show', () => {
    window.show();
    watchdog.livenessTick();
  });
  window.on('close', (attempt) => closeGuard.handleCloseAttempt(attempt));
  window.on('closed', main.onClosed);
}
