import type { RaceTimerMode } from '../../../domain/rules/raceClock';
import type { Point } from '../../../ui/dialogs/manualDrag';
import { clampDockPosition, type Size } from '../../../ui/docks/dockPlacement';
import { layout } from '../../../ui/theme/layout';

export interface RaceClocksLayout {
  collapsed: boolean;
  detached: boolean;
  /** Distance from the top of the window. 0 centres the dock vertically. */
  attachedTop: number;
  /** Both coordinates are 0 until the operator moves the detached dock. */
  detachedPosition: Point;
}

export const DEFAULT_CLOCKS_LAYOUT: RaceClocksLayout = {
  collapsed: true,
  detached: false,
  attachedTop: 0,
  detachedPosition: { x: 0, y: 0 },
};

export const CLOCKS_WIDTH = 184;
export const CLOCKS_TAB: Size = { width: layout.clocksTabWidth, height: 52 };
/** Leaves room for the scroll bars of the tabs. */
const SCROLL_BAR_WIDTH = 16;
/** The bottom margin leaves room for the collapsed dock of the race videos. */
export const CLOCKS_MARGINS = { top: 88, right: 16, bottom: 76, left: 16 };
const FIRST_GAP_TO_EDGE = 32;

/** Returns the position of the dock's top left corner. The whole dock stays inside the window. */
export function placeClocksDock(
  clocks: RaceClocksLayout,
  measuredHeight: number,
  raceCount: number,
  window: Size,
): Point {
  const { collapsed, detached, attachedTop, detachedPosition } = clocks;
  const room = window.height - CLOCKS_MARGINS.top - CLOCKS_MARGINS.bottom;
  const estimatedHeight = Math.min(room, 98 + (raceCount > 0 ? 72 * raceCount + 12 : 44));
  const size = collapsed
    ? CLOCKS_TAB
    : { width: CLOCKS_WIDTH, height: Math.max(measuredHeight, estimatedHeight) };
  const middle = (window.height - size.height) / 2;
  const inWindow = (point: Point) => clampDockPosition(point, size, window, CLOCKS_MARGINS);

  if (collapsed || !detached)
    return {
      x: window.width - SCROLL_BAR_WIDTH - size.width,
      y: inWindow({ x: 0, y: attachedTop || middle }).y,
    };
  const isPlaced = detachedPosition.x !== 0 || detachedPosition.y !== 0;
  return inWindow(
    isPlaced ? detachedPosition : { x: window.width - size.width - FIRST_GAP_TO_EDGE, y: middle },
  );
}

const MODE_TOOLTIPS: Record<RaceTimerMode, string> = {
  NO_START: 'Race start time is not set',
  PRE_RACE: 'Time remaining until the race starts',
  TT_REMAINING: 'Remaining time before the time trial limit',
  TT_PAUSED: 'Countdown paused during a race pause',
  TT_PAUSED_OVERTIME: 'Overtime paused during a race pause',
  TT_OVERTIME: 'Time elapsed since the time trial limit',
  CLASSIC_UP: 'Time elapsed since the race started',
};

export function raceClockTooltip(clock: {
  showSimulationClock: boolean;
  processingPassings: boolean;
  timerMode: RaceTimerMode;
}): string {
  if (clock.showSimulationClock) return 'Showing simulated race time';
  return clock.processingPassings ? MODE_TOOLTIPS[clock.timerMode] : 'Race is not processing passings';
}
