/*
 * Holds the rules behind the update dialogs, free of rendering: target labels, the status line,
 * the choice of notes and the detection of the visitor's computer. Labels, status lines and
 * built-in notes are translation keys, so the caller has to translate them. The detection prefers
 * the browser's structured hints, falls back to the user agent, and gives no target when the
 * processor stays unclear.
 */
import type { AppUpdateState } from '../../../main/bridge/records';
import type { InstalledReleaseInfo, InstallerTarget } from '../../domain/contracts/releases';

export const TARGET_LABELS: Record<InstallerTarget, string> = {
  'win32-x64': 'Windows (64-bit)',
  'darwin-arm64': 'Mac (Apple silicon)',
  'darwin-x64': 'Mac (Intel)',
};

/**
 * Each platform other than `darwin` gets the Windows label, and each Mac architecture other than
 * `arm64` gets the Intel label.
 */
export function platformLabel({ platform, architecture }: AppUpdateState): string {
  if (platform !== 'darwin') return TARGET_LABELS['win32-x64'];
  return TARGET_LABELS[architecture === 'arm64' ? 'darwin-arm64' : 'darwin-x64'];
}

/**
 * The first matching case wins, so a running check hides the previous result. A demo counts as up
 * to date without any check; otherwise success needs a check time and no failure.
 */
export function statusLine(
  state: AppUpdateState | null,
  isDemo: boolean,
): { key: string; severity: 'info' | 'success' } {
  if (!state) return { key: 'Loading update information…', severity: 'info' };
  if (state.checking) return { key: 'Checking for updates…', severity: 'info' };
  if (!state.enabled && !isDemo) {
    return { key: 'TVK does not check for new versions on this computer.', severity: 'info' };
  }
  const isCurrent = isDemo || (state.lastCheckedAt !== null && !state.checkFailed);
  return isCurrent
    ? { key: 'APP_UPDATES_UP_TO_DATE', severity: 'success' }
    : { key: 'Check for a new version when you are ready.', severity: 'info' };
}

const APP_UPDATE_NOTE_KEYS = [
  'TIMING',
  'DASHBOARDS',
  'RANKINGS',
  'FINISH',
  'CUPS',
  'TIMEVIZ',
  'GENDER',
  'RESET',
  'CONFIG',
  'IMPORTS',
  'RECOVERY',
  'SYNC',
  'WATCHDOG',
  'MCP',
].map((subject) => `APP_UPDATE_NOTE_${subject}`);

/**
 * Drops a leading `v` and cuts at the first mark. With '-', 'v1.1.2-rc.1' becomes '1.1.2'; with
 * '+', '1.1.2-rc.1+7' becomes '1.1.2-rc.1'.
 */
const versionBefore = (mark: string, version: string) => version.replace(/^v/, '').split(mark)[0];

export function builtInNoteKeys(version: string): readonly string[] {
  return versionBefore('-', version) === '1.1.2' ? APP_UPDATE_NOTE_KEYS : [];
}

/** Returns "" if the notes belong to another version. */
export function publishedNotes(version: string, release: InstalledReleaseInfo | null | undefined): string {
  // Build metadata is ignored, but a prerelease is a version of its own: '1.1.2+7' matches
  // '1.1.2', and '1.1.2-rc.1' does not.
  return release && versionBefore('+', release.version) === versionBefore('+', version)
    ? release.notes.trim()
    : '';
}

interface Browser {
  userAgent: string;
  platform?: string;
  maxTouchPoints?: number;
  userAgentData?: {
    platform?: string;
    mobile?: boolean;
    getHighEntropyValues?: (hints: string[]) => Promise<{ architecture?: string; bitness?: string }>;
  };
}

/** Returns no target if the browser does not provide enough information. */
export async function detectInstallerTarget(
  browser: Browser,
): Promise<{ target: InstallerTarget | null; mac: boolean }> {
  const { userAgent, userAgentData: hints, maxTouchPoints = 0 } = browser;
  const platform = hints?.platform || browser.platform || userAgent;
  const mac = /mac/i.test(platform);
  // iPads can present themselves as Macs, so a Mac with more than one touch point counts as
  // mobile.
  const isMobile =
    hints?.mobile || /android|iphone|ipad|ipod/i.test(userAgent) || (mac && maxTouchPoints > 1);
  if (isMobile || !(mac || /win/i.test(platform))) return { target: null, mac: false };

  // Browsers without this method give undefined and a refused request gives null. In both cases
  // `targetOf` has to rely on the user agent.
  const processor = await hints?.getHighEntropyValues?.(['architecture', 'bitness']).catch(() => null);
  return { target: targetOf(mac, processor?.architecture ?? '', processor?.bitness, userAgent), mac };
}

function targetOf(
  mac: boolean,
  architecture: string,
  bitness: string | undefined,
  userAgent: string,
): InstallerTarget | null {
  if (/arm|aarch64/i.test(architecture)) return mac && bitness !== '32' ? 'darwin-arm64' : null;
  // 'x86' alone leaves the word size open, so it needs bitness '64'. On Windows, 'x86' with '64'
  // gives 'win32-x64', and with '32' it gives null.
  const isIntel64 = /x64|amd64|x86_64/i.test(architecture) || (/x86/i.test(architecture) && bitness === '64');
  if (isIntel64) return mac ? 'darwin-x64' : 'win32-x64';
  if (bitness === '32') return null;
  // Macs with Apple silicon can also report Intel in the user agent, so a missing ARM mark proves
  // nothing and the visitor has to choose.
  if (mac) return /arm64|aarch64/i.test(userAgent) ? 'darwin-arm64' : null;
  return /win64|wow64|x86_64|x64/i.test(userAgent) ? 'win32-x64' : null;
}
