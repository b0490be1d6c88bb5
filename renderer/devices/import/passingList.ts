import { dateReader, timeReader } from '../../domain/formats/datePatterns';
import { stripTimeZone } from '../../domain/formats/stripTimeZone';
import { targetPositions, type ColumnMatching, type FileTable } from '../../ui/files/fileTable';
import type { FileProblem } from '../../ui/files/fileText';
import { forEachInSlices } from '../../ui/files/inSlices';

export interface ImportedPassing {
  chip: string | null;
  bib: string | null;
  /** Local time, such as "2024-05-01T10:15:30.250Z". Despite the "Z", this is not UTC. */
  timestamp: string;
  /** A JSON string. */
  device_metadata?: string;
}

export interface ImportedPassings {
  /** In chronological order. */
  passings: ImportedPassing[];
  problems: FileProblem[];
}

export const NO_PASSINGS: ImportedPassings = { passings: [], problems: [] };

export const PASSING_COLUMN_TARGETS = [
  { value: 'chip', label: 'Chip' },
  { value: 'bib', label: 'BIB' },
  { value: 'date', label: '[Date]' },
  { value: 'time', label: '[Time]' },
  { value: 'datetime1', label: '[Date][Time]' },
  { value: 'datetime2', label: '[Date];[Time]' },
  { value: 'datetime3', label: '[Date]T[Time]' },
  { value: 'datetime4', label: '[Date] [Time]' },
];

/** The possible separators between date and time, for each kind of column. */
const SEPARATORS = new Map([
  ['datetime1', ''],
  ['datetime2', ';'],
  ['datetime3', 'T'],
  ['datetime4', ' '],
]);

export interface Patterns {
  date: string;
  time: string;
}

/**
 * Returns a function that converts a date and time to a timestamp, ignoring time zones. Invalid input becomes an empty
 * string.
 */
export function timestampReader(patterns: Patterns): (text: string, separator: string) => string {
  const readDate = dateReader(patterns.date);
  const readTime = timeReader(patterns.time);
  const timePieces = patterns.time.split(' ').length;
  // Reused, because nearly all rows of a file have the same date.
  let last = { text: '', date: null as string | null };

  function split(text: string, separator: string): (string | undefined)[] {
    if (separator === '') return [text.slice(0, patterns.date.length), text.slice(patterns.date.length)];
    const pieces = text.split(separator);
    return separator === ' ' && timePieces > 1
      ? [pieces[0], pieces.slice(1, 1 + timePieces).join(' ')]
      : pieces;
  }

  return (text, separator) => {
    const [dateText = '', timeText = ''] = split(stripTimeZone(text), separator);
    if (dateText !== last.text) last = { text: dateText, date: readDate(dateText) };
    const time = readTime(timeText);
    return last.date && time ? `${last.date}T${time}Z` : '';
  };
}

/** All timestamps have the same format, so they can be compared as strings. */
export const inTimeOrder = (passings: ImportedPassing[]): ImportedPassing[] =>
  passings.sort((a, b) => (a.timestamp < b.timestamp ? -1 : Number(a.timestamp > b.timestamp)));

/** Rows without a valid time are skipped and counted. */
export async function buildPassingListPassings(
  { columns, rows }: FileTable,
  matching: ColumnMatching,
  patterns: Patterns,
): Promise<ImportedPassings> {
  const positions = targetPositions(columns, matching);
  const read = timestampReader(patterns);
  const joined = [...SEPARATORS].filter(([target]) => positions.has(target));
  const cell = (row: string[], target: string) => (positions.has(target) ? row[positions.get(target)!]! : '');

  function timestampOf(row: string[]): string {
    const found = joined.find(([target]) => cell(row, target) !== '');
    return found
      ? read(cell(row, found[0]), found[1])
      : read(`${cell(row, 'date')};${cell(row, 'time')}`, ';');
  }

  const passings: ImportedPassing[] = [];
  await forEachInSlices(rows, (row) => {
    const timestamp = timestampOf(row);
    if (timestamp) passings.push({ chip: cell(row, 'chip'), bib: cell(row, 'bib'), timestamp });
  });
  const count = rows.length - passings.length;
  const problems =
    count > 0 ? [{ text: 'Rows without a valid date and time, which are left out: {{count}}', count }] : [];
  return { passings: inTimeOrder(passings), problems };
}

export function passingColumnsProblem(matching: ColumnMatching): string | null {
  const targets = new Set(matching.values());
  if (!targets.has('bib') && !targets.has('chip'))
    return 'You have to select an identification column, BIB or Chip';
  const hasTime =
    (targets.has('date') && targets.has('time')) || [...targets].some((target) => SEPARATORS.has(target));
  return hasTime ? null : 'You have to select the date and time column/s';
}
