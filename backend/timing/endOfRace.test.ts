import { afterAll, beforeAll, describe, expect, test } from 'vitest';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { withWinnerWord } from '../storage/formerFlags';
import { remember } from '../storage/readerMemories';
import type { StoredRace } from '../storage/records';
import { wallClockNow } from '../storage/wallClockNow';
import { at, createRaceDay, doAt, LAPS } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

const TEN_MINUTES = { ...LAPS, duration_limit_ms: 600_000 };
const WITH_CUTOFF = { ...TEN_MINUTES, cutoff_enforced: true };

/** "1:58" after the gun. */
const after = (time: string) => (time.startsWith('-') ? '09:59:00' : `10:${time.padStart(5, '0')}`);

/** Each rider with the times at which he crosses the line. */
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
    pardon: (bib: string) =>
      done(day.call('ResetParticipantsStatusBasedOnPassings', { participants_tokens: [bib] })),
    takeAway: (time: string) => decide('INVALIDATED_BY_USER', time),
    giveBack: (time: string) => decide('VALIDATED_BY_USER', time),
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
    /** "1 with 6, 2 with 5; 1 ended it at 11:48": those who have finished in their order, with their laps. */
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
  /** What the operator did before. */
  given?: (day: Day) => Promise<unknown>;
  outcome: string;
  correct: (day: Day) => Promise<unknown>;
  corrected: string;
  takeBack: (day: Day) => Promise<unknown>;
}

/** The third passes the second in the last lap. */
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
    `${seconds} s are added to the winner's time`,
    {
      race: TEN_MINUTES,
      riders: FIELD,
      given: nameFirst,
      outcome: ALL_WITH_SIX,
      correct: (day) => day.penalise('1', seconds),
      corrected: seconds > 60 ? '3 with 6, 2 with 6, 1 with 6; 1 ended it at 11:48' : ALL_WITH_SIX,
      takeBack: (day) => day.penalise('1', 0),
    },
  ]),
  [
    'a bonus where he crossed the line just after the time',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:01 4:02 6:03 8:04 10:05', 2: '2:05 4:10 6:15 8:20 10:25' },
      outcome: '1 with 5; 1 ended it at 10:05',
      correct: (day) => day.penalise('1', -10),
      corrected: '1 with 5; 1 ended it at 10:05',
      takeBack: (day) => day.penalise('1', 0),
    },
  ],
  [
    'the bounce time of a field that needs longer than a minute to cross the line',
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
      takeBack: (day) => day.bounce(60),
    },
  ],
  [
    'the wrong winner of a race that was ended early',
    {
      race: TEN_MINUTES,
      riders: { ...RAIN, 3: '3:30' },
      given: (day) => day.name('3').then(() => day.name('1')),
      outcome: '1 with 3, 2 with 3, 3 with 1; 1 ended it at 05:54',
      correct: (day) => day.name('3'),
      corrected: '1 with 3, 2 with 3, 3 with 1; 3 ended it at 05:54',
      takeBack: nameFirst,
    },
  ],
  [
    'the winner, in place of whom one is named who had given up',
    {
      race: { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00 6:00', 2: '2:10 4:20 6:30', 3: '2:30' },
      outcome: '1 with 3, 2 with 3; 1 ended it at 06:00',
      correct: (day) => day.name('3'),
      corrected: '1 with 3, 2 with 3, 3 with 1; 3 ended it at 06:00',
      takeBack: nameFirst,
    },
  ],
  [
    "the winner's last crossing, which the reader missed",
    {
      race: TEN_MINUTES,
      riders: { ...FIELD, 1: '1:58 3:56 5:54 7:52 9:50' },
      given: nameFirst,
      outcome: '1 with 5, 2 with 5, 3 with 5; 1 ended it at 10:00',
      correct: (day) => day.add('1', '11:48'),
      corrected: ALL_WITH_SIX,
      takeBack: (day) => day.remove('11:48'),
    },
  ],
  [
    'a winner who was named too early, while the others rode on',
    {
      race: TEN_MINUTES,
      riders: { 1: '2:00 4:00', 2: '2:10 4:20' },
      given: (day) => doAt('10:04:30', () => day.name('1')),
      outcome: '1 with 2, 2 with 2; 1 ended it at 04:00',
      async correct(day) {
        await day.ride('2', '10:50');
        await day.ride('2', '6:30 8:40');
      },
      corrected: '2 with 5, 1 with 2; 1 ended it at 10:00',
      async takeBack(day) {
        for (const time of ['6:30', '8:40', '10:50']) await day.remove(time);
      },
    },
  ],
  [
    'the winner, in place of whom one is named who was lapped and has cooled down',
    {
      race: { ...LAPS, duration_limit_ms: 290_000 },
      riders: { 1: '2:00 4:00 6:00', 2: '2:10 4:20', 3: '3:00' },
      async given(day) {
        await doAt('10:06:05', () => day.name('1'));
        await day.ride('2', '6:30');
        await day.ride('3', '6:10 9:00');
      },
      outcome: '1 with 3, 2 with 3, 3 with 2; 1 ended it at 06:00',
      correct: (day) => day.name('3'),
      corrected: '1 with 3, 2 with 3, 3 with 2; 3 ended it at 06:00',
      takeBack: nameFirst,
    },
  ],
  [
    'laps of somebody who never came, which had kept the flag down',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:00 4:00', 2: '5:10 10:20' },
      outcome: 'nobody; goes on',
      correct: (day) => day.setStatus('1', 'NOT_STARTED'),
      corrected: '2 with 2; 2 ended it at 10:20',
      takeBack: (day) => day.pardon('1'),
    },
  ],
  [
    'a lap of somebody who was set to not started, and is on his way',
    {
      race: { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00', 2: '2:10 4:20' },
      given: (day) => day.setStatus('1', 'NOT_STARTED'),
      outcome: '2 with 2; 2 ended it at 04:20',
      correct: (day) => day.read('E1 X 10:03:00'),
      corrected: '1 with 2, 2 with 2; 1 ended it at 04:00',
      takeBack: (day) => day.remove('3:00'),
    },
  ],
  [
    'the start of a winner who was set to not started before he was named',
    {
      race: { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00', 2: '2:10 4:20' },
      given: (day) => day.setStatus('1', 'NOT_STARTED').then(() => day.name('1')),
      outcome: '2 with 2; 1 ended it at 04:00',
      correct: (day) => day.read('E1 X 10:03:00'),
      corrected: '1 with 2, 2 with 2; 1 ended it at 04:00',
      takeBack: (day) => day.remove('3:00'),
    },
  ],
  [
    'the status of somebody who never came',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:00 4:00', 2: '5:10 10:20' },
      given: (day) => day.setStatus('1', 'NOT_STARTED'),
      outcome: '2 with 2; 2 ended it at 10:20',
      correct: (day) => day.setStatus('1', 'DNF'),
      corrected: '2 with 2; 2 ended it at 10:20',
      takeBack: (day) => day.setStatus('1', 'NOT_STARTED'),
    },
  ],
  [
    'a lap which shows that nobody had won when the flag was cleared',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:30 5:00 7:30 10:02', 2: '2:20 4:20 6:20', 3: '2:00 4:00 6:00 10:01' },
      async given(day) {
        await doAt('10:10:05', () => day.clear());
        await day.ride('1', '12:30');
      },
      outcome: 'nobody; goes on',
      correct: (day) => day.add('2', '8:20'),
      corrected: '1 with 5; 1 ended it at 12:30',
      takeBack: (day) => day.remove('8:20'),
    },
  ],
  [
    'a late lap of somebody who was taken out of the race when it was over',
    {
      race: WITH_CUTOFF,
      riders: { 1: '2:30 5:00 7:30 10:05', 2: '2:20 4:20 6:20' },
      given: (day) => day.setStatus('2', 'DNF'),
      outcome: '1 with 4; 1 ended it at 10:05',
      correct: (day) => day.ride('2', '8:20'),
      corrected: '1 with 4; 1 ended it at 10:05',
      takeBack: (day) => day.remove('8:20'),
    },
  ],
  [
    'a winner who was named before anything was read, while the others rode on',
    {
      race: TEN_MINUTES,
      riders: { 1: '', 2: '' },
      given: (day) => doAt('10:12:00', () => day.name('1')),
      outcome: 'nobody; 1 ended it at 12:00',
      async correct(day) {
        await day.ride('2', '4:20 8:40');
        await day.ride('2', '13:00');
      },
      corrected: '2 with 3; 1 ended it at 10:00',
      async takeBack(day) {
        for (const time of ['4:20', '8:40', '13:00']) await day.remove(time);
      },
    },
  ],
  [
    'the start after a rehearsal with a winner',
    {
      race: TEN_MINUTES,
      riders: { 1: '1:58', 2: '', 3: '' },
      given: (day) => doAt('10:02:00', () => day.name('1')),
      outcome: '1 with 1; 1 ended it at 01:58',
      async correct(day) {
        await day.start(at('10:20:00'));
        await day.ride('2', '22:00 24:00');
        await day.ride('3', '22:10 24:10');
      },
      corrected: 'nobody; goes on',
      async takeBack(day) {
        for (const time of ['22:00', '24:00', '22:10', '24:10']) await day.remove(time);
        await day.start(at('10:00:00'));
      },
    },
  ],
  [
    'a winner who was behind the leader when the time was over',
    {
      race: TEN_MINUTES,
      riders: { 1: '2:00 4:00 6:00 8:00 9:59 12:05', 2: '2:01 4:01 6:01 8:01 10:02 11:58' },
      outcome: 'nobody; goes on',
      correct: (day) => day.name('2'),
      corrected: '2 with 6, 1 with 6; 2 ended it at 11:58',
      takeBack: (day) => day.clear(),
    },
  ],
  [
    'laps that are ridden after the winner was named',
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
      async takeBack(day) {
        for (const time of ['10:05', '11:48', '13:50', '12:06', '14:10']) await day.remove(time);
      },
    },
  ],
  [
    'a leader who went home before the end',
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
      takeBack: (day) => day.name('2'),
    },
  ],
  [
    'a lap that the winner of a race in the rain rode to cool down',
    {
      race: TEN_MINUTES,
      riders: { ...RAIN, 1: `${RAIN[1]} 8:40` },
      given: nameFirst,
      outcome: '1 with 4; 1 ended it at 08:40',
      correct: (day) => day.takeAway('8:40'),
      corrected: '1 with 3, 2 with 3; 1 ended it at 05:54',
      takeBack: (day) => day.giveBack('8:40'),
    },
  ],
  [
    'the last lap of the winner of a race in the rain',
    {
      race: TEN_MINUTES,
      riders: RAIN,
      given: nameFirst,
      outcome: '1 with 3, 2 with 3; 1 ended it at 05:54',
      correct: (day) => day.takeAway('5:54'),
      corrected: '1 with 2, 2 with 2, 3 with 2; 1 ended it at 03:56',
      takeBack: (day) => day.giveBack('5:54'),
    },
  ],
  [
    'the times of the winner and another swapped',
    {
      race: TEN_MINUTES,
      riders: FIELD,
      given: nameFirst,
      outcome: ALL_WITH_SIX,
      correct: (day) => day.swap('1', '2'),
      corrected: '2 with 6, 3 with 6, 1 with 6; 2 ended it at 11:48',
      takeBack: (day) => day.swap('1', '2'),
    },
  ],
  [
    'the group of one who was read before the gun',
    {
      race: { ...LAPS, target_laps: 2, fixed_laps_checkered_on_winner: true },
      riders: { 1: '2:00 4:00 6:00', 2: '-1:00 2:10 4:10' },
      outcome: '1 with 2, 2 with 2; 1 ended it at 04:00',
      correct: (day) => day.join('2', 'LATE'),
      corrected: '1 with 2, 2 with 2; 1 ended it at 04:00',
      takeBack: (day) => day.join('2', null),
    },
  ],
];

/** The third crosses the line between the first two. All roll over it once more. */
const COOLED_DOWN = { 1: '2:00 4:00 6:00 8:40', 2: '2:10 4:20 6:30 8:50', 3: '3:00 6:10 9:00' };

test.each<[string, Partial<StoredRace>]>([
  ['over laps', { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true }],
  ['for a time', { ...LAPS, duration_limit_ms: 290_000 }],
  ['that was ended early', { ...LAPS, duration_limit_ms: 3_600_000 }],
])('the flag of a race %s stays where it was shown, whoever is called the winner', async (_, race) => {
  const day = await raceDay(race, { 1: '2:00 4:00 6:00', 2: '2:10 4:20', 3: '3:00' });
  await doAt('10:06:05', () => day.name('1'));
  for (const [bib, times] of Object.entries(COOLED_DOWN)) await day.ride(bib, times);
  expect(await day.outcome()).toBe('1 with 3, 2 with 3, 3 with 2; 1 ended it at 06:00');
  await day.setStatus('1', 'DSQ');
  await day.name('2');
  expect(await day.outcome()).toBe('2 with 3, 3 with 2; 2 ended it at 06:00');
  await day.pardon('1');
  expect(await day.outcome()).toBe('1 with 3, 2 with 3, 3 with 2; 2 ended it at 06:00');
});

test.each<[string, Partial<StoredRace>]>([
  ['over laps', { ...LAPS, target_laps: 3, fixed_laps_checkered_on_winner: true }],
  ['that is ended early', { ...LAPS, duration_limit_ms: 3_600_000 }],
])('the winner of a race %s is named while the line to the reader is away', async (_, race) => {
  const day = await raceDay(race, { 1: '2:00 4:00', 2: '2:10 4:20', 3: '' });
  // Its clock is a minute ahead.
  const heard_here_at = new Date(at('10:03:30')).getTime();
  remember(day.store, 'reader-G', { heard: [{ address: '', heard_at: at('10:04:30'), heard_here_at }] });
  await doAt('10:05:05', async () => {
    await day.add('3', '5:02');
    await day.name('1');
  });
  await day.setStatus('1', 'DSQ');
  await day.name('2');
  await day.ride('2', '6:30');
  await day.ride('1', '6:00');
  expect(await day.outcome()).toBe('2 with 3, 3 with 1; 2 ended it at 06:00');
  await day.pardon('1');
  await day.name('1');
  expect(await day.outcome()).toBe('1 with 3, 2 with 3, 3 with 1; 1 ended it at 06:00');
});

describe('a race ends where it has ended', () => {
  test.each(CASES)('%s, and back', async (_, { race, riders, given, ...expected }) => {
    const day = await raceDay(race, riders);
    await given?.(day);
    expect(await day.outcome()).toBe(expected.outcome);
    await expected.correct(day);
    expect(await day.outcome()).toBe(expected.corrected);
    await expected.takeBack(day);
    expect(await day.outcome()).toBe(expected.outcome);
  });
});

test('whose flag was cleared because the way to the line had counted as a lap has won with his last one', async () => {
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
  ['named', NAMED, '1 with 3, 2 with 3; 1 ended it at 05:54'],
  [
    'named in place of one of this version',
    { ...NAMED, winner_word: WRONG_WINNER },
    '1 with 3, 2 with 3; 1 ended it at 05:54',
  ],
  [
    'cleared',
    {
      ...WITH_CUTOFF,
      duration_limit_ms: 240_000,
      flag_ignored_until: '9999-12-31T23:59:59.999',
      cleared_winner: '1',
    },
    'nobody; goes on',
  ],
])('a winner who was %s with an older version stays so', async (_, race, outcome) => {
  const day = await raceDay(LAPS, RAIN);
  const stored = { ...day.store.races.get('R')!, ...race };
  day.store.save({ put: { races: [stored] }, values: { decided_by_rules: 1 } });
  await backend.restart();
  await expect.poll(() => day.outcome()).toBe(outcome);
  await day.ride('1', '8:40');
  expect(await day.outcome()).toBe(outcome);
});

test('a winner of an older version stays so where the clock of this computer is behind', () => {
  const crossed = '2999-06-01T10:05:54.000';
  const race = { ...NAMED, race_token: 'R', checkered_at_ts: crossed, flag_chosen_at: crossed };
  expect(withWinnerWord(race).winner_word?.at).toBe('2999-06-01T10:05:57.000');
});

describe('a race of today', () => {
  const now = wallClockMillis(wallClockNow())!;
  const since = (seconds: number) => formatWallClock(now + seconds * 1000);
  const GUN = since(-600);

  test('who crossed the line before it was ended has his lap, though his reader is ahead; a reset leaves nothing of it', async () => {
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
