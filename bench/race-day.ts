// Measures the application under full load: a fast reader, displays, automatic publication, cloud screens and a cup.
import { execFileSync } from 'node:child_process';
import { request } from 'node:http';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { settings } from '../settings/testPorts';
import { launchBrowser } from './tools/browserPage';
import { openKiosk } from './tools/kiosk';
import { startLargeEvent } from './tools/largeEvent';
import { percentile, reportMaximum } from './tools/measuring';

const RUNNERS = 30_000;
/**
 * 500 finishers per second for 55 seconds are 27,500, which leaves some of the 30,000 runners
 * without a finish.
 */
const PER_SECOND = 500;
const SECONDS = 55;
/**
 * With one request every five seconds each, 50 displays send about ten requests per second.
 */
const DISPLAYS = 50;
const POLL_MS = 5000;

/** A large marathon has nine checkpoints, for which the race dialog proposes 54 segments. */
const day = await startLargeEvent(RUNNERS, 9);
const { page, client, call, event_token, race_token, finishes } = day;
const REMOTE_CLIENT = { idToken: '' };
/**
 * The two flags end the background loops in stages. isRushOver stops the watchers of the kiosks,
 * and isOver stops the displays, the view watcher and the memory watcher.
 */
let isRushOver = false;
let isOver = false;

const SCREENS = [
  { screen_type: 'last-arrivals', visible_rows: 10 },
  {
    screen_type: 'podiums',
    podium_types: ['overall', 'gender', 'age-groups'].map((podium_type) => ({ race_token, podium_type })),
  },
  { screen_type: 'checkpoint-info', checkpoint_tokens: [{ race_token, checkpoint_token: day.finish }] },
  { screen_type: 'event-showcase' },
];
const KIOSK = { screen_type: 'race-check' };
const CODE = '4321';

/**
 * The type of a screen also becomes its token, so each type may occur only once in the list. The
 * displays, kiosks and the view watcher address the screens by these tokens.
 */
async function publishAndLaunchScreens(): Promise<void> {
  await call('PublishEvent');
  const publication_auto_update = { enabled: true, participants: true, results: true, progress: true };
  await call('SaveEventConfiguration', { event_info: { status: 'PUBLISHED', publication_auto_update } });
  for (const screen of [...SCREENS, KIOSK]) {
    const common = { screen_token: screen.screen_type, race_tokens: [race_token], access_code: CODE };
    await call('NewEventScreen', { screen: { ...common, ...screen, cloud_enabled: true } });
  }
}

/** Ignores the responses. The first two displays are kiosks. */
async function runDisplay(index: number): Promise<void> {
  const screen_token = (index < 2 ? KIOSK : SCREENS[index % SCREENS.length]!).screen_type;
  // Prepared once and sent again in every round, which keeps the load of this process low.
  const { url, init } = client.requestOf('GetScreenView', { event_token, screen_token }, REMOTE_CLIENT);
  // Spreads the displays over the polling period. As 7 and 50 have no common factor, each display
  // gets its own slot of 100 ms: display 1 starts after 700 ms, display 8 after 600 ms.
  await pause((((index * 7) % DISPLAYS) / DISPLAYS) * POLL_MS);
  while (!isOver) {
    const answered = new Promise((resolve, reject) => {
      // Opens a new connection for each request. The server could close a reused connection just as the request is
      // sent.
      request(url, { ...init, agent: false }, (answer) => {
        if (answer.statusCode !== 200)
          reject(new Error(`A display received the status ${answer.statusCode}.`));
        // The body must be consumed even though nobody reads it, because 'end' is not emitted
        // otherwise.
        answer.on('end', resolve).resume();
      })
        .on('error', reject)
        .end(init.body);
    });
    // The next request waits for both the answer and the interval, so a display never has two
    // requests open and a slow answer delays its next one.
    await Promise.all([answered, pause(POLL_MS)]);
  }
}

/** Returns the longest time that a finisher took to appear in the view of the last arrivals. */
async function watchView(): Promise<number> {
  let longest = 0;
  for (; !isOver; await pause(200)) {
    const view = await client.call(
      'GetScreenView',
      { event_token, screen_token: 'last-arrivals' },
      REMOTE_CLIENT,
    );
    // Looks up when each bib in the text of the view was read. A bib without a recorded finish
    // counts as 0 and cannot become the newest.
    const shown = [...view.matchAll(/"bib":"(\d+)"/g)].map(([, bib]) => finishes.get(bib!) ?? 0);
    // Readings that arrive within a few milliseconds of each other have no fixed order.
    const newest = Math.max(0, ...shown) + 5;
    // The map keeps the order of insertion, so this is the earliest recorded finisher who is newer
    // than everything on the screen. If the newest one shown was read at 10,000 and the next at
    // 10,300, a check at 10,900 gives a delay of 600 ms.
    const firstMissing = [...finishes.values()].find((readAt) => readAt > newest);
    if (firstMissing) longest = Math.max(longest, performance.now() - firstMissing);
  }
  return longest;
}

/** Returns a function that reports how long each reading took to reach a subscriber. */
async function watchSubscriber(): Promise<() => number[]> {
  // Readings can arrive singly or in batches, so both subscriptions are needed to see them all.
  const single = await client.subscribe('PassingAdded', { event_token });
  const several = await client.subscribe('PassingsAdded', { event_token });
  const arrivals = new Map<unknown, number>();
  // Empties both queues every 2 ms, which is also the precision of the arrival times. The timer is
  // unreferenced, so it does not keep the process running.
  setInterval(() => {
    const passings = [
      ...single.received.splice(0),
      ...several.received.splice(0).flatMap((each) => each.passings ?? []),
    ];
    // Only the first arrival of a bib counts.
    for (const { bib } of passings) if (!arrivals.has(bib)) arrivals.set(bib, performance.now());
  }, 2).unref();
  // Evaluated when called, so it includes everything received until then. A reading that has not
  // arrived gives Infinity, which the report of lost readings counts.
  return () => [...finishes].map(([bib, readAt]) => (arrivals.get(bib) ?? Infinity) - readAt);
}

/** `allowed` is the number of seconds after which a result must appear in the kiosk. */
async function openKiosks() {
  const browser = await launchBrowser();
  const path = `/${event_token}/screen/${KIOSK.screen_type}`;
  const open = (origin: string) => openKiosk(browser, origin + path, CODE, '1');
  const local = await open(`http://localhost:${settings.screensPort}`);
  reportMaximum('seconds until the local kiosk finds its first bib', local.opened, 5);
  const cloud = await open(settings.publicScreens.url);
  const kiosks = [
    { name: 'the local kiosk', allowed: 10, ...local },
    { name: 'the cloud kiosk', allowed: 30, ...cloud },
  ];
  return { kiosks, close: () => browser.close() };
}
type Kiosk = Awaited<ReturnType<typeof openKiosks>>['kiosks'][number];

/** Returns the longest time that a finisher had to wait for their result. */
async function watchKiosk({ secondsUntil }: Kiosk): Promise<number> {
  let longest = 0;
  while (!isRushOver) {
    // Takes the latest finisher each time. Those who finish while the kiosk is still being checked
    // are skipped, so this is a sample and not a check of every finisher.
    const [bib, readAt] = [...finishes].at(-1) ?? [];
    if (!bib || !readAt) await pause(100);
    else longest = Math.max(longest, await secondsUntil(bib, (result) => /\d:\d\d/.test(result), readAt));
  }
  return longest;
}

async function disqualify(kiosks: Kiosk[]): Promise<void> {
  // The first recorded finisher, whose result has had the longest time to appear.
  const [bib = ''] = [...finishes.keys()];
  const participant = await call('GetParticipantInfo', { bib });
  // Taken before the request, so the time includes the change itself. Both kiosks are measured
  // from this moment, although they are checked in turn.
  const begin = performance.now();
  await call('ChangeParticipantsStatus', {
    participants_tokens: [participant.participant_token],
    new_status: { status: 'DSQ' },
  });
  for (const { name, allowed, secondsUntil } of kiosks) {
    reportMaximum(
      `seconds until ${name} shows a correction`,
      await secondsUntil(bib, (text) => text === 'Dsq', begin),
      allowed,
    );
  }
}

async function watchMemory(): Promise<number> {
  const program = join(process.cwd(), 'dist/programs/backend.js');
  let largest = 0;
  for (; !isOver; await pause(1000)) {
    // The option -ww prevents ps from cutting off long commands, which would hide the path of the
    // program. The size comes first in each line, in kilobytes, so parseInt reads it and the
    // division gives megabytes.
    const processes = execFileSync('ps', ['-Aww', '-o', 'rss=,command='], { encoding: 'utf8' }).split('\n');
    largest = Math.max(largest, parseInt(processes.find((line) => line.includes(program)) ?? '') / 1024);
  }
  return largest;
}

try {
  await publishAndLaunchScreens();
  await day.open();
  await page.getByRole('button', { name: 'Team Cups' }).click();
  await page.getByText('Clubs', { exact: true }).click();
  await page.keyboard.press('Escape');
  // Subscribes before the first finish is sent, since an earlier reading would count as lost.
  const delays = await watchSubscriber();
  const displays = Array.from({ length: DISPLAYS }, (_, index) => runDisplay(index));
  // Every display starts within the first period, so after two periods all of them are polling
  // when the kiosks open.
  await pause(2 * POLL_MS);
  const { kiosks, close } = await openKiosks();

  // Started now but awaited only after isOver is set, because these loops do not end by
  // themselves.
  const watching = Promise.all([watchView(), watchMemory(), ...displays]);
  const kioskDelays = Promise.all(kiosks.map(watchKiosk));
  await day.sendFinishes(PER_SECOND, SECONDS);
  // Gives the last readings time to pass through before the rush is declared over.
  await pause(4000);
  const { results } = await call('GetAutoPublicationStatus');
  // Must be set before the next line, which would otherwise wait forever.
  isRushOver = true;
  const delaysOfKiosks = await kioskDelays;
  // Starts only after the watchers have finished, because it uses the same kiosk pages.
  await disqualify(kiosks);
  isOver = true;
  const [viewDelay, memory] = await watching;
  for (const [index, delay] of delaysOfKiosks.entries()) {
    const { name, allowed } = kiosks[index]!;
    reportMaximum(`seconds until ${name} shows a finish`, delay, allowed);
  }
  await close();

  reportMaximum(
    'milliseconds until 95 % of the readings reach a subscriber',
    percentile(delays(), 0.95),
    100,
  );
  reportMaximum(
    'readings that never reached a subscriber',
    delays().filter((delay) => delay === Infinity).length,
    0,
  );
  reportMaximum('seconds until a screen can show a finish', viewDelay / 1000, 3);
  reportMaximum('peak memory of the backend (MB)', memory, 1200);
  if (!results?.auto_publish_count) throw new Error('No results were published during the benchmark.');
} finally {
  // Repeated for the case of an error, so the loops stop polling before the event is shut down.
  isOver = true;
  await day.stop();
}
