import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridSortItem } from '../state/gridHandle';
import { columnValue, isEmptyValue, plainText } from './columnValue';

const collator = new Intl.Collator(undefined, { numeric: true });

/** Numbers come before strings. Numbers within strings are compared by value, so "Km 2" comes before "Km 10". */
export function compareValues(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  if (typeof a === 'number') return -1;
  if (typeof b === 'number') return 1;
  return collator.compare(orderedText(a), orderedText(b));
}

/** Adds the trailing zero that speeds omit. Otherwise, "38.5 Km/h" would come before "38.13 Km/h". */
function orderedText(value: unknown): string {
  const text = plainText(value);
  return text.endsWith(' Km/h') ? text.replace(/(?<=\.\d) /, '0 ') : text;
}

/** Rows without a value come last, even in descending order. */
export function sortRows(
  rows: readonly GridRow[],
  columns: ReadonlyMap<string, AnyColumn>,
  sortModel: readonly GridSortItem[],
): readonly GridRow[] {
  const keys = sortModel.flatMap(({ field, sort }) => {
    const column = columns.get(field);
    return column ? [sortKeys(column, rows, sort === 'desc' ? -1 : 1)] : [];
  });
  if (keys.length === 0) return rows;

  const order = Array.from(rows, (_, index) => index);
  order.sort((a, b) => {
    for (const key of keys) {
      const difference = key[a]! - key[b]!;
      if (difference !== 0) return difference;
    }
    return a - b;
  });
  return order.map((index) => rows[index]!);
}

/**
 * Returns the position of each row when sorted by one column. Each different value is compared only once, which is
 * faster in long lists.
 */
function sortKeys(column: AnyColumn, rows: readonly GridRow[], direction: number): number[] {
  if (column.sortComparator) return comparedKeys(column.sortComparator, rows, direction);
  const values = rows.map((row) => columnValue(column, row));
  const ordered = [...new Set(values)].filter((value) => !isEmptyValue(value)).sort(compareValues);
  const places = new Map(ordered.map((value, index) => [value, index * direction]));
  return values.map((value) => places.get(value) ?? Number.MAX_SAFE_INTEGER);
}

/** Like `sortKeys`, for columns that have a `sortComparator`. */
function comparedKeys(
  compare: (a: GridRow, b: GridRow) => number,
  rows: readonly GridRow[],
  direction: number,
): number[] {
  const ordered = [...rows].sort(compare);
  const places = new Map<GridRow, number>();
  let place = 0;
  ordered.forEach((row, index) => {
    if (index > 0 && compare(ordered[index - 1]!, row) !== 0) place += direction;
    places.set(row, place);
  });
  return rows.map((row) => places.get(row)!);
}
