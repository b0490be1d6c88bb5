import { clamp } from '../../domain/rules/clamp';
import type { Point } from '../dialogs/manualDrag';

export interface Size {
  width: number;
  height: number;
}

/** How far a dock stays from each edge of the window. */
export interface DockMargins {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

/** Keeps a dock's top left corner such that it shows whole. In a window too small for that, its title stays in reach. */
export function clampDockPosition({ x, y }: Point, dock: Size, window: Size, margins: DockMargins): Point {
  const { top, right, bottom, left } = margins;
  return {
    x: clamp(Math.round(x), left, Math.max(left, window.width - dock.width - right)),
    y: clamp(Math.round(y), top, Math.max(top, window.height - dock.height - bottom)),
  };
}
