import type { StoredCheckpoint, StoredRace } from '../storage/records';
import { isOneCrossing } from './bounceWindows';
import { isValidatedByHand, placeByHand, type Reading } from './course';

/**
 * Where the operator validated passings. Within the bounce time a checkpoint is crossed once: there his latest word
 * takes the place of an earlier one, and of what was read before it. What is read after it bounces anyway.
 */
export class CrossingsByHand {
  readonly #counted = new Map<string | null, Reading[]>();
  readonly #checkpoints: ReadonlyMap<string, StoredCheckpoint>;

  constructor(
    race: StoredRace,
    readings: readonly Reading[],
    checkpoints: ReadonlyMap<string, StoredCheckpoint>,
  ) {
    this.#checkpoints = checkpoints;
    const validated = readings.filter(({ passing }) => isValidatedByHand(passing));
    for (const reading of validated.sort(latestWordFirst)) {
      const place = placeByHand(race, reading.passing);
      const counted = this.#counted.get(place) ?? [];
      if (counted.some(({ at }) => this.#isOneCrossing(place, at, reading.at))) continue;
      counted.push(reading);
      this.#counted.set(place, counted);
    }
  }

  counts(reading: Reading, checkpointToken: string | null): boolean {
    return this.#counted.get(checkpointToken)?.includes(reading) ?? false;
  }

  /** Whether a reading is of a crossing that the operator then gave another time. */
  replaces(checkpointToken: string, at: number): boolean {
    const counted = this.#counted.get(checkpointToken);
    return (
      counted?.some((byHand) => byHand.at > at && this.#isOneCrossing(checkpointToken, at, byHand.at)) ??
      false
    );
  }

  #isOneCrossing(checkpointToken: string | null, at: number, otherAt: number): boolean {
    return isOneCrossing(this.#checkpoints.get(checkpointToken ?? ''), at, otherAt);
  }
}

/** Of those validated together the first in time stays in front, as it would among readings. */
export const latestWordFirst = (a: Reading, b: Reading): number =>
  (b.passing.validation ?? 0) - (a.passing.validation ?? 0);
