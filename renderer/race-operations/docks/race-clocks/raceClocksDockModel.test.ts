import { expect, it } from 'vitest';
import { DEFAULT_CLOCKS_LAYOUT, placeClocksDock } from './raceClocksDockModel';

const floating = { collapsed: false, detached: true };

it.each([
  ['in the middle of the right edge at first', {}, 1, { x: 960, y: 374 }],
  [
    'higher on the right edge if its races need more room',
    { collapsed: false, attachedTop: 600 },
    3,
    { x: 800, y: 398 },
  ],
  ['below the header even with many races', { collapsed: false, attachedTop: 600 }, 30, { x: 800, y: 88 }],
  ['near the right edge when it is first detached', floating, 1, { x: 784, y: 280 }],
  [
    'inside the window after the window has become smaller',
    { ...floating, detachedPosition: { x: 1800, y: 900 } },
    1,
    { x: 800, y: 484 },
  ],
])('places the dock of the race clocks %s', (_name, layout, races, position) => {
  expect(
    placeClocksDock({ ...DEFAULT_CLOCKS_LAYOUT, ...layout }, 240, races, { width: 1000, height: 800 }),
  ).toEqual(position);
});
