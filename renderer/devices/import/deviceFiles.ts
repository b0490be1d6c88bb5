/*
 * Turns the backup files of timing devices into passings with timestamps in one common form. A
 * format entry names the reader for its files: most readers go through byLines with a function for
 * a single line, and one reads a table with headers. readDeviceFiles runs the chosen reader on the
 * files, merges the results in time order and filters repeated reads for the one format that needs
 * it. Rows that give no passing are counted and returned as problems, so a bad row does not stop
 * the import.
 */
import { parseJsonLine, readingOfLine } from '../../domain/formats/readingLine';
import { readFileTable } from '../../ui/files/fileTable';
import { readFileText, type FileProblem } from '../../ui/files/fileText';
import type { FileKind } from '../../ui/files/ImportFileDropzone';
import { forEachInSlices } from '../../ui/files/inSlices';
import { inTimeOrder, timestampReader, type ImportedPassing, type ImportedPassings } from './passingList';

export const DEVICE_PATTERNS = { date: 'yyyy-MM-dd', time: 'HH:mm:ss.SSS' };
const readTimestamp = timestampReader(DEVICE_PATTERNS);

/**
 * Captures the chip before the first colon and the time after it, as in
 * E1:2024-05-01_10:15:30.250. It checks digits only, so month 13 matches here and is rejected
 * later by readTimestamp.
 */
const FEIBOT_ROW_PATTERN = /^([^:]+):(\d{4}-\d\d-\d\d_\d\d:\d\d:\d\d\.\d{3})$/;
const SKIPPED_ROWS = '{{file}}: {{count}} row(s) without a passing were left out.';

/**
 * Receives a trimmed line that is not blank. Returning null marks the line as invalid and adds it
 * to the skipped count.
 */
type LineReader = (line: string, file_name: string, line_number: number) => ImportedPassing | null;

/**
 * The source row is stored in the metadata with its file name and line number, so a passing can be
 * traced back to the backup. The Z is appended because the reading's timestamp comes without a
 * zone.
 */
const drelixLine: LineReader = (line, file_name, line_number) => {
  const original_row = parseJsonLine(line);
  const reading = original_row && readingOfLine(original_row);
  if (!reading) return null;
  const drelix_backup = { version: 1, source: 'BACKUP_FILE', file_name, line_number, original_row };
  return {
    chip: reading.chip,
    bib: null,
    timestamp: `${reading.timestamp}Z`,
    device_metadata: JSON.stringify({ drelix_backup }),
  };
};

/**
 * The chip is normally split over two fields: E200 and A1 give E200A1. If either half is empty,
 * the eighth field is used instead, which is why shorter lines are rejected.
 */
const zentroLine: LineReader = (line) => {
  const fields = line.split(';');
  if (fields.length < 8) return null;
  const [record, firstHalf, secondHalf, date, time, , , wholeChip] = fields;
  const chip = firstHalf && secondHalf ? firstHalf + secondHalf : wholeChip;
  const timestamp = readTimestamp(`${date} ${time}`, ' ');
  return record && chip && timestamp ? { chip, bib: null, timestamp } : null;
};

/**
 * Only the text before the first comma is read. Quotes are removed before matching, since the
 * pattern must cover the whole text. A mismatch leaves chip and time empty, and the missing
 * timestamp then rejects the line.
 */
const feibotLine: LineReader = (line) => {
  const [first = ''] = line.split(',', 1);
  const reading = first
    .trim()
    .replace(/^"(.*)"$/, '$1')
    .trim();
  const [, chip = '', time = ''] = FEIBOT_ROW_PATTERN.exec(reading) ?? [];
  const timestamp = readTimestamp(time, '_');
  return timestamp ? { chip: chip.trim(), bib: null, timestamp } : null;
};

const chronelLine: LineReader = (line) => {
  const fields = line.split(';');
  if (fields.length < 12) return null;
  const [record, chip, bib, date, time] = fields;
  const timestamp = readTimestamp(`${date} ${time}`, ' ');
  // A chip or a bib is enough. An empty one becomes null, so a line with just bib 7 gives chip
  // null and bib 7.
  return record && (chip || bib) && timestamp ? { chip: chip || null, bib: bib || null, timestamp } : null;
};

type FileReader = (file: File) => Promise<ImportedPassings>;

const skipped = (text: string, { name }: File, count: number): FileProblem[] =>
  count > 0 ? [{ text, file: name, count }] : [];

function byLines(readLine: LineReader, skippedText = SKIPPED_ROWS): FileReader {
  return async (file) => {
    const text = await readFileText(file);
    if (typeof text !== 'string') return { passings: [], problems: [text] };
    const passings: ImportedPassing[] = [];
    let invalidRows = 0;
    // Trimming also removes the carriage return of Windows line ends. Blank lines are not counted
    // as invalid, but they do count in the line number, which therefore matches the position in
    // the file.
    await forEachInSlices(text.split('\n'), (untrimmed, index) => {
      const line = untrimmed.trim();
      if (line === '') return;
      const passing = readLine(line, file.name, index + 1);
      if (passing) passings.push(passing);
      else invalidRows += 1;
    });
    return { passings, problems: skipped(skippedText, file, invalidRows) };
  };
}

const cloudDeviceFile: FileReader = async (file) => {
  const { columns, rows, problems } = await readFileTable([file], true);
  const passings: ImportedPassing[] = [];
  await forEachInSlices(rows, (row) => {
    // A missing column has index -1 and reads as undefined. Both that and an empty cell become
    // null, so the ?? below can fall back from chip to participant_id.
    const cell = (name: string) => row[columns.indexOf(name)] || null;
    const [chip, bib] = [cell('chip') ?? cell('participant_id'), cell('bib')];
    const timestamp = readTimestamp(cell('timestamp') ?? '', 'T');
    if (timestamp && cell('num_passing') && (chip || bib)) passings.push({ chip, bib, timestamp });
  });
  return { passings, problems: [...problems, ...skipped(SKIPPED_ROWS, file, rows.length - passings.length)] };
};

export interface PassingsFileFormat {
  label: string;
  type: string;
  kind: FileKind;
  /** Undefined for custom lists, because the operator assigns their columns. */
  read?: FileReader;
}

export const CSV_LIST: PassingsFileFormat = { label: 'CSV file', type: 'USER_CSV', kind: 'CSV' };

export const PASSINGS_FILE_FORMATS: readonly PassingsFileFormat[] = [
  CSV_LIST,
  { label: 'TXT file', type: 'USER_TXT', kind: 'TXT' },
  {
    label: 'Drelix backup file',
    type: 'DRELIX',
    kind: 'TXT',
    read: byLines(drelixLine, '{{count}} invalid backup rows were skipped'),
  },
  { label: 'Zentro 5 backup file', type: 'ZENTRO5', kind: 'CSV', read: byLines(zentroLine) },
  {
    label: 'Feibot backup file',
    type: 'FEIBOT',
    kind: 'CSV',
    read: byLines(feibotLine, 'Ignored {{count}} invalid Feibot row/s'),
  },
  { label: 'TAVIK Cloud device file', type: 'CLOUD_DEVICE', kind: 'CSV', read: cloudDeviceFile },
  { label: 'TAVIK Chronel file', type: 'CHRONEL', kind: 'CSV', read: byLines(chronelLine) },
];

/** Returns 0 if the text is not a positive number. */
export function bounceSeconds(text: string): number {
  // Number rejects trailing text, so "10s" becomes NaN and gives 0, while "2.5" gives 2.5.
  const seconds = Number(text);
  return Number.isFinite(seconds) && seconds > 0 ? seconds : 0;
}

/** Removes each reading that is within the bounce time after the last kept reading of the same chip. */
async function filterBouncedReads(ordered: ImportedPassing[], seconds: number): Promise<ImportedPassing[]> {
  const lastKept = new Map<string, number>();
  const kept: ImportedPassing[] = [];
  await forEachInSlices(ordered, (passing) => {
    // Chips are compared without regard to case, so e1 and E1 share one bounce period.
    const chip = (passing.chip ?? '').toUpperCase();
    const at = Date.parse(passing.timestamp);
    // The input must be in time order, because an earlier time would give a negative difference
    // and be dropped even with 0 seconds. The first reading of a chip passes through -Infinity.
    // With 10 seconds and a kept reading at 00.000, 09.999 is dropped and 10.000 is kept.
    if (at - (lastKept.get(chip) ?? -Infinity) < seconds * 1000) return;
    lastKept.set(chip, at);
    kept.push(passing);
  });
  return kept;
}

/** Files that cannot be used are skipped and reported. */
export async function readDeviceFiles(
  { type, read }: PassingsFileFormat,
  files: readonly File[],
  bounce: number,
): Promise<ImportedPassings> {
  // A format without a reader yields no passings here. The results are merged before the bounce
  // filter, so repeated reads are also found across files.
  const results = read ? await Promise.all(files.map(read)) : [];
  const passings = inTimeOrder(results.flatMap((result) => result.passings));
  return {
    // FEIBOT files contain every reading of a chip while it is on the mat.
    passings: type === 'FEIBOT' ? await filterBouncedReads(passings, bounce) : passings,
    problems: results.flatMap((result) => result.problems),
  };
}
