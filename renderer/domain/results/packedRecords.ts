/**
 * Thousands of records of one kind, as a list of values for each field: that takes a fifth of the text, and a page holds
 * them without an object for each. A missing value and null are the same.
 */
export interface PackedRecords {
  count: number;
  /** Each of one value where all records have the same. */
  columns: unknown[][];
  /** Like a record, with the number of a column in place of each value. */
  shape: Shape;
}

type Shape = number | Shape[] | { [field: string]: Shape };

/** Like a record, with a function in place of each value that tells it of a row. */
export type FieldsOf<Row> = ((row: Row) => unknown) | FieldsOf<Row>[] | { [field: string]: FieldsOf<Row> };

export function packRecords<Row>(rows: readonly Row[], fields: FieldsOf<Row>): PackedRecords {
  const tellers = tellersOf(fields);
  const values = tellers.map(() => new Array<unknown>(rows.length).fill(null));
  // Row by row: what belongs to one row lies together in memory.
  rows.forEach((row, index) => {
    for (let column = 0; column < tellers.length; column += 1) values[column]![index] = tellers[column]!(row);
  });

  const columns: unknown[][] = [];
  const numbers = new Map(tellers.map((teller, index) => [teller, columnNumber(columns, values[index]!)]));
  const shapeOf = (part: FieldsOf<Row>): Shape => {
    if (typeof part === 'function') return numbers.get(part)!;
    if (Array.isArray(part)) return part.map(shapeOf);
    return Object.fromEntries(Object.entries(part).map(([field, inner]) => [field, shapeOf(inner)]));
  };
  return { count: rows.length, shape: shapeOf(fields), columns };
}

function tellersOf<Row>(part: FieldsOf<Row>): ((row: Row) => unknown)[] {
  return typeof part === 'function' ? [part] : Object.values(part).flatMap(tellersOf<Row>);
}

/** Fields with the same values share a column. */
function columnNumber(columns: unknown[][], values: unknown[]): number {
  const column = values.every((value) => value === values[0]) ? values.slice(0, 1) : values;
  const known = columns.findIndex(
    (other) => other.length === column.length && other.every((value, index) => value === column[index]),
  );
  return known < 0 ? columns.push(column) - 1 : known;
}

/** The records in which a field has one of the sought values. */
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
