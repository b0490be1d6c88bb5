import { DEVICE_TOKEN } from '../../renderer/domain/rules/domainConstants';
import type { StoredPassing } from './records';

type WhatWasRead = Pick<StoredPassing, 'timestamp' | 'bib' | 'chip' | 'epc' | 'source_token'>;
type WhereItWasRead = Pick<
  StoredPassing,
  'device_token' | 'device_interface' | 'checkpoint_token' | 'checkpoint_choice' | 'source_token'
>;

/** The chip by which somebody was read, or the bib that a file or the operator gave. */
const carrierOf = ({ bib, chip, epc }: Omit<WhatWasRead, 'timestamp'>): string =>
  chip ?? epc ?? `#${bib ?? ''}`;

/** All records of one reading have the first key in common; those of the cloud can be found by its own token too. */
export function readingKeys(read: WhatWasRead): string[] {
  // Put together from two texts that are kept anyway; a space between them would cost 32 bytes a reading.
  const key = read.timestamp + carrierOf(read);
  return read.source_token ? [key, read.source_token] : [key];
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

/** Finds the records of a reading. Nearly all have one, whose token then stands alone. */
export class ReadingIndex {
  readonly #tokens = new Map<string, string | readonly string[]>();

  /** Call it in the order of storing. */
  add(passing: StoredPassing): void {
    const token = passing.passing_token;
    for (const key of readingKeys(passing)) {
      const known = this.tokensOf(key);
      if (known.length === 0) this.#tokens.set(key, token);
      else if (!known.includes(token)) this.#tokens.set(key, [...known, token]);
    }
  }

  remove(passing: StoredPassing): void {
    for (const key of readingKeys(passing)) {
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
