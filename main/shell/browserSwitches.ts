import { join } from 'node:path';

export interface BrowserPlace {
  executable: string;
  /** The browser's own files: the page's local storage, its caches. */
  folder: string;
  headless: boolean;
  /** Also opens the debugging protocol on a port, for end-to-end tests. */
  openDebuggingPort: boolean;
}

/** Dumps of crashed pages. On most systems the browser would keep them in the folder of its own user. */
export const crashDumpsIn = (folder: string): string => join(folder, 'Crashpad');

const SWITCHES = [
  '--remote-debugging-pipe',
  '--allow-file-access-from-files',
  '--no-first-run',
  '--no-default-browser-check',
  '--hide-crash-restore-bubble',
  '--disable-dev-shm-usage',
  '--disable-extensions',
  '--disable-sync',
  '--disable-component-update',
  '--disable-hang-monitor',
  '--disable-prompt-on-repost',
  '--disable-search-engine-choice-screen',
  '--class=TVK',
  // A covered or minimised window keeps receiving passings.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  // No question for the system's key store: this profile holds no passwords of the operator.
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-features=Translate,MediaRouter,OptimizationHints,AutofillServerCommunication',
];

export function browserSwitches(place: BrowserPlace, size: { width: number; height: number }): string[] {
  return [
    ...SWITCHES,
    ...windowSwitches(place),
    // Some packages of the browser know English only, and would tell the page that it is the system's language.
    `--accept-lang=${systemLanguage()}`,
    `--window-size=${size.width},${size.height}`,
    ...(place.headless ? ['--headless=new'] : []),
    ...(place.openDebuggingPort ? ['--remote-debugging-port=0'] : []),
  ];
}

/** Such as "es-ES". */
const systemLanguage = () => Intl.DateTimeFormat().resolvedOptions().locale;

/** What a second launch needs to open one more window in the running browser. */
export function windowSwitches(place: BrowserPlace): string[] {
  const isRoot = process.getuid?.() === 0;
  return [
    `--user-data-dir=${place.folder}`,
    // On Windows the browser may start itself anew, without an administrator's rights or its compatibility layer. The
    // pipes would be lost; other systems know neither switch.
    '--do-not-de-elevate',
    '--edge-skip-compat-layer-relaunch',
    // The browser refuses its sandbox to the root user; the second switch keeps it from complaining in each window.
    ...(isRoot ? ['--no-sandbox', '--test-type'] : []),
  ];
}

/** Whether this system has a place to show windows. */
export function hasDisplay(platform = process.platform, env: NodeJS.ProcessEnv = process.env): boolean {
  if (platform === 'win32' || platform === 'darwin') return true;
  return Boolean(env.DISPLAY || env.WAYLAND_DISPLAY);
}
