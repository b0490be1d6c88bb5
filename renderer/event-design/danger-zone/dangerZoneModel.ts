/*
 * Holds the rules behind the danger zone and the share form as plain functions, without React or
 * side effects. They decide when an action is unavailable, which name confirms it, how an archive
 * file is named and whether the share form is acceptable. SHARE_SCOPES is the one list from which
 * the option type, the switches and the count lines of the preview are derived, so its order is
 * also their order on screen.
 */
import type { PreviewShareEventAsAdminQuery } from '../../data/generated/graphql';
import type { EventConfiguration } from '../../domain/generated/records';

export interface SettingsEvent {
  event_token: string;
  /**
   * Null as long as there is no stored event. The danger zone's buttons are disabled then.
   */
  stored: Pick<EventConfiguration, 'name' | 'status'> | null;
  /** May not be saved yet. */
  typedName: string;
}

export type DangerAction = 'delete' | 'reset' | 'clone' | 'export';

interface Circumstances {
  isDesktopApp: boolean;
  userType: string;
  isPublished: boolean;
}

/**
 * Returns why an action is refused, or null if it is allowed. The web app refuses export, and
 * refuses delete unless the user is an ADMIN or OWNER. The desktop app refuses delete and clone,
 * and refuses reset for a published event. So userType matters only on the web and isPublished
 * only on the desktop.
 */
export function unavailableReason(
  action: DangerAction,
  { isDesktopApp, userType, isPublished }: Circumstances,
): string | null {
  if (!isDesktopApp) {
    if (action === 'export') return 'This action is available on the Windows and MacOS desktop apps.';
    const mayDelete = userType === 'ADMIN' || userType === 'OWNER';
    return action === 'delete' && !mayDelete ? 'Only the OWNER or an ADMIN user can delete the event.' : null;
  }
  if (action === 'delete') {
    return 'This operation is only available online in the TVK web app. Go to the web app to delete the event.';
  }
  if (action === 'clone') {
    return 'This operation is only available online in the TVK web app. Go to the web app to clone the event.';
  }
  return action === 'reset' && isPublished
    ? 'You cannot reset a published event from the desktop app. Go to the TVK web app to reset the event.'
    : null;
}

/**
 * Trimming only decides whether the typed name counts as blank; the name is returned with its
 * spaces. Typed '  ' with 'City Run' stored gives 'City Run', and with nothing stored the result
 * is empty.
 */
export function nameToConfirm({ stored, typedName }: SettingsEvent): string {
  return typedName.trim() ? typedName : (stored?.name ?? '');
}

/**
 * Each run of characters outside a-z, 0-9 and underscore becomes one hyphen, so at most one can
 * remain at either end to be removed. 'Città Run!' becomes 'citt-run-' and then 'citt-run'. A name
 * with no usable characters falls back to 'event'.
 */
export function buildEventArchiveFileName(name: string, eventToken: string): string {
  const slug = name
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9_]+/g, '-')
    .replace(/^-|-$/g, '');
  return `${slug || 'event'}-${eventToken}.tar.gz`;
}

export type ShareEventPreview = NonNullable<PreviewShareEventAsAdminQuery['previewShareEventAsAdmin']>;

/**
 * What a shared copy of the event can include: the option, the label of its switch, its count in the preview, and the
 * label of the count.
 */
export const SHARE_SCOPES = [
  ['include_participants', 'Include participants', 'participants', 'Participants'],
  ['include_passings', 'Include passings', 'passings', 'Passings'],
  [
    'include_chip_bib_references',
    'Include chip-bib references',
    'chip_bib_references',
    'Chip-bib references',
  ],
  ['include_pexla_actions', 'Include Pexla actions', 'pexla_actions', 'Pexla actions'],
] as const;

/**
 * The keys are the first items of the SHARE_SCOPES entries. They are exact names, not just
 * strings, because the list is declared `as const`.
 */
type ShareOptions = Record<(typeof SHARE_SCOPES)[number][0], boolean>;

export interface ShareForm extends ShareOptions {
  destinationEmail: string;
  eventName: string;
}

/** Options that are missing in `source` are false. */
export function shareOptionsOf(source: Partial<Record<keyof ShareOptions, boolean | null>>): ShareOptions {
  // Object.fromEntries loses the exact key names, and the cast restores them. It holds because
  // each scope yields one entry. Comparing with true turns null into false as well.
  return Object.fromEntries(
    SHARE_SCOPES.map(([option]) => [option, source[option] === true]),
  ) as ShareOptions;
}

/**
 * Checks the trimmed values and returns an empty string for a field without a problem.
 */
export function shareProblems({ destinationEmail, eventName }: ShareForm) {
  return {
    destinationEmail: emailProblem(destinationEmail.trim()),
    eventName: nameProblem(eventName.trim()),
  };
}

function emailProblem(email: string): string {
  if (!email) return 'Destination email is required';
  return /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(email) ? '' : 'Enter a valid email address';
}

function nameProblem(name: string): string {
  if (!name) return 'Event name is required';
  if (name.length < 3) return 'Event name must have at least 3 letters';
  // The limit is 80 here, while the new event form allows 50.
  return name.length > 80 ? 'Event name cannot exceed 80 letters' : '';
}

/**
 * Hides all but the last characters of a company's key, because the key gives access to the company's notifications.
 */
export function maskedKey(key: string | null | undefined): string {
  // A key ending in 5678 is shown as '…5678', and a missing or empty key as a dash.
  return key ? `…${key.slice(-4)}` : '-';
}
