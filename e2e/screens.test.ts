/*
 * Tests live screens and kiosks as separate displays on the network would show them. Before each
 * test, the hooks start the application with a prepared race of 20 participants, add a segment,
 * and launch a second browser for the displays. The tests create screens through the race's
 * `call`, open them at the LAN address, unlock them, then record passings and wait for the open
 * displays to change. Passing times and the race's start time both derive from `start`, so results
 * and clocks are predictable. `openDisplay` adds page errors, failed responses and foreign
 * requests to `failures`, which most of the tests finally expect to be empty.
 */
import { networkInterfaces } from 'node:os';
import { chromium, type Browser, type Locator, type Page } from 'playwright-core';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { findBrowser } from '../main/shell/findBrowser';
import { toLocalIsoString } from '../renderer/domain/formats/dates';
import {
  hasLowResForm,
  isKioskScreenType,
  SCREEN_TYPES,
  type ScreenType,
} from '../renderer/domain/contracts/screenOptions';
import { NEW_SCREEN_FORM, newScreenInput } from '../renderer/screens/manager/screenFormModel';
import { startApplication, type RunningApplication } from './support/application';
import { settings } from '../settings/testPorts';
import { openPreparedRace, type PreparedRace } from './support/preparedRace';

/**
 * The LAN address, which real displays use. On localhost, the backend would trust the displays, and the browser would
 * give them a secure context.
 */
const lanAddress = Object.values(networkInterfaces())
  .flat()
  .find((each) => each?.family === 'IPv4' && !each.internal)?.address;
/**
 * Without an external IPv4 address there is no network path to test, so these tests are skipped
 * instead of falling back to localhost.
 */
const testOnNetwork = test.skipIf(!lanAddress);

let application: RunningApplication;
let race: PreparedRace;
let browser: Browser;
/**
 * One hour before this file was loaded, cut to a whole second. Finishes of less than 60 minutes
 * therefore lie in the past: one after 40 minutes happened about 20 minutes ago.
 */
const start = Math.floor(Date.now() / 1000) * 1000 - 3_600_000;
const failures: string[] = [];

beforeEach(async () => {
  application = await startApplication();
  race = await openPreparedRace(application, 20);
  const { call, event_token, race_token } = race;
  // Takes the first and third checkpoints of the list, and skips the one between them.
  const [from, , to] = (await call('GetCheckpointsList', { event_token })).map(
    (each) => each.checkpoint_token,
  );
  const ends = { checkpoint_from: from, lap_from: 0, checkpoint_to: to, lap_to: 9999 };
  await call('NewSegment', {
    event_token,
    segment: { name: 'Chip time', race_token, ...ends, race_order_segment: true },
  });
  browser = await chromium.launch({ executablePath: findBrowser()! });
});

afterEach(async () => {
  // The optional calls matter when `beforeEach` fails before it has set both variables. The
  // displays close before the server that they are connected to.
  await browser?.close();
  await application?.stop();
});

/**
 * Sets the start time and turns on the processing of passings. The tests call this before
 * `finish`, whose timestamps are relative to the same `start`.
 */
async function openRace(): Promise<void> {
  const { call, event_token, race_token } = race;
  const start_timestamp = toLocalIsoString(new Date(start));
  await call('SaveRace', { event_token, race_token, race: { process_passings: true, start_timestamp } });
}

async function finish(bib: string, minutes: number): Promise<void> {
  const { call, event_token } = race;
  const checkpoints = await call('GetCheckpointsList', { event_token });
  // Both passings are 100 ms late, so the offsets cancel out and the result is exact. For 40
  // minutes: 2,400,100 - 100 = 2,400,000 ms, shown as 40:00.
  for (const [name, after] of Object.entries({ Start: 100, Finish: minutes * 60_000 + 100 })) {
    const { checkpoint_token } = checkpoints.find((checkpoint) => checkpoint.name === name)!;
    const passing = { bib, timestamp: toLocalIsoString(new Date(start + after)) };
    await call('AddManualPassingV2', { event_token, checkpoint_token, passing });
  }
}

/** The display is in another time zone. Any request to another computer counts as a failure. */
async function openDisplay(url: string): Promise<Page> {
  const display = await browser.newPage({
    viewport: { width: 1280, height: 720 },
    timezoneId: 'Pacific/Chatham',
  });
  // The listeners are added before `goto`, so that they also cover the page's first requests.
  display.on('pageerror', (error) => failures.push(error.message));
  display.on('response', (response) => {
    if (response.status() >= 400) failures.push(`${response.status()} for ${response.url()}`);
  });
  display.on('request', (request) => {
    // Compares only the host name, not the port, because the screens and the backend use different
    // ports of the same address.
    if (new URL(request.url()).hostname !== lanAddress)
      failures.push(`request to another computer: ${request.url()}`);
  });
  await display.goto(url);
  return display;
}

/**
 * Submits the code but does not wait for the outcome, so that a test can also enter a wrong code.
 * Callers must wait for what they expect next.
 */
async function unlock(display: Page, code: string): Promise<void> {
  await display.getByText(/to unlock [A-Z]/).waitFor();
  await display.getByLabel('Access code').fill(code);
  await display.keyboard.press('Enter');
}

async function launch(screen: { screen_type: string; [field: string]: unknown }): Promise<Page> {
  const { call, event_token } = race;
  // The fields of `screen` come last and override the defaults. By default, the token is the
  // screen type, so a podium screen opens at `/<event>/screen/podiums`. Two screens of one type in
  // the same event need different tokens.
  const record = { screen_token: screen.screen_type, access_code: '4321', ...screen };
  // Read back from the merged record, because `screen` may have replaced either value. The address
  // and the code must match what was saved.
  const { screen_token, access_code } = record;
  await call('NewEventScreen', { event_token, screen: record });
  const display = await openDisplay(
    `http://${lanAddress}:${settings.screensPort}/${event_token}/screen/${screen_token}`,
  );
  await unlock(display, access_code);
  return display;
}

testOnNetwork(
  'opens screens with their access code, shows a finish, and removes it after a reset',
  async () => {
    const { page } = application;
    const { call, event_token, race_token } = race;
    // The menu must have finished closing, or the next click could meet it halfway.
    await page.getByRole('button', { name: 'Close menu' }).waitFor({ state: 'detached' });
    await page.getByRole('button', { name: 'Open menu' }).click();
    await page.getByRole('menuitem', { name: 'Screens & kiosks' }).click();
    const manager = page.getByRole('region', { name: 'Screens & kiosks manager' });
    await manager.getByRole('combobox', { name: 'Races' }).click();
    await page.getByRole('option', { name: '10K' }).click();
    await page.keyboard.press('Escape');
    // A double click must still create a single screen, which the length check below confirms.
    await manager.getByRole('button', { name: 'Launch new screen' }).dblclick();
    const entry = manager.getByRole('listitem');
    // The manager shows the complete address as the link's text. Its port and path are compared
    // with what a display on the LAN reaches through the event's own page.
    const link = new URL(await entry.getByRole('link').innerText());
    const code = /Access code: (\d{4})/.exec(await entry.innerText())![1]!;
    expect(await call('GetEventScreens', { event_token })).toHaveLength(1);

    const arrivals = await openDisplay(`http://${lanAddress}:${link.port}/${event_token}/`);
    await arrivals.getByRole('link', { name: 'Screen - Last arrivals - 10K' }).click();
    await arrivals.waitForURL((url) => url.pathname === link.pathname);
    // Confirms the test's own condition: over plain HTTP at a LAN address, the browser withholds
    // the features that need a secure context.
    expect(await arrivals.evaluate(() => isSecureContext)).toBe(false);
    await unlock(arrivals, '0000');
    await arrivals.getByText('Invalid access code').waitFor();
    await unlock(arrivals, code);
    await arrivals.getByText('SCREEN LOCKED').waitFor({ state: 'detached' });
    // These displays open before the race has any results. What they show later must therefore
    // arrive as an update to an open page.
    const podiums = await launch({
      screen_type: 'podiums',
      podium_types: [{ race_token, podium_type: 'overall' }],
    });
    const progress = await launch({ screen_type: 'race-progress' });
    await podiums.getByText('No podium data yet').waitFor();
    await progress.getByText('0/20').waitFor();

    await openRace();
    await finish('7', 40);
    const displays = [arrivals, podiums, progress];
    for (const display of displays) {
      await display
        .getByRole('listitem')
        .filter({ hasText: /Runner 7.*40:00/ })
        .waitFor();
    }
    // The clocks must be right although the displays are in another time zone.
    for (const display of [arrivals, podiums]) {
      // The race started one hour before the file was loaded, so the clock reads from 01:00:00 to
      // 01:09:59 as long as the test gets here within ten minutes. A time zone error would change
      // the hours or minutes.
      expect(await display.getByRole('timer').innerText()).toMatch(/^01:0\d:\d\d$/);
    }

    await call('ResetRace', { event_token, race_token });
    for (const display of displays) await display.getByText('Runner 7').waitFor({ state: 'detached' });

    // The reset removed the results but kept the participants, so deleting one lowers the total
    // from 20 to 19.
    const { participant_token } = await call('GetParticipantInfo', { event_token, bib: '8' });
    await call('DeleteParticipantsFromList', { event_token, participants_tokens: [participant_token] });
    await progress.getByText('0/19').waitFor();
    expect(failures).toEqual([]);
  },
);

/**
 * Returns the names that a viewer can really see, not those that merely exist in the page. The
 * pattern matches the complete text, so `Runner 1` and `Runner 10` stay distinct.
 */
const visibleNames = (display: Page) =>
  display.getByText(/^Runner \d+$/).evaluateAll((names) => {
    // Moves running animations to their end, so that positions are final. Endless animations are
    // left out because `finish` throws an error for them.
    for (const animation of document.getAnimations()) {
      if (animation.effect?.getComputedTiming().endTime !== Infinity) animation.finish();
    }
    const isVisible = (name: Element) => {
      // Tests two points in the middle of the name, one pixel inside its top and bottom edges. A
      // covered or half cut off name fails at one of them. Outside the window, `elementFromPoint`
      // returns null, which no element contains.
      const { left, right, top, bottom } = name.getBoundingClientRect();
      return [top + 1, bottom - 1].every((y) =>
        name.contains(document.elementFromPoint((left + right) / 2, y)),
      );
    };
    return names.filter(isVisible).map((name) => name.textContent);
  });

/** Returns one item if the headings and all rows have the same column widths. */
const columnWidths = (display: Page) =>
  display
    .locator('.low-res-row')
    .evaluateAll((rows) => [...new Set(rows.map((row) => getComputedStyle(row).gridTemplateColumns))]);

const LONG_BIB = '1020';
/**
 * A text is cut off when its content is wider than its box. The result lists the texts themselves,
 * so that a failed check names them.
 */
const cutOffTexts = (texts: Locator) =>
  texts.evaluateAll((elements) =>
    elements.filter((each) => each.scrollWidth > each.clientWidth).map((each) => each.textContent),
  );

testOnNetwork(
  'shows the expected participants on every screen, in landscape and portrait',
  { timeout: 300_000 },
  async () => {
    const { call, event_token, race_token } = race;
    await openRace();
    // Bib 1 finishes after 21 minutes and bib 20 after 40. The ranking thus follows the bib
    // numbers, and Runner 20 is the latest arrival.
    for (let bib = 1; bib <= 20; bib += 1) await finish(String(bib), 20 + bib);
    // Only the bib changes. The name stays `Runner 20`, which is why the expected names below
    // still use it.
    const { participant_token } = await call('GetParticipantInfo', { event_token, bib: '20' });
    await call('SaveParticipantInfo', { event_token, participant: { participant_token, bib: LONG_BIB } });
    const finishLine = (await call('GetCheckpointsList', { event_token })).at(-1)!.checkpoint_token;
    const chosen = {
      ...NEW_SCREEN_FORM,
      races: [race_token],
      podiums: [`${race_token}:overall`],
      checkpoints: [`${race_token}:${finishLine}`],
    };
    const [winner, newest] = ['Runner 1', 'Runner 20'];
    const podium = Array.from({ length: 10 }, (_, index) => `Runner ${index + 1}`);
    // The `Record` type requires an entry for each screen type, so a new type causes a type error
    // here until its expected names are added.
    const expected: Record<ScreenType, string[]> = {
      'last-arrivals': [winner, newest],
      podiums: podium,
      'checkpoint-info': [newest],
      'event-showcase': [winner, newest],
      'bib-check': [winner],
      'race-check': [winner],
    };
    // Each type gives one entry in normal resolution, and a second one if it has a low resolution
    // form.
    const kinds = SCREEN_TYPES.flatMap((type) =>
      [false, true]
        .filter((lowRes) => !lowRes || hasLowResForm(type))
        .map((lowRes) => ({
          name: `${type}${lowRes ? ' in low resolution' : ''}`,
          screen: { ...newScreenInput({ ...chosen, type, lowRes }, new Date()), screen_type: type as string },
          names: expected[type],
        })),
    );
    // This type is not among `SCREEN_TYPES`, so it is added by hand. The cast to `string` above
    // makes that possible.
    kinds.push({ name: 'race-progress', screen: { screen_type: 'race-progress' }, names: [winner] });

    for (const { name, screen, names } of kinds) {
      const display = await launch(screen);
      // A kiosk shows a participant after a search. Bib 1 belongs to the winner, whom the table
      // expects here.
      if (isKioskScreenType(screen.screen_type)) {
        await display.getByLabel('Bib number').fill('1');
        await display.keyboard.press('Enter');
      }
      // The page stays open while its size changes, so the layout must adapt without a reload.
      for (const [width, height] of [
        [1920, 1080],
        [1280, 720],
        [1080, 1920],
      ] as const) {
        await display.setViewportSize({ width, height });
        // Polls because the layout needs time to settle. Other names may be visible too; only the
        // expected ones are required.
        await expect
          .poll(() => visibleNames(display), { message: `${name} at ${width} by ${height}`, timeout: 15_000 })
          .toEqual(expect.arrayContaining(names));
      }
      // The column widths of all rows must agree, which leaves one distinct value. The four-digit
      // bib must also fit.
      if (screen.low_res) {
        await display.setViewportSize({ width: 128, height: 96 });
        await expect
          .poll(() => columnWidths(display), { message: `${name} on a small LED wall` })
          .toHaveLength(1);
        expect(await cutOffTexts(display.getByText(LONG_BIB)), `${name} on a small LED wall`).toEqual([]);
      }
      await display.close();
    }
    expect(failures).toEqual([]);
  },
);

testOnNetwork('finds a participant at each kiosk', async () => {
  await openRace();
  await finish('12', 45);
  const bibCheck = await launch({ screen_type: 'bib-check' });
  await bibCheck.getByText('KIOSK LOCKED').waitFor({ state: 'detached' });
  await bibCheck.getByLabel('Bib number').fill('12');
  await bibCheck.keyboard.press('Enter');
  await bibCheck.getByRole('heading', { name: 'Runner 12' }).waitFor();
  await bibCheck.getByRole('definition').filter({ hasText: '10K' }).waitFor();
  // The name must match exactly, as a search for `ES` would otherwise accept any button that
  // contains these letters.
  await bibCheck.getByRole('button', { name: 'ES', exact: true }).click();
  await bibCheck.getByRole('heading', { name: 'Consulta de bib' }).waitFor();

  const raceCheck = await launch({ screen_type: 'race-check' });
  await raceCheck.getByRole('button', { name: 'Show keyboard' }).click();
  // Types bib 12 with the keys on the screen, then starts the search and opens the presentation.
  for (const name of ['1', '2', 'Search...', 'Presentation mode']) {
    await raceCheck.getByRole('button', { name, exact: true }).click();
  }
  expect(await raceCheck.getByRole('dialog').textContent()).toMatch(/City Run.*45:00.*#1.*Runner 12/);
  expect(failures).toEqual([]);
});

testOnNetwork('shows that a display has lost the network, and reconnects automatically', async () => {
  await openRace();
  const showcase = await launch({ screen_type: 'event-showcase' });
  await showcase.getByText('Last Finishers').waitFor();
  // Each display has its own browser context, so only this one goes offline. The application
  // continues to run and records the finish below.
  await showcase.context().setOffline(true);
  await finish('3', 50);
  await showcase.getByText('Reconnecting…').waitFor();
  // Checked only once the message is visible, to show that the finish did not arrive before the
  // connection was lost.
  expect(await showcase.getByText('Runner 3').count()).toBe(0);

  await showcase.context().setOffline(false);
  await showcase.getByText('Runner 3').first().waitFor();
  expect(await showcase.getByText('Reconnecting…').count()).toBe(0);
});
