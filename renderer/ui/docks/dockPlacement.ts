import { clamp } from '../../domain/rules/clamp';
import type { Point } from '../dialogs/manualDrag';

export interface Size {
  width: number;
  height: number;
}

export interface DockMargins {
  top: number;
  right: number;
  bottom: number;
  left: number;
}

/** Returns the nearest position at which the whole dock is visible, or at least its title bar in a small window. */
export function clampDockPosition({ x, y }: Point, dock: Size, window: Size, margins: DockMargins): Point {
  const { top, right, bottom, left } = margins;
  return {
    x: clamp(Math.round(x), left, Math.max(left, window.width - dock.width - right)),
    y: clamp(Math.round(y), top, Math.max(top, window.height - dock.height - bottom)),
  };
}
