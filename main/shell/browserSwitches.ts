import { join } from 'node:path';

export interface BrowserPlace {
  executable: string;
  folder: string;
  headless: boolean;
  /** The port is for end-to-end tests. */
  openDebuggingPort: boolean;
}

/** By default, most systems would save crash reports in the folder of the user's own browser. */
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
  // Without these switches, the page would fall behind the passings while its window is covered or minimised.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  // Avoids a prompt for the system's key store. This profile contains no passwords of the operator.
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-features=Translate,MediaRouter,OptimizationHints,AutofillServerCommunication',
];

export function browserSwitches(place: BrowserPlace, size: { width: number; height: number }): string[] {
  return [
    ...SWITCHES,
    ...windowSwitches(place),
    // Some packages of the browser support only English, and would report it to the page as the system's language.
    `--accept-lang=${systemLanguage()}`,
    `--window-size=${size.width},${size.height}`,
    ...(place.headless ? ['--headless=new'] : []),
    ...(place.openDebuggingPort ? ['--remote-debugging-port=0'] : []),
  ];
}

/** For example "es-ES". */
const systemLanguage = () => Intl.DateTimeFormat().resolvedOptions().locale;

/** The switches with which a second launch opens another window in the running browser. */
export function windowSwitches(place: BrowserPlace): string[] {
  const isRoot = process.getuid?.() === 0;
  return [
    `--user-data-dir=${place.folder}`,
    // On Windows, the browser may restart itself without administrator rights or its compatibility layer, which would
    // break the pipes. Other systems ignore these switches.
    '--do-not-de-elevate',
    '--edge-skip-compat-layer-relaunch',
    // The browser refuses to run its sandbox as root. The second switch hides the warning about it in each window.
    ...(isRoot ? ['--no-sandbox', '--test-type'] : []),
  ];
}

export function hasDisplay(platform = process.platform, env: NodeJS.ProcessEnv = process.env): boolean {
  if (platform === 'win32' || platform === 'darwin') return true;
  return Boolean(env.DISPLAY || env.WAYLAND_DISPLAY);
}
