/*
 * Starts the built application as a child process and controls its window over the browser's
 * debugging port. The browser writes this port into a file in the profile folder; `connect` polls
 * that file, and `openPage` then polls for the wanted page. Before each expected restart the file
 * is deleted, so that a new connection cannot use the old port. The variable `browser` holds the
 * latest connection, which `dialog`, `stop` and the restart functions share.
 */
import { spawn } from 'node:child_process';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium, type Browser, type Page } from 'playwright-core';
import { portsEnvironment } from '../../settings/testPorts';

export interface ApplicationOptions {
  /** By default a new folder, which `stop` removes. */
  profileFolder?: string;
  /**
   * Applied last, so it can override the ports and the other variables that the helper sets.
   */
  env?: Record<string, string>;
  args?: string[];
  /** A connected test slows down the loading of the page. */
  connectAfterMs?: number;
}

export interface RunningApplication {
  page: Page;
  profileFolder: string;
  /**
   * Everything the application has written so far, standard output and errors together.
   */
  output(): string;
  dialog(title: string): Promise<Page>;
  /**
   * Resolves with the exit code, or with null if a signal ended the process.
   */
  ended: Promise<number | null>;
  /**
   * Runs an action that makes the application restart, and returns the page of the new window.
   * Pages from before the restart belong to the old browser.
   */
  restartBy(action: () => Promise<unknown>): Promise<Page>;
  mainPage(): Promise<Page>;
  /**
   * Kills only the browser, then waits until a new one has opened its debugging port.
   */
  killBrowser(): Promise<void>;
  /**
   * Ends the main process at once, without giving it a chance to clean up.
   */
  kill(): void;
  stop(): Promise<void>;
}

/**
 * Applies separately to the debugging port and to the page, so a start can take almost twice as
 * long before it fails.
 */
const START_TIMEOUT_MS = 30_000;

/** Starts the built application, and connects to the page in its window. */
export async function startApplication(options: ApplicationOptions = {}): Promise<RunningApplication> {
  const profileFolder = options.profileFolder ?? mkdtempSync(join(tmpdir(), 'tvk-test-'));
  const portFile = join(profileFolder, 'browser', 'DevToolsActivePort');
  // A profile that was used before can still contain the port of an earlier browser, and `connect`
  // would try that one.
  rmSync(portFile, { force: true });
  let output = '';

  const main = spawn(process.execPath, ['dist/programs/main.js', ...(options.args ?? [])], {
    env: {
      ...process.env,
      ...portsEnvironment,
      TVK_TEST_PROFILE_DIR: profileFolder,
      TVK_DEBUGGING_PORT: 'true',
      // Keeps the system from opening this copy for sign-in callbacks.
      TVK_DEVELOPMENT: 'true',
      ...options.env,
    },
    stdio: ['ignore', 'pipe', 'pipe'],
  });
  // Reading the output also keeps the pipes from filling up, which could block the application.
  main.stdout.on('data', (text) => (output += text));
  main.stderr.on('data', (text) => (output += text));
  const ended = new Promise<number | null>((resolve) => main.on('exit', resolve));

  let browser: Browser | undefined;
  // Waits for the process to exit before it removes the folder, which is still in use until then.
  // A folder that the caller passed is kept.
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
    // Deleted before the kill, so that the next port to appear belongs to the new browser.
    rmSync(portFile, { force: true });
    process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGKILL');
    await reconnect();
  };
  const restartBy = async (action: () => Promise<unknown>) => {
    rmSync(portFile, { force: true });
    // Remembered before `reconnect` replaces `browser`, so that the error can include the text of
    // the old page.
    const before = browser?.contexts()[0]?.pages()[0];
    await action();
    return openMainPage().catch(async (error: unknown) => {
      const shown = await before?.innerText('body').catch(() => 'nothing');
      throw new Error(`The application did not restart. Its output:\n${output}\nIts page:\n${shown}`, {
        cause: error,
      });
    });
  };

  try {
    await wait(options.connectAfterMs ?? 0);
    const page = await openMainPage();
    // Reads `browser` at the time of the call, so it also finds dialogs after a restart.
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
    // The caller gets no object to stop when the start fails, so the process must be ended here.
    await stop();
    throw new Error(`The application did not start. Its output:\n${output}`, { cause: error });
  }
}

export function closeWindow(page: Page): void {
  // Closes the page as a user would, including its `beforeunload` handlers. The page may refuse or
  // disappear, so the function does not wait.
  void page.close({ runBeforeUnload: true }).catch(() => {});
}

/** The dialog closes during the key press, which the driver may report as an error. */
export async function pressButton(dialog: Page, name: string) {
  // Listens before the key press, because the dialog can close before the press returns.
  const closed = dialog.waitForEvent('close');
  await dialog
    .getByRole('button', { name, exact: true })
    .press('Enter')
    .catch((error: unknown) => {
      if (!dialog.isClosed()) throw error;
    });
  await closed;
}

/** Always returns an empty list on Windows and macOS. */
export function processesOf(profileFolder: string): string[] {
  if (process.platform !== 'linux') return [];
  // Child processes inherit the variable, so the browser and its helpers are found too. The final
  // `\0` ends the value: a search for `tvk-test-ab` must not find `tvk-test-abc`.
  return readdirSync('/proc').filter((pid) => {
    try {
      return readFileSync(`/proc/${pid}/environ`, 'utf8').includes(`TVK_TEST_PROFILE_DIR=${profileFolder}\0`);
    } catch {
      // The process ended during the search, or its environment cannot be read.
      return false;
    }
  });
}

async function connect(portFile: string, hasEnded: () => boolean): Promise<Browser> {
  const deadline = Date.now() + START_TIMEOUT_MS;
  while (Date.now() < deadline && !hasEnded()) {
    // The first line of the file is the port. The file can exist while it is still empty, and then
    // the loop continues.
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
  // The main process answers the page's dialogs. Without this listener, the driver would dismiss them first.
  page.on('dialog', () => {});
  await page.waitForLoadState();
  return page;
}

async function openPage(browser: Browser, isWanted: (page: Page) => Promise<boolean>): Promise<Page> {
  const deadline = Date.now() + START_TIMEOUT_MS;
  while (Date.now() < deadline) {
    for (const page of browser.contexts()[0]!.pages()) {
      // A page that is loading or closing can make the check fail. This counts as no match, and
      // the next round tries again.
      if (await isWanted(page).catch(() => false)) return page;
    }
    await wait(20);
  }
  throw new Error('The window did not open.');
}
