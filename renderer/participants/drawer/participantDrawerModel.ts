/*
 * Holds the drawer's rules that need no React: which token a request means, how wide the drawer
 * may be, which layout fits that width, and how the preferred width is stored. The layout follows
 * from the final width, after the limits are applied.
 */
import { clamp } from '../../domain/rules/clamp';
import { trimToNull } from '../../domain/rules/recordValues';
import type { ParticipantDrawerRequest } from '../../tabs/participantDrawerSlots';

export function participantTokenOf({
  participant,
  participant_token,
}: ParticipantDrawerRequest): string | null {
  // The explicit token wins; the participant's own is used if that one is missing or blank.
  return trimToNull(participant_token) ?? trimToNull(participant?.participant_token);
}

/** Depends on the drawer's width, not on the window's. */
export type DrawerLayoutMode = 'narrow' | 'medium' | 'wide';

const PARTICIPANT_DRAWER_DEFAULT_WIDTH = 720;
/** In pixels. The drawer always leaves at least this much of the workspace visible. */
const VISIBLE_WORKSPACE_WIDTH = 48;
const MIN_WIDTH = 360;
const MIN_RESIZABLE_VIEWPORT = 720;

interface DrawerMeasures {
  width: number;
  minWidth: number;
  maxWidth: number;
  isResizable: boolean;
  layoutMode: DrawerLayoutMode;
}

export function measureDrawer(
  preferredWidth: number,
  viewportWidth: number,
  wideWindow: number,
): DrawerMeasures {
  // A window of 20 px gives 0 rather than -28.
  const available = Math.max(0, viewportWidth - VISIBLE_WORKSPACE_WIDTH);
  const maxWidth = Math.min(viewportWidth >= wideWindow ? 720 : 640, available);
  // In a very small window the maximum falls below 360. The minimum then follows it, so that the
  // range stays valid for `clamp`.
  const minWidth = Math.min(MIN_WIDTH, maxWidth);
  const isResizable = viewportWidth >= MIN_RESIZABLE_VIEWPORT;
  // At 1000 px, a preferred 720 is cut to 640. At 719 px the preference is ignored and the drawer
  // takes all 671 px available, even beyond `maxWidth`.
  const width = isResizable ? clamp(preferredWidth, minWidth, maxWidth) : available;
  return { width, minWidth, maxWidth, isResizable, layoutMode: layoutModeOf(width) };
}

function layoutModeOf(width: number): DrawerLayoutMode {
  if (width < 440) return 'narrow';
  return width < 600 ? 'medium' : 'wide';
}

const WIDTH_KEY = 'tvk.participantDrawer.width.v1';

export function readParticipantDrawerWidth(): number {
  // A missing entry reads as null, which `Number` turns into 0, and text gives NaN. Both fail the
  // check and lead to the default.
  const width = Number(localStorage.getItem(WIDTH_KEY));
  return isUsableWidth(width) ? width : PARTICIPANT_DRAWER_DEFAULT_WIDTH;
}

export function storeParticipantDrawerWidth(width: number): void {
  localStorage.setItem(WIDTH_KEY, String(width));
}

export function isUsableWidth(width: number): boolean {
  return Number.isFinite(width) && width > 0;
}
