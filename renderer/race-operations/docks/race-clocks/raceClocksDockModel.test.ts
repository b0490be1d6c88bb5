import { expect, it } from 'vitest';
import { DEFAULT_CLOCKS_LAYOUT, placeClocksDock } from './raceClocksDockModel';

const floating = { collapsed: false, detached: true };

it.each([
  ['in the middle of the edge initially', {}, 1, { x: 960, y: 374 }],
  ['higher if its races need more room', { collapsed: false, attachedTop: 600 }, 3, { x: 800, y: 398 }],
  ['below the header even with many races', { collapsed: false, attachedTop: 600 }, 30, { x: 800, y: 88 }],
  ['near the edge when first detached', floating, 1, { x: 784, y: 280 }],
  [
    'inside the window after it has become smaller',
    { ...floating, detachedPosition: { x: 1800, y: 900 } },
    1,
    { x: 800, y: 484 },
  ],
])('places the dock %s', (_name, layout, races, position) => {
  expect(
    placeClocksDock({ ...DEFAULT_CLOCKS_LAYOUT, ...layout }, 240, races, { width: 1000, height: 800 }),
  ).toEqual(position);
});
