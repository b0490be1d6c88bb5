import { spawn, type ChildProcess } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { DevToolsPipe } from './devtools';

export interface BrowserOptions {
  executable: string;
  /** The browser's own files: the page's local storage, its caches. */
  folder: string;
  headless: boolean;
  startPage: string;
  width: number;
  height: number;
  /** Also opens the debugging protocol on a port, for end-to-end tests. */
  openDebuggingPort: boolean;
}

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
  // A covered or minimised window keeps receiving passings.
  '--disable-background-timer-throttling',
  '--disable-backgrounding-occluded-windows',
  '--disable-renderer-backgrounding',
  // No question for the system's key store: this profile holds no passwords of the operator.
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-features=Translate,MediaRouter,OptimizationHints,AutofillServerCommunication',
];

function browserArguments(options: BrowserOptions): string[] {
  const isRoot = process.getuid?.() === 0;
  return [
    ...SWITCHES,
    `--user-data-dir=${options.folder}`,
    `--window-size=${options.width},${options.height}`,
    ...(options.headless ? ['--headless=new'] : []),
    // The browser refuses its sandbox to the root user.
    ...(isRoot ? ['--no-sandbox', '--test-type'] : []),
    ...(options.openDebuggingPort ? ['--remote-debugging-port=0'] : []),
    `--app=${options.startPage}`,
  ];
}

/** Whether this system has a place to show windows. */
export function hasDisplay(platform = process.platform, env: NodeJS.ProcessEnv = process.env): boolean {
  if (platform === 'win32' || platform === 'darwin') return true;
  return Boolean(env.DISPLAY || env.WAYLAND_DISPLAY);
}

export function startBrowser(options: BrowserOptions): { process: ChildProcess; devTools: DevToolsPipe } {
  const child = spawn(options.executable, browserArguments(options), {
    stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
  });
  const [, , , toBrowser, fromBrowser] = child.stdio;
  return { process: child, devTools: new DevToolsPipe(toBrowser as Writable, fromBrowser as Readable) };
}
