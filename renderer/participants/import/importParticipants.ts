import i18next, { t } from 'i18next';
import { dateReader } from '../../domain/formats/datePatterns';
import { readTimeOfDay } from '../../domain/formats/dates';
import { applyNameCase, labelKey, withoutSpaces } from '../../domain/formats/nameCase';
import type { GenderMapping, Group, NewParticipantInfoInput, Race } from '../../domain/generated/records';
import { chipKey } from '../../domain/rules/chipKey';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { normalizeParticipantDataStyle } from '../../domain/rules/participantDataStyle';
import { getParticipantGroupIds } from '../../domain/rules/participantGroupRules';
import { classifyGenderBucket } from '../../domain/rules/participantStatistics';
import { parseParticipantGroups } from '../../grids/columns/groupTexts';
import { targetPositions, type ColumnMatching, type FileTable } from '../../ui/files/fileTable';
import { forEachInSlices } from '../../ui/files/inSlices';
import { normalizeEmailInput, normalizePhoneInput } from '../form/contactFields';
import { resolveCountryCode } from '../form/resolveCountryCode';
import { CUSTOM_PREFIX } from './columnTargets';

export interface ImportParticipant {
  input: NewParticipantInfoInput;
  raceName: string | null;
  hasInvalidEmail: boolean;
  hasInvalidPhone: boolean;
  hasNormalizedPhone: boolean;
  hasUnreadBirth: boolean;
  hasUnreadYear: boolean;
  hasUnreadStart: boolean;
}

export interface ImportList {
  participants: ImportParticipant[];
  /** The rows to send. Only the first row with each bib is sent. */
  unique: NewParticipantInfoInput[];
  duplicated: string[];
  withoutBib: number;
}

export const NO_IMPORT_LIST: ImportList = { participants: [], unique: [], duplicated: [], withoutBib: 0 };

type ImportRace = Pick<Race, 'race_token' | 'name' | 'aliases'>;

interface ImportSettings {
  matching: ColumnMatching;
  dateFormat: string | null;
  races: readonly ImportRace[];
  event: { gender_mapping?: GenderMapping | null; participant_data_style?: unknown } | null;
}

const LATEST_YEAR = 9999;

/** A two-digit year means the most recent one: many lists write 85 for 1985. */
function yearOf(cell: string, thisYear: number): number | null {
  const year = Number(cell);
  if (/^\d\d$/.test(cell)) return thisYear - ((thisYear - year) % 100);
  return cell !== '' && Number.isInteger(year) && year >= 0 && year <= LATEST_YEAR ? year : null;
}

/** Keeps punctuation between digits, so that "4.2K" does not match "42K". */
const looseName = (name: string) =>
  withoutSpaces(
    name
      .normalize('NFKC')
      .toLowerCase()
      .replace(/[\p{P}\s]+/gu, ' '),
  );

/** Tries the exact name, then an exact alias, then similar names. Returns undefined if several races match. */
function raceFinder(races: readonly ImportRace[]): (cell: string | undefined) => ImportRace | undefined {
  const known = (race: ImportRace, name: string) => ({ race, name: name.trim(), loose: looseName(name) });
  const names = races.map((race) => known(race, race.name ?? ''));
  const aliases = races.flatMap((race) => (race.aliases ?? '').split(',').map((alias) => known(race, alias)));

  return (cell = '') => {
    const { name, loose } = known({}, cell);
    if (loose === '') return undefined;
    const isExact = (each: { name: string }) => each.name === name;
    const similar = [...names, ...aliases].filter((each) => each.loose === loose);
    const found = [names.filter(isExact), aliases.filter(isExact), similar].find(({ length }) => length > 0);
    const [race, ...others] = new Set(found?.map((each) => each.race));
    return others.length === 0 ? race : undefined;
  };
}

/** Most columns repeat the same few hundred values. */
function memoize<Value>(read: (cell: string | undefined) => Value): (cell: string | undefined) => Value {
  const known = new Map<string | undefined, Value>();
  return (cell) => {
    if (!known.has(cell)) known.set(cell, read(cell));
    return known.get(cell) as Value;
  };
}

/** Removes the blanks of database exports, and the apostrophe that keeps spreadsheets from evaluating a formula. */
const textOf = (cell = '') => cell.trim().replace(/^'(?=[=+@-])/, '');

/** Many lists use a dash for participants without a chip. */
function readChip(cell: string | undefined): string | undefined {
  return cell && !/[\p{L}\p{N}]/u.test(cell) ? '' : cell;
}

function rowReader(columns: readonly string[], { matching, dateFormat, races, event }: ImportSettings) {
  const positions = targetPositions(columns, matching);
  const custom = [...positions].filter(([target]) => target.startsWith(CUSTOM_PREFIX));
  const style = normalizeParticipantDataStyle(event?.participant_data_style);
  const readDate = dateFormat ? dateReader(dateFormat) : () => null;
  const raceOf = memoize(raceFinder(races));
  const countryOf = memoize(resolveCountryCode);
  const primaryLabels = Object.keys(i18next.store.data).map((lng) => t('primary', { lng }));
  const groupsOf = memoize((cell) => (cell ? parseParticipantGroups(cell, primaryLabels) : {}));
  const thisYear = new Date().getFullYear();
  const genderOf = memoize(
    (cell) => cell && (mapGenderValue(event?.gender_mapping, cell).mappedValue || cell),
  );
  const styled = (field: keyof typeof style) => memoize((cell) => applyNameCase(cell, style[field]));
  const [name, lastname, city, club, team] = [
    styled('name'),
    styled('lastname'),
    styled('city'),
    styled('club'),
    styled('team'),
  ];

  return (row: readonly string[]): ImportParticipant => {
    /** Undefined if no column was matched to the field. The field is then not sent. */
    const cell = (target: string) =>
      positions.has(target) ? textOf(row[positions.get(target)!]) : undefined;
    const email = normalizeEmailInput(cell('email'));
    const phone = normalizePhoneInput(cell('telephone'));
    const race = raceOf(cell('race'));
    const [start = '', birth = '', year = ''] = [cell('individual_start_time'), cell('dob'), cell('yob')];
    const input: NewParticipantInfoInput = {
      bib: cell('bib'),
      chip: readChip(cell('chip')),
      name: name(cell('name')),
      // Null keeps the stored last name. An empty string means that the list has no such column, so `name` may contain
      // the full name.
      lastname: positions.has('lastname') ? lastname(cell('lastname')) || null : '',
      city: city(cell('city')),
      club: club(cell('club')),
      team: team(cell('team')),
      gender: genderOf(cell('gender')),
      age_group: cell('age_group'),
      ...groupsOf(cell('group_id')),
      individual_start_time: readTimeOfDay(start),
      dob: readDate(birth),
      yob: yearOf(year, thisYear),
      country: countryOf(cell('country')),
    };
    if (positions.has('email')) input.email = email.normalized;
    if (positions.has('telephone')) input.telephone = phone.normalized;
    if (positions.has('race')) input.race_token = race?.race_token ?? null;
    if (custom.length > 0) {
      input.custom_fields = custom.map(([target, position]) => ({
        field_name: target.slice(CUSTOM_PREFIX.length),
        value: textOf(row[position]),
      }));
    }
    return {
      input,
      raceName: race?.name ?? null,
      hasInvalidEmail: !email.isValid,
      hasInvalidPhone: !phone.isValid,
      hasNormalizedPhone: phone.hasValue && phone.isValid && phone.changed,
      hasUnreadBirth: birth !== '' && input.dob === null,
      hasUnreadYear: year !== '' && input.yob === null,
      hasUnreadStart: start !== '' && input.individual_start_time === null,
    };
  };
}

/** The bib is the key, so rows without a bib are left out. */
export async function buildImportParticipants(
  { columns, rows }: FileTable,
  settings: ImportSettings,
): Promise<ImportList> {
  const read = rowReader(columns, settings);
  const list: ImportList = { participants: [], unique: [], duplicated: [], withoutBib: 0 };
  const bibs = new Set<string>();
  await forEachInSlices(rows, (row) => {
    const participant = read(row);
    const { bib } = participant.input;
    if (!bib) {
      list.withoutBib += 1;
      return;
    }
    list.participants.push(participant);
    if (bibs.has(bib)) list.duplicated.push(bib);
    else list.unique.push(participant.input);
    bibs.add(bib);
  });
  return list;
}

/** Each chip can belong to only one participant. */
export function repeatedChips(rows: readonly NewParticipantInfoInput[]): string[] {
  const seen = new Set<string>();
  const repeated = new Set<string>();
  for (const row of rows) {
    const chip = chipKey(row.chip);
    if (chip && seen.has(chip)) repeated.add(chip);
    seen.add(chip);
  }
  return [...repeated];
}

/** Returns the gender values that the event maps to neither men nor women. */
export function unknownGenders(
  rows: readonly NewParticipantInfoInput[],
  mapping: GenderMapping | null | undefined,
): string[] {
  const words = new Set(rows.map(({ gender }) => gender?.trim() ?? ''));
  return [...words].filter((word) => word !== '' && classifyGenderBucket(word, mapping) === 'UNKNOWN');
}

/**
 * Returns the groups that the event does not have, in quotation marks, because a misspelled list of groups is a single
 * name that contains commas.
 */
export function unknownGroups(
  rows: readonly NewParticipantInfoInput[],
  groups: readonly Pick<Group, 'label'>[],
): string[] {
  const known = new Set(groups.map(({ label }) => labelKey(label)));
  const unknown: string[] = [];
  for (const label of new Set(rows.flatMap(getParticipantGroupIds))) {
    if (!known.has(labelKey(label))) unknown.push(`"${label}"`);
    known.add(labelKey(label));
  }
  return unknown;
}

export function reviewFigures(participants: readonly ImportParticipant[]) {
  const count = (has: (participant: ImportParticipant) => boolean) => participants.filter(has).length;
  const byRace = new Map<string, number>();
  for (const { raceName } of participants) {
    if (raceName !== null) byRace.set(raceName, (byRace.get(raceName) ?? 0) + 1);
  }
  return {
    emailCount: count(({ hasInvalidEmail }) => hasInvalidEmail),
    phoneCount: count(({ hasInvalidPhone }) => hasInvalidPhone),
    normalizedPhones: count(({ hasNormalizedPhone }) => hasNormalizedPhone),
    unreadBirths: count(({ hasUnreadBirth }) => hasUnreadBirth),
    unreadYears: count(({ hasUnreadYear }) => hasUnreadYear),
    unreadStarts: count(({ hasUnreadStart }) => hasUnreadStart),
    withoutRace: count(({ raceName }) => raceName === null),
    byRace,
  };
}
