import { randomUUID } from 'node:crypto';
import { dirname } from 'node:path';
import type { Diagnostics } from './diagnostics/Diagnostics';
import type { BackendFailure, MainProcessState } from './MainProcessState';
import type { DesktopShell, ScriptProcess } from './shell/DesktopShell';
import type { DamagedData } from './watchdog/NativeDialogs';

type Environment = Record<string, string | undefined>;

const DEFAULT_HEAP_MB = 3_072;
const MIN_HEAP_MB = 2_048;
const STOP_TIMEOUT_MS = 15_000;

export function backendHeapLimitMb(env: Environment): number {
  const wanted = Number(env.TVK_BACKEND_MAX_OLD_SPACE_MB);
  if (!Number.isFinite(wanted) || wanted <= 0) return DEFAULT_HEAP_MB;
  return Math.max(MIN_HEAP_MB, Math.trunc(wanted));
}

interface BackendPlace {
  dataFolder: string;
  packaged: boolean;
  diagnosticsDirectory: string;
  diagnosticsSessionId: string | null;
}

/** Returns the variables on which the backend may rely, although the current backend reads only some of them. */
export function backendEnvironment(env: Environment, place: BackendPlace): Environment {
  return {
    ...env,
    NODE_ENV: 'production',
    TVK_REMOTE_STAGE: 'false',
    TVK_RELEASE_PROFILE: 'prod',
    TVK_STAGE_PUBLIC_CONFIG: '',
    TVK_SCREENS_LOCAL_ACCESS: 'false',
    TVK_EMBEDDED_CLIENT: 'true',
    TVK_STAGE_PROFILE_DIR: dirname(place.dataFolder),
    TVK_LIVE_TIMING_V2: env.TVK_LIVE_TIMING_V2 || 'enabled',
    TVK_POWERSYNC_SYNC_DISABLED: env.TVK_POWERSYNC_SYNC_DISABLED || 'false',
    TVK_DIAGNOSTICS_DIR: place.diagnosticsDirectory,
    TVK_DIAGNOSTICS_SESSION_ID: place.diagnosticsSessionId ?? '',
    TVK_DATA_DIR: place.dataFolder,
    TVK_PACKAGED: String(place.packaged),
  };
}

type BackendNotice =
  ({ type: 'tvk-damaged-data' } & DamagedData) | { type: 'tvk-port-taken'; port: number; isTaken: boolean };

interface BackendWatch {
  state: MainProcessState;
  diagnostics: Diagnostics;
  showStopped(failure: BackendFailure): Promise<void>;
  onDamagedData(damage: DamagedData): Promise<void>;
  onPortTaken(port: number, isTaken: boolean): Promise<void>;
}

/** The backend is never restarted automatically. */
export function startBackend(
  shell: DesktopShell,
  script: string,
  dataFolder: string,
  env: Environment,
  { state, diagnostics, showStopped, onDamagedData, onPortTaken }: BackendWatch,
): ScriptProcess {
  const backend = shell.startScript(script, {
    heapLimitMb: backendHeapLimitMb(env),
    workingFolder: dataFolder,
    env: backendEnvironment(env, {
      dataFolder,
      packaged: shell.facts.packaged,
      diagnosticsDirectory: diagnostics.directory,
      diagnosticsSessionId: diagnostics.sessionId,
    }),
  });

  backend.on('error', (error) => {
    if (state.profileSwitchInProgress) return;
    diagnostics.recordIncident('backend-process-error', { error });
    showStopped({ error }).catch((failure) =>
      diagnostics.log.error('[diagnostics] failed to show backend error dialog', failure),
    );
  });
  backend.on('exit', (code, signal) => {
    if (!state.profileSwitchInProgress) reportBackendExit(code, signal, { state, diagnostics, showStopped });
  });
  backend.on('message', (message) => {
    const notice = message as BackendNotice | null;
    const logFailure = (error: unknown) =>
      diagnostics.log.error(`[diagnostics] failed to show ${notice?.type}`, error);
    if (notice?.type === 'tvk-damaged-data') onDamagedData(notice).catch(logFailure);
    if (notice?.type === 'tvk-port-taken') onPortTaken(notice.port, notice.isTaken).catch(logFailure);
  });
  diagnostics.mergeSessionContext({ backend: { alive: true, pid: backend.pid ?? null } });
  return backend;
}

/** Also called when an account switch fails after the backend has exited. */
export function reportBackendExit(
  code: number | null,
  signal: string | null,
  { state, diagnostics, showStopped }: Pick<BackendWatch, 'state' | 'diagnostics' | 'showStopped'>,
): void {
  diagnostics.recordIncident('backend-process-exit', { code, signal });
  diagnostics.mergeSessionContext({ backend: { alive: false, code, signal, at: new Date().toISOString() } });
  if (state.shuttingDown) return;
  showStopped({ code, signal }).catch((failure) =>
    diagnostics.log.error('[diagnostics] failed to show backend exit dialog', failure),
  );
}

const REFUSALS = new Set(['ACCOUNT_PROFILE_TIMING_ACTIVE', 'ACCOUNT_PROFILE_STORAGE_BUSY']);

/** Rejects with an account-profile error code if the backend does not finish its work and exit. */
export function stopBackendForProfileSwitch(
  backend: ScriptProcess,
  timeoutMs = STOP_TIMEOUT_MS,
): Promise<void> {
  if (!backend.connected || backend.exitCode !== null) {
    return Promise.reject(new Error('ACCOUNT_PROFILE_BACKEND_UNAVAILABLE'));
  }
  return new Promise((resolve, reject) => {
    const requestId = randomUUID();
    let acknowledged = false;

    const settle = (failure: string | null) => {
      clearTimeout(timer);
      backend.off('message', onMessage).off('exit', onExit).off('error', onError);
      if (failure) reject(new Error(failure));
      else resolve();
    };
    const onMessage = (message: unknown) => {
      const reply = message as { type?: string; requestId?: string; error?: string } | null;
      if (reply?.type !== 'tvk-account-profile-stopped' || reply.requestId !== requestId) return;
      if (!reply.error) acknowledged = true;
      else settle(REFUSALS.has(reply.error) ? reply.error : 'ACCOUNT_PROFILE_CLOSE_FAILED');
    };
    const onExit = (code: number | null) =>
      settle(code === 0 && acknowledged ? null : 'ACCOUNT_PROFILE_CLOSE_FAILED');
    const onError = () => settle('ACCOUNT_PROFILE_CLOSE_FAILED');
    const timer = setTimeout(() => settle('ACCOUNT_PROFILE_CLOSE_PENDING'), timeoutMs);

    backend.on('message', onMessage).on('exit', onExit).on('error', onError);
    backend.send({ type: 'tvk-stop-for-account-profile', requestId }, (error) => {
      if (error) settle('ACCOUNT_PROFILE_CLOSE_FAILED');
    });
  });
}
