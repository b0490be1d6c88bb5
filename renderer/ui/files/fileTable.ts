import Papa from 'papaparse';
import { readFileText, type FileProblem } from './fileText';
import { forEachInSlices, letWindowWork } from './inSlices';

/** The cells of delimited files. Rows are lists, not records: a header may be any text, "__proto__" too. */
export interface FileTable {
  /** The header texts; without headers the positions, from "0". */
  columns: string[];
  /** Each has one cell for each column. */
  rows: string[][];
  problems: FileProblem[];
}

export const NO_TABLE: FileTable = { columns: [], rows: [], problems: [] };

/** Of two that fit alike the first counts: the one that texts hold less often. */
export const LIST_SEPARATORS = ['|', ';', ','];
const SAMPLE = { characters: 65_536, rows: 20 };
const CHUNK_CHARACTERS = 262_144;
const MOST_COLUMNS = 500;

const isBlank = (cell: string) => cell.trim() === '';

/**
 * The separator that splits the first lines into the most cells; no row counts for more than the very first. Nor does a
 * cell that begins with a blank: "Ruiz, Ana" is one text. Dates and times hold full stops, so those come last.
 */
function guessSeparator(text: string, separators: readonly string[]): string {
  const sample = text.slice(0, SAMPLE.characters).trimStart();
  const countCells = (delimiter: string) => {
    const { data } = Papa.parse<string[]>(sample, {
      delimiter,
      preview: SAMPLE.rows,
      skipEmptyLines: 'greedy',
    });
    const width = data[0]?.length ?? 0;
    if (width < 2) return 0;
    const cells = data.flatMap((row) => (row.length > 1 ? row.slice(0, width) : []));
    return cells.filter((cell) => !cell.startsWith(' ')).length;
  };
  const counts = separators.map((separator) => ({ separator, cells: countCells(separator) }));
  const [best] = counts.sort((a, b) => b.cells - a.cells);
  if (best && best.cells > 0) return best.separator;
  return countCells('.') > 0 ? '.' : ',';
}

/** Parses part after part, and the window works in between. The library's own worker fails in the bundled page. */
function parseLines(
  text: string,
  delimiter: string,
): Promise<{ lines: string[][]; badQuoteRow: number | null }> {
  const lines: string[][] = [];
  let badQuoteRow: number | null = null;
  let parsed = 0;
  return new Promise((resolve) => {
    Papa.parse<string[]>(text, {
      delimiter,
      chunkSize: CHUNK_CHARACTERS,
      chunk: ({ data, errors }: Papa.ParseResult<string[]>, parser: Papa.Parser) => {
        // The last line of a part is cut off, and is judged with the next one.
        const error = errors.find(({ type, row = 0 }) => type === 'Quotes' && row < data.length);
        if (error) badQuoteRow ??= parsed + (error.row ?? 0) + 1;
        parsed += data.length;
        for (const line of data) if (!line.every(isBlank)) lines.push(line);
        parser.pause();
        void letWindowWork().then(() => parser.resume());
      },
      complete: () => resolve({ lines, badQuoteRow }),
    });
  });
}

/** A header that stands twice gets a number; one without text is named by its position. */
function columnNames(header: readonly string[]): string[] {
  const seen = new Map<string, number>();
  return header.map((cell, position) => {
    const name = cell.replace(/^\uFEFF/, '').trim();
    const earlier = seen.get(cell) ?? 0;
    seen.set(cell, earlier + 1);
    if (name === '') return `(${position})`;
    return earlier === 0 ? name : `${name}_${earlier}`;
  });
}

async function readTable(file: File, hasHeaders: boolean, separators: readonly string[]): Promise<FileTable> {
  const text = await readFileText(file);
  if (typeof text !== 'string') return { ...NO_TABLE, problems: [text] };
  // Some programs tell spreadsheets the separator in a line of its own.
  const [told = '', separator = guessSeparator(text, separators)] = /^sep=(.)\n/i.exec(text) ?? [];
  const { lines, badQuoteRow } = await parseLines(text.slice(told.length), separator);
  const problems: FileProblem[] = [];
  const tell = (problem: FileProblem) => problems.push({ ...problem, file: file.name });

  const [first] = lines;
  if (!first || first.length > MOST_COLUMNS) {
    tell({ text: first ? '{{file}} has too many columns.' : '{{file}} is empty.' });
    return { ...NO_TABLE, problems };
  }
  if (badQuoteRow !== null) {
    tell({
      text: '{{file}}: a quotation mark in row {{name}} is not closed properly. The rows after it may be missing.',
      name: String(badQuoteRow),
    });
  }
  const isHeader = (line: string[]) => hasHeaders && first.every((cell, index) => cell === line[index]);
  const rows = hasHeaders ? lines.filter((line) => !isHeader(line)) : lines;
  if (lines.length - rows.length > 1)
    tell({ text: '{{file}}: the header row is repeated. It was left out.' });

  const names = hasHeaders ? first.map((cell) => cell.trim()) : [];
  const name = names.find((cell, index) => cell !== '' && names.indexOf(cell) !== index);
  if (name) tell({ text: '{{file}}: two columns are named {{name}}.', name });

  const count = rows.filter(
    (row) =>
      row.length !== first.length && (row.length < first.length || !row.slice(first.length).every(isBlank)),
  ).length;
  if (count > 0) tell({ text: '{{file}}: {{count}} row(s) have more or fewer cells than the first.', count });

  return {
    columns: hasHeaders ? columnNames(first) : first.map((_, index) => String(index)),
    rows,
    problems,
  };
}

/** One table of all files, in the order in which they were chosen. A file that cannot be used is told and left out. */
export async function readFileTable(
  files: readonly File[],
  hasHeaders: boolean,
  separators: readonly string[] = LIST_SEPARATORS,
): Promise<FileTable> {
  const tables = await Promise.all(files.map((file) => readTable(file, hasHeaders, separators)));
  const columns = [...new Set(tables.flatMap((table) => table.columns))];
  const rows: string[][] = [];
  for (const table of tables) {
    const positions = columns.map((column) => table.columns.lastIndexOf(column));
    const isInPlace = positions.every((position, index) => position === index);
    await forEachInSlices(table.rows, (row) =>
      rows.push(isInPlace && row.length === columns.length ? row : positions.map((at) => row[at] ?? '')),
    );
  }
  return { columns, rows, problems: tables.flatMap((table) => table.problems) };
}

/** What each column was matched to, by its name. */
export type ColumnMatching = ReadonlyMap<string, string>;

export const IGNORED_COLUMN = { label: '(ignore)', value: 'ignore' };

/** Where the cells of each target stand in a row; of two columns with one target the later counts. */
export function targetPositions(columns: readonly string[], matching: ColumnMatching): Map<string, number> {
  const positions = new Map<string, number>();
  for (const [position, column] of columns.entries()) {
    const target = matching.get(column);
    if (target && target !== IGNORED_COLUMN.value) positions.set(target, position);
  }
  return positions;
}

/** Headers are compared by their letters and digits alone. */
export const normalizeMatchKey = (text: string): string => text.toLowerCase().replace(/[^a-z0-9]/g, '');
