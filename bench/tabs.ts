// Measures how fast each kind of tab opens in the real application, and how well it keeps up with live readings. The event
// has 20,000 participants and 100,000 passings.
import { setTimeout as pause } from 'node:timers/promises';
import { formatWallClock } from '../renderer/domain/formats/wallClock';
import { chipOf } from './dashboard-page/raceDay';
import { participantsOf, startLargeEvent } from './tools/largeEvent';
import { reportResult, median, reportMaximum, scriptShareDuring } from './tools/measuring';
import { now } from './tools/runningRace';

const RUNNERS = 20_000;
/**
 * The riders follow the runners in the numbering, so they wear bibs 20,001 to 20,200.
 */
const RIDERS = 200;
/**
 * The first command-line argument sets the rounds. At least one is needed, or there would be no
 * times and no memory figures to report.
 */
const ROUNDS = Number(process.argv[2] ?? 10);
/**
 * With `LIVE_SECONDS` this makes 400 finishes for each tab. The 18 tabs use 7,200, and with the
 * 10,000 sent before the page opens they stay below the 20,000 runners. `sendFinishes` throws when
 * too few are left.
 */
const PER_SECOND = 50;
const LIVE_SECONDS = 8;
/** From the first live reading until the tab shows something new. */
const MAX_UPDATE_MS = 15_000;

const day = await startLargeEvent(RUNNERS, 5);
const { page, call } = day;

/**
 * Returns a step to run later instead of clicking at once. It takes the last match in the side
 * panel, whereas `row` takes the first.
 */
const press = (name: string | RegExp) => () =>
  page.locator('aside').getByRole('button', { name, exact: true }).last().click();
const rail = (name: string) => () =>
  page.getByRole('navigation').getByRole('button', { name, exact: true }).click();
const row = (name: string) => () => page.locator('aside').getByText(name, { exact: true }).first().click();
/**
 * Row indexes count from 0, so a grid is usable only once its fourth row has cells. A list with
 * fewer rows would never qualify.
 */
const GRID = '.ag-row[row-index="3"] .ag-cell';

/** For each tab: its name, an element that exists once the tab is usable, and the steps that open the tab. */
const TABS: [name: string, usable: string, ...steps: (() => Promise<unknown>)[]][] = [
  ['all participants', GRID, rail('Participants'), press(/^All/)],
  ['participants of a race', GRID, rail('Participants'), row('Marathon')],
  ['participant', GRID, rail('Participants'), press(/^All/), openFirstParticipant, press('Open in new tab')],
  ['welcome guide', 'button', () => page.getByRole('tab', { name: 'Welcome Guide' }).click()],
  ['event dashboard', GRID, rail('Event Dashboard')],
  ['race dashboard', GRID, rail('Races'), row('Marathon')],
  ['laps dashboard', GRID, rail('Races'), row('Criterium')],
  ['results', GRID, rail('Results'), row('Marathon')],
  ['checkpoint', GRID, rail('Checkpoints'), row('Finish')],
  ['checkpoint in a race', GRID, rail('Checkpoints'), press('Races: Finish'), press(/Marathon/)],
  ['segment', GRID, rail('Segments'), press('Segments: Marathon'), row('chip-time')],
  ['time visualization', '[role="img"] path', rail('Segments'), row('Marathon')],
  ['course designer', '.leaflet-container', rail('Races'), press(/^Course Designer/)],
  ['team cup', GRID, rail('Team Cups'), row('Clubs')],
  ['groups', '.ag-header-cell', rail('Groups'), press(/^Groups \d/)],
  ['age groups', '.ag-header-cell', rail('Groups'), press(/^Age groups \d/)],
  ['devices', 'button', rail('Devices')],
  ['settings', 'input', rail('Settings')],
];

/** New readings do not change these tabs. */
const UNCHANGED_BY_READINGS = [
  'welcome guide',
  'course designer',
  'groups',
  'age groups',
  'devices',
  'settings',
];

/**
 * Holds the bib of the participant whose tab was opened last, so that `sendLiveReadings` can
 * change exactly that tab.
 */
let openedBib = '1';

async function openFirstParticipant(): Promise<void> {
  await page.keyboard.press('Escape');
  // Reads the bib from the same row that the next line opens with a double click.
  openedBib = await page.locator('.ag-row[row-index="3"] [col-id="bib"]').innerText();
  await page.locator(GRID).nth(2).dblclick();
}

async function addLapsRace(): Promise<void> {
  await call('NewCheckpoint', { checkpoint: { name: 'Gate', bounce_time: 1 } });
  // The token is looked up by name after the checkpoint is created, as it is for the race below,
  // so both names must be unique in the event.
  const { checkpoint_token } = (await call('GetCheckpointsList')).find(({ name }) => name === 'Gate')!;
  const checkpoints = [
    { checkpoint_token, checkpoint_type: 'LAP_GATE', lap_id: 1, sector_seq: 1, closes_lap: true },
  ];
  await call('NewRace', {
    race: { name: 'Criterium', timing_format: 'TIME_TRIAL', target_laps: 20, checkpoints },
  });
  const { race_token } = (await call('GetRacesList')).find(({ name }) => name === 'Criterium')!;
  await call('NewParticipantsFromList', {
    race_token,
    participants: participantsOf(RIDERS, RUNNERS),
    clean: false,
  });
  // Processing is switched on once the riders are entered and before their first readings arrive.
  await call('SaveRace', {
    race_token,
    race: { process_passings: true, start_timestamp: formatWallClock(day.gun) },
  });
  for (let rider = 0; rider < RIDERS; rider += 1) {
    const reading = {
      chip: chipOf(RUNNERS + rider),
      timestamp: formatWallClock(day.gun + 300_000 + rider * 100),
    };
    await call('AddPassingExt', { passing: { event_token: day.event_token, checkpoint_token, ...reading } });
  }
}

/** In milliseconds from the last click. */
async function openTab([, usable, ...steps]: (typeof TABS)[number]): Promise<number> {
  // Listening in the capture phase records a click even if a handler further down stops it. The
  // event's time stamp and `performance.now()` share one clock, so they can be subtracted.
  await page.evaluate(() =>
    addEventListener('click', ({ timeStamp }) => (document.body.dataset.clickedAt = String(timeStamp)), true),
  );
  // Each click overwrites the recorded time, so only the last step counts. With clicks at 1,000
  // and 1,400 ms and a usable tab at 1,650 ms, the result is 250.
  for (const step of steps) await step();
  // Polls inside the page, so the time of a round trip to this process is not added. A missing
  // element gives null, which keeps the wait going.
  const time = await page.waitForFunction(
    (selector) =>
      document.querySelector(selector) && performance.now() - Number(document.body.dataset.clickedAt),
    `[id^="tab-panel-"]:not([hidden]) ${usable}`,
  );
  await page.keyboard.press('Escape');
  await page.mouse.move(900, 30);
  return Number(await time.jsonValue());
}

/** Keeps the tab of the welcome guide, which only opens together with the event. */
async function closeTabs(): Promise<void> {
  const tabs = page.locator('[aria-controls^="tab-panel-"]').filter({ hasNotText: 'Welcome Guide' });
  // Counts again after each deletion, because the locator always reflects the tabs that are left.
  while ((await tabs.count()) > 0) await tabs.last().press('Delete');
}

/**
 * Grows by two with each call of `sendLiveReadings`, which gives each manual finish a time one
 * second better than the one before.
 */
let leaders = 0;

/** Changes the first rows of every list and the points of every team. */
async function sendLiveReadings(): Promise<void> {
  const timestamp = formatWallClock(now());
  const gate = (await call('GetCheckpointsList')).find(({ name }) => name === 'Gate')!.checkpoint_token!;
  for (let rider = 0; rider < 10; rider += 1) {
    const passing = { event_token: day.event_token, checkpoint_token: gate, timestamp };
    await call('AddPassingExt', { passing: { ...passing, chip: chipOf(RUNNERS + rider) } });
  }
  // The list is built before the counter changes, so the second bib is 20,000 in the first call
  // and 19,998 in the next.
  for (const bib of [openedBib, String(RUNNERS - leaders)]) {
    leaders += 1;
    // The first time is 4,499 s after the gun. That is later than the last stored split, at about
    // 3,881 s, and earlier than the finishes from the reader, which arrive at least 90 minutes
    // after the gun.
    const passing = { bib, timestamp: formatWallClock(day.gun + 4_500_000 - leaders * 1000) };
    await call('AddManualPassingV2', { checkpoint_token: day.finish, passing });
  }
  await day.sendFinishes(PER_SECOND, LIVE_SECONDS);
}

/** Omits the clocks above the grids, because they change all the time. */
const tabContent = () =>
  page.evaluate(() =>
    Array.from(document.querySelectorAll('[id^="tab-panel-"]:not([hidden]) :not(:has(*))'))
      .filter((leaf) => leaf.closest('.ag-row') || !/^\d+:\d\d:\d\d$/.test(leaf.textContent.trim()))
      .map((leaf) => leaf.textContent + (leaf.getAttribute('d') ?? ''))
      .join('\n'),
  );

/** Waits until the open tab no longer changes. */
async function settledContent(): Promise<string> {
  const end = performance.now() + 60_000;
  let shown = await tabContent();
  while (performance.now() < end) {
    await pause(3000);
    const next = await tabContent();
    // Two equal snapshots three seconds apart count as settled. After a minute without such a pair
    // the run fails, because later changes could not be credited to new readings.
    if (next === shown) return shown;
    shown = next;
  }
  throw new Error('The tab keeps changing without new readings.');
}

async function usedMegabytes(): Promise<number> {
  await pause(3000);
  const session = await page.context().newCDPSession(page);
  // Garbage is collected before measuring, so that the figure covers what is still referenced and
  // not what merely awaits collection.
  for (let times = 0; times < 3; times += 1) await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize / 2 ** 20;
}

try {
  await addLapsRace();
  // Half of the runners finish before the page opens, so the tabs start with full results.
  await day.sendFinishes(1000, 10);
  await day.open();
  await closeTabs();

  const times = new Map(TABS.map((tab) => [tab, [] as number[]]));
  const held = [];
  for (let round = 0; round < ROUNDS; round += 1) {
    // Tabs stay open until the round ends, so later ones open beside all the earlier ones.
    for (const tab of TABS) times.get(tab)!.push(await openTab(tab));
    await closeTabs();
    // Only the first and the last round are measured, both with the tabs closed. The first already
    // includes what the application loads once and keeps, so growth beyond 20 percent points to
    // memory held by closed tabs.
    if (round === 0 || round === ROUNDS - 1) held.push(await usedMegabytes());
  }
  // The limit is relative to the computer's speed: if the list of all participants takes 300 ms,
  // each tab may take 600 ms.
  const allowed = 2 * median(times.get(TABS[0]!)!);
  for (const [[name], each] of times)
    reportMaximum(`${name}: milliseconds until usable`, median(each), allowed);
  reportMaximum(`memory after ${ROUNDS} rounds (MB)`, held.at(-1)!, held[0]! * 1.2);

  for (const tab of TABS) {
    const [name] = tab;
    await openTab(tab);
    const before = await settledContent();
    const begin = performance.now();
    reportMaximum(
      `${name}: share of time in scripts`,
      await scriptShareDuring(page, sendLiveReadings),
      1 / 3,
    );
    if (!UNCHANGED_BY_READINGS.includes(name)) {
      // Waits only for the rest of the 15 seconds. If sending took 8.2 s, 6.8 s remain.
      await pause(begin + MAX_UPDATE_MS - performance.now());
      const isNew = (await tabContent()) !== before;
      reportResult(`${name}: shows new readings`, isNew ? 'yes' : 'no', isNew, 'within 15 s');
    }
    await closeTabs();
  }
} finally {
  await day.stop();
}
