import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import {
  CHECKPOINT_TYPE,
  PARTICIPANT_STATUS,
  PASSING_STATUS,
} from '../../renderer/domain/rules/domainConstants';
import type { StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import type { Course, Reading, Verdict } from './course';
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
  /** The synthetic START stored before, if any. */
  storedStart: StoredPassing | undefined;
  groupOffsetSeconds: number;
}

const NO_ENTRIES: readonly RaceCheckpoint[] = [];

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
  readonly #taken: number[] = [];
  /** Entries that the operator gave a passing: no reading takes them. */
  readonly #givenByHand: Map<StoredPassing, number> | undefined;
  #furthest = -1;
  #countedSomething = false;
  #usesSyntheticStart = false;
  #lastStart: Verdict | null = null;

  constructor(input: ClassicalInput) {
    const { race, participant, storedStart } = input;
    this.#input = input;
    this.#race = race;
    this.#entries = race.checkpoints ?? NO_ENTRIES;
    this.#start = this.#entries.findIndex((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.START);
    this.#lastStartCounts = race.start_creation_mode === 'AUTO_SELECT_LAST_START_TIME' && this.#hasOwnStart();
    this.#isStoredStartRefused = storedStart?.status === PASSING_STATUS.INVALIDATED_BY_USER;
    this.#givenByHand = this.#entriesGivenByHand();
    this.startedAt = ownStart(race, participant);
  }

  hasCheckpoint(checkpointToken: string): boolean {
    return this.#entries.some((entry) => entry.checkpoint_token === checkpointToken);
  }

  nextCheckpoint(choice: readonly string[]): string | null {
    const { auto_create_missing_start, allow_finish_without_start } = this.#race;
    const needsStart = !auto_create_missing_start && !allow_finish_without_start;
    const isPossible = (_: unknown, index: number) =>
      choice.length > 0 ? choice.includes(this.#tokenAt(index) ?? '') : index !== this.#start || needsStart;
    const next = this.#entries.find((entry, index) => this.#isAhead(index) && isPossible(entry, index));
    return (next ?? this.#entries.findLast(isPossible))?.checkpoint_token ?? null;
  }

  isAfterCutoff(): boolean {
    return false;
  }

  isReplaceable(checkpointToken: string): boolean {
    return this.#lastStartCounts && checkpointToken === this.#tokenAt(this.#start);
  }

  take(_: Reading, checkpointToken: string): Verdict {
    if (this.isReplaceable(checkpointToken)) return this.#takeLastStart();

    const next = this.#nextEntryAt(checkpointToken);
    const index = next === -1 ? this.#overtakenEntryAt(checkpointToken) : next;
    if (index === -1) return { status: PASSING_STATUS.EOTR };
    if (index === this.#start) return { status: this.#realStartStatus(), lap_id: this.#takeEntry(index) };

    if (this.#isStartMissing()) {
      if (this.#createsStart()) this.#usesSyntheticStart = true;
      else if (!this.#race.allow_finish_without_start)
        return { status: PASSING_STATUS.BLOCKED_MISSING_START };
    }
    return { status: PASSING_STATUS.VALID, lap_id: this.#takeEntry(index) };
  }

  takeByHand({ passing }: Reading, checkpointToken: string | null): Verdict {
    const status = PASSING_STATUS.VALIDATED_BY_USER;
    const next = this.#givenByHand?.get(passing) ?? this.#nextEntryAt(checkpointToken);
    const isThere = (entry: RaceCheckpoint) => entry.checkpoint_token === checkpointToken;
    const index = next === -1 ? this.#entries.findLastIndex(isThere) : next;
    if (index > this.#start && this.#isStartMissing() && this.#createsStart())
      this.#usesSyntheticStart = true;
    if (index === this.#start && this.#lastStart) {
      this.#lastStart.status = PASSING_STATUS.INVALIDATED_BY_POLICY;
      this.#lastStart = null;
    }
    this.#countedSomething = true;
    const lap = index === -1 ? undefined : this.#takeEntry(index);
    return { status, lap_id: passing.lap_by_hand?.lap_id ?? lap };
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

  #entriesGivenByHand(): Map<StoredPassing, number> | undefined {
    let given: Map<StoredPassing, number> | undefined;
    for (const { passing } of this.#input.readings) {
      const lap = passing.lap_by_hand?.lap_id;
      if (lap == null || passing.status !== PASSING_STATUS.VALIDATED_BY_USER) continue;
      const index = this.#entries.findIndex(
        (entry) => entry.checkpoint_token === passing.checkpoint_token && entry.lap_id === lap,
      );
      if (index === -1) continue;
      (given ??= new Map<StoredPassing, number>()).set(passing, index);
      this.#taken.push(index);
    }
    return given;
  }

  #isAhead(index: number): boolean {
    return index > this.#furthest && !this.#taken.includes(index);
  }

  #nextEntryAt(checkpointToken: string | null): number {
    return this.#entries.findIndex(
      (entry, index) => entry.checkpoint_token === checkpointToken && this.#isAhead(index),
    );
  }

  /** A checkpoint whose reader has a wrong clock seems to be passed too late; its only entry is still meant. */
  #overtakenEntryAt(checkpointToken: string): number {
    const isThere = (entry: RaceCheckpoint) => entry.checkpoint_token === checkpointToken;
    const index = this.#entries.findIndex(isThere);
    const isOnlyOne = index === this.#entries.findLastIndex(isThere);
    const isFree = isOnlyOne && !this.#taken.includes(index);
    return isFree && this.#entries[index]?.checkpoint_type === CHECKPOINT_TYPE.INTERMEDIATE ? index : -1;
  }

  #takeEntry(index: number): number | undefined {
    this.#taken.push(index);
    this.#furthest = Math.max(this.#furthest, index);
    this.#countedSomething = true;
    return this.#entries[index]?.lap_id ?? undefined;
  }

  #isStartMissing(): boolean {
    return this.#start !== -1 && !this.#taken.includes(this.#start) && !this.#usesSyntheticStart;
  }

  #createsStart(): boolean {
    return Boolean(this.#race.auto_create_missing_start) && !this.#isStoredStartRefused;
  }

  /** Of several readings at the start the last one before the next checkpoint counts. */
  #takeLastStart(): Verdict {
    const isTakenByHand = !this.#lastStart && this.#taken.includes(this.#start);
    if (this.#furthest > this.#start || isTakenByHand) return { status: PASSING_STATUS.EOTR };
    if (this.#lastStart) this.#lastStart.status = PASSING_STATUS.INVALIDATED_BY_POLICY;
    const status = this.#lastStart ? PASSING_STATUS.VALIDATED_BY_POLICY : this.#realStartStatus();
    this.#lastStart = { status, lap_id: this.#takeEntry(this.#start) };
    return this.#lastStart;
  }

  /** A real START replaces the synthetic one. */
  #realStartStatus(): string {
    const replacesStoredStart = this.#input.storedStart && !this.#isStoredStartRefused;
    return replacesStoredStart ? PASSING_STATUS.VALIDATED_BY_POLICY : PASSING_STATUS.VALID;
  }
}
