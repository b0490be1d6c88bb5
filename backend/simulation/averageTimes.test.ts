/*
 * Checks the estimated times for one course of four places: A, B on lap 1, B on lap 2, and C.
 */
import { expect, test } from 'vitest';
import type { Segment } from '../../renderer/domain/generated/records';
import { averageTimes } from './averageTimes';

const place = (checkpoint_token: string, lap_id: number, checkpoint_type = 'INTERMEDIATE') => ({
  checkpoint_token,
  lap_id,
  checkpoint_type,
});
/**
 * A place is written as its token and lap, so 'B 2' is checkpoint B on lap 2. The cast is needed
 * because only some fields of a Segment are filled in.
 */
const stretch = (from: string, to: string, distance: number, discipline: string, units = 'METERS') => {
  const [checkpoint_from, lap_from] = from.split(' ');
  const [checkpoint_to, lap_to] = to.split(' ');
  const laps = { lap_from: Number(lap_from), lap_to: Number(lap_to) };
  return { checkpoint_from, checkpoint_to, ...laps, distance, discipline, units } as Segment;
};
const minutes = (times: number[]) => times.map((time) => Math.round(time / 60_000));

// In the third case 9000 m at 3 m/s puts C at 50 minutes, and the last 1800 m take 10, so B 2 is
// at 40. The discipline NONE has no speed and is ignored, which leaves B 1 halfway, at 20.
test.each([
  ['no length is known', [], [0, 10, 20, 30]],
  [
    'only the length of the whole course is known',
    [stretch('GUNSHOT 0', 'C 9999', 9, 'RUNNING', 'KILOMETERS')],
    [0, 17, 33, 50],
  ],
  [
    'the lengths of the whole course and its last part are known',
    [
      stretch('A 0', 'C 9999', 9000, 'RUNNING'),
      stretch('B 2', 'C 9999', 1800, 'RUNNING'),
      stretch('A 0', 'B 1', 0, 'NONE'),
    ],
    [0, 20, 40, 50],
  ],
  [
    'two disciplines have a transition between them',
    [stretch('A 0', 'B 1', 540, 'SWIMMING'), stretch('B 2', 'C 9999', 5100, 'CYCLING')],
    [0, 10, 12, 22],
  ],
])('estimates when the average participant reaches each checkpoint: %s', (_name, segments, expected) => {
  const places = [place('A', 0, 'START'), place('B', 1), place('B', 2), place('C', 9999, 'FINISH')];
  expect(minutes(averageTimes(places, segments))).toEqual(expected);
});
