import { clampDockPosition, type Size } from '../../../ui/docks/dockPlacement';
import { layout as workspace } from '../../../ui/theme/layout';

const LAYOUT_KEY = 'tvk.raceVideos.layout.v1';
const WIDTHS = { minimized: 260, small: 420, large: 720 };
const EDGE = 12;
const TOP = 72;

export interface RaceVideosLayout {
  large: boolean;
  detached: boolean;
  /** The position of the detached dock. */
  x: number;
  y: number;
}

const DEFAULT_RACE_VIDEOS_LAYOUT: RaceVideosLayout = { large: false, detached: false, x: 120, y: 100 };

export function readRaceVideosLayout(): RaceVideosLayout {
  try {
    const stored = JSON.parse(localStorage.getItem(LAYOUT_KEY) ?? '{}') as RaceVideosLayout;
    const place = (axis: 'x' | 'y') =>
      (Number.isFinite(stored[axis]) ? stored : DEFAULT_RACE_VIDEOS_LAYOUT)[axis];
    return { large: stored.large === true, detached: stored.detached === true, x: place('x'), y: place('y') };
  } catch {
    return DEFAULT_RACE_VIDEOS_LAYOUT;
  }
}

export function storeRaceVideosLayout(layout: RaceVideosLayout): void {
  try {
    localStorage.setItem(LAYOUT_KEY, JSON.stringify(layout));
  } catch {
    // If the browser's storage is unavailable, the layout is not saved.
  }
}

export interface DockEnvironment {
  layout: RaceVideosLayout;
  minimized: boolean;
  window: Size;
  /** 0 while the drawer is closed. */
  drawerWidth: number;
  notificationsDock: Pick<DOMRect, 'top' | 'right' | 'bottom' | 'left'> | null;
  /** In pixels; 0 until measured. */
  contentHeight: number;
}

/**
 * An attached dock is at the bottom of the window, to the left of the participant drawer. If it would cover the
 * notifications dock, it moves up.
 */
export function computeRaceVideosDockGeometry(environment: DockEnvironment) {
  const { layout, minimized, window, drawerWidth, notificationsDock: other, contentHeight } = environment;
  const left = window.width >= 600 ? 56 : 8;
  const rightLimit = Math.max(window.width - drawerWidth - EDGE, left + 280);
  const room = Math.max(Math.min(window.width - EDGE, rightLimit) - left, 240);
  const openWidth = layout.large && room >= WIDTHS.large ? WIDTHS.large : WIDTHS.small;
  const width = Math.min(minimized ? WIDTHS.minimized : openWidth, room);
  const x = Math.max(
    Math.min(layout.detached ? layout.x : rightLimit - width, window.width - width - EDGE),
    left,
  );

  const isAboveOther =
    !layout.detached &&
    other &&
    other.bottom >= window.height - 40 &&
    x < other.right + EDGE &&
    x + width > other.left;
  const bottom = isAboveOther ? window.height - other.top + 8 : workspace.footerHeight;
  const maxHeight = Math.max(window.height - bottom - TOP, 120);
  const height = Math.min(contentHeight || (minimized ? 40 : 400), maxHeight);
  const y = layout.detached
    ? clampDockPosition(layout, { width, height }, window, { top: TOP, right: EDGE, bottom, left }).y
    : window.height - height - bottom;
  // The width at the bottom of the window that notices must not cover.
  const coveredWidth = layout.detached || isAboveOther ? 0 : width + EDGE;
  return { x, y, width, maxHeight, coveredWidth };
}
