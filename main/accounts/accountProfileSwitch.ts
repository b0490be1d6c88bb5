import { reportBackendExit, stopBackendForProfileSwitch } from '../backendProcess';
import type { AccountProfilePreparation } from '../bridge/records';
import type { Diagnostics } from '../diagnostics/Diagnostics';
import type { MainProcessState } from '../MainProcessState';
import type { DesktopShell, ScriptProcess } from '../shell/DesktopShell';
import type { PageWatchdog } from '../watchdog/PageWatchdog';
import type { AccountProfileEnvironment, AccountProfileManager } from './AccountProfileManager';
import { verifyAccountIdentity } from './verifyAccountIdentity';

export interface AccountProfileServices {
  shell: DesktopShell;
  state: MainProcessState;
  diagnostics: Diagnostics;
  watchdog: PageWatchdog;
  profiles: AccountProfileManager;
  cloud: AccountProfileEnvironment;
  backend: ScriptProcess;
  launchArguments: string[];
}

export async function handlePrepareAccountProfile(
  { state, profiles, cloud }: AccountProfileServices,
  idToken: string,
): Promise<AccountProfilePreparation> {
  if (state.profileSwitchInProgress) throw new Error('ACCOUNT_PROFILE_UNAVAILABLE');
  return profiles.prepare(await verifyAccountIdentity(idToken, cloud));
}

/** Restarts the application on the prepared data folder. If the backend cannot stop now, nothing changes. */
export async function handleCommitAccountProfile(
  services: AccountProfileServices,
  transitionId: string,
): Promise<boolean> {
  const { shell, state, diagnostics, watchdog, profiles, backend, launchArguments } = services;
  if (state.profileSwitchInProgress || !backend.connected) throw new Error('ACCOUNT_PROFILE_UNAVAILABLE');

  const rollBack = profiles.activate(transitionId);
  state.profileSwitchInProgress = true;
  watchdog.stopWatchdog();
  watchdog.setPageReady(false);
  try {
    await stopBackendForProfileSwitch(backend);
  } catch (error) {
    try {
      rollBack();
    } finally {
      resumeAfterRefusal(services);
    }
    throw error;
  }

  state.closeConfirmed = true;
  state.shuttingDown = true;
  diagnostics.endSessionCleanly();
  // A sign-in callback must not be used twice.
  shell.relaunch(launchArguments.filter((argument) => !argument.startsWith('tavik-kv://')));
  setImmediate(() => shell.requestQuit());
  return true;
}

function resumeAfterRefusal({ state, diagnostics, watchdog, backend }: AccountProfileServices): void {
  state.profileSwitchInProgress = false;
  watchdog.startWatchdog();
  // The backend's exit was expected until now, so it has not been reported.
  if (backend.exitCode !== null || backend.signalCode !== null) {
    reportBackendExit(backend.exitCode, backend.signalCode, {
      state,
      diagnostics,
      showStopped: (failure) => watchdog.showBackendStoppedDialog(failure),
    });
  }
}
