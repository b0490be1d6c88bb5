import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Browser, type Page } from 'playwright-core';
import { portsEnvironment } from '../../settings/testPorts';

export interface ApplicationOptions {
  /** The per-user data folder; a new empty one, removed by `stop`, when none is given. */
  profileFolder?: string;
  env?: Record<string, string>;
  args?: string[];
  /** Leaves the page to itself for so long: a test that looks on while it loads makes it slower. */
  connectAfterMs?: number;
}

export interface RunningApplication {
  page: Page;
  profileFolder: string;
  /** What the main process and the programs it started have written so far. */
  output(): string;
  /** One of the main process's own dialogs, once it is open. */
  dialog(title: string): Promise<Page>;
  /** The main process's exit code, once it has ended. */
  ended: Promise<number | null>;
  /** Runs an action that makes the application start again, and gives the new window's page. */
  restartBy(action: () => Promise<unknown>): Promise<Page>;
  /** The page of the main window, also after a crash has replaced it. */
  mainPage(): Promise<Page>;
  /** Kills the whole browser, and waits for the one that the application starts then. */
  killBrowser(): Promise<void>;
  /** Kills the main process without any warning. */
  kill(): void;
  /** Ends the application and everything it started. */
  stop(): Promise<void>;
}

const START_TIMEOUT_MS = 30_000;

/** Starts the built application as an operator would, and gives the page in its window. */
export async function startApplication(options: ApplicationOptions = {}): Promise<RunningApplication> {
  const profileFolder = options.profileFolder ?? mkdtempSync(join(tmpdir(), 'tvk-test-'));
  const portFile = join(profileFolder, 'browser', 'DevToolsActivePort');
  rmSync(portFile, { force: true });
  let output = '';

  const main = spawn(process.execPath, ['dist/programs/main.js', ...(options.args ?? [])], {
    env: {
      ...process.env,
      ...portsEnvironment,
      TVK_TEST_PROFILE_DIR: profileFolder,
      TVK_DEBUGGING_PORT: 'true',
      // It must not become the one that the system opens for sign-in callbacks.
      TVK_DEVELOPMENT: 'true',
      ...options.env,
    },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  main.stdout.on('data', (text) => (output += text));
  main.stderr.on('data', (text) => (output += text));
  const ended = new Promise<number | null>((resolve) => main.on('exit', resolve));

  let browser: Browser | undefined;
  const stop = async () => {
    main.kill('SIGTERM');
    await ended;
    await browser?.close();
    if (!options.profileFolder) rmSync(profileFolder, { recursive: true, force: true, maxRetries: 5 });
  };

  const reconnect = async () => (browser = await connect(portFile, () => main.exitCode !== null));
  const openMainPage = async () => applicationPage(await reconnect());
  const killBrowser = async () => {
    const protocol = await browser!.newBrowserCDPSession();
    const { processInfo } = await protocol.send('SystemInfo.getProcessInfo');
    rmSync(portFile, { force: true });
    process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL');
    await reconnect();
  };
  const restartBy = async (action: () => Promise<unknown>) => {
    rmSync(portFile, { force: true });
    const before = browser?.contexts()[0]?.pages()[0];
    await action();
    return openMainPage().catch(async (error: unknown) => {
      const shown = await before?.innerText('body').catch(() => 'nothing any more');
      throw new Error(`The application did not start again. It wrote:\n${output}\nIt shows:\n${shown}`, {
        cause: error,
      });
    });
  };

  try {
    await wait(options.connectAfterMs ?? 0);
    const page = await openMainPage();
    const dialog = (title: string) => openPage(browser!, async (page) => (await page.title()) === title);
    const kill = () => void main.kill('SIGKILL');
    return {
      page,
      profileFolder,
      output: () => output,
      dialog,
      ended,
      restartBy,
      mainPage: openMainPage,
      killBrowser,
      kill,
      stop,
    };
  } catch (error) {
    await stop();
    throw new Error(`The application did not start. It wrote:\n${output}`, { cause: error });
  }
}

/** As the window manager does it when the operator presses the window's cross. */
export function closeWindow(page: Page): void {
  void page.close({ runBeforeUnload: true }).catch(() => {});
}

/** Chooses a button of a dialog by the keyboard. The window closes under the key, which then may count as broken off. */
export async function choose(dialog: Page, name: string) {
  const closed = dialog.waitForEvent('close');
  await dialog
    .getByRole('button', { name, exact: true })
    .press('Enter')
    .catch((error: unknown) => {
      if (!dialog.isClosed()) throw error;
    });
  await closed;
}

/** Everything that still runs for a profile folder. Told by Linux only; elsewhere the list is empty. */
export function processesOf(profileFolder: string): string[] {
  if (process.platform !== 'linux') return [];
  return readdirSync('/proc').filter((pid) => {
    try {
      return readFileSync(`/proc/${pid}/environ`, 'utf8').includes(`TVK_TEST_PROFILE_DIR=${profileFolder}\0`);
    } catch {
      return false;
    }
  });
}

async function connect(portFile: string, hasEnded: () => boolean): Promise<Browser> {
  const deadline = Date.now() + START_TIMEOUT_MS;
  while (Date.now() < deadline && !hasEnded()) {
    const port = existsSync(portFile) ? readFileSync(portFile, 'utf8').split('\n')[0] : '';
    if (port) return chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    await wait(50);
  }
  throw new Error('The browser did not open its debugging port.');
}

async function applicationPage(browser: Browser): Promise<Page> {
  const page = await openPage(browser, async (page) =>
    new URL(page.url()).pathname.endsWith('/page/index.html'),
  );
  // The main process answers the page's questions; without a listener the driver would answer them first.
  page.on('dialog', () => {});
  await page.waitForLoadState();
  return page;
}

async function openPage(browser: Browser, isWanted: (page: Page) => Promise<boolean>): Promise<Page> {
  const deadline = Date.now() + START_TIMEOUT_MS;
  while (Date.now() < deadline) {
    for (const page of browser.contexts()[0]!.pages()) {
      if (await isWanted(page).catch(() => false)) return page;
    }
    await wait(20);
  }
  throw new Error('The window did not open.');
}
