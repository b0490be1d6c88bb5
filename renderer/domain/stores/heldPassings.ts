/*
 * Stores passings by token, in order of arrival, and in indexes by race and by checkpoint. One
 * `HeldPassing` ties these structures together: it keeps the passing's number in the lists and its
 * places in the indexes, so that a change needs no search. Callers get this record from
 * `addNewest` or `get`, and pass it back to `replace` or `remove`.
 */
import type { Passing } from '../generated/records';
import {
  classifyPassing,
  isSameClassification,
  type PassingClassification,
} from '../rules/passingClassification';
import { ArrivalList } from './arrivalList';
import { PassingIndex, type IndexPlace } from './passingIndex';
import { normalizePassingToken } from './passingTokens';

export type HeldPassing = {
  readonly token: string;
  passing: Passing;
  classification: PassingClassification | null;
  readonly number: number;
  /**
   * Starts without a list. The index gets this same object with every `put` and with the removal.
   */
  readonly inRace: IndexPlace;
  readonly inCheckpoint: IndexPlace;
};

/** A change takes the same time, however many passings are stored. */
export class HeldPassings {
  readonly #byToken = new Map<string, HeldPassing>();
  readonly #order = new ArrivalList<HeldPassing>();
  /** The records of `#order`, with the same order and numbers. This list can be copied in one operation. */
  readonly #records = new ArrivalList<Passing>();
  readonly #races = new PassingIndex('race_token');
  readonly #checkpoints = new PassingIndex('checkpoint_token');

  #lastClassification: PassingClassification | null = null;

  get size(): number {
    return this.#order.size;
  }

  get newest(): HeldPassing | null {
    return this.#order.newest;
  }

  get oldest(): HeldPassing | null {
    return this.#order.oldest;
  }

  get(token: string): HeldPassing | undefined {
    return this.#byToken.get(token);
  }

  /**
   * The token must not be held yet: a second addition would replace the map entry, but leave the
   * older record in the lists.
   */
  addNewest(token: string, passing: Passing): HeldPassing {
    const held: HeldPassing = {
      token,
      passing,
      classification: this.#classify(passing),
      number: this.#records.add(passing),
      inRace: { list: null, number: 0 },
      inCheckpoint: { list: null, number: 0 },
    };
    // The returned number is ignored, because `held.number` serves both lists. They must therefore
    // get every addition and removal together.
    this.#order.add(held);
    this.#byToken.set(token, held);
    this.#races.put(passing, held.inRace);
    this.#checkpoints.put(passing, held.inCheckpoint);
    return held;
  }

  /**
   * The passing keeps its place in the order of arrival, but is put into the indexes again,
   * because its race or checkpoint can differ.
   */
  replace(held: HeldPassing, passing: Passing): void {
    held.passing = passing;
    held.classification = this.#classify(passing);
    this.#records.replace(held.number, passing);
    this.#races.put(passing, held.inRace);
    this.#checkpoints.put(passing, held.inCheckpoint);
  }

  /**
   * Call this once per record, because a second call would lower the list sizes again.
   */
  remove(held: HeldPassing): void {
    this.#byToken.delete(held.token);
    this.#order.remove(held.number);
    this.#records.remove(held.number);
    this.#races.remove(held.inRace);
    this.#checkpoints.remove(held.inCheckpoint);
  }

  /** Most passings have the same classification as the previous passing, so both share one object. */
  #classify(passing: Passing): PassingClassification | null {
    const classification = classifyPassing(passing);
    if (!isSameClassification(classification, this.#lastClassification))
      this.#lastClassification = classification;
    return this.#lastClassification;
  }

  /** Newest first. */
  tokens(): string[] {
    return this.#order.newestFirst().map(({ token }) => token);
  }

  /** Returns the newest passings first. If neither a race nor a checkpoint is given, returns all passings. */
  select(raceToken: string | null, checkpointToken: string | null): Passing[] {
    if (raceToken === null && checkpointToken === null) return this.#records.newestFirst();

    // Null means that no filter is given, whereas undefined from the index leads to an empty
    // result.
    const ofRace = raceToken === null ? null : this.#races.get(raceToken);
    const ofCheckpoint = checkpointToken === null ? null : this.#checkpoints.get(checkpointToken);
    if (ofCheckpoint === null) return ofRace?.newestFirst() ?? [];
    if (ofRace === null) return ofCheckpoint?.newestFirst() ?? [];
    if (!ofRace || !ofCheckpoint) return [];

    // Filters the shorter list: with 5,000 passings in the race and 20 at the checkpoint, only 20
    // are checked. The given tokens must already be normalized, since only the passing's side is
    // normalized here.
    return ofRace.size <= ofCheckpoint.size
      ? ofRace
          .newestFirst()
          .filter((passing) => normalizePassingToken(passing.checkpoint_token) === checkpointToken)
      : ofCheckpoint
          .newestFirst()
          .filter((passing) => normalizePassingToken(passing.race_token) === raceToken);
  }
}
