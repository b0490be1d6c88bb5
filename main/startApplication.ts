/*
 * Builds the main process in dependency order: folders and the instance lock first, then
 * diagnostics, dialogs, watchdog and close guard, then the backend, the bridge and, once the shell
 * is ready, the window. The parts share one MainProcessState, whose flags tell callbacks whether a
 * stop is intended or a failure. Three events lead to the same shutDown closure: the window
 * closing, a confirmed quit, and the last window going away. Earlier failures are shown only after
 * the window is open, and the live screens start after those dialogs have been answered.
 */
import { mkdirSync } from 'node:fs';
import type { Server } from 'node:http';
import { join } from 'node:path';
import type { Settings } from '../settings/settings';
import { AccountProfileManager, type AccountProfileEnvironment } from './accounts/AccountProfileManager';
import { startBackend } from './backendProcess';
import { CALLBACK_SCHEME } from './buildValues';
import { ConnectorGate } from './connector/ConnectorGate';
import { DiagnosticReports } from './diagnostics/DiagnosticReports';
import { Diagnostics } from './diagnostics/Diagnostics';
import { PageIntake } from './diagnostics/pageIntake';
import { clearCloseRequest, createMainProcessState, type MainProcessState } from './MainProcessState';
import { deliverCallbackUrl, findCallbackUrl, focusMainWindow } from './requests/externalUrls';
import { registerBridge } from './requests/registerBridge';
import { findScreensBuild, startScreensServer } from './screens/screensServer';
import { startWebServer } from './screens/webServer';
import type { DesktopShell, ScriptProcess } from './shell/DesktopShell';
import { createUpdates } from './updates/createUpdates';
import { resolveUserDataPath } from './userData';
import { NativeDialogs } from './watchdog/NativeDialogs';
import { PageWatchdog } from './watchdog/PageWatchdog';
import { CloseGuard } from './window/closeGuard';
import { createMainWindow } from './window/mainWindow';

export interface ApplicationPlaces {
  pageUrl: string;
  backendScript: string;
  cloudScript: string;
  webBuild?: string;
  /** In order of preference. */
  screensBuilds: string[];
}

export interface ApplicationStart {
  shell: DesktopShell;
  settings: Settings;
  env: Record<string, string | undefined>;
  launchArguments: string[];
  places: ApplicationPlaces;
  /**
   * Used only to attach the fault listeners. Terminal notices are written through the global
   * process instead.
   */
  process: Pick<NodeJS.Process, 'on'>;
}

export interface RunningApplication {
  state: MainProcessState;
  /** Shuts everything down without asking the page. */
  end(): void;
}

const SMALL_SCRIPT_HEAP_MB = 512;
const SLOW_START_MS = 10_000;
const CLOUD_ENDED =
  'The stand-in for the cloud has stopped. Sign-in, help, publication and cloud readers are not available. ' +
  'Timing continues. Restart TVK when you can.\n';

function accountProfileEnvironment({ userPool, cloudApi }: Settings): AccountProfileEnvironment {
  const { issuer, clientId } = userPool;
  return { environment: 'prod', issuer, clientId, cloudGraphql: cloudApi.graphqlUrl };
}

/**
 * Starts the parts of the main process in the order of their dependencies. Returns null if another copy is already
 * running.
 */
export async function startApplication(start: ApplicationStart): Promise<RunningApplication | null> {
  const { shell, settings, env, places, launchArguments } = start;
  const userData = resolveUserDataPath(shell.folders.defaultUserData, shell.facts.packaged, env);
  // Comes before the profile manager and Diagnostics, which are built on the same path, so that
  // the shell and they agree on one folder.
  shell.useUserDataFolder(userData);
  const cloud = accountProfileEnvironment(settings);
  const profiles = new AccountProfileManager(userData, cloud);
  const dataFolder = join(profiles.currentDirectory(), 'data');
  // This runs before the instance lock, so a second copy gets here too. With recursive set, an
  // existing folder is not an error. The mode applies only to folders created by this call.
  mkdirSync(dataFolder, { recursive: true, mode: 0o700 });
  // Everything that runs or listens is started further down, so a refused copy returns with
  // nothing to shut down.
  if (!(await shell.takeInstanceLock(launchArguments))) return null;

  const state = createMainProcessState(shell.facts.appVersion);
  const diagnostics = new Diagnostics(shell, userData);
  const reports = new DiagnosticReports(shell, diagnostics);
  const dialogs = new NativeDialogs(shell, state, diagnostics, reports);
  const watchdog = new PageWatchdog(shell, state, diagnostics, reports, dialogs);
  const closeGuard = new CloseGuard(state, diagnostics, reports, dialogs);
  diagnostics.startDiagnosticsSession();
  if (shell.facts.packaged) {
    // The promise itself is stored and not awaited, so registration does not delay the start. A
    // rejection becomes false, which means that readers of the state get a boolean and need no
    // error handling.
    state.nativeCallbackAvailable = shell.registerUrlScheme(CALLBACK_SCHEME).catch((error: unknown) => {
      diagnostics.log.warn('[sign-in] the system does not open callback URLs with this application', error);
      return false;
    });
  }

  const backend = startBackend(shell, places.backendScript, dataFolder, env, {
    state,
    diagnostics,
    showStopped: (failure) => watchdog.showBackendStoppedDialog(failure),
    onDamagedData: (damage) => dialogs.showDamagedDataDialog(damage),
    onPortTaken: (port, isTaken) => dialogs.showPortTakenDialog(port, isTaken),
  });
  if (settings.usesStandIn) startStandIn(start, userData, state, diagnostics);
  reportFaults(start.process, diagnostics);

  // Only stored at this point, because no window exists yet. URLs that arrive later come through
  // the two listeners below.
  state.pendingCallbackUrl = findCallbackUrl(launchArguments);
  const updates = createUpdates({ shell, state, diagnostics, channel: settings.updates, userData, env });
  registerBridge({
    updates,
    connector: new ConnectorGate({ state, settings, pageUrl: places.pageUrl, log: diagnostics.log }),
    shell,
    state,
    diagnostics,
    reports,
    intake: new PageIntake(diagnostics, reports),
    watchdog,
    closeGuard,
    accounts: { shell, state, diagnostics, watchdog, profiles, cloud, backend, launchArguments },
    screensPort: settings.screensPort,
  });
  shell.on('open-url', (url) => deliverCallbackUrl(state, url));
  shell.on('second-instance', (later) => {
    const url = findCallbackUrl(later);
    // A second launch without a callback URL just brings the existing window forward.
    if (url) deliverCallbackUrl(state, url);
    else focusMainWindow(state);
  });

  // Starts as a resolved null so that shutDown can chain on it even if the application ends before
  // serveWebPage has been called.
  let webServer: Promise<Server | null> = Promise.resolve(null);
  let hasShutDown = false;
  /** Runs once, whichever event ends the application. */
  const shutDown = () => {
    // Repeated calls are normal: end calls shutDown and then requests a quit, and with
    // closeConfirmed already true the before-quit listener calls it again.
    if (hasShutDown) return;
    hasShutDown = true;
    state.shuttingDown = true;
    updates.stop();
    watchdog.slot.invalidate();
    watchdog.stopWatchdog();
    watchdog.setPageReady(false);
    // A backend that already has an exit code has ended by itself and is left alone.
    if (backend.exitCode === null) backend.kill();
    // The server may be missing, either because it failed to start or because the earlier dialogs
    // were still open.
    state.screensServer?.server.close();
    state.screensServer = null;
    // After a relaunch, this process stays alive as the parent of the new one, which needs the port.
    void webServer.then((server) => server?.close().closeAllConnections());
    shell.messages.ignoreNotices();
  };
  // Also serves as the window's onClosed handler. closeConfirmed must be true before the quit is
  // requested, since the before-quit listener ignores an unconfirmed quit.
  const end = () => {
    state.closeConfirmed = true;
    clearCloseRequest(state);
    diagnostics.endSessionCleanly();
    state.mainWindow = null;
    shutDown();
    shell.requestQuit();
    shell.exit();
  };
  // An unconfirmed quit leaves every part running. The teardown then comes from end or from
  // window-all-closed.
  shell.on('before-quit', () => state.closeConfirmed && shutDown());
  shell.on('will-quit', () => {
    state.shuttingDown = true;
    diagnostics.endSessionCleanly();
  });
  shell.on('window-all-closed', () => {
    state.mainWindow = null;
    shutDown();
    shell.exit();
  });

  await shell.whenReady();
  // Kept as a function because the window is opened here and possibly again on activate.
  const openWindow = () =>
    createMainWindow({
      shell,
      state,
      diagnostics,
      watchdog,
      closeGuard,
      pageUrl: places.pageUrl,
      helpUrl: settings.helpUrl,
      env,
      onClosed: end,
    });
  listenToPowerEvents(shell, state, watchdog);
  openWindow();
  // Not awaited, so the window does not wait for the port. serveWebPage turns a failed start into
  // null, so shutDown can use the promise without handling a rejection.
  webServer = serveWebPage(start, diagnostics);
  updates.start().catch((error: unknown) => diagnostics.log.warn('[app-updates]', error));
  // The catch comes before the next steps, so a dialog that fails does not keep the screens server
  // from starting. openLiveScreens handles its own errors, so the activate listener is added in
  // that case too. The chain is not awaited: the function can return while a dialog is still open.
  void showEarlierFailures({ state, diagnostics, dialogs, watchdog })
    .catch((error: unknown) =>
      diagnostics.log.error('[diagnostics] failed to show an earlier failure', error),
    )
    .then(() => openLiveScreens(start, state, diagnostics))
    .then(() => shell.on('activate', () => state.mainWindow ?? openWindow()));
  return { state, end };
}

function startStandIn(
  { shell, env, places }: ApplicationStart,
  userData: string,
  state: MainProcessState,
  diagnostics: Diagnostics,
): void {
  // TVK_CLOUD_DIR follows the spread, so it replaces a value of that name inherited from env.
  const standIn = shell.startScript(places.cloudScript, {
    heapLimitMb: SMALL_SCRIPT_HEAP_MB,
    workingFolder: userData,
    env: { ...env, TVK_CLOUD_DIR: join(userData, 'cloud') },
  });
  reportSlowStart(standIn, state);
  const reportExit = (details: Record<string, unknown>) => {
    if (state.shuttingDown) return;
    diagnostics.recordIncident('cloud-process-exit', details);
    process.stdout.write(CLOUD_ENDED);
  };
  standIn.on('exit', (code, signal) => reportExit({ code, signal }));
  // A process that could not be started emits no exit event.
  standIn.on('error', (error) => reportExit({ error }));
}

/** The stand-in reports each step of its start, and null when it is ready. */
function reportSlowStart(standIn: ScriptProcess, state: MainProcessState): void {
  // Used in the notice if no message has arrived by the time the timer fires.
  let step = 'loading its program';
  const report = () => {
    if (state.shuttingDown) return;
    process.stdout.write(
      `The stand-in for the cloud is still ${step}. Until it is ready, nobody can sign in. If this takes longer than a minute, restart TVK.\n`,
    );
  };
  // Fires at most once, after 10 seconds. unref keeps a pending timer from holding the process
  // open.
  const timer = setTimeout(report, SLOW_START_MS).unref();
  const stop = () => clearTimeout(timer);
  standIn.on('exit', stop).on('error', stop);
  // The latest message wins. If the last one before the deadline is "reading files", the notice
  // says "is still reading files".
  standIn.on('message', (next) => (next === null ? stop() : (step = String(next))));
}

interface EarlierFailures {
  state: MainProcessState;
  diagnostics: Diagnostics;
  dialogs: NativeDialogs;
  watchdog: PageWatchdog;
}

async function showEarlierFailures({
  state,
  diagnostics,
  dialogs,
  watchdog,
}: EarlierFailures): Promise<void> {
  // Taken out of the state before the dialog is awaited, so the same failure is not shown again
  // from here.
  const { deferredBackendFailure } = state;
  state.deferredBackendFailure = null;
  if (deferredBackendFailure) await watchdog.showBackendStoppedDialog(deferredBackendFailure);

  const { previousAbnormalSession } = diagnostics;
  if (previousAbnormalSession) {
    const choice = await dialogs.showShellMessageBox({
      type: 'warning',
      title: 'previousSessionTitle',
      message: 'previousSessionMessage',
      incidentId: null,
      buttons: ['save', 'dismiss'],
      cancel: 'dismiss',
    });
    // A session without a recorded incident is saved with a null id.
    if (choice === 'save') await dialogs.saveReport(previousAbnormalSession.latestIncidentId ?? null);
  }
}

async function openLiveScreens(
  { env, places, settings }: ApplicationStart,
  state: MainProcessState,
  diagnostics: Diagnostics,
): Promise<void> {
  try {
    // Stored in the state because shutDown closes the server from there. If the start fails, the
    // error is logged and the application runs on without live screens.
    state.screensServer = await startScreensServer({
      rootDir: findScreensBuild(env, places.screensBuilds),
      port: settings.screensPort,
      env,
      onError: (error) => diagnostics.log.error('[screens] server error', error),
    });
  } catch (error) {
    diagnostics.log.error('[screens] failed to start the server', error);
  }
}

/** A real cloud serves the web app itself. */
async function serveWebPage(
  { env, places, settings }: ApplicationStart,
  diagnostics: Diagnostics,
): Promise<Server | null> {
  if (!settings.usesStandIn || !places.webBuild) return null;
  try {
    const server = await startWebServer(places.webBuild, settings.webPort, env);
    // unref lets the process end while the server is still listening. The listener matters too: in
    // Node, an error event without one is thrown.
    server.unref().on('error', (error) => diagnostics.log.error('[web] server error', error));
    process.stdout.write(`The web app is available at ${settings.webOrigin}\n`);
    return server;
  } catch (error) {
    diagnostics.log.error('[web] failed to start the server', error);
    process.stdout.write(`The web app is not available, because port ${settings.webPort} cannot be used.\n`);
    return null;
  }
}

function reportFaults(process: ApplicationStart['process'], diagnostics: Diagnostics): void {
  // With a listener attached, Node no longer turns an unhandled rejection into an uncaught
  // exception, so the process continues after the incident is recorded.
  process.on('unhandledRejection', (reason, promise) => {
    diagnostics.recordIncident('main-unhandled-rejection', { reason, promise: String(promise) });
    diagnostics.log.error('Unhandled Rejection at:', promise, 'reason:', reason);
  });
  // The monitor event only observes. Node still handles the exception as it would without this
  // listener, which normally ends the process.
  process.on('uncaughtExceptionMonitor', (error, origin) => {
    diagnostics.recordIncident('main-uncaught-exception', { error, origin });
  });
}

function listenToPowerEvents(shell: DesktopShell, state: MainProcessState, watchdog: PageWatchdog): void {
  // Returns a listener that first merges the change into the state and then restarts monitoring,
  // so the watchdog restarts with the new values. The two flags are independent: a resume behind a
  // locked screen clears systemSuspended and leaves screenLocked true.
  const note = (change: Partial<MainProcessState>) => () => {
    Object.assign(state, change);
    watchdog.restartMonitoring();
  };
  shell.on('suspend', note({ systemSuspended: true }));
  shell.on('resume', note({ systemSuspended: false }));
  shell.on('lock-screen', note({ screenLocked: true }));
  shell.on('unlock-screen', note({ screenLocked: false }));
}
