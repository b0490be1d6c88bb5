/*
 * Breaks the application in several ways, such as killing its backend, crashing or hanging its
 * page, killing its browser and occupying its ports, and checks what the operator is told and how
 * it recovers. Every test works in a temporary profile folder, which lets it read the diagnostics
 * written there and start the application again with the same data. Dialogs are separate pages
 * obtained from the application, and after a recovery the main page has to be fetched anew.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { DesktopBridge } from '../main/bridge/DesktopBridge';
import { pressButton, startApplication, type RunningApplication } from './support/application';
import { settings } from '../settings/testPorts';
import { signIn, signUp } from './support/signUp';

/**
 * Exists only in the page. The declaration gives types to the functions that evaluate sends there;
 * calling it from the test process would fail.
 */
declare const desktopBridge: DesktopBridge;

let profileFolder: string;
let application: RunningApplication;

beforeEach(() => {
  profileFolder = mkdtempSync(join(tmpdir(), 'tvk-test-'));
});
// The application has to stop before its folder is removed. Retries cover files that are still
// held for a moment.
afterEach(async () => {
  await application.stop();
  rmSync(profileFolder, { recursive: true, force: true, maxRetries: 5 });
});

const diagnostics = (name: string) => readFileSync(join(profileFolder, 'diagnostics', name), 'utf8');

it('reports that the backend has stopped', async () => {
  application = await startApplication({ profileFolder });
  // The file or the backend entry may not exist yet. A failed read or an undefined pid only makes
  // the poll try again.
  await expect
    .poll(() => JSON.parse(diagnostics('session-state.json')).context.backend?.pid)
    .toBeGreaterThan(0);
  const { pid } = JSON.parse(diagnostics('session-state.json')).context.backend;
  process.kill(pid, 'SIGKILL');

  const stopped = await application.dialog('The TVK local backend stopped');
  await stopped.keyboard.type('15003\n ');
  // The same incident number links the dialog, the incident log, the report folder and the report
  // saved after the restart.
  const incident = /INC-\S+/.exec(await stopped.innerText('main'))![0];
  expect(diagnostics('incidents.jsonl')).toContain(incident);
  await expect.poll(() => readdirSync(join(profileFolder, 'diagnostics/reports')).join()).toContain(incident);
  await application.page.getByText('Timing backend is not responding').waitFor();

  // Killing the application leaves the profile without a proper shutdown, which is what the next
  // start has to notice.
  application.kill();
  await application.ended;
  application = await startApplication({ profileFolder });
  const unclean = await application.dialog('TVK did not close correctly');
  await pressButton(unclean, 'Save report');

  const save = await application.dialog('Save TVK diagnostic report');
  // The name is given without an extension, yet the saved report is read back with .txt added.
  await save.getByRole('textbox').fill(join(profileFolder, 'for support'));
  await pressButton(save, 'Save');
  await expect
    .poll(() => application.page.evaluate(async () => (await desktopBridge.getScreensServerInfo())?.running))
    .toBe(true);
  expect(readFileSync(join(profileFolder, 'for support.txt'), 'utf8')).toContain(incident);
});

it('offers to reload a crashed page', async () => {
  application = await startApplication({ profileFolder });
  const { page } = application;
  const protocol = await page.context().newCDPSession(page);
  // The crash takes down the page that should answer, so the command is not awaited and its
  // rejection is swallowed.
  void protocol.send('Page.crash').catch(() => {});

  const crashed = await application.dialog('The TVK interface encountered a problem');
  await pressButton(crashed, 'Reload interface');
  const reloaded = await application.mainPage();
  await reloaded.locator('#root > *').first().waitFor();
  expect(readdirSync(join(profileFolder, 'browser/Crashpad/pending')).join()).toContain('.dmp');
});

it('reopens the window of a killed browser when the operator agrees', async () => {
  application = await startApplication({ profileFolder });
  await application.killBrowser();
  const lost = await application.dialog('The TVK interface encountered a problem');
  const reopened = await application.restartBy(() => pressButton(lost, 'Reload interface'));
  await reopened.locator('#root > *').first().waitFor();
});

it('reloads a page that hangs', async () => {
  application = await startApplication({ profileFolder });
  // The reload is requested first, because nothing else can run in the page once the endless loop
  // has begun.
  const hang = () => {
    void desktopBridge.reloadInterface();
    for (;;);
  };
  void application.page.evaluate(hang).catch(() => {});
  // Asks for the main page on every attempt, since the one held before the hang may be replaced.
  await expect.poll(async () => (await application.mainPage()).getByLabel('Email').isVisible()).toBe(true);
});

it("starts timing once another user's TVK has released the network ports", async () => {
  const other = await startApplication();
  await signUp(other);
  application = await startApplication({ profileFolder });
  const { page } = application;
  const portDialog = await application.dialog('TVK cannot start timing yet');
  expect(await portDialog.innerText('main')).toContain(`is using port ${settings.backendPort}`);
  const notResponding = page.getByText('Timing backend is not responding');
  await notResponding.waitFor();
  await signIn(page);
  await page.getByText('The sign-in service is not responding').waitFor();
  // From here no button is pressed: the warning and the port dialog must both disappear by
  // themselves once the ports are free.
  await other.stop();
  await notResponding.waitFor({ state: 'detached' });
  await expect.poll(() => portDialog.isClosed()).toBe(true);
});
