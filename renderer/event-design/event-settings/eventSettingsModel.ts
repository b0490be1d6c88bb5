/*
 * Holds the rules of the settings screen apart from its drawing. A stored event becomes a form
 * with defaults, the operator's edits are laid over it, and the result is checked for errors or
 * compared with the stored values to find unsaved work. Edits are kept as a partial form
 * containing just the touched fields, which is why merging and comparing go field by field. Two
 * further helpers word the distance to the start date and read the answer to a style change.
 */
import { differenceInCalendarDays, parse } from 'date-fns';
import type { GetEventConfigurationQuery } from '../../data/generated/graphql';
import { parseJsonObject } from '../../data/mutationResults';
import { readAutoPublication } from '../../data/publication/publication';
import type { UiState } from '../../data/reactiveVars';
import { formatDateValue, isValidDdmmyyyy } from '../../domain/formats/dates';
import { pageLocale } from '../../domain/formats/pageLocale';
import { stripTimeZone } from '../../domain/formats/stripTimeZone';
import { hasWordForBoth } from '../../domain/rules/genderMapping';
import { normalizeParticipantDataStyle } from '../../domain/rules/participantDataStyle';
import { TAB_TYPE } from '../../tabs/tabTypes';
import { tabValuesOf } from '../../tabs/uiState';
import { dateProblem, validateNewEventDetails } from '../create-event/createEventModel';
import type { EventSettingsForm } from './eventInfoInput';

export const TIMEKEEPING_OPTIONS = [
  { value: 'MILLISECONDS', label: 'Milliseconds' },
  { value: 'TENTHS_OF_A_SECOND', label: 'Tenth of a seconds' },
  { value: 'SECONDS', label: 'Seconds' },
];

export const DATA_STYLE_OPTIONS = [
  { value: 'CAPITALIZE', label: 'Capitalize' },
  { value: 'LOWERCASE', label: 'Lowercase' },
  { value: 'UPPERCASE', label: 'Uppercase' },
  { value: 'NONE', label: 'No treatment' },
];

/**
 * Counts characters of the whole list, including commas and spaces. The error texts in
 * settingsErrors repeat the number, so change them together.
 */
export const MAX_GENDER_VALUES_LENGTH = 30;

export type SettingsEdits = Partial<EventSettingsForm>;
export type SettingsErrors = Partial<Record<keyof EventSettingsForm, string>>;

type StoredSettings = NonNullable<GetEventConfigurationQuery['getEventConfiguration']>;

/**
 * The time zone is removed before formatting so that the stored calendar day is shown and not
 * shifted to the local zone. A missing date gives an empty string.
 */
const shownDate = (date: string | null | undefined) =>
  (date && formatDateValue(stripTimeZone(date.trim()), 'DD.MM.YYYY')) || '';

/**
 * Accepts null so that a form exists even without an event. A status other than PUBLISHED counts
 * as DRAFT. An event without timekeeping gets SECONDS, whereas no event at all gives MILLISECONDS.
 * Null notices become undefined, which keeps them out of the saved JSON until they are set.
 */
export function settingsFormOf(event: StoredSettings | null): EventSettingsForm {
  const style = normalizeParticipantDataStyle(event?.participant_data_style);
  const automatic = readAutoPublication(event?.publication_auto_update);
  const notices = event?.notifications;
  return {
    name: event?.name ?? '',
    edition: event?.edition ?? '',
    location: event?.location ?? '',
    start_date: shownDate(event?.start_date),
    season_date: shownDate(event?.season_date),
    status: event?.status === 'PUBLISHED' ? 'PUBLISHED' : 'DRAFT',
    value_for_male: event?.gender_mapping?.value_for_male ?? '',
    value_for_female: event?.gender_mapping?.value_for_female ?? '',
    timekeeping: event ? event.timekeeping || 'SECONDS' : 'MILLISECONDS',
    default_bounce_time: 60,
    valid_passings: notices?.valid_passings ?? undefined,
    eotr_passings: notices?.eotr_passings ?? undefined,
    orphan_passings: notices?.orphan_passings ?? undefined,
    bounced_passings: notices?.bounced_passings ?? undefined,
    data_style_name: style.name,
    data_style_lastname: style.lastname,
    data_style_city: style.city,
    data_style_team: style.team,
    data_style_club: style.club,
    auto_update_enabled: automatic.enabled,
    auto_update_participants: automatic.participants,
    auto_update_results: automatic.results,
    auto_update_progress: automatic.progress,
  };
}

/** Publishing locks the name, edition and start date, so edits to these fields are dropped. */
export function editedSettingsForm(
  event: StoredSettings | null,
  edits: SettingsEdits,
  isPublished: boolean,
): EventSettingsForm {
  const stored = settingsFormOf(event);
  const { name, edition, start_date } = stored;
  // Later spreads win: edits replace stored values, and for a published event the locked fields
  // then replace the edits. Spreading false adds nothing, so an unpublished event keeps its edits.
  return { ...stored, ...edits, ...(isPublished && { status: 'PUBLISHED', name, edition, start_date }) };
}

/** In the order of the form. */
export function settingsErrors(form: EventSettingsForm): SettingsErrors {
  // The new-event validation is reused here. It expects a location too, but its message for that
  // is not read, so an empty string will do.
  const details = {
    eventName: form.name,
    eventEdition: form.edition,
    eventDate: form.start_date,
    eventLocation: '',
  };
  const { messages } = validateNewEventDetails(details);
  const isLong = (values: string) => values.length > MAX_GENDER_VALUES_LENGTH;
  const ambiguous = hasWordForBoth(form) ? 'A word can mean men or women, not both' : '';
  // The key order sets the order of the errors. A list that is too long hides the ambiguity
  // message on the female field, and a blank reference date is accepted because it is optional.
  const problems = {
    name: messages.eventName,
    edition: messages.eventEdition,
    start_date: messages.eventDate,
    value_for_male: isLong(form.value_for_male) ? 'Values for male cannot exceed 30 letters' : '',
    value_for_female: isLong(form.value_for_female)
      ? 'Values for female cannot exceed 30 letters'
      : ambiguous,
    season_date: form.season_date.trim() && dateProblem(form.season_date),
  };
  // Fields without a problem are removed, so an empty object means that the form is valid.
  return Object.fromEntries(Object.entries(problems).filter(([, problem]) => problem));
}

/** Returns the edits that are not saved yet, such as text that was typed during the save. */
export function withoutSaved(edits: SettingsEdits, saved: EventSettingsForm): SettingsEdits {
  // If 'City' was saved while the operator went on to type 'City Run', the name differs from the
  // saved one and stays an edit. A field set back to its saved value drops out.
  return Object.fromEntries(
    Object.entries(edits).filter(([name, value]) => saved[name as keyof EventSettingsForm] !== value),
  );
}

export function hasUnsavedSettings(ui: UiState, event: StoredSettings | null): boolean {
  const tab = ui.activeTabs.find(({ tabType }) => tabType === TAB_TYPE.EVENT_SETTINGS);
  // Edits live in the state of the settings tab. Without such a tab, or before the first edit,
  // nothing counts as unsaved.
  const edits = tab && (tabValuesOf(ui, tab.tabId).edits as SettingsEdits | undefined);
  return Object.keys(withoutSaved(edits ?? {}, settingsFormOf(event))).length > 0;
}

/**
 * Lengths are in days, with months and years approximated. The order must stay from longest to
 * shortest because the first unit that fits is used.
 */
const UNITS = [
  ['year', 365],
  ['month', 30],
  ['week', 7],
  ['day', 1],
] as const;

/** Returns a string such as "in 3 weeks" or "today". */
export function formatRelativeStartDate(typed: string, today: Date, locale = pageLocale()): string {
  if (!isValidDdmmyyyy(typed)) return '—';
  // Calendar days are counted, so the time of day in today has no effect. Past dates give negative
  // numbers.
  const days = differenceInCalendarDays(parse(typed, 'dd.MM.yyyy', today), today);
  const fitting = UNITS.find(([, length]) => Math.abs(days) >= length);
  // No unit fits just when the difference is 0 days. Here 'auto' gives "today" where 'always'
  // would give "in 0 days".
  if (!fitting) return new Intl.RelativeTimeFormat(locale, { numeric: 'auto' }).format(0, 'day');
  const [unit, length] = fitting;
  // For 21 days, year and month are too long, so week is chosen and 21 / 7 gives "in 3 weeks".
  return new Intl.RelativeTimeFormat(locale, { numeric: 'always' }).format(Math.round(days / length), unit);
}

interface StyleResult {
  description?: string;
  details?: string;
  updated?: number;
  unchanged?: number;
  scanned?: number;
  meta?: { updated?: number; participants_scanned?: number };
}

/**
 * Returns how many participants have changed, or null if the response contains no counts. Throws if the style was
 * refused.
 */
export function readStyleResult(
  text: string | null | undefined,
): { updated: number; unchanged: number } | null {
  // This bare word is not JSON, so it has to be caught before parsing or it would be thrown as an
  // error.
  if (text === 'SUCCESS') return null;
  const answer = parseJsonObject<StyleResult>(text);
  if (!answer || answer.description === 'ERROR') {
    // A parsed refusal supplies its details, while an answer that cannot be parsed is shown as it
    // came. The fixed text covers an empty message.
    throw new Error((answer ? answer.details : text) || 'Failed to apply participant data style');
  }
  // Counts may stand at the top level or inside meta; the top level takes precedence.
  const updated = answer.updated ?? answer.meta?.updated ?? 0;
  const scanned = answer.scanned ?? answer.meta?.participants_scanned ?? 0;
  // With 3 updated out of 10 scanned this gives 7. The lower bound of 0 matters when the scanned
  // count is missing or smaller than the updated one.
  return { updated, unchanged: answer.unchanged ?? Math.max(0, scanned - updated) };
}
