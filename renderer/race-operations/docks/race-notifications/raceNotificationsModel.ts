import type { TFunction } from 'i18next';
import { DAY, HOUR, MINUTE } from '../../../domain/formats/calendar';
import { pageLocale } from '../../../domain/formats/pageLocale';
import type { Device, PexlaAction } from '../../../domain/generated/records';
import type { Point } from '../../../ui/dialogs/manualDrag';
import type { Size } from '../../../ui/docks/dockPlacement';
import { isFromRaceControl, normalizeActionToken, pexlaActionDetail, pexlaActionTitle } from './pexlaActions';

export type RaceNotificationsView = 'RACE_ALERTS' | 'PENALTY_AND_BONUS' | 'TEAM_CHAT';

export interface RaceActions {
  /** Newest first. */
  actions: readonly PexlaAction[];
  total: number;
  /** `loading` and `failed` are true only while there are no actions to show. */
  loading: boolean;
  failed: boolean;
  loadingDevices: boolean;
  noPexlaDevice: boolean;
}

export const BIND_PROMPT = 'Bind a Pexla and extend your timing capabilities on race day!';
export const MAX_MESSAGE_LENGTH = 500;
const MAX_SUMMARY_LENGTH = 88;

const VIEW_OF_KIND = new Map<string, RaceNotificationsView>([
  ['RACE_NOTIFICATION', 'RACE_ALERTS'],
  ['PENALTY_BONUS', 'PENALTY_AND_BONUS'],
  ['STATUS_CHANGE', 'PENALTY_AND_BONUS'],
  ['TEAM_CHAT', 'TEAM_CHAT'],
]);

export function viewOf(action: PexlaAction | undefined): RaceNotificationsView | undefined {
  return VIEW_OF_KIND.get(normalizeActionToken(action?.action_type));
}

/** The chat begins with the oldest message, the other views with the newest action. */
export function actionsOfView(actions: readonly PexlaAction[], view: RaceNotificationsView): PexlaAction[] {
  const shown = actions.filter((action) => viewOf(action) === view);
  const timeOf = ({ timestamp }: PexlaAction) => new Date(timestamp ?? 0).getTime() || 0;
  return view === 'TEAM_CHAT' ? shown.reverse().sort((a, b) => timeOf(a) - timeOf(b)) : shown;
}

export function isPexlaDevice({
  device_model,
  device_type,
}: Pick<Device, 'device_model' | 'device_type'>): boolean {
  return [device_model, device_type].some((text) => normalizeActionToken(text).includes('PEXLA'));
}

/** Chat messages from race control itself do not count. */
export function latestAlertOf(actions: readonly PexlaAction[]): PexlaAction | undefined {
  const isOwn = (action: PexlaAction) =>
    isFromRaceControl(action) || normalizeActionToken(action.chat_direction) === 'CONTROL_TO_APP';
  return actions.find((action) => viewOf(action) !== 'TEAM_CHAT' || !isOwn(action));
}

export function keyOf({ source_action_id, timestamp }: PexlaAction): string {
  return `${source_action_id ?? ''}-${timestamp ?? ''}`;
}

export function relativeTime(timestamp: string | null | undefined, now: number): string {
  const distance = new Date(timestamp ?? NaN).getTime() - now;
  if (Number.isNaN(distance)) return '—';
  const units = [
    ['day', DAY],
    ['hour', HOUR],
    ['minute', MINUTE],
  ] as const;
  const [unit, length] =
    units.find(([, length]) => Math.abs(distance) >= length) ?? (['second', 1000] as const);
  return new Intl.RelativeTimeFormat(pageLocale(), { numeric: 'auto' }).format(
    Math.round(distance / length),
    unit,
  );
}

export function summaryText(alert: PexlaAction | undefined, read: RaceActions, t: TFunction): string {
  if (!alert) {
    if (read.failed) return t('Unable to load alerts');
    if (read.loading) return t('Loading alerts...');
    return t(read.noPexlaDevice ? BIND_PROMPT : 'No alerts yet');
  }
  if (viewOf(alert) !== 'TEAM_CHAT') return pexlaActionTitle(alert, t);
  const message = pexlaActionDetail(alert).replace(/\s+/g, ' ');
  return message.length > MAX_SUMMARY_LENGTH
    ? `${message.slice(0, MAX_SUMMARY_LENGTH - 1)}…`
    : message || t('Team Chat');
}

/** Returns a translation key. */
export function emptyFeedText(read: RaceActions, view: RaceNotificationsView): string {
  if (read.noPexlaDevice) return BIND_PROMPT;
  if (view === 'TEAM_CHAT') return 'No team chat messages yet';
  return read.loadingDevices ? 'Loading alerts...' : 'No alerts yet';
}

/** Returns a translation key, or null if the list is shown. */
export function placeholderText(read: RaceActions, view: RaceNotificationsView): string | null {
  if (read.failed) return 'Unable to load alerts';
  if (read.loading) return 'Loading alerts...';
  const hasList = read.actions.some((action) => viewOf(action) === view);
  if (hasList && !(view === 'TEAM_CHAT' && read.noPexlaDevice)) return null;
  const isFilteredOut = read.actions.length > 0 && view !== 'TEAM_CHAT' && !read.noPexlaDevice;
  return isFilteredOut ? 'No alerts match current filters' : emptyFeedText(read, view);
}

const TEAM_CHAT_SENDER_COLORS = [
  '#1E88E5',
  '#26A69A',
  '#EF5350',
  '#7E57C2',
  '#FF7043',
  '#42A5F5',
  '#66BB6A',
  '#AB47BC',
  '#26C6DA',
  '#FFA726',
];

/** Derived from the name, so that a judge has the same colour on every computer. */
export function senderColor(name: string): string {
  const units = name.trim().toLowerCase().split('');
  const hash = units.reduce((sum, unit) => (31 * sum + unit.charCodeAt(0)) >>> 0, 0);
  return TEAM_CHAT_SENDER_COLORS[hash % TEAM_CHAT_SENDER_COLORS.length]!;
}

/** Keeps text that was typed while the message was being sent. */
export function draftAfterSending(field: string, sent: string): string {
  return field.startsWith(sent) ? field.slice(sent.length) : field;
}

export const ATTACHED_LEFT = 56;
/** The initial position of a detached dock. The stored position is an offset from this position. */
export const DETACHED_ANCHOR = { left: 120, bottom: 30 };
const MARGIN = 16;

/** If the window is too small, only the dock's left and bottom edges stay inside. */
export function clampDetachedDockPosition({ x, y }: Point, dock: Size, window: Size): Point {
  const { left, bottom } = DETACHED_ANCHOR;
  return {
    x: Math.max(MARGIN - left, Math.min(x, window.width - left - dock.width - MARGIN)),
    y: Math.min(bottom - MARGIN, Math.max(y, dock.height + bottom + MARGIN - window.height)),
  };
}
