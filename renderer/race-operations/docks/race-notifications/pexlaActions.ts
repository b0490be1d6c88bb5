/*
 * Turns a raw action into what the dock displays: title, detail, sender, time, colour and chip.
 * The fields may be missing, blank or padded, so they pass through `trimmed`, and `||` then moves
 * on to the next source of text. Colours are found in two steps, from the action to a look and
 * from the look to a palette entry, so that they follow the theme.
 */
import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import { pageLocale } from '../../../domain/formats/pageLocale';
import type { PexlaAction } from '../../../domain/generated/records';

/**
 * Null, undefined and blank text all become an empty string, which the fallbacks below rely on.
 */
export const trimmed = (text: string | null | undefined): string => text?.trim() ?? '';

/** The judges' apps send types, categories and roles with different letter case and spaces. */
export const normalizeActionToken = (text: string | null | undefined): string => trimmed(text).toUpperCase();

export const isFromRaceControl = (action: PexlaAction): boolean =>
  normalizeActionToken(action.chat_sender_role) === 'RACE_CONTROL';

export const senderName = (action: PexlaAction): string =>
  trimmed(action.chat_sender_name) || trimmed(action.judge_name);

/**
 * Blank names are dropped before joining, so no stray commas appear. A missing list gives an empty
 * string.
 */
export const checkpointNames = (action: PexlaAction): string =>
  (action.checkpoint_names ?? []).map(trimmed).filter(Boolean).join(', ');

export function pexlaActionTitle(action: PexlaAction, t: TFunction): string {
  if (action.action_type === 'TEAM_CHAT') return senderName(action) || t('Race control');
  if (action.action_type === 'RACE_NOTIFICATION')
    return trimmed(action.notification_title) || t('Race notification');
  return formatActionParticipantLabel(action);
}

/**
 * The first text that is not blank wins: reason, comment, then error. The reason of a race
 * notification is skipped, so reason "unread" with error "lost" gives "lost".
 */
export function pexlaActionDetail(action: PexlaAction): string {
  if (action.action_type === 'TEAM_CHAT') return trimmed(action.chat_message);
  const reason = action.action_type === 'RACE_NOTIFICATION' ? '' : trimmed(action.reason);
  return reason || trimmed(action.notification_comment) || trimmed(action.error);
}

/**
 * Bib "12" and name "X" give "#12 · X". A missing part takes its separator with it, and a dash
 * remains if both are missing.
 */
function formatActionParticipantLabel(action: PexlaAction): string {
  const bib = trimmed(action.bib);
  const name = [action.participant_name, action.participant_lastname].map(trimmed).filter(Boolean).join(' ');
  return [bib && `#${bib}`, name].filter(Boolean).join(' · ') || '—';
}

export function formatActionTime(timestamp: string | null | undefined): string {
  if (!timestamp) return '—';
  const time = new Date(timestamp);
  // An invalid `Date` does not throw when it is created, so it is tested here. Text that cannot be
  // parsed is shown as received.
  if (Number.isNaN(time.getTime())) return timestamp;
  return time.toLocaleTimeString(pageLocale(), { hour: '2-digit', minute: '2-digit', second: '2-digit' });
}

/**
 * The values are names of MUI palette colours. `as const` keeps them literal, so that
 * `palette[...]` in `pexlaActionColor` type-checks.
 */
const COLOR_OF_LOOK = {
  TEAM_CHAT: 'secondary',
  PENALTY_BONUS: 'warning',
  STATUS_CHANGE: 'info',
  MEDICAL: 'error',
  PARTICIPANT: 'warning',
  TIMING: 'info',
  RACE_FLOW: 'primary',
  COURSE: 'success',
  GENERAL: 'primary',
} as const;

export type ActionLook = keyof typeof COLOR_OF_LOOK;

const KINDS = ['TEAM_CHAT', 'PENALTY_BONUS', 'STATUS_CHANGE'] as const;
const CATEGORIES = ['MEDICAL', 'PARTICIPANT', 'TIMING', 'RACE_FLOW', 'COURSE'] as const;

/** The action's type decides, or its category if the type has no icon. */
export function lookOf(action: PexlaAction | undefined): ActionLook {
  // With type "OTHER" and category " medical ", no kind matches, but the normalized category does,
  // which gives the look MEDICAL. An undefined action ends at GENERAL.
  const category = normalizeActionToken(action?.notification_category);
  return (
    KINDS.find((kind) => kind === action?.action_type) ??
    CATEGORIES.find((name) => name === category) ??
    'GENERAL'
  );
}

export function pexlaActionColor(action: PexlaAction, { palette }: Theme): string {
  return palette[COLOR_OF_LOOK[lookOf(action)]].main;
}

/**
 * Returns null if the action needs no chip, for example a race notification or a penalty without
 * seconds.
 */
export function pexlaActionChip(action: PexlaAction, { palette }: Theme, t: TFunction) {
  const { action_type, seconds } = action;
  const status = trimmed(action.status);
  if (action_type === 'TEAM_CHAT') {
    return isFromRaceControl(action)
      ? { label: t('Race control'), color: palette.secondary.main }
      : { label: t('Judge'), color: palette.info.main };
  }
  if (action_type === 'STATUS_CHANGE' && status) {
    const colors = palette.participantStatusColors;
    // The lookup uses upper case but the label keeps its spelling: "dnf" is shown as sent, in the
    // colour of DNF. Unknown statuses get the default colour.
    return { label: status, color: colors[status.toUpperCase()] ?? colors.default };
  }
  // `== null` also covers undefined but lets 0 through, which gives a neutral "0s" chip.
  if (action_type !== 'PENALTY_BONUS' || seconds == null) return null;
  // Only a positive number needs its sign added: 30 becomes "+30s", while -1.5 already prints as
  // "-1.5s".
  if (seconds > 0) return { label: `+${seconds}s`, color: palette.error.main };
  return { label: `${seconds}s`, color: seconds < 0 ? palette.success.main : palette.text.secondary };
}
