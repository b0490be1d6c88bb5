import type { ExecutionResult } from 'graphql';
import { letReadingsIn } from './turns';

/** Longer lists are written into their answer piece by piece. */
const LONG = 2000;
const STEP = 500;

/** A list that is JSON text already. */
export class LongList {
  constructor(readonly pieces: readonly string[]) {}

  /** For answers that are put into JSON as a whole, such as those over a socket. */
  toJSON(): unknown {
    return JSON.parse(`[${this.pieces.join()}]`);
  }
}

export const isLongList = (value: unknown): value is readonly unknown[] =>
  Array.isArray(value) && value.length > LONG;

/**
 * Writes a long list of records, each part of it as `select` cuts it down. Hundreds of thousands of passings take
 * seconds: longer than a reading may wait.
 */
export async function writeLongList(
  items: readonly unknown[],
  select: (part: readonly unknown[]) => unknown,
): Promise<LongList> {
  const pieces: string[] = [];
  for (let from = 0; from < items.length; from += STEP) {
    pieces.push(JSON.stringify(select(items.slice(from, from + STEP))).slice(1, -1));
    await letReadingsIn();
  }
  return new LongList(pieces);
}

/** The parts of an answer's text, if it holds a long list; else undefined. */
export function partsOfLongAnswer({ data, errors }: ExecutionResult): string[] | undefined {
  const fields = Object.entries(data ?? {});
  if (errors || !fields.some(([, value]) => value instanceof LongList)) return undefined;
  const parts = fields.flatMap(([name, value], index) => [
    `${index === 0 ? '' : ','}${JSON.stringify(name)}:`,
    ...(value instanceof LongList
      ? ['[', ...value.pieces.map((piece, place) => (place === 0 ? piece : `,${piece}`)), ']']
      : [JSON.stringify(value)]),
  ]);
  return ['{"data":{', ...parts, '}}'];
}
