import { expect, it } from 'vitest';
import type { RaceProgressRow } from '../../domain/generated/records';
import { buildClassicalControlRows, officialTimesOf } from './classicalControlRows';

const t = ((_key: string, { index }: { index: number }) => `Checkpoint ${index}`) as never;
type Input = Partial<Parameters<typeof buildClassicalControlRows>[0]>;
const build = (results: readonly RaceProgressRow[], input: Input = {}) =>
  buildClassicalControlRows({
    results,
    race: null,
    eventCheckpoints: [],
    showLastArrivalsFirst: false,
    t,
    ...input,
  });
const runner = (participant_token: string, fields: RaceProgressRow = {}) => ({
  participant_token,
  ...fields,
});
const split = (checkpoint_name: string | null, lap_id?: number) => ({ checkpoint_name, lap_id });
const labels = (...args: Parameters<typeof build>) =>
  build(...args).checkpointDefinitions.map(({ label }) => label);

it('lists only participants who have started', () => {
  const { rows } = build([
    runner('a', { participant_status: 'IN_RACE', position: 1, current_race_time_millis: -5 }),
    runner('b', { participant_status: ' not_started ' }),
    runner('c', { participant_status: 'DSQ', position: 4 }),
    { bib: '9' },
  ]);
  expect(rows.map(({ participant_token, position }) => [participant_token, position])).toEqual([
    ['a', 1],
    ['c', null],
  ]);
  expect(rows[0]!.race_time_millis).toBeNull();
});

it('lists the latest arrivals first', () => {
  const minutes = (count: number) => ({ current_race_time_millis: count * 60_000 });
  const results = [
    runner('out', { participant_status: 'DNF', position: 9 }),
    runner('1st', { position: 1 }),
    runner('2nd', { position: 2 }),
    runner('50min', minutes(50)),
    runner('3rd', { position: 3 }),
    runner('70min', minutes(70)),
    runner('away', { participant_status: 'DID_NOT_FINISH' }),
  ];
  const { rows } = build(results, { showLastArrivalsFirst: true });
  expect(rows.map((row) => row.participant_token)).toEqual([
    '3rd',
    '2nd',
    '1st',
    '70min',
    '50min',
    'out',
    'away',
  ]);
});

it('adds a number to the labels of checkpoints that have the same name', () => {
  const course = (...laps: (number | undefined)[]) => [
    runner('a', {
      checkpoints: [split('Arch', 0), ...laps.map((lap) => split('Km 10', lap)), split('Arch', 9999)],
    }),
  ];
  expect(labels(course(1, 2))).toEqual(['Arch', 'Km 10 (1)', 'Km 10 (2)', 'Arch']);
  expect(labels(course(undefined, undefined))).toEqual(['Arch', 'Km 10 (2)', 'Km 10 (3)', 'Arch']);
});

it("uses the race's checkpoint names if the rows have none", () => {
  const race = { checkpoints: ['A', 'B', 'C', null].map((checkpoint_token) => ({ checkpoint_token })) };
  const eventCheckpoints = ['A', 'B'].map((token) => ({ checkpoint_token: token, name: `${token} gate` }));
  const results = [runner('a', { checkpoints: [split(null)] })];
  expect(labels(results, { race, eventCheckpoints })).toEqual([
    'Checkpoint 1',
    'B gate',
    'C',
    'Checkpoint 4',
  ]);
});

it('returns the name of the segment that provides the official times', () => {
  const { rows } = build([
    runner('a'),
    runner('b', { official_time_millis: 5, official_pace: ' ', race_order_segment_name: 'Bike' }),
  ]);
  expect(officialTimesOf(rows)).toEqual({ hasOfficialTimes: true, hasPace: false, segmentName: 'Bike' });
  expect(officialTimesOf(rows.slice(0, 1)).hasOfficialTimes).toBe(false);
});
