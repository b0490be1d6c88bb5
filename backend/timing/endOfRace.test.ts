import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { withWinnerWord } from '../storage/formerFlags';
import { saveReaderMemory } from '../storage/readerMemories';
import type { StoredRace } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { at, createRaceDay, runAt, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

const TEN_MINUTES = { ...LAPS, duration_limit_ms: 600_000 };
const WITH_CUTOFF = { ...TEN_MINUTES, cutoff_enforced: true };

const after = (time: string) => (time.startsWith('-') ? '09:59:00' : `10:${time.padStart(5, '0')}`);

/** For each bib, `riders` contains the times at which the rider crosses the line. */
async function raceDay(race: Partial<StoredRace>, riders: Record<string, string>) {
  const day = await createRaceDay(
    backend,
    race,
    Object.keys(riders).map((bib) => ({ bib })),
  );
  const done = async (answer: Promise<unknown>) => expect(await answer).toBe('SUCCESS');
  const ride = (bib: string, times: string) =>
    day.read(...times.split(' ').map((time) => `E${bib} G ${after(time)}`));
  const decide = (new_status: string, time: string) =>
    done(day.call('ChangePassingsStatus', { new_status, passing_tokens: [day.tokenOf(after(time))] }));
  const raceNow = async () => {
    const races = await backend.call('GetRacesList', { event_token: day.event_token });
    return races[0]!;
  };
  for (const [bib, times] of Object.entries(riders)) if (times) await ride(bib, times);
  return {
    ...day,
    done,
    ride,
    name: (bib: string) => done(day.control('SetParticipantAsWinner', { participant_token: bib })),
    clear: () => done(day.control('RemoveLapsRaceWinner')),
    setStatus: (bib: string, status: string) =>
      done(day.call('ChangeParticipantsStatus', { participants_tokens: [bib], new_status: { status } })),
    liftStatus: (bib: string) =>
      done(day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: [bib] })),
    invalidate: (time: string) => decide('INVALIDATED_BY_USER', time),
    validate: (time: string) => decide('VALIDATED_BY_USER', time),
    add: (bib: string, time: string) =>
      done(
        day.call('AddManualPassingV2', {
          checkpoint_token: 'G',
          passing: { bib, timestamp: at(after(time)) },
        }),
      ),
    remove: (time: string) =>
      done(
        day.call('DeletePassings', { participant_token: '-', passing_tokens: [day.tokenOf(after(time))] }),
      ),
    penalise: (bib: string, penalty_or_reward_time_seconds: number) =>
      done(
        day.call('SaveParticipantInfo', {
          participant: { participant_token: bib, penalty_or_reward_time_seconds },
        }),
      ),
    join: (bib: string, group_id: string | null) =>
      done(day.call('SaveParticipantInfo', { participant: { participant_token: bib, group_id } })),
    swap: (participant1_bib: string, participant2_bib: string) =>
      done(
        day.call('SwapParticipantsBibs', { swap_info: { mode: 'TIME', participant1_bib, participant2_bib } }),
      ),
    start: (start_timestamp: string) => done(day.control('SaveRace', { race: { start_timestamp } })),
    bounce: (bounce_time: number) =>
      done(day.call('SaveCheckpoint', { checkpoint_token: 'G', checkpoint: { bounce_time } })),
    /** Returns a text such as "1 with 6, 2 with 5; 1 ended it at 11:48". */
    async outcome() {
      const { checkered_by, checkered_at_ts } = await raceNow();
      const rows = (await day.results()).map((row) => row.split(' '));
      const finished = rows.filter(([, rank]) => rank !== '-');
      const order = finished.map(([bib, , , laps]) => `${bib} with ${laps!.split('+').length}`).join(', ');
      const end = checkered_by && `${checkered_by} ended it at ${checkered_at_ts!.slice(14, 19)}`;
      return `${order || 'nobody'}; ${end ?? 'goes on'}`;
    },
  };
}
type Day = Awaited<ReturnType<typeof raceDay>>;

interface Case {
  race: Partial<StoredRace>;
  riders: Record<string, string>;
  given?: (day: Day) => Promise<unknown>;
  outcome: string;
  correct: (day: Day) => Promise<unknown>;
  corrected: string;
  undo: (day: Day) => Promise<unknown>;
}

/** Rider 3 overtakes rider 2 in the last lap. */
const FIELD = {
  1: '1:58 3:56 5:54 7:52 9:50 11:48',
  2: '2:01 4:02 6:03 8:04 10:05 12:12',
  3: '2:02 4:04 6:06 8:08 10:10 12:10',
};
const ALL_WITH_SIX = '1 with 6, 3 with 6, 2 with 6; 1 ended it at 11:48';
/** Rain ends the race after seven minutes. */
const RAIN = { 1: '1:58 3:56 5:54', 2: '2:01 4:02 6:03', 3: '2:30 5:00' };

const nameFirst = (day: Day) => day.name('1');

const CASES: [string, Case][] = [
  ...[20, 120, -20].map((seconds): [string, Case] => [
    `adding ${seconds} s to the time of the winner`,
    {
      race: TEN_MINUTES,
      riders: FIELD,
      given: nameFirst,
      outcome: ALL_WITH_SIX,
      correct: (day) => day.penalise('1', seconds),
      corrected: seconds > 60 ? '3 with 6, 2 with 6, 1 with 6; 1 ended it at 11:48' : ALL_WITH_SIX,
      undo: (day) => day.penalise('1', 0),
    },
  ]),
  [
    'a bonus for a winner who crossed the line just after the time limit',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:01 4:02 6:03 8:04 10:05', 2: '2:05 4:10 6:15 8:20 10:25' },
      outcome: '1 with 5; 1 ended it at 10:05',
      correct: (day) => day.penalise('1', -10),
      corrected: '1 with 5; 1 ended it at 10:05',
      undo: (day) => day.penalise('1', 0),
    },
  ],
  [
    'a longer bounce time for a field that needs more than a minute to cross the line',
    {
      race: { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true },
      riders: {
        1: '0:05 6:10 12:20 18:30',
        2: '1:02 7:20 13:40 20:00',
        3: '1:35 8:00 14:30 21:00',
      },
      outcome: '2 with 3, 3 with 3, 1 with 3; 2 ended it at 13:40',
      correct: (day) => day.bounce(180),
      corrected: '1 with 3, 2 with 3, 3 with 3; 1 ended it at 18:30',
      undo: (day) => day.bounce(60),
    },
  ],
  [
    'naming the wrong winner of a race that was ended early',
    {
      race: TEN_MINUTES,
      riders: { ...RAIN, 3: '3:30' },
      given: (day) => day.name('3').then(() => day.name('1')),
      outcome: '1 with 3, 2 with 3, 3 with 1; 1 ended it at 05:54',
      correct: (day) => day.name('3'),
      corrected: '1 with 3, 2 with 3, 3 with 1; 3 ended it at 05:54',
      undo: nameFirst,
    },
  ],
  [
    'naming a winner who had given up',
    {
      race: { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00 6:00', 2: '2:10 4:20 6:30', 3: '2:30' },
      outcome: '1 with 3, 2 with 3; 1 ended it at 06:00',
      correct: (day) => day.name('3'),
      corrected: '1 with 3, 2 with 3, 3 with 1; 3 ended it at 06:00',
      undo: nameFirst,
    },
  ],
  [
    'adding the last crossing of the winner, which the reader missed',
    {
      race: TEN_MINUTES,
      riders: { ...FIELD, 1: '1:58 3:56 5:54 7:52 9:50' },
      given: nameFirst,
      outcome: '1 with 5, 2 with 5, 3 with 5; 1 ended it at 10:00',
      correct: (day) => day.add('1', '11:48'),
      corrected: ALL_WITH_SIX,
      undo: (day) => day.remove('11:48'),
    },
  ],
  [
    'further laps of another rider when the winner was named too early',
    {
      race: TEN_MINUTES,
      riders: { 1: '2:00 4:00', 2: '2:10 4:20' },
      given: (day) => runAt('10:04:30', () => day.name('1')),
      outcome: '1 with 2, 2 with 2; 1 ended it at 04:00',
      async correct(day) {
        await day.ride('2', '10:50');
        await day.ride('2', '6:30 8:40');
      },
      corrected: '2 with 5, 1 with 2; 1 ended it at 10:00',
      async undo(day) {
        for (const time of ['6:30', '8:40', '10:50']) await day.remove(time);
      },
    },
  ],
  [
    'naming a lapped rider as the winner after their cool-down lap',
    {
      race: { ...LAPS, duration_limit_ms: 290_000 },
      riders: { 1: '2:00 4:00 6:00', 2: '2:10 4:20', 3: '3:00' },
      async given(day) {
        await runAt('10:06:05', () => day.name('1'));
        await day.ride('2', '6:30');
        await day.ride('3', '6:10 9:00');
      },
      outcome: '1 with 3, 2 with 3, 3 with 2; 1 ended it at 06:00',
      correct: (day) => day.name('3'),
      corrected: '1 with 3, 2 with 3, 3 with 2; 3 ended it at 06:00',
      undo: nameFirst,
    },
  ],
  [
    'setting the leader to "not started"',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:00 4:00', 2: '5:10 10:20' },
      outcome: 'nobody; goes on',
      correct: (day) => day.setStatus('1', 'NOT_STARTED'),
      corrected: '2 with 2; 2 ended it at 10:20',
      undo: (day) => day.liftStatus('1'),
    },
  ],
  [
    'a new reading of a rider who was set to "not started"',
    {
      race: { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00', 2: '2:10 4:20' },
      given: (day) => day.setStatus('1', 'NOT_STARTED'),
      outcome: '2 with 2; 2 ended it at 04:20',
      correct: (day) => day.read('E1 X 10:03:00'),
      corrected: '1 with 2, 2 with 2; 1 ended it at 04:00',
      undo: (day) => day.remove('3:00'),
    },
  ],
  [
    'a new reading of a named winner who had been set to "not started"',
    {
      race: { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00', 2: '2:10 4:20' },
      given: (day) => day.setStatus('1', 'NOT_STARTED').then(() => day.name('1')),
      outcome: '2 with 2; 1 ended it at 04:00',
      correct: (day) => day.read('E1 X 10:03:00'),
      corrected: '1 with 2, 2 with 2; 1 ended it at 04:00',
      undo: (day) => day.remove('3:00'),
    },
  ],
  [
    'changing a rider from not started to DNF',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:00 4:00', 2: '5:10 10:20' },
      given: (day) => day.setStatus('1', 'NOT_STARTED'),
      outcome: '2 with 2; 2 ended it at 10:20',
      correct: (day) => day.setStatus('1', 'DNF'),
      corrected: '2 with 2; 2 ended it at 10:20',
      undo: (day) => day.setStatus('1', 'NOT_STARTED'),
    },
  ],
  [
    'a late lap which shows that nobody had won when the winner was cleared',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:30 5:00 7:30 10:02', 2: '2:20 4:20 6:20', 3: '2:00 4:00 6:00 10:01' },
      async given(day) {
        await runAt('10:10:05', () => day.clear());
        await day.ride('1', '12:30');
      },
      outcome: 'nobody; goes on',
      correct: (day) => day.add('2', '8:20'),
      corrected: '1 with 5; 1 ended it at 12:30',
      undo: (day) => day.remove('8:20'),
    },
  ],
  [
    'a late lap of a rider who was taken out of the race after its end',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:30 5:00 7:30 10:05', 2: '2:20 4:20 6:20' },
      given: (day) => day.setStatus('2', 'DNF'),
      outcome: '1 with 4; 1 ended it at 10:05',
      correct: (day) => day.ride('2', '8:20'),
      corrected: '1 with 4; 1 ended it at 10:05',
      undo: (day) => day.remove('8:20'),
    },
  ],
  [
    'the first readings of a race whose winner was already named',
    {
      race: TEN_MINUTES,
      riders: { 1: '', 2: '' },
      given: (day) => runAt('10:12:00', () => day.name('1')),
      outcome: 'nobody; 1 ended it at 12:00',
      async correct(day) {
        await day.ride('2', '4:20 8:40');
        await day.ride('2', '13:00');
      },
      corrected: '2 with 3; 1 ended it at 10:00',
      async undo(day) {
        for (const time of ['4:20', '8:40', '13:00']) await day.remove(time);
      },
    },
  ],
  [
    'a new start after a rehearsal with a winner',
    {
      race: TEN_MINUTES,
      riders: { 1: '1:58', 2: '', 3: '' },
      given: (day) => runAt('10:02:00', () => day.name('1')),
      outcome: '1 with 1; 1 ended it at 01:58',
      async correct(day) {
        await day.start(at('10:20:00'));
        await day.ride('2', '22:00 24:00');
        await day.ride('3', '22:10 24:10');
      },
      corrected: 'nobody; goes on',
      async undo(day) {
        for (const time of ['22:00', '24:00', '22:10', '24:10']) await day.remove(time);
        await day.start(at('10:00:00'));
      },
    },
  ],
  [
    'naming a winner who was behind the leader at the time limit',
    {
      race: TEN_MINUTES,
      riders: { 1: '2:00 4:00 6:00 8:00 9:59 12:05', 2: '2:01 4:01 6:01 8:01 10:02 11:58' },
      outcome: 'nobody; goes on',
      correct: (day) => day.name('2'),
      corrected: '2 with 6, 1 with 6; 2 ended it at 11:58',
      undo: (day) => day.clear(),
    },
  ],
  [
    'further laps of a race whose winner was already named',
    {
      race: TEN_MINUTES,
      riders: { 1: '1:58 3:56 5:54 7:52 9:50', 2: '2:01 4:02 6:03 8:04' },
      given: nameFirst,
      outcome: '1 with 5; 1 ended it at 09:50',
      async correct(day) {
        await day.ride('2', '10:05');
        await day.ride('1', '11:48 13:50');
        await day.ride('2', '12:06 14:10');
      },
      corrected: '1 with 6, 2 with 6; 1 ended it at 11:48',
      async undo(day) {
        for (const time of ['10:05', '11:48', '13:50', '12:06', '14:10']) await day.remove(time);
      },
    },
  ],
  [
    'naming the leader, who went home before the end, as the winner',
    {
      race: TEN_MINUTES,
      riders: {
        1: '1:30 3:00 4:30 6:00 7:30 9:00',
        2: '2:01 4:02 6:03 8:04 9:58 12:10',
        3: '2:30 5:00 7:30 10:10 12:40',
      },
      given: (day) => day.name('2'),
      outcome: '2 with 6, 3 with 5; 2 ended it at 12:10',
      correct: nameFirst,
      corrected: '1 with 6, 2 with 6, 3 with 5; 1 ended it at 12:10',
      undo: (day) => day.name('2'),
    },
  ],
  [
    'invalidating a cool-down lap of the winner',
    {
      race: TEN_MINUTES,
      riders: { ...RAIN, 1: `${RAIN[1]} 8:40` },
      given: nameFirst,
      outcome: '1 with 4; 1 ended it at 08:40',
      correct: (day) => day.invalidate('8:40'),
      corrected: '1 with 3, 2 with 3; 1 ended it at 05:54',
      undo: (day) => day.validate('8:40'),
    },
  ],
  [
    'invalidating the last lap of the winner',
    {
      race: TEN_MINUTES,
      riders: RAIN,
      given: nameFirst,
      outcome: '1 with 3, 2 with 3; 1 ended it at 05:54',
      correct: (day) => day.invalidate('5:54'),
      corrected: '1 with 2, 2 with 2, 3 with 2; 1 ended it at 03:56',
      undo: (day) => day.validate('5:54'),
    },
  ],
  [
    'swapping the times of the winner and another rider',
    {
      race: TEN_MINUTES,
      riders: FIELD,
      given: nameFirst,
      outcome: ALL_WITH_SIX,
      correct: (day) => day.swap('1', '2'),
      corrected: '2 with 6, 3 with 6, 1 with 6; 2 ended it at 11:48',
      undo: (day) => day.swap('1', '2'),
    },
  ],
  [
    'changing the group of a rider who was read before the gun',
    {
      race: { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00 6:00', 2: '-1:00 2:10 4:10' },
      outcome: '1 with 2, 2 with 2; 1 ended it at 04:00',
      correct: (day) => day.join('2', 'LATE'),
      corrected: '1 with 2, 2 with 2; 1 ended it at 04:00',
      undo: (day) => day.join('2', null),
    },
  ],
];

/** Rider 3 crosses the line between the other two riders. Then everyone rides a cool-down lap. */
const COOLED_DOWN = { 1: '2:00 4:00 6:00 8:40', 2: '2:10 4:20 6:30 8:50', 3: '3:00 6:10 9:00' };

test.each<[string, Partial<StoredRace>]>([
  ['over laps', { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true }],
  ['with a time limit', { ...LAPS, duration_limit_ms: 290_000 }],
  ['that was ended early', { ...LAPS, duration_limit_ms: 3_600_000 }],
])('does not move the flag when another winner is named: race %s', async (_, race) => {
  const day = await raceDay(race, { 1: '2:00 4:00 6:00', 2: '2:10 4:20', 3: '3:00' });
  await runAt('10:06:05', () => day.name('1'));
  for (const [bib, times] of Object.entries(COOLED_DOWN)) await day.ride(bib, times);
  expect(await day.outcome()).toBe('1 with 3, 2 with 3, 3 with 2; 1 ended it at 06:00');
  await day.setStatus('1', 'DSQ');
  await day.name('2');
  expect(await day.outcome()).toBe('2 with 3, 3 with 2; 2 ended it at 06:00');
  await day.liftStatus('1');
  expect(await day.outcome()).toBe('1 with 3, 2 with 3, 3 with 2; 2 ended it at 06:00');
});

test.each<[string, Partial<StoredRace>]>([
  ['over laps', { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true }],
  ['that is ended early', { ...LAPS, duration_limit_ms: 3_600_000 }],
])('ends the race at the correct lap even if the reader is disconnected: race %s', async (_, race) => {
  const day = await raceDay(race, { 1: '2:00 4:00', 2: '2:10 4:20', 3: '' });
  // The clock of the reader is a minute ahead.
  const heard_here_at = new Date(at('10:03:30')).getTime();
  saveReaderMemory(day.store, 'reader-G', {
    heard: [{ address: '', heard_at: at('10:04:30'), heard_here_at }],
  });
  await runAt('10:05:05', async () => {
    await day.add('3', '5:02');
    await day.name('1');
  });
  await day.setStatus('1', 'DSQ');
  await day.name('2');
  await day.ride('2', '6:30');
  await day.ride('1', '6:00');
  expect(await day.outcome()).toBe('2 with 3, 3 with 1; 2 ended it at 06:00');
  await day.liftStatus('1');
  await day.name('1');
  expect(await day.outcome()).toBe('1 with 3, 2 with 3, 3 with 1; 1 ended it at 06:00');
});

describe('the winner and the lap counts', () => {
  test.each(CASES)('are determined again after %s', async (_, { race, riders, given, ...expected }) => {
    const day = await raceDay(race, riders);
    await given?.(day);
    expect(await day.outcome()).toBe(expected.outcome);
    await expected.correct(day);
    expect(await day.outcome()).toBe(expected.corrected);
    await expected.undo(day);
    expect(await day.outcome()).toBe(expected.outcome);
  });
});

test('raises the flag one lap later if the first crossing no longer closes a lap', async () => {
  const day = await raceDay(
    { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true },
    { 1: '1:10 3:10 5:10 7:10', 2: '1:20 3:30 5:40' },
  );
  expect(await day.outcome()).toBe('1 with 3, 2 with 3; 1 ended it at 05:10');
  await day.clear();
  await day.done(day.control('SaveRace', { race: { initial_finish_crossing: true } }));
  await day.ride('2', '7:50');
  expect(await day.outcome()).toBe('1 with 3, 2 with 3; 1 ended it at 07:10');
});

const NAMED = {
  ...TEN_MINUTES,
  checkered_by: '1',
  checkered_at_ts: at('10:05:54'),
  checkered_virtual_lap: 3,
  flag_chosen_at: at('10:05:54'),
  flag_is_final: false,
};
const WRONG_WINNER = { says: 'IS_OVER', participant_token: '2', at: at('10:06:00') };

test.each<[string, object, string]>([
  ['a winner is named', NAMED, '1 with 3, 2 with 3; 1 ended it at 05:54'],
  [
    'a winner is named after the current version had stored another winner',
    { ...NAMED, winner_word: WRONG_WINNER },
    '1 with 3, 2 with 3; 1 ended it at 05:54',
  ],
  [
    'the winner is cleared',
    {
      ...WITH_CUTOFF,
      duration_limit_ms: 240_000,
      flag_ignored_until: '9999-12-31T23:59:59.999',
      cleared_winner: '1',
    },
    'nobody; goes on',
  ],
])("keeps the operator's choice from an older version: %s", async (_, race, outcome) => {
  const day = await raceDay(LAPS, RAIN);
  const stored = { ...day.store.races.get('R')!, ...race };
  day.store.save({ put: { races: [stored] }, values: { decided_by_rules: 1 } });
  await backend.restart();
  await expect.poll(() => day.outcome()).toBe(outcome);
  await day.ride('1', '8:40');
  expect(await day.outcome()).toBe(outcome);
});

test("keeps the winner from an older version even if this computer's clock is slow", () => {
  const crossed = '2999-06-01T10:05:54.000';
  const race = { ...NAMED, race_token: 'R', checkered_at_ts: crossed, flag_chosen_at: crossed };
  expect(withWinnerWord(race).winner_word?.at).toBe('2999-06-01T10:05:57.000');
});

describe('a race on the current day', () => {
  const now = wallClockMillis(wallClockNow())!;
  const since = (seconds: number) => formatWallClock(now + seconds * 1000);
  const GUN = since(-600);

  test("counts laps from before the end of the race even if the reader's clock is fast", async () => {
    const day = await raceDay({ ...LAPS, target_laps: 9, start_timestamp: GUN }, { 1: '', 2: '' });
    const cross = (bib: string, ...seconds: number[]) =>
      day.done(
        day.call('AddPassingsFromListV2', {
          passings: seconds.map((second) => ({
            chip: `E${bib}`,
            timestamp: since(second),
            device_token: 'reader-G',
          })),
        }),
      );
    const laps = async () => (await day.results()).map((row) => row.split(' ')[3]!.split('+').length);
    await cross('1', -400, -200);
    await cross('2', -390, -190, 60);
    await day.name('1');
    await day.done(day.control('FinishTTRace'));
    await cross('2', 200);
    expect(await laps()).toEqual([3, 2]);

    await day.done(day.control('SaveRace', { race: { process_passings: false } }));
    await day.done(day.control('ResetRace'));
    await day.done(day.control('SaveRace', { race: { process_passings: true, start_timestamp: GUN } }));
    await cross('1', 100, 300);
    expect(await laps()).toEqual([2]);
  });
});
