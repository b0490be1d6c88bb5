import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { at, createRaceDay, runAt, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

const THREE_LAPS = { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true };
const FOR_A_TIME = {
  ...LAPS,
  duration_limit_ms: 25 * 60_000,
  cutoff_enforced: true,
  cutoff_marks_finish: true,
};

/**
 * The minutes at which each rider closes a lap. Rider A wins, and B is second. C is a lap behind, and crosses the line
 * between them. All riders continue after their finish.
 */
const MINUTES = { A: [10, 20, 30, 42], B: [11, 22, 33, 45], C: [15, 31, 47] };
const READS = Object.entries(MINUTES)
  .flatMap(([bib, minutes]) => minutes.map((minute) => `E${bib} G 10:${minute}:00`))
  .sort((a, b) => a.slice(5).localeCompare(b.slice(5)));
const MISSED = 'EA G 10:20:00';
const WITHOUT_MISSED = READS.filter((read) => read !== MISSED);

async function raceDay(race: object, reads: string[] = []) {
  const day = await createRaceDay(backend, race, [{ bib: 'A' }, { bib: 'B' }, { bib: 'C' }]);
  const reader = day.store.devices.get('reader-G')!;
  day.store.save({ put: { devices: [{ ...reader, device_token: 'reader-SECOND' }] } });
  async function arrive(arriving: string[]) {
    for (const read of arriving) await day.read(read);
  }
  function flag() {
    const { checkered_by, checkered_at_ts, checkered_virtual_lap } = day.store.races.get('R')!;
    return checkered_by && `${checkered_by} ${checkered_at_ts!.slice(11, 16)} lap ${checkered_virtual_lap}`;
  }
  const setStatus = (bib: string, status: string) =>
    day.call('ChangeParticipantsStatus', { participants_tokens: [bib], new_status: { status } });
  const invalidate = (time: string) =>
    day.call('ChangePassingsStatus', {
      passing_tokens: [day.tokenOf(time)],
      new_status: 'INVALIDATED_BY_USER',
    });
  await arrive(reads);
  return { ...day, arrive, flag, setStatus, invalidate };
}
type Day = Awaited<ReturnType<typeof raceDay>>;

const ARRIVALS: [string, (day: Day) => Promise<unknown>][] = [
  ['in the order of time', (day) => day.arrive(READS)],
  ['in one file', (day) => day.read(...READS)],
  ['in reverse order', (day) => day.arrive(READS.toReversed())],
  ['rider by rider, with the winner last', (day) => day.arrive(READS.toSorted().reverse())],
  ['with a lap of the winner that arrives after the flag', (day) => day.arrive([...WITHOUT_MISSED, MISSED])],
  [
    'with a lap of the winner added by hand',
    async (day) => {
      await day.arrive(WITHOUT_MISSED);
      const lap = { lap_id: 2, virtual_lap: 2, lap_no: 2, closes_lap: true };
      const passing = { bib: 'A', timestamp: at('10:20:00'), checkpoint_token: 'G', ...lap };
      await day.call('SavePassing', { participant_token: 'A', passing });
    },
  ],
  [
    'with a false lap of another rider that is invalidated',
    async (day) => {
      await day.arrive(['EB G 10:05:00', 'EB G 10:27:00', ...READS]);
      await day.invalidate('10:05:00');
      await day.invalidate('10:27:00');
    },
  ],
  [
    'with the winner cleared and set by hand',
    async (day) => {
      await day.arrive([...WITHOUT_MISSED, MISSED]);
      await day.control('RemoveLapsRaceWinner');
      await day.control('SetParticipantAsWinner', { participant_token: 'A' });
    },
  ],
  [
    'with the winner set by hand before their missed lap arrives',
    async (day) => {
      await day.arrive(WITHOUT_MISSED);
      await day.control('RemoveLapsRaceWinner');
      await day.control('SetParticipantAsWinner', { participant_token: 'A' });
      await day.read(MISSED);
    },
  ],
];

describe.each([
  ['over three laps', THREE_LAPS, ['B 2 1980000 660000+660000+660000', 'C 3 1860000 900000+960000']],
  ['with a time limit', FOR_A_TIME, ['B 2 1320000 660000+660000', 'C 3 900000 900000']],
])('a race %s has the same result in whatever order the readings arrive', (_, race, others) => {
  test.each(ARRIVALS)('%s', async (_, arrive) => {
    const day = await raceDay(race);
    await arrive(day);
    expect(day.flag()).toBe('A 10:30 lap 3');
    expect(await day.results()).toEqual(['A 1 1800000 600000+600000+600000', ...others]);
  });
});

test("removes the flag when the winner's last lap is invalidated", async () => {
  const untilFlag = READS.slice(0, READS.indexOf('EA G 10:30:00') + 1);
  const day = await raceDay(THREE_LAPS, untilFlag);
  await day.invalidate('10:30:00');
  expect(day.flag()).toBeNull();

  await day.control('SetParticipantAsWinner', { participant_token: 'B' });
  await day.read('EA G 10:05:00');
  await day.invalidate('10:22:00');
  expect(day.flag()).toBe('B 10:11 lap 1');
});

test('keeps the flag of a winner who is disqualified after the finish', async () => {
  const after = await raceDay(THREE_LAPS, READS);
  await after.setStatus('A', 'DSQ');
  await after.read('EC G 10:05:00');
  expect(after.flag()).toBe('A 10:30 lap 3');

  const before = await raceDay(THREE_LAPS);
  await before.setStatus('A', 'DSQ');
  await before.arrive(READS.toReversed());
  expect(before.flag()).toBe('B 10:33 lap 3');
});

test('counts no laps beyond the target number of laps', async () => {
  const day = await raceDay(THREE_LAPS, READS);
  const passing_tokens = [day.tokenOf('10:42:00')];
  await day.call('ChangePassingsStatus', { passing_tokens, new_status: 'VALIDATED_BY_USER' });
  expect((await day.results())[0]).toBe('A 1 1800000 600000+600000+600000');
});

describe('keeps the finish of a rider who stopped at the flag, even if the flag moves later', () => {
  const reads = READS.filter((read) => !/4\d:00$/.test(read));
  const setWinner = (day: Day, participant_token: string) =>
    day.control('SetParticipantAsWinner', { participant_token });

  test.each<[string, (day: Day) => Promise<unknown>]>([
    ['because a lap of the winner is invalidated', (day) => day.invalidate('10:20:00')],
    [
      'because another winner is set by hand',
      async (day) => {
        await setWinner(day, 'A');
        await day.invalidate('10:20:00');
        await setWinner(day, 'B');
      },
    ],
  ])('%s', async (_, correct) => {
    const day = await raceDay(THREE_LAPS, reads);
    await correct(day);
    expect(day.flag()).toBe('B 10:33 lap 3');
    expect((await day.results()).map((row) => row.slice(0, 3))).toEqual(
      expect.arrayContaining([expect.stringMatching(/^A \d/), expect.stringMatching(/^C \d/)]),
    );
    await day.read('EC X 10:40:00');
    expect(day.store.participants.get('C')!.status).toBe('IN_RACE');
  });
});

test('moves the end of the race to the true reading when a false reading is invalidated', async () => {
  const reads = ['EB G 10:10:10', 'EA G 10:10:00', 'EA G 10:19:30', 'EA G 10:20:00', 'EB G 10:20:10'];
  const day = await raceDay({ ...THREE_LAPS, target_laps: 10 }, reads);
  await day.control('SetParticipantAsWinner', { participant_token: 'A' });
  await day.invalidate('10:19:30');
  expect(day.flag()).toBe('A 10:20 lap 2');
  expect(await day.results()).toEqual(['A 1 1200000 600000+600000', 'B 2 1210000 610000+600000']);
});

test('ranks the rider with the most laps first, even if another rider was named as the winner', async () => {
  const reads = ['EA G 10:06:00', 'EA G 10:12:00', 'EA G 10:18:00', 'EB G 10:11:00', 'EB G 10:22:00'];
  const day = await raceDay({ ...LAPS, duration_limit_ms: 25 * 60_000 }, reads);
  await day.control('SetParticipantAsWinner', { participant_token: 'B' });
  await day.control('FinishTTRace');
  expect(await day.results()).toEqual(['A 1 1080000 360000+360000+360000', 'B 2 1320000 660000+660000']);
});

test('corrects the flag when an event from an older version is opened', async () => {
  const day = await raceDay(THREE_LAPS, READS);
  const race = { ...day.store.races.get('R')!, checkered_by: 'B', checkered_at_ts: at('10:33:00') };
  day.store.save({ put: { races: [race] }, values: { decided_by_rules: 1 } });
  await backend.restart();
  const raceNow = () => backend.backend.database.openEvent(day.event_token)!.races.get('R')!;
  await expect.poll(() => raceNow().checkered_by).toBe('A');
});

/**
 * Three riders sprint to the line. Rider C is a lap behind. The second reader detects the riders in a different order.
 */
const SPRINT: Record<string, (day: Day) => Promise<unknown>> = {
  read: (day) => day.read('EA G 10:20:00.500', 'EB G 10:20:00.550', 'EC G 10:20:00.900'),
  'read earlier': (day) =>
    day.read('EB SECOND 10:20:00.100', 'EC SECOND 10:20:00.250', 'EA SECOND 10:20:00.300'),
  'read later': (day) =>
    day.read('EB SECOND 10:20:00.600', 'EA SECOND 10:20:00.900', 'EC SECOND 10:20:01.200'),
  ended: (day) => runAt('10:20:05', () => day.control('SetParticipantAsWinner', { participant_token: 'A' })),
  purged: (day) => day.call('PurgeLocalDevicePassings', { device_token: 'reader-SECOND' }),
};

test.each([
  'read, ended',
  'read, ended, read earlier',
  'read, ended, read earlier, purged',
  'read, ended, read later',
  'read earlier, ended, read',
  'read later, ended, read',
  'read earlier, read, ended, purged',
  'read later, read, ended, purged',
])('gives all sprinting riders a finish when the operator ends the race early: %s', async (steps) => {
  const day = await raceDay({ ...THREE_LAPS, target_laps: 10 }, ['EA G 10:10:00', 'EB G 10:10:01']);
  for (const step of steps.split(', ')) await SPRINT[step]!(day);
  expect(day.flag()).toBe('A 10:20 lap 2');
  await day.read('EA G 10:31:00', 'EB G 10:31:01');
  const finished = (await day.results()).map((row) => /^. \d /.test(row) && row[0]! + row.split('+').length);
  expect(finished.sort()).toEqual(['A2', 'B2', 'C1']);
});

test.each<[string, (day: Day) => Promise<unknown>]>([
  ['purged', (day) => day.call('PurgeLocalDevicePassings', { device_token: 'reader-SECOND' })],
  ['invalidated', (day) => day.invalidate('10:20:00')],
])("does not restore a cleared winner when the winner's reading is %s", async (_, lose) => {
  const withFalseLap = ['EA G 10:10:00', 'EA G 10:15:00', 'EA SECOND 10:20:00', 'EA G 10:20:00.350'];
  const day = await raceDay(THREE_LAPS, withFalseLap);
  expect(day.flag()).toBe('A 10:20 lap 3');
  await runAt('10:20:05', () => day.control('RemoveLapsRaceWinner'));
  await lose(day);
  expect(day.flag()).toBeNull();
  await day.invalidate('10:15:00');
  await day.arrive(['EB G 10:11:00', 'EB G 10:22:00', 'EB G 10:33:00']);
  expect(day.flag()).toBe('B 10:33 lap 3');
});

test('stores a single pause if two operators show the red flag at the same time', async () => {
  const day = await raceDay(FOR_A_TIME);
  const answers = await Promise.allSettled([
    day.control('StartRaceRedFlag'),
    day.control('StartRaceRedFlag'),
  ]);
  expect(answers.map(({ status }) => status).sort()).toEqual(['fulfilled', 'rejected']);
  expect(day.store.races.get('R')!.pauses).toHaveLength(1);
});
