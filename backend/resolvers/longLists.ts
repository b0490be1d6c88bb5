import type { ExecutionResult } from 'graphql';

/** Longer lists are written into their answer piece by piece. */
const LONG = 500;
const STEP = 150;
/** So are texts of more letters, such as a kiosk's view of the whole field. */
const LONG_TEXT = 128 * 1024;

/** Cuts records down to what was asked for. */
type Select = (records: readonly unknown[]) => unknown;

/**
 * A list that is made while it is answered. Hundreds of thousands of passings take seconds, longer than a reading may
 * wait, and more memory than all the rest.
 */
export class LongList {
  constructor(
    private readonly records: Iterable<unknown>,
    private readonly select: Select,
  ) {}

  /** The JSON text of the list. */
  *pieces(): Generator<string> {
    let part: unknown[] = [];
    let separator = '[';
    for (const record of this.records) {
      if (part.push(record) < STEP) continue;
      yield separator + this.textOf(part);
      separator = ',';
      part = [];
    }
    if (part.length > 0) yield separator + this.textOf(part);
    yield part.length > 0 || separator === ',' ? ']' : '[]';
  }

  /** For answers that are put into JSON as a whole, such as those over a socket. */
  toJSON(): unknown {
    return this.select([...this.records]);
  }

  private textOf(part: readonly unknown[]): string {
    return JSON.stringify(this.select(part)).slice(1, -1);
  }
}

/** Records that are made one by one when their turn comes; for GraphQL they are a list like any other. */
export const madeOneByOne = <Item>(records: Generator<Item>): Item[] => records as unknown as Item[];

export function isLongList(value: unknown): value is Iterable<unknown> {
  if (Array.isArray(value)) return value.length > LONG;
  return typeof value === 'object' && value !== null && Symbol.iterator in value;
}

/** The text of an answer that holds a long list or text, in pieces; undefined for any other. */
export function piecesOfLongAnswer({ data, errors }: ExecutionResult): Generator<string> | undefined {
  const fields = Object.entries(data ?? {});
  const isLong = !errors && fields.some(([, value]) => value instanceof LongList || isLongText(value));
  return isLong ? piecesOf(fields) : undefined;
}

function* piecesOf(fields: [string, unknown][]): Generator<string> {
  let separator = '{"data":{';
  for (const [name, value] of fields) {
    yield `${separator}${JSON.stringify(name)}:`;
    if (value instanceof LongList) yield* value.pieces();
    else if (isLongText(value)) yield* piecesOfText(value);
    else yield JSON.stringify(value);
    separator = ',';
  }
  yield '}}';
}

const isLongText = (value: unknown): value is string => typeof value === 'string' && value.length > LONG_TEXT;

function* piecesOfText(text: string): Generator<string> {
  yield '"';
  for (let from = 0; from < text.length; from += LONG_TEXT) {
    yield JSON.stringify(text.slice(from, from + LONG_TEXT)).slice(1, -1);
  }
  yield '"';
}
