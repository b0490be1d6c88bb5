import { describe, expect, it } from 'vitest';
import { generateDefaultSegments, type CoursePointEntry } from './defaultSegments';

const START: CoursePointEntry = { checkpoint_token: 's', checkpoint_type: 'START', lap_id: 0, name: 'Start' };
const FINISH: CoursePointEntry = { checkpoint_token: 'f', checkpoint_type: 'FINISH', lap_id: 9999 };

function intermediate(
  checkpoint_token: string,
  lap_id: number,
  name: string,
  meters?: number,
): CoursePointEntry {
  const placement = { course_distance_meters: meters };
  return { checkpoint_token, checkpoint_type: 'intermediate', lap_id, name, placement };
}

function namesOf(checkpoints: CoursePointEntry[]): string[] {
  return generateDefaultSegments({ race: { checkpoints } }).map(({ name, race_order_segment }) =>
    race_order_segment ? `${name} *` : String(name),
  );
}

describe('generateDefaultSegments', () => {
  it.each([
    [
      'connects each point to all later points',
      [FINISH, intermediate('k', 1, 'Km 10'), START],
      ['gun-km-10', 'gun-time', 'start-km-10', 'chip-time *', 'km-10-finish'],
    ],
    [
      'ranks a race without a start checkpoint by gun time',
      [intermediate('k', 1, 'Km 10'), FINISH],
      ['gun-km-10', 'gun-time *', 'km-10-finish'],
    ],
    [
      'gives segments short, unique names',
      [intermediate('k', 1, 'Water station'), intermediate('k', 2, 'Water station'), FINISH],
      ['gun-wtr-st', 'gun-wtr-st-2', 'gun-time *', 'wtr-st-wtr-st', 'wtr-st-finish', 'wtr-st-finish-2'],
    ],
    ['returns no segments without a finish', [START, intermediate('k', 1, 'Km 10')], []],
    ['returns no segments if every checkpoint is a start', [START, { ...START, lap_id: 9999 }], []],
  ])('%s', (_, checkpoints, names) => {
    expect(namesOf(checkpoints)).toEqual(names);
  });

  it("calculates a segment's length from the positions of its checkpoints", () => {
    const checkpoints = [
      intermediate('a', 1, 'A', 4000.4),
      intermediate('b', 2, 'B', 1000),
      { ...FINISH, course_distance_meters: 10_000 },
    ];
    const segments = generateDefaultSegments({ race: { checkpoints } });
    expect(segments.map(({ name, distance, units }) => [name, distance, units])).toEqual([
      ['gun-a', 4000, 'METERS'],
      ['gun-b', 1000, 'METERS'],
      ['gun-time', 10_000, 'METERS'],
      ['a-b', 0, 'NONE'],
      ['a-finish', 6000, 'METERS'],
      ['b-finish', 9000, 'METERS'],
    ]);
  });

  it('returns no segments if no race is given', () => {
    expect(generateDefaultSegments({ race: null })).toEqual([]);
  });
});
