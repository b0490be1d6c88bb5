import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridSortItem } from '../state/gridHandle';
import { columnValue, isEmptyValue, plainText } from './columnValue';

const collator = new Intl.Collator(undefined, { numeric: true });

/** Numbers by size and before texts, texts as a reader orders them: "Km 2" before "Km 10". */
export function compareValues(a: unknown, b: unknown): number {
  if (typeof a === 'number' && typeof b === 'number') return a - b;
  if (typeof a === 'number') return -1;
  if (typeof b === 'number') return 1;
  return collator.compare(orderedText(a), orderedText(b));
}

/** A speed leaves out its closing zeros, and "38.5 Km/h" would stand among the texts as 38 and 5. */
function orderedText(value: unknown): string {
  const text = plainText(value);
  return text.endsWith(' Km/h') ? text.replace(/(?<=\.\d) /, '0 ') : text;
}

/** The rows in the order asked for; rows without a value come last, whichever the direction. */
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

/** Each row's place among the column's values. Texts are compared once for each value, not for each row. */
function sortKeys(column: AnyColumn, rows: readonly GridRow[], direction: number): number[] {
  if (column.sortComparator) return comparedKeys(column.sortComparator, rows, direction);
  const values = rows.map((row) => columnValue(column, row));
  const ordered = [...new Set(values)].filter((value) => !isEmptyValue(value)).sort(compareValues);
  const places = new Map(ordered.map((value, index) => [value, index * direction]));
  return values.map((value) => places.get(value) ?? Number.MAX_SAFE_INTEGER);
}

/** The same for a column that compares its rows itself; equal rows share a place. */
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
