/*
 * Checks the drawer's measures on both sides of each limit: windows too small to resize in,
 * preferred widths that are too small or too large, and a window narrower than the strip left for
 * the workspace.
 */
import { expect, it } from 'vitest';
import { measureDrawer } from './participantDrawerModel';

const LARGE = 1536;

it.each([
  // Window width, preferred drawer width, expected measures.
  [300, 720, { width: 252, isResizable: false, layoutMode: 'narrow' }],
  [719, 400, { width: 671, isResizable: false, layoutMode: 'wide' }],
  [720, 720, { width: 640, isResizable: true, layoutMode: 'wide' }],
  [1000, 720, { width: 640, minWidth: 360, maxWidth: 640 }],
  [1000, 100, { width: 360, layoutMode: 'narrow' }],
  [1000, 440, { width: 440, layoutMode: 'medium' }],
  [1536, 900, { width: 720, maxWidth: 720 }],
  [20, 720, { width: 0, maxWidth: 0 }],
])(
  "limits the drawer's width and chooses its layout: window %i px, preferred %i px, result %o",
  (viewport, preferred, measures) => {
    // Compares only the listed measures, so most rows name just those that matter to them.
    expect(measureDrawer(preferred, viewport, LARGE)).toMatchObject(measures);
  },
);
