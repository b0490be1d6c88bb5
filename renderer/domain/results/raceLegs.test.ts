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
])('returns the segments between neighbouring points of a course: %j: %j', (points, names) => {
  const race = course(...points);
  const legs = legsOf(generateDefaultSegments({ race }), race);
  expect(legs.map(({ name }) => name)).toEqual(names);
});

test.each([
  ['few', ['swim', 'bike', 'finish'], 6],
  ['many', ['start', ...splits, 'finish'], 10],
])('returns only one segment for each leg of a race with %s segments', (_name, points, mainCount) => {
  const race = course(...points);
  const proposed = generateDefaultSegments({ race });
  const named = legsOf(proposed, race).map((leg, index) => ({ ...leg, name: `Leg ${index + 1}` }));
  expect(legsOf([...named, ...proposed], race)).toEqual(named);
  expect(mainSegments([...named, ...proposed], race)).toHaveLength(mainCount);
});

test("reduces a marathon's 54 proposed segments to the nine legs and the official time", () => {
  const race = course('start', ...splits, 'finish');
  const proposed = generateDefaultSegments({ race });
  expect(proposed).toHaveLength(54);
  expect(mainSegments(proposed, race)).toHaveLength(10);
  expect(mainSegments(proposed, race).filter((segment) => segment.race_order_segment)).toHaveLength(1);
  const withDistance = proposed.map((each) => (each.name === 'km1-km5' ? { ...each, distance: 4000 } : each));
  expect(mainSegments(withDistance, race)).toHaveLength(11);
});

test('keeps a segment with a distance if the one that ranks the race has none', () => {
  const race = course('start', 'finish');
  const ends = { checkpoint_from: 'start', lap_from: 0, checkpoint_to: 'finish', lap_to: 9999 };
  const segments = [
    { ...ends, name: 'Net', race_order_segment: true },
    { ...ends, name: '10 km', distance: 10 },
  ];
  expect(mainSegments(segments, race)).toEqual(segments);
});

test('connects the points on both sides of a split that was removed from the race', () => {
  const race = course('start', ...splits, 'finish');
  const segments = generateDefaultSegments({ race });
  race.checkpoints = race.checkpoints.filter(({ checkpoint_token }) => checkpoint_token !== 'km3');
  for (const kept of [legsOf(segments, race), mainSegments(segments, race)]) {
    const names = kept.map(({ name }) => name);
    expect(names).toContain('km2-km4');
    expect(names).not.toContain('km2-km3');
  }
});

test('keeps all segments that begin at the gun if no segments connect the splits', () => {
  const names = [...splits, 'km8', 'km9', 'km10', 'km11'];
  const splitsFromGun = names.map((checkpoint_to, index) => ({
    checkpoint_from: 'GUNSHOT',
    lap_from: 0,
    checkpoint_to,
    lap_to: index + 1,
  }));
  const chipTime = { checkpoint_from: 'start', lap_from: 0, checkpoint_to: 'finish', lap_to: 9999 };
  const lastPart = { ...chipTime, checkpoint_from: 'km11', lap_from: 12 };
  const segments = [...splitsFromGun, { ...chipTime, race_order_segment: true }, lastPart];
  expect(mainSegments(segments, course('start', ...names, 'finish'))).toEqual(segments);
});
