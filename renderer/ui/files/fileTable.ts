import Papa from 'papaparse';
import { readFileText, type FileProblem } from './fileText';
import { forEachInSlices, yieldToWindow } from './inSlices';

/** The cells of one or more delimited files. Rows are arrays, because a header may be any string, even "__proto__". */
export interface FileTable {
  /** If the files have no headers, columns are named by their position, starting with "0". */
  columns: string[];
  rows: string[][];
  problems: FileProblem[];
}

export const NO_TABLE: FileTable = { columns: [], rows: [], problems: [] };

/**
 * If two separators fit equally well, the first one is used. The characters that are rare in ordinary text therefore
 * come first.
 */
export const LIST_SEPARATORS = ['|', ';', ','];
const SAMPLE = { characters: 65_536, rows: 20 };
const CHUNK_CHARACTERS = 262_144;
const MAX_COLUMNS = 500;

const isBlank = (cell: string) => cell.trim() === '';

/**
 * Returns the separator that splits the first lines into the most cells. Three rules avoid wrong guesses:
 * - No row counts for more cells than the first row.
 * - Cells that begin with a space do not count: "Ruiz, Ana" is one text.
 * - The full stop is tried last, because dates and times contain it.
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

/** Parses in chunks to keep the window responsive. The parser's own worker thread fails in the bundled page. */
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
        // The last line of a chunk may be incomplete. It is parsed again with the next chunk.
        const error = errors.find(({ type, row = 0 }) => type === 'Quotes' && row < data.length);
        if (error) badQuoteRow ??= parsed + (error.row ?? 0) + 1;
        parsed += data.length;
        for (const line of data) if (!line.every(isBlank)) lines.push(line);
        parser.pause();
        void yieldToWindow().then(() => parser.resume());
      },
      complete: () => resolve({ lines, badQuoteRow }),
    });
  });
}

/** Adds a number to a repeated header, and names a column without a header by its position. */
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
  // Some programs write the separator in the first line, such as "sep=;".
  const [separatorLine = '', separator = guessSeparator(text, separators)] = /^sep=(.)\n/i.exec(text) ?? [];
  const { lines, badQuoteRow } = await parseLines(text.slice(separatorLine.length), separator);
  const problems: FileProblem[] = [];
  const addProblem = (problem: FileProblem) => problems.push({ ...problem, file: file.name });

  const [first] = lines;
  if (!first || first.length > MAX_COLUMNS) {
    addProblem({ text: first ? '{{file}} has too many columns.' : '{{file}} is empty.' });
    return { ...NO_TABLE, problems };
  }
  if (badQuoteRow !== null) {
    addProblem({
      text: '{{file}}: a quotation mark in row {{name}} is not closed properly. The rows after it may be missing.',
      name: String(badQuoteRow),
    });
  }
  const isHeader = (line: string[]) => hasHeaders && first.every((cell, index) => cell === line[index]);
  const rows = hasHeaders ? lines.filter((line) => !isHeader(line)) : lines;
  if (lines.length - rows.length > 1)
    addProblem({ text: '{{file}}: the header row is repeated. It was left out.' });

  const names = hasHeaders ? first.map((cell) => cell.trim()) : [];
  const name = names.find((cell, index) => cell !== '' && names.indexOf(cell) !== index);
  if (name) addProblem({ text: '{{file}}: two columns are named {{name}}.', name });

  const count = rows.filter(
    (row) =>
      row.length !== first.length && (row.length < first.length || !row.slice(first.length).every(isBlank)),
  ).length;
  if (count > 0)
    addProblem({ text: '{{file}}: {{count}} row(s) have more or fewer cells than the first.', count });

  return {
    columns: hasHeaders ? columnNames(first) : first.map((_, index) => String(index)),
    rows,
    problems,
  };
}

/** Combines the rows of all files. Files that cannot be used are skipped and reported in `problems`. */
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

export type ColumnMatching = ReadonlyMap<string, string>;

export const IGNORED_COLUMN = { label: '(ignore)', value: 'ignore' };

/**
 * Returns the position of each field's cell in a row. If two columns match the same field, the later column is used.
 */
export function targetPositions(columns: readonly string[], matching: ColumnMatching): Map<string, number> {
  const positions = new Map<string, number>();
  for (const [position, column] of columns.entries()) {
    const target = matching.get(column);
    if (target && target !== IGNORED_COLUMN.value) positions.set(target, position);
  }
  return positions;
}

/** Keeps only letters and digits, in lower case, to compare headers. */
export const normalizeMatchKey = (text: string): string => text.toLowerCase().replace(/[^a-z0-9]/g, '');
