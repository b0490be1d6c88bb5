/*
 * Tests how the built application starts, protects its page, serves screens and ends. Most tests
 * start a copy through `startApplication` and talk to the application through `desktopBridge`
 * inside its page. The launch tests run a second program synchronously, and judge it by its exit
 * status and error output. Profile folders connect the steps: two starts with the same folder
 * share stored data, and a launch with the folder of a running copy must give way to that copy.
 */
import { spawnSync } from 'node:child_process';
import { mkdtempSync, readdirSync, rmdirSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { afterAll, afterEach, describe, expect, it } from 'vitest';
import type { DesktopBridge } from '../main/bridge/DesktopBridge';
import { findBrowser } from '../main/shell/findBrowser';
import { closeWindow, processesOf, startApplication, type RunningApplication } from './support/application';
import { settings } from '../settings/testPorts';

/**
 * Exists only in the application's page, so it may be used only inside functions passed to
 * `evaluate`.
 */
declare const desktopBridge: DesktopBridge;

let application: RunningApplication | undefined;
// Tests that already stopped the application can run this again, since its `ended` promise has
// resolved by then.
afterEach(() => application?.stop());

it('leaves no process or file behind when its window is closed', async () => {
  // The application gets this folder for its temporary files. The profile folder is created
  // elsewhere, by the test process, so anything found here at the end was left by the application.
  const temporary = mkdtempSync(join(tmpdir(), 'tvk-'));
  application = await startApplication({ env: { TMPDIR: temporary } });
  const { page, profileFolder, ended } = application;
  expect(await page.evaluate(() => desktopBridge.getAppVersion())).toMatch(/^\d+\.\d+\.\d+/);

  // Not awaited here, because it finishes only after the window has been asked to close.
  const closeRequested = page.evaluate(async () => {
    // Navigation within the page must not count as leaving it.
    location.hash = 'elsewhere';
    history.pushState(null, '', location.href);
    await desktopBridge.markAppCloseGuardReady();
    await new Promise<void>((resolve) => desktopBridge.onAppCloseRequested(resolve));
    desktopBridge.acknowledgeAppCloseRequested();
  });
  // One more round trip over the bridge. The page has by then run the start of the function above,
  // before the window is asked to close.
  await page.evaluate(() => desktopBridge.getAppVersion());
  closeWindow(page);
  await closeRequested;
  // Acknowledging the request must not end the application. It waits for the confirmation below.
  expect(processesOf(profileFolder)).not.toEqual([]);

  // The page may disappear before it can answer this call, so the result is neither awaited nor
  // checked.
  void page.evaluate(() => desktopBridge.confirmAppClose()).catch(() => {});
  // A process ended by a signal would give null, so 0 also proves a normal exit.
  expect(await ended).toBe(0);
  // The browser's helper processes end shortly after it.
  await expect.poll(() => processesOf(profileFolder)).toEqual([]);
  expect(readdirSync(temporary)).toEqual([]);
  rmdirSync(temporary);
});

it('prevents its page from navigating to another address', async () => {
  // The test passes its own folder because it starts the application twice with it. `stop` keeps
  // such a folder, so the test removes it at the end.
  const profileFolder = mkdtempSync(join(tmpdir(), 'tvk-test-'));
  application = await startApplication({ profileFolder });
  const { page } = application;
  const address = page.url();
  // Read again after the restart, to show that the page's storage survives in the profile.
  await page.evaluate(() => localStorage.setItem('kept', 'yes'));
  await page.evaluate(() => void (location.href = 'data:text/html,elsewhere'));
  // A page from the application's own files also counts as another address.
  await page.evaluate(() => void (location.href = new URL('../screens/index.html', location.href).href));
  await page.evaluate(() => void window.open('file:///etc/passwd'));
  // An answer from the bridge shows that the original page is still there. The page count shows
  // that `window.open` opened nothing.
  expect(await page.evaluate(() => desktopBridge.getAppVersion())).toBeTruthy();
  expect(page.context().pages()).toHaveLength(1);
  const areShortcutsBlocked = await page.evaluate(() => {
    // `dispatchEvent` returns false only if a listener prevented the event, which needs
    // `cancelable`. `bubbles` lets the event reach listeners above the body.
    const options = { bubbles: true, cancelable: true };
    const keys = [
      { key: 'F5' },
      { key: 'BrowserRefresh' },
      { key: 'F12' },
      { key: 'Escape', shiftKey: true },
      { key: 'I', ctrlKey: true, shiftKey: true },
    ].map((key) => new KeyboardEvent('keydown', { ...key, ...options }));
    return [...keys, new MouseEvent('contextmenu', options)].every(
      (event) => !document.body.dispatchEvent(event),
    );
  });
  expect(areShortcutsBlocked).toBe(true);
  // Reloading the same address is still allowed, and the bridge must be there again afterwards.
  await page.reload();
  expect([page.url(), await page.evaluate(() => typeof desktopBridge)]).toEqual([address, 'object']);

  await application.stop();
  application = await startApplication({ profileFolder });
  expect(await application.page.evaluate(() => localStorage.getItem('kept'))).toBe('yes');
  await application.stop();
  rmSync(profileFolder, { recursive: true, force: true, maxRetries: 5 });
});

it('serves live screens to other computers', async () => {
  application = await startApplication();
  const info = () => application!.page.evaluate(() => desktopBridge.getScreensServerInfo());
  // The page can be ready before the screens server is, so the test polls until the server runs.
  await expect.poll(async () => (await info())?.running).toBe(true);
  const { port, lanUrls } = (await info())!;

  const browser = await chromium.launch({ executablePath: findBrowser()! });
  const screen = await browser.newPage();
  const response = await screen.goto(`${lanUrls[0] ?? `http://127.0.0.2:${port}`}/event/screen/arrivals`);
  expect(response?.status()).toBe(200);
  // An element inside the root shows that the page's script ran, not only that its HTML arrived.
  await screen.locator('#root > *').first().waitFor();
  expect(await response?.text()).toContain(`BACKEND_PORT=${settings.backendPort}`);
  await browser.close();
});

describe('a launch', () => {
  // Blocks until the program ends. One that keeps running is killed after 30 seconds and has the
  // status null, which fails the comparisons below.
  const launch = (env: Record<string, string>, program = 'dist/programs/main.js') => {
    const { status, stderr } = spawnSync(process.execPath, [program], {
      env: { ...process.env, ...env },
      encoding: 'utf8',
      timeout: 30_000,
    });
    return { status, stderr };
  };

  it('switches to the copy that is already running', async () => {
    application = await startApplication();
    const { profileFolder } = application;
    // An equal count afterwards means that the second copy left no process and the first one lost
    // none.
    const before = processesOf(profileFolder).length;
    expect(launch({ TVK_TEST_PROFILE_DIR: profileFolder })).toEqual({ status: 0, stderr: '' });
    expect(processesOf(profileFolder)).toHaveLength(before);
  });

  it('does not rebuild the files of a running copy', async () => {
    application = await startApplication();
    // The modification time changes if the file is written again, even with the same content.
    const builtAt = () => statSync('dist/page/index.html').mtimeMs;
    const before = builtAt();
    const env = { TVK_TEST_PROFILE_DIR: application.profileFolder, TVK_PAGE_HELP_URL: 'https://example.org' };
    expect(launch(env, 'scripts/start.mjs')).toEqual({ status: 0, stderr: '' });
    expect(builtAt()).toBe(before);
  });

  // Created while the tests are being collected, because the table below needs the path before any
  // hook runs.
  const emptyFolder = mkdtempSync(join(tmpdir(), 'tvk-test-'));
  afterAll(() => rmSync(emptyFolder, { recursive: true, force: true, maxRetries: 5 }));

  // Each row holds a description, the environment and a part of the expected message. Node's own
  // exit code for an invalid option is 9, hence the code in the third row. In the last row, the
  // path continues below a file, so no folder can be created there.
  it.each([
    ['a relative folder', { TVK_TEST_PROFILE_DIR: 'relative' }, 'must be an absolute isolated path'],
    ['a missing browser', { TVK_TEST_PROFILE_DIR: emptyFolder, TVK_BROWSER: '/none' }, 'Install one of them'],
    [
      // Node exits immediately when it gets a browser's switches.
      'a browser that exits immediately',
      { TVK_TEST_PROFILE_DIR: emptyFolder, TVK_BROWSER: process.execPath },
      'exited before it opened a window (code 9)',
    ],
    [
      'a folder that cannot be created',
      { TVK_TEST_PROFILE_DIR: join(process.execPath, 'tvk') },
      'TVK cannot start',
    ],
  ])('exits with an error message about %s', (_case, env, message) => {
    const { status, stderr } = launch(env);
    expect([status, stderr]).toEqual([1, expect.stringContaining(message)]);
  });
});
