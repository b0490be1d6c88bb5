import type { RunningScreensServer } from './screens/screensServer';
import type { ShellWindow } from './shell/DesktopShell';

export type BackendFailure = { code: number | null; signal: string | null } | { error: unknown };

/** The one record of the main process's lifecycle. Read and written on its event loop only. */
export interface MainProcessState {
  mainWindow: ShellWindow | null;
  /** The next close of the main window is final and does not ask the page. */
  closeConfirmed: boolean;
  /** The page has armed its close guard. */
  closeGuardReady: boolean;
  /** The page was asked whether the window may close and has not reacted yet. */
  closeRequestPending: boolean;
  closeFallbackTimer: NodeJS.Timeout | null;
  /** The application is ending: failures are expected now and raise no dialog. */
  shuttingDown: boolean;
  /** The backend is being stopped for another account profile: its end is expected. */
  profileSwitchInProgress: boolean;
  pageReady: boolean;
  systemSuspended: boolean;
  screenLocked: boolean;
  /** The last sign-in callback that the page has not yet taken. */
  pendingCallbackUrl: string | null;
  /** A backend failure from before there was a window to show it in. */
  deferredBackendFailure: BackendFailure | null;
  backendDialogOpen: boolean;
  screensServer: RunningScreensServer | null;
  /** The system brings sign-in callbacks to this application. */
  nativeCallbackAvailable: Promise<boolean>;
  appVersion: string;
  /** Such a build checks for no updates. */
  diagnosticBuild: boolean;
}

export function createMainProcessState(appVersion: string): MainProcessState {
  return {
    mainWindow: null,
    closeConfirmed: false,
    closeGuardReady: false,
    closeRequestPending: false,
    closeFallbackTimer: null,
    shuttingDown: false,
    profileSwitchInProgress: false,
    pageReady: false,
    systemSuspended: false,
    screenLocked: false,
    pendingCallbackUrl: null,
    deferredBackendFailure: null,
    backendDialogOpen: false,
    screensServer: null,
    nativeCallbackAvailable: Promise.resolve(false),
    appVersion,
    diagnosticBuild: appVersion.includes('-diagnostic'),
  };
}

/** The main window while it can be used, else null. */
export function usableWindow(state: MainProcessState): ShellWindow | null {
  return state.mainWindow && !state.mainWindow.isDestroyed() ? state.mainWindow : null;
}

export function clearCloseRequest(state: MainProcessState): void {
  state.closeRequestPending = false;
  if (state.closeFallbackTimer) clearTimeout(state.closeFallbackTimer);
  state.closeFallbackTimer = null;
}
