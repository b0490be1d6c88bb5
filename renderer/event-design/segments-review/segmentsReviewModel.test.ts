import { describe, expect, it } from 'vitest';
import type { RaceSegmentDraftInput } from '../../domain/generated/records';
import { generateDefaultSegments } from '../../domain/results/defaultSegments';
import {
  hasProblems,
  reviewProblems,
  toReviewedSegments,
  withDiscipline,
  withDistance,
  withoutSegment,
  withRaceOrderSegment,
} from './segmentsReviewModel';

const pass = (checkpoint_token: string, lap_id: number, checkpoint_type: string, metres: number) => ({
  checkpoint_token,
  name: checkpoint_token,
  lap_id,
  checkpoint_type,
  course_distance_meters: metres,
});
const checkpoints = [
  pass('Start', 0, 'START', 0),
  pass('Bridge', 1, 'INTERMEDIATE', 4000),
  pass('Finish', 9999, 'FINISH', 10_000),
];
const proposed = generateDefaultSegments({ race: { checkpoints } });
const change = (index: number, row: Partial<RaceSegmentDraftInput>) =>
  proposed.with(index, { ...proposed[index], ...row });

it('sends a distance only if the segment has a discipline', () => {
  expect(hasProblems(reviewProblems(proposed))).toBe(false);
  const sent = toReviewedSegments(proposed);
  expect(sent.map(({ name, distance, units }) => [name, distance, units])).toEqual([
    ['gun-bridge', 0, 'NONE'],
    ['gun-time', 0, 'NONE'],
    ['start-bridge', 0, 'NONE'],
    ['chip-time', 0, 'NONE'],
    ['bridge-finish', 0, 'NONE'],
  ]);
  expect(toReviewedSegments(change(4, withDiscipline(proposed[4]!, 'RUNNING')))[4]).toMatchObject({
    discipline: 'RUNNING',
    distance: 6000,
    units: 'METERS',
  });
});

describe('validation of the reviewed segments', () => {
  const rowProblems = (rows: readonly RaceSegmentDraftInput[]) =>
    Object.values(reviewProblems(rows).rows).flatMap((row) => Object.values(row).filter(Boolean));

  it.each([
    [change(1, { name: ' ' }), ['A name for the segment is required']],
    [change(1, { name: ' ab ' }), ['Segment name must have at least 3 letters']],
    [change(1, { name: 'x'.repeat(16) }), ['Segment name cannot exceed 15 letters']],
    [change(1, { name: ' GUN-bridge ' }), ['Segment name must be unique']],
    [
      change(1, { discipline: 'RUNNING', distance: 0 }),
      ['A valid distance value greater than 0 is required'],
    ],
    [change(1, { discipline: 'RUNNING', distance: 1_000_000 }), []],
    [
      change(1, { discipline: 'RUNNING', distance: 1_000_001 }),
      ['A valid distance value greater than 0 is required'],
    ],
  ])('reports an error for each invalid field: case %#', (rows, problems) => {
    expect(rowProblems(rows)).toEqual(problems);
  });

  it('requires exactly one segment that determines the race ranking', () => {
    expect(reviewProblems([]).list).toBe('Keep at least one generated segment');
    const none = proposed.map((row) => ({ ...row, race_order_segment: false }));
    expect(reviewProblems(none).list).toBe('Select one race order segment');
    expect(reviewProblems(change(0, { race_order_segment: true })).list).toBe(
      'Select one race order segment',
    );
    expect(reviewProblems(withRaceOrderSegment(proposed, proposed[0]!)).list).toBe('');
  });
});

it('ranks the race by the first remaining segment if the ranking segment is removed', () => {
  const rankedBy = proposed.find((row) => row.race_order_segment)!;
  const left = withoutSegment(proposed, rankedBy);
  expect(left.map((row) => [row.order, row.race_order_segment])).toEqual([
    [1, true],
    [2, false],
    [3, false],
    [4, false],
  ]);
  expect(withoutSegment(proposed, proposed[0]!).find((row) => row.race_order_segment)!.name).toBe(
    rankedBy.name,
  );
});

it.each([
  ['RUNNING', '1500.9', 1500, 'METERS'],
  ['RUNNING', '', 0, 'NONE'],
  ['RUNNING', '-5', 0, 'NONE'],
  ['NONE', '1500', 1500, 'NONE'],
])(
  'converts the typed distance according to the discipline: %s, "%s" → %i %s',
  (discipline, typed, distance, units) => {
    expect(withDistance({ discipline }, typed)).toMatchObject({ distance, units });
  },
);
