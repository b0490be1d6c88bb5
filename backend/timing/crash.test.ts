/*
 * Checks that a backend process that dies abruptly loses nothing it had confirmed or published.
 * The same readings go to two backends: one is killed and restarted four times while readings are
 * on their way, the other runs undisturbed and supplies the expected outcome. After each restart
 * the feed is compared with what sender and subscriber saw before the kill, and whatever was not
 * confirmed is sent again in the next round. At the end both backends must have reached the same
 * decisions and results.
 */
import { execFileSync } from 'node:child_process';
import { afterEach, beforeAll, expect, test } from 'vitest';
import type { Passing } from '../../renderer/domain/generated/records';
import { TimingDatabase } from '../storage/timingDatabase';
import { startBackendProcess } from '../testing/backendProcess';
import { createTestProfile, TEST_ACCOUNT } from '../testing/testBackend';

type BackendProcess = Awaited<ReturnType<typeof startBackendProcess>>;

const EVENT = { event_token: 'E', company_api_token: TEST_ACCOUNT.company_api_token, name: 'Test' };
const PARTICIPANTS = 40;
const LEGS = [
  { checkpoint_token: 'S', checkpoint_type: 'START', lap_id: 0 },
  { checkpoint_token: 'M', checkpoint_type: 'INTERMEDIATE', lap_id: 1 },
  { checkpoint_token: 'F', checkpoint_type: 'FINISH', lap_id: 9999 },
];
/**
 * The calls of a batch run in parallel, so a kill hits calls that are still waiting. With dieAfter
 * = 3, up to five of the first eight are open at that moment.
 */
const AT_ONCE = 8;

interface Reading {
  checkpoint_token: string;
  passing: { bib: string; timestamp: string };
}

/**
 * Everyone passes all checkpoints, but every fifth participant is not read at the start. Every third participant is
 * read twice.
 */
const READINGS = LEGS.flatMap(({ checkpoint_token }, leg) =>
  [0, 5].flatMap((later) =>
    Array.from({ length: PARTICIPANTS }, (_, index): Reading[] => {
      // With later = 5 only the indexes 0, 3, 6 and so on remain. Their second reading comes 5
      // seconds after the first, well within the 60 seconds that crossings.ts uses if a checkpoint
      // has no bounce time.
      const isMissing = (leg === 0 && index % 5 === 0) || (later > 0 && index % 3 > 0);
      const time = new Date(Date.UTC(2025, 5, 1, 10, leg * 20, index + later)).toISOString();
      // Cutting off the final Z leaves a wall-clock time without a zone: index 3 at M is first
      // read at 10:20:03.000.
      const passing = { bib: String(index + 1), timestamp: time.slice(0, -1) };
      return isMissing ? [] : [{ checkpoint_token, passing }];
    }).flat(),
  ),
);

const running = new Set<BackendProcess>();
beforeAll(() => void execFileSync(process.execPath, ['scripts/build.mjs', 'programs']));
afterEach(async () => {
  for (const backend of running) await backend.stop();
  running.clear();
});

async function startWithRace(): Promise<BackendProcess> {
  const dataFolder = await createTestProfile();
  const database = new TimingDatabase(dataFolder);
  // Eight of the 40 participants have no start reading. They depend on auto_create_missing_start,
  // and the test expects them in the ranking too.
  database.createEvent(EVENT, {
    put: {
      races: [
        {
          race_token: 'R',
          timing_format: 'CLASSICAL',
          process_passings: true,
          start_timestamp: '2025-06-01T10:00:00.000',
          auto_create_missing_start: true,
          checkpoints: LEGS,
        },
      ],
      segments: [
        {
          segment_token: 'T',
          race_token: 'R',
          checkpoint_from: 'S',
          lap_from: 0,
          checkpoint_to: 'F',
          lap_to: 9999,
          race_order_segment: true,
        },
      ],
      checkpoints: LEGS.map(({ checkpoint_token }) => ({ checkpoint_token, process_passings: true })),
      participants: Array.from({ length: PARTICIPANTS }, (_, index) => ({
        participant_token: `P${index + 1}`,
        bib: String(index + 1),
        race_token: 'R',
      })),
    },
  });
  // Closed first, so that this connection is gone when the backend process opens the same folder.
  database.close();
  const backend = await startBackendProcess(dataFolder);
  running.add(backend);
  return backend;
}

/** Returns the readings that were confirmed before the backend died. */
async function send(backend: BackendProcess, readings: Reading[], dieAfter = Infinity): Promise<Reading[]> {
  const confirmed: Reading[] = [];
  for (let from = 0; from < readings.length; from += AT_ONCE) {
    const sent = readings.slice(from, from + AT_ONCE).map(async (reading) => {
      const answer = await backend.call('AddManualPassingV2', { event_token: 'E', ...reading });
      expect(answer).toBe('SUCCESS');
      confirmed.push(reading);
      // Other calls of the batch may still be confirmed around the kill, so the returned list can
      // be longer than dieAfter.
      if (confirmed.length === dieAfter) await backend.kill();
    });
    const results = await Promise.allSettled(sent);
    // After a kill, rejected calls are expected and ignored. In any other batch a rejection is a
    // real failure and is thrown.
    if (confirmed.length >= dieAfter) break;
    for (const result of results) if (result.status === 'rejected') throw result.reason;
  }
  return confirmed;
}

/** Returns a function that returns the passings published since the subscription. */
async function listen(backend: BackendProcess): Promise<() => Passing[]> {
  const [single, several] = await Promise.all([
    backend.subscribe('PassingAdded', { event_token: 'E' }),
    backend.subscribe('PassingsAdded', { event_token: 'E' }),
  ]);
  // The arrays are read only when this function is called, so passings that arrive after the
  // subscription are included. Subscribe before sending, or the first ones are missed.
  return () => [...single.received, ...several.received.flatMap(({ passings }) => passings ?? [])];
}

const feedOf = (backend: BackendProcess) => backend.call('GetPassingsFeed', { event_token: 'E' });
const nameOf = ({ bib, checkpoint_token, timestamp }: Passing) => `${bib} ${checkpoint_token} ${timestamp}`;
const readingName = ({ checkpoint_token, passing }: Reading) =>
  `${passing.bib} ${checkpoint_token} ${passing.timestamp}`;

/** Tokens are left out, because they differ between runs. */
async function outcomeOf(backend: BackendProcess) {
  const passings = await feedOf(backend);
  const decided = passings.map((passing) => [
    nameOf(passing),
    passing.status,
    passing.lap_id,
    passing.race_time_millis,
    passing.participant_status,
  ]);
  const page = { event_token: 'E', race_token: 'R', kind: 'RANKING', offset: 0, limit: 100 };
  const { items } = JSON.parse(await backend.call('GetResultsByRacePage', page)) as { items: unknown[] };
  // Sorted, because parallel calls may arrive in a different order in each run.
  return { decided: decided.map(String).sort(), results: items };
}

test('loses no confirmed reading when the backend is killed repeatedly', async () => {
  const backend = await startWithRace();
  let waiting = READINGS;
  let tokensBefore: string[] = [];
  // Since a batch is finished even after a kill, these rounds confirm at most 8 + 40 + 24 + 48 =
  // 120 of the 151 readings. So each kill happens while readings are left.
  for (const dieAfter of [3, 37, 20, 41]) {
    const published = await listen(backend);
    const confirmed = await send(backend, waiting, dieAfter);
    await backend.start();

    const passings = await feedOf(backend);
    const stored = passings.map(nameOf);
    // A reading may have been stored although its confirmation was lost. It is then sent again,
    // and must not be stored twice.
    expect(new Set(stored).size).toBe(stored.length);
    expect(stored).toEqual(expect.arrayContaining(confirmed.map(readingName)));
    // What subscribers were told must survive as well, so a passing may not be published before it
    // is stored.
    expect(stored).toEqual(expect.arrayContaining(published().map(nameOf)));
    const tokens = passings.map(({ passing_token }) => passing_token!);
    // The feed is newest first. Tokens given after a restart must therefore sort behind all
    // earlier ones.
    expect(tokens).toEqual(tokens.toSorted().reverse());
    // New passings are only put in front: the older ones keep their tokens and their order.
    expect(tokens.slice(tokens.length - tokensBefore.length)).toEqual(tokensBefore);
    tokensBefore = tokens;
    // The reader sends unconfirmed readings again.
    waiting = waiting.filter((reading) => !confirmed.includes(reading));
  }
  await send(backend, waiting);

  const calm = await startWithRace();
  await send(calm, READINGS);
  const outcome = await outcomeOf(calm);
  // Guards the comparison below, which two equally empty results would also pass.
  expect(outcome.results).toHaveLength(PARTICIPANTS);
  expect(await outcomeOf(backend)).toEqual(outcome);
});
