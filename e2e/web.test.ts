/*
 * Runs the web version in a real browser next to the desktop application, both signed in with the
 * same account. Before each test, a race with twelve runners is prepared and started, and the
 * tests then record finishes or change events on one side and wait for the other to show it.
 * Uncaught page errors collect in a shared list, joined by GraphQL errors once openEventInBrowser
 * has run, and each test ends by expecting that list to be empty.
 */
import { chromium, type Browser, type Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { findBrowser } from '../main/shell/findBrowser';
import { startApplication, type RunningApplication } from './support/application';
import { signIn } from './support/operator';
import { settings } from '../settings/testPorts';
import { openPreparedRace, startWithFinish, type PreparedRace } from './support/preparedRace';

/**
 * Used where a public screen depends on data that must first reach the cloud.
 */
const SNAPSHOT_TIMEOUT = { timeout: 20_000 };

let application: RunningApplication;
let race: PreparedRace;
let finish: Awaited<ReturnType<typeof startWithFinish>>;
let browser: Browser;
let page: Page;
let failures: string[];

beforeEach(async () => {
  application = await startApplication({ env: { TVK_CLOUD_PLATFORM_ADMINS: 'ada@example.com' } });
  race = await openPreparedRace(application, 12);
  finish = await startWithFinish(race);
  browser = await chromium.launch({ executablePath: findBrowser()! });
  page = await browser.newPage({ viewport: { width: 1500, height: 950 } });
  failures = [];
  // Attached before the first navigation, so errors during loading are caught as well. Keeping the
  // messages rather than a flag lets a failed expectation print them.
  page.on('pageerror', (error) => failures.push(error.message));
});

// The browser goes first, so that it does not lose its server while still open. The optional calls
// cover a setup that failed before either was started.
afterEach(async () => {
  await browser?.close();
  await application?.stop();
});

const button = (name: string) => page.getByRole('button', { name, exact: true });
const rail = (name: string) =>
  page.getByRole('navigation').getByRole('button', { name, exact: true }).click();
/**
 * Tab panels can hold hidden copies of a text, so only visible ones count, and taking the first
 * avoids the error a locator raises on several matches.
 */
const expectShown = (text: string | RegExp) =>
  page.getByRole('tabpanel').getByText(text).filter({ visible: true }).first().waitFor();

/** The page shows only failures, so this reads the response. */
async function waitForJob(): Promise<void> {
  // Requests without a body give null, which must become false here.
  const isAsked = (body: string | null) => body?.includes('GetEventMaintenanceStatus') === true;
  const answer = await page.waitForResponse((response) => isAsked(response.request().postData()));
  expect(await answer.text()).toContain('ready');
}

/** From here on, every error response counts as a failure. */
async function openEventInBrowser(): Promise<void> {
  expect(application.output()).toContain(settings.webOrigin);
  page.on('response', async (response) => {
    if (!response.url().endsWith('/graphql')) return;
    // A body can become unreadable, for instance when the page navigates away, and that is not a
    // failure of the application.
    const text = await response.text().catch(() => '');
    if (text.startsWith('{"errors"')) failures.push(text);
  });
  await page.goto(settings.webOrigin);
  await signIn(page);
  await page.getByText('City Run').click();
  await page.getByRole('heading', { name: 'City Run' }).waitFor();
}

/**
 * Selects the race from the side menu of the given section, then moves the pointer away so that
 * the menu does not cover the content.
 */
async function openRaceIn(menu: string): Promise<void> {
  await rail(menu);
  await page.getByRole('listitem').getByTitle('10K', { exact: true }).click();
  // The side menu closes when the pointer leaves it.
  await page.keyboard.press('Escape');
  await page.mouse.move(900, 60);
}

/**
 * The name typed must be the current one: after the event is renamed, the reset is confirmed with
 * "Town Run".
 */
async function confirmByName(action: string, name: string): Promise<void> {
  await button(action).click();
  await page.getByLabel('Enter event name').fill(name);
  await button('Accept').click();
}

test('shows live readings in a browser', async () => {
  const { call, event_token } = race;
  await openEventInBrowser();
  await button('Event Dashboard').click();
  await finish('1', '10:41:00');
  await page.getByRole('region', { name: 'Passings' }).getByText('Runner 1').first().waitFor();
  // One finisher out of twelve is 8.3 percent, shown as 8%.
  await expect
    .poll(() => page.getByRole('group', { name: 'Finish', exact: true }).first().innerText())
    .toContain('8%');

  await button('Finish').first().click();
  await page.getByRole('tab', { name: /^Finish/ }).waitFor();
  // Recorded only after the tab is open, so the runner must arrive as a live update and not with
  // the first load. The race and result views below follow the same pattern.
  await finish('2', '10:42:00');
  await expectShown('Runner 2');

  await openRaceIn('Races');
  await finish('3', '10:43:00');
  await expectShown(/43:00/);

  await openRaceIn('Results');
  await expectShown('Runner 3');
  await finish('4', '10:44:00');
  await expectShown(/44:00/);

  await call('PublishEvent', { event_token });
  // The rename goes through the backend client, not through the browser, whose heading must follow
  // by itself.
  await call('SaveEventConfiguration', {
    event_token,
    event_info: { name: 'Town Run', status: 'PUBLISHED' },
  });
  await page.getByRole('heading', { name: 'Town Run' }).waitFor();
  await rail('Settings');
  await Promise.all([waitForJob(), confirmByName('RESET EVENT', 'Town Run')]);
  await page.getByRole('tab', { name: 'Event Dashboard' }).click();
  await expectShown('No passings to show');
  expect(failures).toEqual([]);
});

// Works through three events: the original, a clone and a shared copy. Deletions in the browser
// must reach the desktop, including that of the event it has open.
test('updates the desktop when an event is cloned, shared or deleted in a browser', async () => {
  const desktop = application.page;
  await openEventInBrowser();
  await rail('Settings');
  const dialog = page.getByRole('dialog');
  await button('CLONE EVENT').click();
  await dialog.getByLabel(/^Name/).fill('Next Run');
  // Types the date key by key, while the plain name field is filled at once.
  await dialog.getByLabel(/^Start date/).pressSequentially('01052027');
  await Promise.all([waitForJob(), button('Clone').click()]);
  await page.getByRole('heading', { name: 'Next Run' }).waitFor();

  await rail('Settings');
  await button('SHARE EVENT').click();
  // The event is shared with the operator's own address, so the copy opens in the same account.
  await page.getByLabel('Destination user email').fill('ada@example.com');
  await page.getByLabel('Copied event name').fill('Shared Run');
  await button('Preview').click();
  await page.getByText('Shared Run (DRAFT)').waitFor();
  await button('Share Event').click();
  await page.getByRole('heading', { name: 'Shared Run' }).waitFor();
  await rail('Settings');
  await confirmByName('DELETE EVENT', 'Shared Run');

  // This event is open on the desktop.
  await page.getByText('City Run').click();
  await rail('Settings');
  await confirmByName('DELETE EVENT', 'City Run');
  // The desktop had "City Run" open, so seeing "Next Run" means it has returned to the list. Only
  // then is it meaningful to count the deleted names.
  await desktop.getByText('Next Run').waitFor();
  expect(await desktop.getByText(/City Run|Shared Run/).count()).toBe(0);

  await page.getByText('Next Run').click();
  await rail('Settings');
  await confirmByName('DELETE EVENT', 'Next Run');
  await desktop.getByText('No events found').waitFor();
  await page.getByText('No events found').waitFor();
  expect(failures).toEqual([]);
});

test('lists the reassigned chips before it imports a large chip-to-bib table', async () => {
  const { call, event_token } = race;
  const { participant_token } = (await call('GetParticipantInfo', { event_token, bib: '2' }))!;
  // Gives chip C0 to bib 2, while the first row of the table assigns it to bib 1. This is the
  // conflict that the page must list as "C0 (2 → 1)".
  await call('SaveParticipantInfo', { event_token, participant: { participant_token, chip: 'C0' } });
  await openEventInBrowser();
  await rail('Settings');
  await button('Manage table').click();
  // Runs from "C0,1" to "C1199,1200", which makes 1200 rows below the header.
  const rows = Array.from({ length: 1200 }, (_, index) => `C${index},${index + 1}`);
  const buffer = Buffer.from(['chip,bib', ...rows].join('\n'));
  await page.locator('input[type=file]').setInputFiles({ name: 'chips.csv', mimeType: 'text/csv', buffer });
  await page.getByText('"C0 (2 → 1)"').waitFor();
  // The wait for the upload request starts before the click, and it proves that the table is sent
  // as an upload.
  await Promise.all([page.waitForRequest(/\/uploads\//), button('Upload table').click()]);
  await page.getByText('Reference table updated').waitFor();
  expect(await call('GetChipBibReferenceSummary', { event_token })).toMatchObject({ rows: 1200 });
  expect(failures).toEqual([]);
});

test('opens a cloud screen only if the visitor enters its access code', async () => {
  const { call, event_token, race_token } = race;
  // Each screen has its own code, so the code of one can be tried on another. The third has a type
  // named as if from a later version and is still expected to show the runners in a table.
  const screens = [
    { screen_token: 'board', screen_type: 'last-arrivals', access_code: '1111' },
    { screen_token: 'kiosk', screen_type: 'bib-check', access_code: '2222', cloud_enabled: true },
    { screen_token: 'later', screen_type: 'of-a-later-version', access_code: '3333', pin_winner: true },
  ];
  for (const screen of screens) {
    await call('NewEventScreen', { event_token, screen: { ...screen, race_tokens: [race_token] } });
  }
  async function open(screen: string): Promise<void> {
    // The screen may not have reached the cloud yet.
    const isListed = async () => {
      // Loads the page again on each attempt, because the screen may be published between two
      // polls.
      await page.goto(`${settings.publicScreens.url}/${event_token}/screen/${screen}`);
      return page.getByRole('button', { name: /^Unlock/ }).isEnabled();
    };
    await expect.poll(isListed, SNAPSHOT_TIMEOUT).toBe(true);
  }
  async function enter(code: string): Promise<void> {
    await page.getByLabel('Access code').fill(code);
    await page.keyboard.press('Enter');
  }

  await open('board');
  // This is the code of the kiosk, which must not unlock the board.
  await enter('2222');
  await page.getByText('Invalid access code').waitFor();
  await enter('1111');
  await finish('1', '10:41:00');
  await finish('7', '10:47:00');
  await page.getByText('Runner 7').first().waitFor(SNAPSHOT_TIMEOUT);
  // No code is entered after the reload, so the unlocked state has to outlast it.
  await page.reload();
  await page.getByText('Runner 7').first().waitFor();

  await open('later');
  await enter('3333');
  await page.getByRole('cell', { name: 'Runner 7' }).waitFor();

  await open('kiosk');
  await enter('2222');
  await page.getByText('KIOSK LOCKED').waitFor({ state: 'detached' });
  await page.getByRole('textbox').fill('5');
  await page.keyboard.press('Enter');
  await page.getByText('Runner 5').first().waitFor();
  expect(failures).toEqual([]);
});
