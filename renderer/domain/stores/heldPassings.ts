import type { Passing } from '../generated/records';
import { classifyPassing, type PassingClassification } from '../rules/passingClassification';
import { ArrivalList } from './arrivalList';
import { PassingIndex, type IndexPlace } from './passingIndex';
import { normalizePassingToken } from './passingTokens';

export type HeldPassing = {
  readonly token: string;
  passing: Passing;
  classification: PassingClassification | null;
  number: number;
  readonly inRace: IndexPlace;
  readonly inCheckpoint: IndexPlace;
};

/** Passings by token, in order, and by race and checkpoint. A change costs the same however many are held. */
export class HeldPassings {
  readonly #byToken = new Map<string, HeldPassing>();
  readonly #order = new ArrivalList<HeldPassing>();
  readonly #races = new PassingIndex('race_token');
  readonly #checkpoints = new PassingIndex('checkpoint_token');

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

  /** Adds unknown passings, given newest first, before all others. Returns them as they are held. */
  addNewest(passings: readonly [token: string, passing: Passing][]): HeldPassing[] {
    const added = passings.map(([token, passing]) => {
      const classification = classifyPassing(passing);
      const held: HeldPassing = {
        token,
        passing,
        classification,
        number: 0,
        inRace: { list: null, number: 0 },
        inCheckpoint: { list: null, number: 0 },
      };
      this.#byToken.set(token, held);
      this.#races.put(passing, held.inRace);
      this.#checkpoints.put(passing, held.inCheckpoint);
      return held;
    });
    for (const held of added.toReversed()) held.number = this.#order.add(held);
    return added;
  }

  replace(held: HeldPassing, passing: Passing): void {
    held.passing = passing;
    held.classification = classifyPassing(passing);
    this.#races.put(passing, held.inRace);
    this.#checkpoints.put(passing, held.inCheckpoint);
  }

  remove(held: HeldPassing): void {
    this.#byToken.delete(held.token);
    this.#order.remove(held.number);
    this.#races.remove(held.inRace);
    this.#checkpoints.remove(held.inCheckpoint);
  }

  /** Tokens, newest first. */
  tokens(): string[] {
    return this.#order.newestFirst().map(({ token }) => token);
  }

  /** The passings of a race, a checkpoint, both or all, newest first. */
  select(raceToken: string | null, checkpointToken: string | null): Passing[] {
    if (raceToken === null && checkpointToken === null) {
      return this.#order.newestFirst().map(({ passing }) => passing);
    }
    const ofRace = raceToken === null ? null : this.#races.get(raceToken);
    const ofCheckpoint = checkpointToken === null ? null : this.#checkpoints.get(checkpointToken);
    if (ofCheckpoint === null) return ofRace?.newestFirst() ?? [];
    if (ofRace === null) return ofCheckpoint?.newestFirst() ?? [];
    if (!ofRace || !ofCheckpoint) return [];

    return ofRace.size <= ofCheckpoint.size
      ? ofRace
          .newestFirst()
          .filter((passing) => normalizePassingToken(passing.checkpoint_token) === checkpointToken)
      : ofCheckpoint
          .newestFirst()
          .filter((passing) => normalizePassingToken(passing.race_token) === raceToken);
  }
}
