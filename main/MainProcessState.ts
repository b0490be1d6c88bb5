import type { RunningScreensServer } from './screens/screensServer';
import type { ShellWindow } from './shell/DesktopShell';

export type BackendFailure = { code: number | null; signal: string | null } | { error: unknown };

export interface MainProcessState {
  mainWindow: ShellWindow | null;
  /** The main window may close without asking the page. */
  closeConfirmed: boolean;
  /** The page wants to be asked before the window closes. */
  closeGuardReady: boolean;
  /** The page was asked whether the window may close, and has not answered yet. */
  closeRequestPending: boolean;
  closeFallbackTimer: NodeJS.Timeout | null;
  /** Failures are expected from now on and show no dialog. */
  shuttingDown: boolean;
  /** The backend's exit is expected, because the account profile changes. */
  profileSwitchInProgress: boolean;
  pageReady: boolean;
  systemSuspended: boolean;
  screenLocked: boolean;
  /** Cleared when the page fetches the URL. */
  pendingCallbackUrl: string | null;
  /** A backend failure that happened before there was a window to show it. */
  deferredBackendFailure: BackendFailure | null;
  backendDialogOpen: boolean;
  screensServer: RunningScreensServer | null;
  /** Whether the system opens sign-in callback URLs with this application. */
  nativeCallbackAvailable: Promise<boolean>;
  appVersion: string;
  /** Diagnostic builds do not check for updates. */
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

export function usableWindow(state: MainProcessState): ShellWindow | null {
  return state.mainWindow && !state.mainWindow.isDestroyed() ? state.mainWindow : null;
}

export function clearCloseRequest(state: MainProcessState): void {
  state.closeRequestPending = false;
  if (state.closeFallbackTimer) clearTimeout(state.closeFallbackTimer);
  state.closeFallbackTimer = null;
}
