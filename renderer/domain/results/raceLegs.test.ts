import { expect, test } from 'vitest';
import { generateDefaultSegments } from './defaultSegments';
import { legsOf, mainSegments } from './raceLegs';

const course = (...names: string[]) => ({
  checkpoints: names.map((name, index) => ({
    checkpoint_token: name,
    checkpoint_type: name === 'start' ? 'START' : name === 'finish' ? 'FINISH' : 'INTERMEDIATE',
    lap_id: name === 'finish' ? 9999 : index,
  })),
});
const splits = Array.from({ length: 8 }, (_, index) => `km${index}`);

test.each([
  [
    ['start', 'loop', 'loop', 'finish'],
    ['start-loop', 'loop-loop', 'loop-finish-2'],
  ],
  [
    ['5k', 'finish'],
    ['gun-5k', '5k-finish'],
  ],
  [['start', 'finish'], ['chip-time']],
])('the legs of %j are %j', (points, names) => {
  const legs = legsOf(generateDefaultSegments({ race: course(...points) }));
  expect(legs.map(({ name }) => name)).toEqual(names);
});

test('of the 54 segments proposed for a marathon everybody is told nine legs and the official time', () => {
  const proposed = generateDefaultSegments({ race: course('start', ...splits, 'finish') });
  expect(proposed).toHaveLength(54);
  expect(mainSegments(proposed)).toHaveLength(10);
  expect(mainSegments(proposed).filter((segment) => segment.race_order_segment)).toHaveLength(1);
});
