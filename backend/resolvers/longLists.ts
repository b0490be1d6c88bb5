import type { ExecutionResult } from 'graphql';

/** Longer lists are written to the response in pieces. */
const LONG_LIST_LENGTH = 500;
const RECORDS_PER_PIECE = 150;
/** In characters. A kiosk's view of all participants, for example, is longer. */
const LONG_TEXT_LENGTH = 128 * 1024;

type Select = (records: readonly unknown[]) => unknown;

/**
 * A list that is created while it is sent. Creating hundreds of thousands of passings at once would delay new readings
 * by seconds.
 */
export class LongList {
  constructor(
    private readonly records: Iterable<unknown>,
    private readonly select: Select,
  ) {}

  *pieces(): Generator<string> {
    let part: unknown[] = [];
    let separator = '[';
    for (const record of this.records) {
      if (part.push(record) < RECORDS_PER_PIECE) continue;
      yield separator + this.textOf(part);
      separator = ',';
      part = [];
    }
    if (part.length > 0) yield separator + this.textOf(part);
    yield part.length > 0 || separator === ',' ? ']' : '[]';
  }

  /** For responses that are serialised as a whole, such as those over a socket. */
  toJSON(): unknown {
    return this.select([...this.records]);
  }

  private textOf(part: readonly unknown[]): string {
    return JSON.stringify(this.select(part)).slice(1, -1);
  }
}

/** Passes a generator to GraphQL as if it were a list. Each record is created only when it is sent. */
export const lazyList = <Item>(records: Generator<Item>): Item[] => records as unknown as Item[];

export function isLongList(value: unknown): value is Iterable<unknown> {
  if (Array.isArray(value)) return value.length > LONG_LIST_LENGTH;
  return typeof value === 'object' && value !== null && Symbol.iterator in value;
}

/** Returns undefined for a response without a long list or string. */
export function piecesOfLongResponse({ data, errors }: ExecutionResult): Generator<string> | undefined {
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

const isLongText = (value: unknown): value is string =>
  typeof value === 'string' && value.length > LONG_TEXT_LENGTH;

function* piecesOfText(text: string): Generator<string> {
  yield '"';
  for (let from = 0; from < text.length; from += LONG_TEXT_LENGTH) {
    yield JSON.stringify(text.slice(from, from + LONG_TEXT_LENGTH)).slice(1, -1);
  }
  yield '"';
}
