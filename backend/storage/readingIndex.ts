import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { DEVICE_TOKEN } from '../../renderer/domain/rules/domainConstants';
import type { StoredPassing } from './records';

type WhatWasRead = Pick<StoredPassing, 'timestamp' | 'bib' | 'chip' | 'epc' | 'source_token'>;
type WhereItWasRead = Pick<
  StoredPassing,
  'device_token' | 'device_interface' | 'checkpoint_token' | 'checkpoint_choice' | 'source_token'
>;

/** The chip by which somebody was read, or the bib that was typed. */
export const carrierOf = ({ bib, chip, epc }: Omit<WhatWasRead, 'timestamp'>): string =>
  chip ?? epc ?? `#${bib ?? ''}`;

const TEN_SECONDS = 10_000;

/** Ten seconds have one key: "E200A1 2025-06-01T10:40:3". */
const keyOf = (read: WhatWasRead, timestamp = read.timestamp) =>
  `${carrierOf(read)} ${timestamp.slice(0, 18)}`;

/** Under these a passing is found; those of the cloud by its own token too. */
const keysOf = (read: WhatWasRead): string[] =>
  read.source_token ? [keyOf(read), read.source_token] : [keyOf(read)];

/** Under these stands all that was read of a chip within some seconds of a reading, and what was read a little farther away. */
export function keysNear(read: WhatWasRead, millis: number): string[] {
  const at = wallClockMillis(read.timestamp) ?? NaN;
  const neighbour = at % TEN_SECONDS < millis ? at - TEN_SECONDS : at + millis;
  const isOther = Math.floor(neighbour / TEN_SECONDS) !== Math.floor(at / TEN_SECONDS);
  return isOther ? [...keysOf(read), keyOf(read, formatWallClock(neighbour))] : keysOf(read);
}

/** What the operator types is a passing of its own, even at the very time of a reading. */
export const isTyped = ({ device_token }: Pick<StoredPassing, 'device_token'>): boolean =>
  device_token === DEVICE_TOKEN.MANUAL;

/**
 * Whether two records of one reading come from the same device, so that the second brings nothing new: readers send
 * their backlog again, whatever checkpoints they serve by now.
 */
export function isSameSource(a: WhereItWasRead, b: WhereItWasRead): boolean {
  if (a.source_token && a.source_token === b.source_token) return true;
  return sourceOf(a) === sourceOf(b);
}

function sourceOf(record: WhereItWasRead): string | null {
  const { device_token, device_interface, checkpoint_token, checkpoint_choice } = record;
  const places = () => (checkpoint_choice ?? [checkpoint_token]).toSorted().join();
  // A file is a new device each time it is imported.
  if (device_interface === 'FILE') return `FILE ${places()}`;
  return isTyped(record) ? `${device_token} ${places()}` : device_token;
}

const NO_TOKENS: readonly string[] = [];

/** Finds what was read of a chip about a moment. Most keys have one passing, whose token then stands alone. */
export class ReadingIndex {
  readonly #tokens = new Map<string, string | readonly string[]>();

  /** Call it in the order of storing. */
  add(passing: StoredPassing): void {
    const token = passing.passing_token;
    for (const key of keysOf(passing)) {
      const known = this.tokensOf(key);
      if (known.length === 0) this.#tokens.set(key, token);
      else if (!known.includes(token)) this.#tokens.set(key, [...known, token]);
    }
  }

  remove(passing: StoredPassing): void {
    for (const key of keysOf(passing)) {
      const left = this.tokensOf(key).filter((token) => token !== passing.passing_token);
      if (left.length > 0) this.#tokens.set(key, left);
      else this.#tokens.delete(key);
    }
  }

  /** The oldest first. */
  tokensOf(key: string): readonly string[] {
    const tokens = this.#tokens.get(key) ?? NO_TOKENS;
    return typeof tokens === 'string' ? [tokens] : tokens;
  }
}
