import type { GridColumn, GridRow } from '../columns/columnModel';
import type { GridSortItem } from '../gridHandle';
import { columnValue, isEmptyValue, plainText } from './columnValue';

const collator = new Intl.Collator(undefined, { numeric: true });

/** Numbers by size and before texts, texts as a reader orders them: "Km 2" before "Km 10". */
export function compareValues(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  if (typeof a === 'number') return -1;
  if (typeof b === 'number') return 1;
  return collator.compare(plainText(a), plainText(b));
}

/** The rows in the order asked for; rows without a value come last, whichever the direction. */
export function sortRows(
  rows: readonly GridRow[],
  columns: ReadonlyMap<string, GridColumn>,
  sortModel: readonly GridSortItem[],
): readonly GridRow[] {
  const keys = sortModel.flatMap(({ field, sort }) => {
    const column = columns.get(field);
    if (!column) return [];
    return [{ direction: sort === 'desc' ? -1 : 1, values: rows.map((row) => columnValue(column, row)) }];
  });
  if (keys.length === 0) return rows;

  const order = Array.from(rows, (_, index) => index);
  order.sort((a, b) => {
    for (const { direction, values } of keys) {
      const result = compareKeys(values[a], values[b], direction);
      if (result !== 0) return result;
    }
    return a - b;
  });
  return order.map((index) => rows[index]!);
}

function compareKeys(a: unknown, b: unknown, direction: number): number {
  if (a === b) return 0;
  const emptyA = isEmptyValue(a);
  const emptyB = isEmptyValue(b);
  if (emptyA || emptyB) return Number(emptyA) - Number(emptyB);
  return direction * compareValues(a, b);
}
