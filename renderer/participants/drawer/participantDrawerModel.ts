import { clamp } from '../../domain/rules/clamp';
import { trimToNull } from '../../domain/rules/recordValues';
import type { ParticipantDrawerRequest } from '../../tabs/participantDrawerSlots';

export function participantTokenOf({
  participant,
  participant_token,
}: ParticipantDrawerRequest): string | null {
  return trimToNull(participant_token) ?? trimToNull(participant?.participant_token);
}

/** The content adapts to the drawer's width, not to the window's. */
export type DrawerLayoutMode = 'narrow' | 'medium' | 'wide';

const PARTICIPANT_DRAWER_DEFAULT_WIDTH = 720;
/** What always stays in sight of the workspace. */
const SPARED_WIDTH = 48;
const LEAST_WIDTH = 360;
const RESIZABLE_FROM = 720;

interface DrawerMeasures {
  width: number;
  minWidth: number;
  maxWidth: number;
  isResizable: boolean;
  layoutMode: DrawerLayoutMode;
}

/** How wide the drawer is in a window, and how far it can be drawn. */
export function measureDrawer(
  wantedWidth: number,
  viewportWidth: number,
  wideWindow: number,
): DrawerMeasures {
  const available = Math.max(0, viewportWidth - SPARED_WIDTH);
  const maxWidth = Math.min(viewportWidth >= wideWindow ? 720 : 640, available);
  const minWidth = Math.min(LEAST_WIDTH, maxWidth);
  const isResizable = viewportWidth >= RESIZABLE_FROM;
  const width = isResizable ? clamp(wantedWidth, minWidth, maxWidth) : available;
  return { width, minWidth, maxWidth, isResizable, layoutMode: layoutModeOf(width) };
}

function layoutModeOf(width: number): DrawerLayoutMode {
  if (width < 440) return 'narrow';
  return width < 600 ? 'medium' : 'wide';
}

const WIDTH_KEY = 'tvk.participantDrawer.width.v1';

export function readParticipantDrawerWidth(): number {
  const width = Number(localStorage.getItem(WIDTH_KEY));
  return isUsableWidth(width) ? width : PARTICIPANT_DRAWER_DEFAULT_WIDTH;
}

export function storeParticipantDrawerWidth(width: number): void {
  localStorage.setItem(WIDTH_KEY, String(width));
}

export function isUsableWidth(width: number): boolean {
  return Number.isFinite(width) && width > 0;
}
