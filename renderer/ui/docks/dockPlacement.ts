import { clamp } from '../../domain/rules/clamp';
import type { Point } from '../dialogs/manualDrag';

export interface Size {
  width: number;
  height: number;
}

/** The minimum distance of a dock from each edge of the window. */
export interface DockMargins {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

/**
 * Returns the nearest position at which the whole dock is visible. If the window is too small for the dock, at least
 * the title bar stays visible.
 */
export function clampDockPosition({ x, y }: Point, dock: Size, window: Size, margins: DockMargins): Point {
  const { top, right, bottom, left } = margins;
  return {
    x: clamp(Math.round(x), left, Math.max(left, window.width - dock.width - right)),
    y: clamp(Math.round(y), top, Math.max(top, window.height - dock.height - bottom)),
  };
}
