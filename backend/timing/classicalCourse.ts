import { MINUTE } from '../../renderer/domain/formats/calendar';
import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import {
  CHECKPOINT_TYPE,
  PARTICIPANT_STATUS,
  PASSING_STATUS,
} from '../../renderer/domain/rules/domainConstants';
import { isTyped } from '../storage/readingIndex';
import type { StoredCheckpoint, StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { bounceMillis, isOneCrossing } from './bounceWindows';
import type { Course, Reading, Verdict } from './course';
import { CourseAhead, placesOf } from './courseAhead';
import { entriesByHand, type EntryByHand } from './entriesByHand';
import { ownStart } from './ownStart';

/** A START that nobody read, made from the race's start time. */
export interface SyntheticStart {
  checkpoint_token: string;
  timestamp: string;
  status: string;
}

interface ClassicalInput {
  race: StoredRace;
  participant: StoredParticipant;
  readings: readonly Reading[];
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  /** The synthetic START stored before, if any. */
  storedStart: StoredPassing | undefined;
  groupOffsetSeconds: number;
}

const NO_ENTRIES: readonly RaceCheckpoint[] = [];
/** By then whoever stands near the start when his wave starts has crossed it. */
const START_MS = 5 * MINUTE;
/** So late the gun may have been set, or so wrong be a reader's clock. */
const EARLY_MS = 10_000;
/** Nobody finishes sooner, nor within a minute past a checkpoint between: he has crossed a finish beside the start. */
const SHORTEST_RACE_MS = 20_000;

/** The way from the start to the finish: each entry of the race's checkpoints is taken once, in their order. */
export class ClassicalCourse implements Course {
  readonly startedAt: number | null;
  readonly #race: StoredRace;
  readonly #entries: readonly RaceCheckpoint[];
  /** Of the START among the entries; -1 in a race without one. */
  readonly #start: number;
  readonly #lastStartCounts: boolean;
  readonly #input: ClassicalInput;
  readonly #isStoredStartRefused: boolean;
  readonly #taken: number[];
  /** In the order of time. */
  readonly #byHand: readonly EntryByHand[];
  /** When each checkpoint was last passed. */
  readonly #passedAt = new Map<string, number>();
  #lastReadAt: Map<string | null, number> | null = null;
  #ahead: CourseAhead | null = null;
  #furthest = -1;
  #countedSomething = false;
  #usesSyntheticStart = false;
  #lastStart: Verdict | null = null;
  /** When the participant crossed the start. */
  #crossedStartAt: number | null = null;

  constructor(input: ClassicalInput) {
    const { race, participant, storedStart } = input;
    this.#input = input;
    this.#race = race;
    this.#entries = race.checkpoints ?? NO_ENTRIES;
    this.#start = this.#entries.findIndex((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.START);
    this.#lastStartCounts = race.start_creation_mode === 'AUTO_SELECT_LAST_START_TIME' && this.#hasOwnStart();
    this.#isStoredStartRefused = storedStart?.status === PASSING_STATUS.INVALIDATED_BY_USER;
    this.#byHand = entriesByHand(race, input.readings, input.checkpoints);
    this.#taken = this.#byHand.filter(({ isFixed }) => isFixed).map(({ index }) => index);
    this.startedAt = ownStart(race, participant);
  }

  hasCheckpoint(checkpointToken: string): boolean {
    return this.#entries.some((entry) => entry.checkpoint_token === checkpointToken);
  }

  nextCheckpoint(choice: readonly string[], at: number): string | null {
    const { auto_create_missing_start, allow_finish_without_start } = this.#race;
    const needsStart = !auto_create_missing_start && !allow_finish_without_start;
    const start = this.#tokenAt(this.#start);
    if (start && choice.includes(start) && this.#awaitsWave(at)) return start;
    const isPossible = (_: unknown, index: number) =>
      choice.length > 0 ? choice.includes(this.#tokenAt(index) ?? '') : index !== this.#start || needsStart;
    const nextByHand = this.#byHand.find(({ reading }) => reading.at > at);
    const isNext = (index: number) => this.#isAhead(index, at) && index < (nextByHand?.index ?? Infinity);
    const next = this.#entries.findIndex((entry, index) => isNext(index) && isPossible(entry, index));
    if (next !== -1) return this.#tokenAt(next) ?? null;
    // Somebody who has yet to pass there has not passed what comes after it.
    if (nextByHand && isPossible(null, nextByHand.index)) return nextByHand.checkpoint_token;
    return this.#entries.findLast(isPossible)?.checkpoint_token ?? null;
  }

  isAfterCutoff(): boolean {
    return false;
  }

  isReplaceable(checkpointToken: string, at: number): boolean {
    return this.#isStartAgain(checkpointToken, at) && (this.#lastStartCounts || at >= this.#waveStart);
  }

  take({ passing, at }: Reading, checkpointToken: string, isStillThere: boolean): Verdict {
    if (this.#isStartAgain(checkpointToken, at)) return this.#takeLastStart(at);

    const next = this.#nextEntryAt(checkpointToken, at);
    const index = next === -1 ? this.#overtakenEntryAt(checkpointToken) : next;
    if (index === -1) return { status: PASSING_STATUS.EOTR };
    if (this.#isFinishBeforeWave(index, at)) return { status: PASSING_STATUS.TIME_INVALID };
    if (this.#isOnlyReadAgain(index, at)) return { status: PASSING_STATUS.EOTR };
    if (index === this.#start) return this.#takeLastStart(at);
    if (isStillThere || (!isTyped(passing) && this.#isFinishAtStart(index, at)))
      return { status: PASSING_STATUS.BOUNCED_BY_CHECKPOINT };

    if (this.#isStartMissing()) {
      if (this.#createsStart()) this.#usesSyntheticStart = true;
      else if (!this.#race.allow_finish_without_start)
        return { status: PASSING_STATUS.BLOCKED_MISSING_START };
    }
    return { status: PASSING_STATUS.VALID, lap_id: this.#takeEntry(index, at) };
  }

  takeByHand(reading: Reading, checkpointToken: string | null): Verdict {
    const status = PASSING_STATUS.VALIDATED_BY_USER;
    if (checkpointToken === null || !this.hasCheckpoint(checkpointToken)) {
      this.#countedSomething = true;
      return { status };
    }
    const given = this.#byHand.find((each) => each.reading === reading);
    if (!given) return { status: PASSING_STATUS.EOTR };

    const next = given.isFixed ? -1 : this.#nextEntryAt(checkpointToken, reading.at);
    const index = next === -1 ? given.index : Math.min(next, given.index);
    if (index > this.#start && this.#isStartMissing() && this.#createsStart())
      this.#usesSyntheticStart = true;
    return { status, lap_id: this.#takeEntry(index, reading.at) };
  }

  participantStatus(): string {
    if (!this.#countedSomething) return PARTICIPANT_STATUS.NOT_STARTED;
    const hasFinished = this.#taken.some(
      (index) => this.#entries[index]!.checkpoint_type === CHECKPOINT_TYPE.FINISH,
    );
    return hasFinished ? PARTICIPANT_STATUS.FINISH : PARTICIPANT_STATUS.IN_RACE;
  }

  /** What the synthetic START is after all readings were taken; null: none is needed. */
  syntheticStart(): SyntheticStart | null {
    const checkpoint_token = this.#tokenAt(this.#start);
    if (!this.#usesSyntheticStart || this.startedAt === null || !checkpoint_token) return null;
    const { participant, groupOffsetSeconds } = this.#input;
    // The group's offset counts only from the gun; with an own start time the timestamp has to carry it.
    const offset = participant.individual_start_time ? groupOffsetSeconds * 1000 : 0;
    return {
      checkpoint_token,
      timestamp: formatWallClock(this.startedAt + offset),
      status: PASSING_STATUS.SYNTHETIC_START_CREATED,
    };
  }

  #tokenAt(index: number): string | null | undefined {
    return this.#entries[index]?.checkpoint_token;
  }

  /** The checkpoint of the START is not passed again later in the race. */
  #hasOwnStart(): boolean {
    const start = this.#tokenAt(this.#start);
    return this.#entries.every((entry, index) => index === this.#start || entry.checkpoint_token !== start);
  }

  #isAhead(index: number, at: number): boolean {
    const isOpen = index > this.#furthest && !this.#taken.includes(index);
    return isOpen && !(index === this.#start && this.#leftBeforeStart(at));
  }

  /** He was read at the start just too early, and long since: so where the start is also the finish, he finishes. */
  #leftBeforeStart(at: number): boolean {
    const { startedAt } = this;
    if (startedAt === null || at - Math.max(startedAt, this.#waveStart) < START_MS) return false;
    const start = this.#tokenAt(this.#start)!;
    const isJustBefore = (earlier: number) => earlier < startedAt && earlier >= startedAt - EARLY_MS;
    return this.#input.readings.some(
      (reading) => isJustBefore(reading.at) && placesOf(reading.passing).includes(start),
    );
  }

  #nextEntryAt(checkpointToken: string, at: number): number {
    const laterByHand = this.#byHand.find(
      ({ reading, checkpoint_token }) => checkpoint_token === checkpointToken && reading.at > at,
    );
    const checkpoint = this.#input.checkpoints.get(checkpointToken);
    if (laterByHand && isOneCrossing(checkpoint, at, laterByHand.reading.at)) return -1;
    return this.#entries.findIndex(
      (entry, index) =>
        entry.checkpoint_token === checkpointToken &&
        this.#isAhead(index, at) &&
        index < (laterByHand?.index ?? Infinity),
    );
  }

  /**
   * A mat that is read once more, or beside the start, does not skip what the participant passes only afterwards. Where
   * he was missed between, he comes long after the last time; and what he passes on his way back from the finish must not
   * move it.
   */
  #isOnlyReadAgain(index: number, at: number): boolean {
    if (index <= this.#furthest + 1 || !this.#isAnyReadAfter(at, this.#furthest + 1, index)) return false;
    const passedAt = this.#passedAt.get(this.#tokenAt(index)!);
    const sincePassed = at - (passedAt ?? this.#crossedStartAt ?? this.#waveStart);

    this.#ahead ??= new CourseAhead(this.#entries, this.#input.readings, this.#input.checkpoints);
    const whenSkipping = 1 + this.#ahead.longestAfter(at, index + 1);
    const whenNot = this.#ahead.longestAfter(at, this.#furthest + 1);
    const passesSkipped = whenNot > this.#ahead.longestAfter(at, index);
    if (!passesSkipped || whenNot < whenSkipping) return false;
    const skippedAt = this.#ahead.nextAt(at, this.#furthest + 1, index);
    const passedNextAt = this.#ahead.nextAt(skippedAt, index, index + 1);
    if (passedNextAt < Infinity) return 4 * sincePassed < passedNextAt - at;
    const isSoon = sincePassed < skippedAt - at;
    if (passedAt !== undefined) return isSoon;
    // Passed for the first time: it may be right, and the clock at the other checkpoint wrong.
    const isOnWayToStart = this.#crossedStartAt === null && index > this.#start + 1 && sincePassed < START_MS;
    return isOnWayToStart || (isSoon && sincePassed < MINUTE);
  }

  /** Quickly told, for all who were missed at a checkpoint. The last entry is not included. */
  #isAnyReadAfter(at: number, from: number, to: number): boolean {
    if (!this.#lastReadAt) {
      this.#lastReadAt = new Map();
      for (const reading of this.#input.readings) {
        for (const place of placesOf(reading.passing)) this.#lastReadAt.set(place, reading.at);
      }
    }
    for (let index = from; index < to; index += 1) {
      if ((this.#lastReadAt.get(this.#tokenAt(index) ?? null) ?? at) > at) return true;
    }
    return false;
  }

  /** A checkpoint whose reader has a wrong clock seems to be passed too late; its only entry is still meant. */
  #overtakenEntryAt(checkpointToken: string): number {
    const isThere = (entry: RaceCheckpoint) => entry.checkpoint_token === checkpointToken;
    const index = this.#entries.findIndex(isThere);
    const isOnlyOne = index === this.#entries.findLastIndex(isThere);
    const isFree = isOnlyOne && !this.#taken.includes(index);
    return isFree && this.#entries[index]?.checkpoint_type === CHECKPOINT_TYPE.INTERMEDIATE ? index : -1;
  }

  #takeEntry(index: number, at: number): number | undefined {
    this.#taken.push(index);
    this.#passedAt.set(this.#tokenAt(index)!, at);
    this.#furthest = Math.max(this.#furthest, index);
    this.#countedSomething = true;
    if (index === this.#start) this.#crossedStartAt = at;
    return this.#entries[index]?.lap_id ?? undefined;
  }

  /**
   * Who walks past the finish on his way to the start of a later wave has not finished. Whoever was read at the start has
   * a time from there, also where he ran with an earlier wave.
   */
  #isFinishBeforeWave(index: number, at: number): boolean {
    const isFinish = this.#entries[index]!.checkpoint_type === CHECKPOINT_TYPE.FINISH;
    return isFinish && !this.#taken.includes(this.#start) && at <= this.#waveStart;
  }

  #isStartAgain(checkpointToken: string, at: number): boolean {
    const isThere = checkpointToken === this.#tokenAt(this.#start);
    return isThere && (this.#lastStartCounts || this.#awaitsWave(at));
  }

  /** He was read at the start before his wave's, and nowhere since: the next reading there is still of his start. */
  #awaitsWave(at: number): boolean {
    if (!this.#lastStart || this.#furthest > this.#start) return false;
    return this.#crossedStartAt! < this.#waveStart && at < this.#waveStart + START_MS;
  }

  #isFinishAtStart(index: number, at: number): boolean {
    const isFinish = this.#entries[index]!.checkpoint_type === CHECKPOINT_TYPE.FINISH;
    if (!isFinish || this.#crossedStartAt === null) return false;
    const bounce = bounceMillis(this.#input.checkpoints.get(this.#tokenAt(index)!));
    const hasMissedOthers = this.#furthest === this.#start && index > this.#start + 1;
    return at - this.#crossedStartAt < Math.min(bounce, hasMissedOthers ? MINUTE : SHORTEST_RACE_MS);
  }

  /** A wave starts as much after the gun as its time difference takes off. */
  get #waveStart(): number {
    const { participant, groupOffsetSeconds } = this.#input;
    return this.startedAt! - (participant.individual_start_time ? 0 : groupOffsetSeconds * 1000);
  }

  #isStartMissing(): boolean {
    return this.#start !== -1 && !this.#taken.includes(this.#start) && !this.#usesSyntheticStart;
  }

  #createsStart(): boolean {
    return Boolean(this.#race.auto_create_missing_start) && !this.#isStoredStartRefused;
  }

  /** Of several readings at the start the last one before the next checkpoint counts. */
  #takeLastStart(at: number): Verdict {
    const isTakenByHand = !this.#lastStart && this.#taken.includes(this.#start);
    if (this.#furthest > this.#start || isTakenByHand) return { status: PASSING_STATUS.EOTR };
    if (this.#lastStart) this.#lastStart.status = PASSING_STATUS.INVALIDATED_BY_POLICY;
    const status = this.#lastStart ? PASSING_STATUS.VALIDATED_BY_POLICY : this.#realStartStatus();
    this.#lastStart = { status, lap_id: this.#takeEntry(this.#start, at) };
    return this.#lastStart;
  }

  /** A real START replaces the synthetic one. */
  #realStartStatus(): string {
    const replacesStoredStart = this.#input.storedStart && !this.#isStoredStartRefused;
    return replacesStoredStart ? PASSING_STATUS.VALIDATED_BY_POLICY : PASSING_STATUS.VALID;
  }
}
