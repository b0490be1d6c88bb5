/*
 * Counts how often each participant crossed each split and keeps the first and last passing with
 * their times. `update` takes in participants and passings, refreshes the list of eligible
 * participants and has `count` rebuild the crossings of the affected contenders. `of` reads the
 * result for one participant, and `totalOf` merges the results of the eligible ones. Contender
 * numbers index the shared arrays.
 */
import { wallClockMillis } from '../formats/wallClock';
import type { Participant, Passing } from '../generated/records';
import { PARTICIPANT_STATUS } from '../rules/domainConstants';
import { trimToNull } from '../rules/recordValues';
import {
  filterEligibleParticipants,
  passingMatchesCheckpointLap,
  type CheckpointProgressRow,
} from './checkpointProgress';
import { Contenders } from './contenders';
import { ParticipantPassings } from './participantPassings';

export interface Crossings {
  count: number;
  first?: Passing;
  last?: Passing;
  firstAt: number;
  lastAt: number;
}

/**
 * This object is shared by all empty results and recognised by identity in `count`. It must not be
 * changed, so code that adds to a result starts from a copy.
 */
const NONE: Crossings = { count: 0, firstAt: Infinity, lastAt: -Infinity };

/** When passings change, only the affected participants are recounted. */
export class SplitCrossings {
  private readonly contenders = new Contenders();
  private readonly passings = new ParticipantPassings(this.contenders);
  private readonly isEligible: boolean[] = [];
  private eligible: readonly number[] = [];
  private readonly splitsAt = new Map<string, number[]>();
  /** By split index, then by contender number. */
  private readonly crossings: Crossings[][];

  constructor(
    private readonly splits: readonly Pick<CheckpointProgressRow, 'checkpointToken' | 'lapId'>[],
    private readonly isTimeTrial: boolean,
  ) {
    this.crossings = splits.map(() => []);
    splits.forEach(({ checkpointToken }, index) => {
      if (checkpointToken === null) return;
      // Several splits can lie at one checkpoint, for example one for each lap, so each token maps
      // to a list of split indexes.
      this.splitsAt.set(checkpointToken, [...(this.splitsAt.get(checkpointToken) ?? []), index]);
    });
  }

  get eligibleParticipants(): Participant[] {
    return this.eligible.map((contender) => this.contenders.records[contender]!);
  }

  update(participants: readonly Participant[], passings: readonly Passing[]): void {
    // Contenders are updated before passings, because `passings` works with the same `Contenders`
    // object.
    const replaced = this.contenders.update(participants);
    for (const contender of replaced) {
      const participant = this.contenders.records[contender];
      this.isEligible[contender] = filterEligibleParticipants(participant && [participant]).length > 0;
    }
    if (replaced.length > 0) {
      this.eligible = this.contenders.listed.filter((contender) => this.isEligible[contender]);
    }
    for (const contender of this.passings.update(passings)) this.count(contender);
  }

  of(split: number, participant: Participant): Crossings {
    return this.crossingsOf(split, this.contenders.numberOf(participant.participant_token));
  }

  /** Participants whose status was reset to not started have no crossings, even though their readings are kept. */
  private crossingsOf(split: number, contender: number): Crossings {
    // The status is checked on reading, not on counting, so the stored crossings reappear without
    // a recount when the status changes again.
    const isSetBack = this.contenders.records[contender]?.status === PARTICIPANT_STATUS.NOT_STARTED;
    return (!isSetBack && this.crossings[split]![contender]) || NONE;
  }

  totalOf(split: number): Crossings {
    const total = { ...NONE };
    for (const contender of this.eligible) {
      const own = this.crossingsOf(split, contender);
      if (own.count > 0) add(total, own);
    }
    return total;
  }

  private count(contender: number): void {
    // Clearing the old result first keeps a recount from adding the same passings twice.
    for (const crossings of this.crossings) crossings[contender] = NONE;
    for (const passing of this.passings.lists[contender] ?? []) {
      // A passing without a usable time sorts before all others. It can be the first, but it does
      // not replace a last passing that has a time.
      const at = wallClockMillis(passing.timestamp) ?? -Infinity;
      const one = { count: 1, first: passing, last: passing, firstAt: at, lastAt: at };
      for (const split of this.splitsOf(passing)) {
        const crossings = this.crossings[split]!;
        // The copy is needed because `add` changes its target, and `one` may go to several splits.
        if (crossings[contender] === NONE) crossings[contender] = { ...one };
        else add(crossings[contender]!, one);
        // Outside time trials a participant counts once per split, while first and last still
        // cover all matching passings. Readings at 100 and 250 give a count of 1 here, but 2 in a
        // time trial.
        if (!this.isTimeTrial) crossings[contender]!.count = 1;
      }
    }
  }

  /** A passing that is credited to another checkpoint also counts at its own checkpoint. */
  private splitsOf(passing: Passing): number[] {
    const { checkpoint_token, credited_checkpoint_token } = passing;
    const read = this.splitsAt.get(trimToNull(checkpoint_token) ?? '') ?? [];
    const credited = this.splitsAt.get(trimToNull(credited_checkpoint_token) ?? '') ?? [];
    // Equal tokens return the same array from the map, so the identity check prevents double
    // counting. Splits [0, 2] for the read checkpoint and [1] for the credited one give [0, 2, 1].
    const splits = credited.length === 0 || credited === read ? read : [...read, ...credited];
    return this.isTimeTrial
      ? splits
      : splits.filter((split) => passingMatchesCheckpointLap(passing, this.splits[split]!));
  }
}

/** If crossings have the same time, the order of the list decides which is the first and which is the last. */
function add(total: Crossings, more: Crossings): void {
  total.count += more.count;
  if (more.firstAt < total.firstAt || !total.first) [total.first, total.firstAt] = [more.first, more.firstAt];
  if (more.lastAt >= total.lastAt) [total.last, total.lastAt] = [more.last, more.lastAt];
}
