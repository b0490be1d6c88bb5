/**
 * Thousands of records of the same type, stored as one list of values per field. As JSON, this takes a fifth of the
 * space, and the page does not have to create an object for each record. Missing values are stored as null.
 */
export interface PackedRecords {
  count: number;
  /** One list of values per column. If all records have the same value, the list contains it only once. */
  columns: unknown[][];
  /** The structure of a record, with a column index in place of each value. */
  shape: Shape;
}

type Shape = number | Shape[] | { [field: string]: Shape };

/**
 * The structure of a record, with a function in place of each value. The function returns the value for a given row.
 */
export type FieldsOf<Row> = ((row: Row) => unknown) | FieldsOf<Row>[] | { [field: string]: FieldsOf<Row> };

export function packRecords<Row>(rows: readonly Row[], fields: FieldsOf<Row>): PackedRecords {
  const getters = gettersOf(fields);
  const values = getters.map(() => new Array<unknown>(rows.length).fill(null));
  // This loop goes row by row, because the values of one row are close together in memory.
  rows.forEach((row, index) => {
    for (let column = 0; column < getters.length; column += 1) values[column]![index] = getters[column]!(row);
  });

  const columns: unknown[][] = [];
  const numbers = new Map(getters.map((getter, index) => [getter, columnNumber(columns, values[index]!)]));
  const shapeOf = (part: FieldsOf<Row>): Shape => {
    if (typeof part === 'function') return numbers.get(part)!;
    if (Array.isArray(part)) return part.map(shapeOf);
    return Object.fromEntries(Object.entries(part).map(([field, inner]) => [field, shapeOf(inner)]));
  };
  return { count: rows.length, shape: shapeOf(fields), columns };
}

function gettersOf<Row>(part: FieldsOf<Row>): ((row: Row) => unknown)[] {
  return typeof part === 'function' ? [part] : Object.values(part).flatMap(gettersOf<Row>);
}

function columnNumber(columns: unknown[][], values: unknown[]): number {
  const column = values.every((value) => value === values[0]) ? values.slice(0, 1) : values;
  const known = columns.findIndex(
    (other) => other.length === column.length && other.every((value, index) => value === column[index]),
  );
  return known < 0 ? columns.push(column) - 1 : known;
}

export function findPacked<Row extends object, Field extends string & keyof Row>(
  { count, columns, shape }: PackedRecords,
  field: Field,
  isSought: (value: Row[Field]) => boolean,
): Row[] {
  const unpack = (part: Shape | undefined, index: number): unknown => {
    if (typeof part === 'number') return columns[part]?.[columns[part].length > 1 ? index : 0];
    if (!part) return undefined;
    if (Array.isArray(part)) return part.map((each) => unpack(each, index)).filter((value) => value != null);
    const values = Object.entries(part).map(([name, each]) => [name, unpack(each, index)] as const);
    const known = values.filter(([, value]) => value != null);
    return known.length > 0 ? Object.fromEntries(known) : undefined;
  };
  const sought = (shape as Record<string, Shape>)[field];
  return Array.from({ length: count }, (_, index) => index)
    .filter((index) => isSought(unpack(sought, index) as Row[Field]))
    .map((index) => unpack(shape, index) as Row);
}
