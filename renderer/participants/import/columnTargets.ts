import { dateReader } from '../../domain/formats/datePatterns';
import { toSnakeKey } from '../../domain/rules/toSnakeKey';
import { IMPORT_DATE_FORMATS } from '../../domain/rules/importFormats';
import type { Choice } from '../../ui/dialogs/ChoiceField';
import {
  IGNORED_COLUMN,
  normalizeMatchKey,
  targetPositions,
  type ColumnMatching,
  type FileTable,
} from '../../ui/files/fileTable';

/** Chosen instead of a race if the list has a race column. */
export const FROM_FILE = 'from_file';

/** Distinguishes custom fields from standard fields of the same name. */
export const CUSTOM_PREFIX = 'custom:';

const target = (value: string, label: string, ...synonyms: string[]) => ({ value, label, synonyms });

/** The column headers that identify each field, normalized by `normalizeMatchKey`. */
const TARGETS = [
  target('chip', 'Chip', 'chip', 'tag', 'rfid', 'transponder'),
  target('bib', 'BIB', 'bib', 'racenumber', 'bibnumber', 'dorsal', 'number'),
  target('name', 'Name', 'name', 'firstname'),
  target('lastname', 'Lastname', 'lastname', 'surname', 'familyname'),
  target('gender', 'Gender', 'gender', 'sex'),
  target('age_group', 'Age Group', 'agegroup', 'categoria', 'category'),
  target('group_id', 'Group', 'group', 'groupid'),
  target('individual_start_time', 'Start Time', 'start', 'starttime', 'individualstarttime'),
  target('dob', 'Date Of Birth (DOB)', 'dob', 'dateofbirth', 'birthdate', 'fechadenacimiento', 'bdate'),
  target('yob', 'Year Of Birth (YOB)', 'yob', 'yearofbirth', 'birthyear'),
  target('country', 'Country', 'country', 'nation', 'nationality', 'nat', 'countrycode'),
  target('city', 'City', 'city', 'town', 'ciudad'),
  target('team', 'Team', 'team', 'equipo'),
  target('club', 'Club', 'club'),
  target('email', 'Email', 'email', 'mail'),
  target('telephone', 'Telephone', 'telephone', 'phone', 'phonenumber'),
  target('race', 'Race', 'race', 'racename', 'course', 'carrera', 'evento', 'event'),
];

const offeredTargets = (raceChoice: string | null) =>
  TARGETS.filter(({ value }) => value !== 'race' || raceChoice === FROM_FILE);

export function columnTargets(
  raceChoice: string | null,
  customFields: readonly (string | null)[],
  t: (key: string) => string,
): Choice[] {
  return [
    ...offeredTargets(raceChoice).map(({ value, label }) => ({ value, label: t(label) })),
    ...customFields.flatMap((label) => (label ? { label, value: CUSTOM_PREFIX + toSnakeKey(label) } : [])),
  ];
}

/** Skips columns that the operator has already matched. */
export function matchColumns(
  columns: readonly string[],
  chosen: ColumnMatching,
  raceChoice: string | null,
): ColumnMatching {
  const matched = new Map<string, string>();
  const taken = new Set(chosen.values());
  for (const column of columns) {
    const key = normalizeMatchKey(column);
    const found = offeredTargets(raceChoice).find(({ synonyms }) => synonyms.includes(key));
    if (!found || chosen.has(column) || taken.has(found.value)) continue;
    matched.set(column, found.value);
    taken.add(found.value);
  }
  return matched;
}

const SAMPLE_SIZE = 10;
const EARLIEST_BIRTH_YEAR = 1900;
const hasDayAfterYear = (pattern: string) => /^yyyy.?dd/.test(pattern);
/** Formats in which the day comes directly after the year are rare, so they are tried last. */
const DETECTED_PATTERNS = IMPORT_DATE_FORMATS.map(({ value }) => value).sort(
  (a, b) => Number(hasDayAfterYear(a)) - Number(hasDayAfterYear(b)),
);

export function detectDateFormat(
  { columns, rows }: FileTable,
  matching: ColumnMatching,
  thisYear: number,
): string | null {
  const position = targetPositions(columns, matching).get('dob');
  if (position === undefined) return null;
  const sample: string[] = [];
  for (const row of rows) {
    const cell = row[position]?.trim();
    if (cell && sample.push(cell) === SAMPLE_SIZE) break;
  }
  const fits = (pattern: string, text: string) => {
    const year = Number(dateReader(pattern)(text)?.slice(0, 4));
    return text.length === pattern.length && year >= EARLIEST_BIRTH_YEAR && year <= thisYear;
  };
  if (sample.length === 0) return null;
  return DETECTED_PATTERNS.find((pattern) => sample.every((text) => fits(pattern, text))) ?? null;
}

export const NO_DATE_FORMAT = 'You have to select the date format for the DOB information';

/** Returns the reason why the columns cannot be imported, or null if they can. */
export function matchingProblem(
  matching: ColumnMatching,
  raceChoice: string | null,
  dateFormat: string | null,
): string | null {
  const targets = new Set(matching.values());
  if (!targets.has('bib')) return 'You have to select the BIB identification column';
  if (targets.size < 2) return 'You have to select at least the column for BIB value plus one';
  if (raceChoice === FROM_FILE && !targets.has('race')) {
    return 'You have to select the Race column when getting race from file';
  }
  return targets.has('dob') && !dateFormat ? NO_DATE_FORMAT : null;
}

/**
 * Removes matches to fields that are no longer offered, such as "race" after one race was chosen for the whole list.
 */
export function offeredOnly(chosen: ColumnMatching, targets: readonly Choice[]): ColumnMatching {
  const offered = new Set([IGNORED_COLUMN, ...targets].map(({ value }) => value));
  return new Map([...chosen].filter(([, value]) => offered.has(value)));
}
