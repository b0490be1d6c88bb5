/*
 * Decides which update service the application gets and connects it to the page, the log and its
 * files. The simulator needs both an unpackaged build and the environment variable; otherwise the
 * real checker is created. Nothing is requested until the caller uses start or check.
 */
import { cpus } from 'node:os';
import { join } from 'node:path';
import { fetchReleaseList, type UpdateChannel } from '../../renderer/domain/contracts/releases';
import type { Diagnostics } from '../diagnostics/Diagnostics';
import type { MainProcessState } from '../MainProcessState';
import type { DesktopShell } from '../shell/DesktopShell';
import { sendToPage } from '../sendToPage';
import { createJsonFileStore } from './jsonFileStore';
import { UpdateChecker, type UpdateCheckerOptions } from './UpdateChecker';
import { UpdateSimulator } from './UpdateSimulator';

/**
 * Callers can rely only on what both classes have. configure exists on the simulator alone, so the
 * type must be narrowed first.
 */
export type Updates = UpdateChecker | UpdateSimulator;

interface UpdateServices {
  shell: DesktopShell;
  state: MainProcessState;
  diagnostics: Diagnostics;
  channel: UpdateChannel;
  userData: string;
  env: Record<string, string | undefined>;
}

export function createUpdates({
  shell,
  state,
  diagnostics: { log },
  channel,
  userData,
  env,
}: UpdateServices): Updates {
  const { packaged, appVersion: currentVersion, platform } = shell.facts;
  // On Apple silicon, a Node for Intel processors reports "x64".
  const architecture = platform === 'darwin' && cpus()[0]?.model.includes('Apple') ? 'arm64' : process.arch;
  const pushUpdateState: UpdateCheckerOptions['onChange'] = (update) =>
    sendToPage(state, 'app-update-state', update);

  if (!packaged && env.TVK_UPDATE_SIMULATOR === 'true') {
    // Has a directory of its own, so simulated releases never end up in the real checker's cache
    // file.
    return new UpdateSimulator({
      currentVersion,
      channel,
      onChange: pushUpdateState,
      target: `${platform}-${architecture}`,
      directory: join(userData, 'update-simulator'),
      warn: (error) => log.info('[app-update-simulator]', error),
    });
  }
  // Outside packaged macOS and Windows builds, and in diagnostic builds, the checker still exists
  // but is disabled. Its check then returns the initial state without sending a request, so
  // callers need no special case.
  return new UpdateChecker({
    ...createJsonFileStore(join(userData, 'app-releases.json')),
    enabled: packaged && !state.diagnosticBuild && ['darwin', 'win32'].includes(platform),
    currentVersion,
    platform,
    architecture,
    channel,
    onChange: pushUpdateState,
    fetchReleases: () => fetchReleaseList(fetch, channel, { headers: { 'User-Agent': 'TAVIK-Korvel' } }),
    openExternal: (url) => shell.openInBrowser(url),
    warn: (error) => log.warn('[app-updates]', error),
  });
}
