// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import {
  computeRaceVideosDockGeometry,
  readRaceVideosLayout,
  type DockEnvironment,
} from './raceVideosDockModel';

/**
 * These values equal the model's defaults, so the second table can also use them as the result of
 * a failed read.
 */
const layout = { large: false, detached: false, x: 120, y: 100 };
const notificationsDock = { top: 600, bottom: 768, left: 56, right: 600 };

// In the 1000 by 800 window, the right limit is 1000 - 12 = 988, so a dock 420 wide starts at x
// 568. A drawer of 400 moves the limit to 588 and leaves 532 of room, too little for 720, so the
// large dock falls back to 420 at x 168. The minimized dock starts at x 728, past the
// notifications dock, so it does not move up.
it.each<[Partial<DockEnvironment>, object]>([
  [{}, { width: 420, x: 568, y: 368 }],
  [{ window: { width: 500, height: 800 } }, { width: 420, x: 68 }],
  [{ layout: { ...layout, large: true } }, { width: 720 }],
  [
    { layout: { ...layout, large: true }, drawerWidth: 400 },
    { width: 420, x: 168 },
  ],
  [{ notificationsDock }, { y: 192 }],
  [
    { notificationsDock, minimized: true },
    { width: 260, y: 728 },
  ],
  [
    { notificationsDock, layout: { ...layout, detached: true, x: 5000, y: 5000 } },
    { x: 568, y: 368 },
  ],
])('keeps the dock inside the window and beside other docks: %j', (changes, geometry) => {
  // A content height of 0 selects the fallback heights, 400 open and 40 minimized.
  const usual = { layout, minimized: false, drawerWidth: 0, notificationsDock: null, contentHeight: 0 };
  const environment = { ...usual, window: { width: 1000, height: 800 }, ...changes };
  expect(computeRaceVideosDockGeometry(environment)).toMatchObject(geometry);
});

// The string "50" is not a finite number, so x becomes 120, while the valid y of 7 is kept.
it.each([
  ['{"large":"yes","detached":true,"x":"50","y":7}', { ...layout, detached: true, y: 7 }],
  ['null', layout],
  ['{', layout],
])('replaces invalid values in a stored layout with defaults: %s', (stored, read) => {
  localStorage.setItem('tvk.raceVideos.layout.v1', stored);
  expect(readRaceVideosLayout()).toEqual(read);
});
