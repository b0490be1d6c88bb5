import { CHECKPOINT_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { StoredCheckpoint, StoredPassing, StoredRace } from '../storage/records';
import { isAt, isValidatedByHand, type Reading } from './course';
import { bounceMillis } from './crossings';

/**
 * The crossings that the operator validated or added. Within the bounce time of a checkpoint, only the operator's
 * latest decision counts. It replaces earlier decisions and earlier readings. Later readings are refused as repeats
 * anyway.
 */
export class ValidatedCrossings {
  readonly #counted: Reading[] = [];
  readonly #checkpoints: ReadonlyMap<string, StoredCheckpoint>;

  constructor(
    readings: readonly Reading[],
    checkpoints: ReadonlyMap<string, StoredCheckpoint>,
    /** Whether later decisions already fill all entries that an earlier one could fill. */
    excludes: (later: readonly Reading[], earlier: Reading) => boolean = () => false,
  ) {
    this.#checkpoints = checkpoints;
    const validated = readings.filter(({ passing }) => isValidatedByHand(passing));
    // If several passings of a crossing were validated together, the earliest one counts.
    validated.sort((a, b) => (b.passing.validation ?? 0) - (a.passing.validation ?? 0));
    for (const reading of validated) {
      const isReplaced = this.#counted.some((later) => this.#isOneCrossing(later, reading));
      if (!isReplaced && !excludes(this.#counted, reading)) this.#counted.push(reading);
    }
  }

  counts(reading: Reading): boolean {
    return this.#counted.includes(reading);
  }

  replacementOf(reading: Reading): Reading | undefined {
    return this.#counted.find((byHand) => byHand.at >= reading.at && this.#isOneCrossing(byHand, reading));
  }

  #isOneCrossing(byHand: Reading, reading: Reading): boolean {
    const place = byHand.places as string;
    const isThere = isAt(reading.places, place);
    return isThere && Math.abs(byHand.at - reading.at) < bounceMillis(this.#checkpoints.get(place));
  }
}

/**
 * A validated passing counts at the checkpoint where it was validated, unless the participant was moved to a race that
 * does not pass there.
 */
export function placeByHand(race: StoredRace, passing: StoredPassing): string {
  const { checkpoint_token, checkpoint_choice } = passing;
  const entries = race.checkpoints ?? [];
  const isThere = (token: string | null) => entries.some((entry) => entry.checkpoint_token === token);
  if (!checkpoint_choice || isThere(checkpoint_token)) return checkpoint_token ?? '';
  if (checkpoint_choice.length > 0) return checkpoint_choice.find(isThere) ?? checkpoint_token ?? '';
  const passesBy: (string | null | undefined)[] = [CHECKPOINT_TYPE.START, CHECKPOINT_TYPE.SECTOR];
  return entries.find((entry) => !passesBy.includes(entry.checkpoint_type))?.checkpoint_token ?? '';
}
