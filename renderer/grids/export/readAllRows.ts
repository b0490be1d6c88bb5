import type { GridRow } from '../columns/columnModel';

export interface ListPart<Row> {
  rows: readonly Row[];
  /** How many rows the whole list has. */
  total: number;
  /** Changes with the order of the rows, where the backend tells it. */
  version?: unknown;
}

/** Asks the backend for a part of the list that a grid shows, as it is searched and filtered now. */
export type ReadPart<Row> = (part: { offset: number; limit: number }) => Promise<ListPart<Row>>;

const ROWS_AT_ONCE = 1000;

/**
 * Every row of a list that the backend pages, part after part, so that window and backend work in between. What comes
 * on top meanwhile only moves the others towards the end. Rows that move otherwise may fall between two parts, which then
 * have no row in common: so the list is read again in one piece.
 */
export async function readAllRows(
  readPart: ReadPart<GridRow>,
  idOf: (row: GridRow) => string,
  onProgress: (share: number) => void,
): Promise<readonly GridRow[]> {
  const rows = new Map<string, GridRow>();
  const first = await readPart({ offset: 0, limit: ROWS_AT_ONCE });
  let last = first;
  for (const row of first.rows) rows.set(idOf(row), row);
  let isWhole = true;
  for (let offset = ROWS_AT_ONCE; isWhole && offset < last.total; offset += ROWS_AT_ONCE) {
    onProgress(offset / last.total);
    last = await readPart({ offset: offset - 1, limit: ROWS_AT_ONCE + 1 });
    const [joint] = last.rows;
    isWhole = last.version === first.version && joint !== undefined && rows.has(idOf(joint));
    for (const row of last.rows) rows.set(idOf(row), row);
  }
  if (isWhole && rows.size >= first.total) return [...rows.values()];
  return (await readPart({ offset: 0, limit: last.total + ROWS_AT_ONCE })).rows;
}
