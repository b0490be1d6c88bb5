import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { StoredCheckpoint, StoredPassing } from '../storage/records';
import { bounceMillis } from './bounceWindows';
import { isValidatedByHand, type Reading } from './course';

/**
 * Looks ahead on a classical course: how many of the readings after a moment fit onto the entries from one on. It tells
 * a mat that was merely read again from one that was passed again. Few participants need it, so it is made when asked,
 * and asked in the order of time.
 */
export class CourseAhead {
  readonly #entries: readonly RaceCheckpoint[];
  readonly #readings: readonly Reading[];
  /** For each reading and entry: the longest series that begins there or later. */
  readonly #longest: Uint32Array;
  readonly #width: number;
  #next = 0;

  constructor(
    entries: readonly RaceCheckpoint[],
    readings: readonly Reading[],
    checkpoints: ReadonlyMap<string, StoredCheckpoint>,
  ) {
    this.#entries = entries;
    this.#readings = withoutRepeats(readings, checkpoints);
    this.#width = entries.length + 1;
    this.#longest = new Uint32Array((this.#readings.length + 1) * this.#width);
    for (let index = this.#readings.length - 1; index >= 0; index -= 1) {
      const places = placesOf(this.#readings[index]!.passing);
      for (let entry = entries.length - 1; entry >= 0; entry -= 1) {
        const fits = places.includes(entries[entry]!.checkpoint_token ?? null);
        const withIt = fits ? 1 + this.#at(index + 1, entry + 1) : 0;
        const without = Math.max(this.#at(index + 1, entry), this.#at(index, entry + 1));
        this.#longest[index * this.#width + entry] = Math.max(withIt, without);
      }
    }
  }

  /** The most readings after this moment that can count at the entries from this one on. */
  longestAfter(at: number, entry: number): number {
    return this.#at(this.#firstAfter(at), entry);
  }

  /** When one of the entries between these two, the first included, is passed next. */
  nextAt(at: number, from: number, to: number): number {
    const tokens = this.#entries.slice(from, to).map(({ checkpoint_token }) => checkpoint_token ?? null);
    const isThere = ({ passing }: Reading) => placesOf(passing).some((place) => tokens.includes(place));
    for (let next = this.#next; next < this.#readings.length; next += 1) {
      const reading = this.#readings[next]!;
      if (reading.at > at && isThere(reading)) return reading.at;
    }
    return Infinity;
  }

  /** A bib that lies beside a mat is read thousands of times: so each moment is looked for from the one before. */
  #firstAfter(at: number): number {
    while ((this.#readings[this.#next]?.at ?? Infinity) <= at) this.#next += 1;
    return this.#next;
  }

  #at(reading: number, entry: number): number {
    return this.#longest[reading * this.#width + entry]!;
  }
}

export const placesOf = ({
  checkpoint_choice,
  checkpoint_token,
}: StoredPassing): readonly (string | null)[] => checkpoint_choice ?? [checkpoint_token];

const NEVER_COUNT = new Set<string>([PASSING_STATUS.INVALIDATED_BY_USER, PASSING_STATUS.RE_PROCESSED]);
const mayCount = (passing: StoredPassing) =>
  isValidatedByHand(passing) || !(NEVER_COUNT.has(passing.status) || passing.closed_gates?.length);

/** Who stands on a mat is read there again and again. */
export function withoutRepeats(
  readings: readonly Reading[],
  checkpoints: ReadonlyMap<string, StoredCheckpoint>,
): Reading[] {
  const lastAt = new Map<string, number>();
  return readings.filter(({ passing, at }) => {
    if (!mayCount(passing)) return false;
    const places = placesOf(passing).join();
    const bounce = bounceMillis(checkpoints.get(places));
    if (at < (lastAt.get(places) ?? -Infinity) + bounce) return false;
    lastAt.set(places, at);
    return true;
  });
}
