import { describe, expect, it } from 'vitest';
import type { Race, Segment } from '../../domain/generated/records';
import {
  newSegmentDetails,
  otherRaceOrderSegment,
  overrideGroupOptions,
  segmentDetails,
  segmentEndOptions,
  segmentProblems,
  segmentRaceOptions,
  toSegmentInput,
  withDiscipline,
  withRace,
  type SegmentDetails,
  type SegmentFormContext,
} from './segmentModel';

const pass = (checkpoint_token: string, lap_id: number, checkpoint_type: string) => ({
  checkpoint_token,
  lap_id,
  checkpoint_type,
});
const race = (race_token: string, timing_format = 'CLASSICAL'): Race => ({
  race_token,
  name: `Race ${race_token}`,
  timing_format,
  checkpoints: [pass('a', 0, 'START'), pass('b', 1, 'INTERMEDIATE'), pass('a', 9999, 'FINISH')],
});
const races = [race('R1'), race('R2'), race('L', 'TIME_TRIAL')];
const checkpoints = [
  { checkpoint_token: 'a', name: 'Stadium' },
  { checkpoint_token: 'b', name: 'Bridge' },
];
const climb: Segment = {
  segment_token: 'S1',
  race_token: 'R1',
  name: 'Climb',
  order: 3,
  checkpoint_from: 'GUNSHOT',
  lap_from: 0,
  checkpoint_to: 'b',
  lap_to: 1,
  discipline: 'TRANSITION_NONE',
  distance: 500,
  units: 'METERS',
  race_order_segment: true,
};
const valley: Segment = {
  ...climb,
  segment_token: 'S2',
  name: 'Valley',
  discipline: 'RUNNING',
  race_order_segment: false,
  race_order_override_group_ids: [' Elite ', 'Elite'],
};
const segments = [climb, valley];
const forNew: SegmentFormContext = { races, segments, segmentToEdit: null };
const t = (key: string) => key;

const good: SegmentDetails = {
  ...newSegmentDetails,
  race: 'R1',
  name: 'Sprint',
  from: 'b|1',
  to: 'a|9999',
  discipline: 'RUNNING',
  distance: '250',
  units: 'METERS',
};

function problemsOf(change: Partial<SegmentDetails>, context = forNew): string[] {
  const details = { ...good, ...change };
  const chosen = races.find(({ race_token }) => race_token === details.race);
  const ends = segmentEndOptions(chosen, checkpoints, t);
  return Object.values(segmentProblems(details, context, ends)).filter((problem) => problem !== '');
}

it('offers only checkpoints where a segment of the race can start or end', () => {
  const { from, to } = segmentEndOptions(race('R1'), checkpoints, t);
  expect(from.map(({ label }) => label)).toEqual([
    'Gunshot',
    'Stadium / lap: 0 (START)',
    'Bridge / lap: 1 (INTERMEDIATE)',
  ]);
  expect(to.map(({ label }) => label)).toEqual(['Bridge / lap: 1 (INTERMEDIATE)', 'Stadium / Finish']);
  expect(segmentRaceOptions(races).map(({ value }) => value)).toEqual(['R1', 'R2']);
});

describe('segment validation', () => {
  it.each([
    [{}, []],
    [{ name: 'ab' }, ['Segment name must have at least 3 letters']],
    [{ name: ' climb' }, ['Segment name must be unique']],
    [{ name: 'Climb', race: 'R2' }, []],
    [{ order: 1001 }, ['An order number is required between 0 and 1000']],
    [{ distance: '10.5' }, ['A valid distance value greater than 0 is required']],
    [{ distance: '' }, ['A valid distance value greater than 0 is required']],
    [{ distance: '100000' }, []],
    [{ distance: '100001' }, ['A valid distance value greater than 0 is required']],
    [{ units: null }, ['A unit is required for the distance']],
    [{ discipline: 'NONE', distance: '0', units: null }, []],
    [{ from: 'a|9999', to: 'a|0' }, ['An initial checkpoint is required', 'A finish checkpoint is required']],
    [
      { race: null, discipline: null },
      [
        'A race is required',
        'An initial checkpoint is required',
        'A finish checkpoint is required',
        'A discipline is required',
      ],
    ],
  ])('reports an error for each invalid field: %o → %o', (change, problems) => {
    expect(problemsOf(change)).toEqual(problems);
  });

  it('allows an edited segment to keep its name', () => {
    expect(problemsOf({ name: 'Climb' }, { ...forNew, segmentToEdit: climb })).toEqual([]);
  });
});

describe('segment form', () => {
  it('allows only one segment to determine the race ranking', () => {
    expect(otherRaceOrderSegment('R1', forNew)).toBe(climb);
    expect(otherRaceOrderSegment('R1', { ...forNew, segmentToEdit: climb })).toBeUndefined();
    const ordering = { ...good, race_order: true };
    expect(withRace(ordering, 'R1', forNew)).toMatchObject({ race_order: false, from: null, to: null });
    expect(withRace(ordering, 'R2', forNew).race_order).toBe(true);
  });

  it('offers only groups that are not ranked by another segment', () => {
    const groups = [{ label: 'Elite ' }, { label: 'Club' }, { label: ' ' }];
    expect(overrideGroupOptions(good, groups, forNew)).toEqual(['Club']);
    expect(overrideGroupOptions({ ...good, race: 'R2' }, groups, forNew)).toEqual(['Elite', 'Club']);
    const own = { ...forNew, segmentToEdit: valley };
    expect(overrideGroupOptions(segmentDetails(valley), groups, own)).toEqual(['Elite', 'Club']);
  });
});

it('sends no distance for a segment without a discipline', () => {
  const transition = withDiscipline(good, 'NONE');
  expect(toSegmentInput(transition)).toMatchObject({ discipline: 'NONE', distance: 0, units: 'NONE' });
  expect(withDiscipline(transition, 'RUNNING')).toMatchObject({ distance: '0', units: 'NONE' });
});

it('keeps the order number of a stored segment', () => {
  expect(toSegmentInput(segmentDetails(climb))).toEqual({
    name: 'Climb',
    race_token: 'R1',
    order: 3,
    checkpoint_from: 'GUNSHOT',
    lap_from: 0,
    checkpoint_to: 'b',
    lap_to: 1,
    discipline: 'NONE',
    distance: 0,
    units: 'NONE',
    race_order_segment: true,
    race_order_override_group_ids: [],
    show_relative_positions: false,
    show_pace: false,
    show_accumulated_time: false,
  });
});
