import { DEVICE_TOKEN } from '../../renderer/domain/rules/domainConstants';
import type { StoredPassing } from './records';

type ReadingContent = Pick<StoredPassing, 'timestamp' | 'bib' | 'chip' | 'epc' | 'source_token'>;
type ReadingSource = Pick<
  StoredPassing,
  'device_token' | 'device_interface' | 'checkpoint_token' | 'checkpoint_choice' | 'source_token'
>;

/** For a reading from a file or the operator, this may be a bib instead of a chip. */
const carrierOf = ({ bib, chip, epc }: Omit<ReadingContent, 'timestamp'>): string =>
  chip ?? epc ?? `#${bib ?? ''}`;

/**
 * All records of the same reading share the first key. A reading from the cloud also has a key with the cloud's token.
 */
export function readingKeys(read: ReadingContent): string[] {
  // Joins two strings that are already in memory. A space between them would cost 32 bytes per reading.
  const key = read.timestamp + carrierOf(read);
  return read.source_token ? [key, read.source_token] : [key];
}

/** A passing that the operator typed is never the same as a reading, even at exactly the same time. */
export const isTyped = ({ device_token }: Pick<StoredPassing, 'device_token'>): boolean =>
  device_token === DEVICE_TOKEN.MANUAL;

/**
 * Whether the second record of a reading adds nothing. A reader may send its old readings again after it was moved to
 * other checkpoints.
 */
export function isSameSource(a: ReadingSource, b: ReadingSource): boolean {
  if (a.source_token && a.source_token === b.source_token) return true;
  return sourceOf(a) === sourceOf(b);
}

function sourceOf(record: ReadingSource): string | null {
  const { device_token, device_interface, checkpoint_token, checkpoint_choice } = record;
  const places = () => (checkpoint_choice ?? [checkpoint_token]).toSorted().join();
  // A file gets a new device each time it is imported.
  if (device_interface === 'FILE') return `FILE ${places()}`;
  return isTyped(record) ? `${device_token} ${places()}` : device_token;
}

const NO_TOKENS: readonly string[] = [];

/**
 * Finds the records of a reading. Most readings have only one record, whose token is stored without a list to save
 * memory.
 */
export class ReadingIndex {
  readonly #tokens = new Map<string, string | readonly string[]>();

  /** Must be called in the order in which the passings were stored. */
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

  /** Oldest first. */
  tokensOf(key: string): readonly string[] {
    const tokens = this.#tokens.get(key) ?? NO_TOKENS;
    return typeof tokens === 'string' ? [tokens] : tokens;
  }
}
