import type { GridRow } from '../columns/columnModel';

export interface ListPart<Row> {
  rows: readonly Row[];
  total: number;
  /** Changes whenever the order of the rows changes. Undefined if the backend does not send it. */
  version?: unknown;
}

export type ReadPart<Row> = (part: { offset: number; limit: number }) => Promise<ListPart<Row>>;

const ROWS_AT_ONCE = 1000;

/**
 * Loads all rows of a paged list in parts, so that the window and the backend stay responsive.
 *
 * Each part overlaps the previous part by one row. If that row is not the expected one, rows were deleted or moved, and
 * the whole list is loaded again in a single request. Rows that are added at the top only cause some rows to be loaded
 * twice.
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
