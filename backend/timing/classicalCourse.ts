import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import type { RaceCheckpoint } from '../../renderer/domain/generated/records';
import {
  CHECKPOINT_TYPE,
  PARTICIPANT_STATUS,
  PASSING_STATUS,
} from '../../renderer/domain/rules/domainConstants';
import type { PassingStatus } from '../../renderer/domain/rules/statuses';
import type {
  FormerDevice,
  StoredCheckpoint,
  StoredParticipant,
  StoredPassing,
  StoredRace,
} from '../storage/records';
import { NEAR_MAT_MS, bestRow, type Crossing, type Row, type RowRules } from './bestRow';
import {
  isAnywhere,
  isAt,
  isClosed,
  isValidatedByHand,
  type Course,
  type Decision,
  type Reading,
} from './course';
import { CROSSING_MS, Crossings } from './crossings';
import { EARLY_MS, isJustBefore, ownStart, waveStart } from './ownStart';
import { ValidatedCrossings } from './validatedCrossings';

/** A start that is created from the start time of the race because none was read. */
export interface SyntheticStart {
  checkpoint_token: string;
  timestamp: string;
  status: PassingStatus;
}

interface ClassicalInput {
  race: StoredRace;
  participant: StoredParticipant;
  checkpoints: ReadonlyMap<string, StoredCheckpoint>;
  devices: ReadonlyMap<string, FormerDevice>;
  storedStart: StoredPassing | undefined;
  groupOffsetSeconds: number;
}

const NO_ENTRIES: readonly RaceCheckpoint[] = [];

/**
 * A race from a start to a finish. All crossings of a participant are matched with the entries together, see `bestRow`.
 */
export class ClassicalCourse implements Course {
  /** When the participant's own clock starts, in wall-clock milliseconds. */
  readonly #startedAt: number | null;
  readonly placesOfTyped: readonly string[];
  readonly #input: ClassicalInput;
  readonly #rules: RowRules;
  readonly #createsStart: boolean;
  /** The readings that count, by the index of their entry. */
  readonly #filled = new Map<number, Reading>();
  readonly #repeats = new Map<Reading, { first: Reading; status: PassingStatus }>();
  #candidates: readonly Crossing[] = [];
  #countedElsewhere = false;
  /**
   * Whether the participant was read at the start just before the gun. They are then treated as if they had started
   * with the gun.
   */
  #leftWithGun = false;

  constructor(input: ClassicalInput) {
    const { race, participant, storedStart, checkpoints, groupOffsetSeconds } = input;
    const entries = race.checkpoints ?? NO_ENTRIES;
    const start = entries.findIndex((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.START);
    const startToken = entries[start]?.checkpoint_token;
    const isStartPassedOnce = entries.every(
      (entry, index) => index === start || entry.checkpoint_token !== startToken,
    );

    this.#input = input;
    this.#startedAt = ownStart(race, participant);
    this.placesOfTyped = entries.map(({ checkpoint_token }) => checkpoint_token ?? '');
    this.#createsStart = start !== -1 && Boolean(race.auto_create_missing_start) && !isRefused(storedStart);
    this.#rules = {
      entries,
      start,
      isStartPassedOnce,
      gun: this.#startedAt ?? 0,
      waveStart: waveStart(race, participant, groupOffsetSeconds) ?? 0,
      isLastStart: race.start_creation_mode === 'AUTO_SELECT_LAST_START_TIME' && isStartPassedOnce,
      isStartOptional: start === -1 || this.#createsStart || Boolean(race.allow_finish_without_start),
      checkpoints,
    };
  }

  decide(readings: readonly Reading[]): Decision[] {
    const crossed = readings.filter((reading) => !this.#wasWaiting(reading, readings));
    const inTime = crossed.filter((reading) => !this.#isLongBefore(reading));
    const validated = new ValidatedCrossings(inTime, this.#input.checkpoints, this.#hasNoRoom);
    this.#candidates = this.#crossingsOf(crossed, validated);
    const row = bestRow(this.#candidates, this.#rules);
    const closed = this.#closedIn(row, readings);
    if (closed.size > 0) return this.#decideWithout(closed, readings);
    this.#fill(row);
    for (const { reading, byHand } of this.#candidates) if (byHand) this.#fillByHand(reading, byHand);
    const entryOf = new Map([...this.#filled].map(([entry, reading]) => [reading, entry]));
    const decisions = new Map<Reading, Decision>();
    for (const reading of readings) {
      const entry = entryOf.get(reading);
      const repeated = this.#repeats.get(reading);
      if (entry !== undefined) decisions.set(reading, this.#countAt(entry, reading));
      else if (repeated) {
        const checkpointToken = this.#placeOf(reading, decisions.get(repeated.first)!.checkpointToken);
        decisions.set(reading, { checkpointToken, verdict: { status: repeated.status } });
      } else decisions.set(reading, this.#refuse(reading, validated));
    }
    return [...decisions.values()];
  }

  /**
   * Returns the readings that would count at a checkpoint that refused them, each with this checkpoint. Only readings
   * with several possible checkpoints can be affected.
   */
  #closedIn(last: Row, readings: readonly Reading[]): Map<Reading, string> {
    const closed = new Map<Reading, string>();
    const mayBeClosed = readings.filter(({ passing }) => passing.closed_gates && !isValidatedByHand(passing));
    for (let row: Row | null = last; row?.crossing && mayBeClosed.length > 0; row = row.before) {
      const place = this.#tokenAt(row.entry)!;
      for (const reading of mayBeClosed) {
        const first = this.#repeats.get(reading)?.first ?? reading;
        if (first === row.crossing.reading && isClosed(reading.passing, place)) closed.set(reading, place);
      }
    }
    return closed;
  }

  /** Refused readings must not hide other crossings, so the other readings are classified again without them. */
  #decideWithout(closed: ReadonlyMap<Reading, string>, readings: readonly Reading[]): Decision[] {
    const open = this.decide(readings.filter((reading) => !closed.has(reading)));
    let next = 0;
    return readings.map((reading) => {
      const checkpointToken = closed.get(reading);
      if (checkpointToken === undefined) return open[next++]!;
      return { checkpointToken, verdict: { status: PASSING_STATUS.CHECKPOINT_CLOSED } };
    });
  }

  participantStatus(): string {
    // Participants with an individual start time may still be waiting when they are read just before that time.
    const hasLeft = this.#leftWithGun && !this.#input.participant.individual_start_time;
    if (!hasLeft && !this.#countedElsewhere && this.#filled.size === 0) return PARTICIPANT_STATUS.NOT_STARTED;
    const hasFinished = [...this.#filled.keys()].some(
      (entry) => this.#rules.entries[entry]!.checkpoint_type === CHECKPOINT_TYPE.FINISH,
    );
    return hasFinished ? PARTICIPANT_STATUS.FINISH : PARTICIPANT_STATUS.IN_RACE;
  }

  /** Call this after `decide`. */
  syntheticStart(): SyntheticStart | null {
    const { entries, start } = this.#rules;
    const checkpoint_token = entries[start]?.checkpoint_token;
    const isMissing = this.#filled.size > 0 && !this.#filled.has(start);
    const isCreated = this.#createsStart || this.#leftWithGun;
    if (!isMissing || !isCreated || this.#startedAt === null || !checkpoint_token) return null;
    const { participant, groupOffsetSeconds } = this.#input;
    // Results add the time difference of the group to every synthetic start. This must not affect participants who have
    // an individual start time or were read at the start. For them, the timestamp compensates for the difference.
    const isWithoutOffset = participant.individual_start_time || this.#leftWithGun;
    const offset = isWithoutOffset ? groupOffsetSeconds * 1000 : 0;
    return {
      checkpoint_token,
      timestamp: formatWallClock(this.#startedAt + offset),
      status: PASSING_STATUS.SYNTHETIC_START_CREATED,
    };
  }

  #crossingsOf(readings: readonly Reading[], validated: ValidatedCrossings): Crossing[] {
    const crossings = new Crossings(this.#input.checkpoints, this.#input.devices);
    const candidates: Crossing[] = [];
    this.#repeats.clear();
    let hasWaveStarted = false;
    for (const reading of readings) {
      // Participants who wait on the mat only cross it once their wave has started. Crossings from before the start of
      // the wave are therefore forgotten.
      if (!hasWaveStarted && reading.at >= this.#rules.waveStart) {
        hasWaveStarted = true;
        crossings.forget();
      }
      if (isValidatedByHand(reading.passing)) {
        if (this.#isLongBefore(reading)) {
          candidates.push({ reading });
          continue;
        }
        if (!validated.counts(reading)) continue;
        const byHand = this.#entriesByHand(reading);
        // A passing at a checkpoint outside the race still shows that the participant has started.
        if (byHand.entries.length > 0) candidates.push({ reading, byHand });
        else this.#countedElsewhere = true;
        crossings.begin(reading);
        continue;
      }
      if (!this.#isSinceStart(reading)) {
        if (this.#isEarlyStart(reading)) candidates.push({ reading });
        continue;
      }
      if (validated.replacementOf(reading)) continue;
      const repeated = this.#mayStartAgain(reading) ? null : crossings.repeated(reading);
      if (repeated && !this.#leavesWithWave(reading, repeated.first)) {
        this.#repeats.set(reading, repeated);
        // The bib was typed without a checkpoint, just before this reading. The reader shows where the participant was.
        if (isAnywhere(repeated.first)) repeated.first.places = reading.places;
      } else {
        candidates.push({ reading });
        if (!repeated) crossings.begin(reading);
      }
    }
    return candidates;
  }

  #isSinceStart({ at }: Reading): boolean {
    return this.#startedAt !== null && at >= this.#startedAt;
  }

  /**
   * Whether a reading is long before the participant's start. It can then only count as a start with an earlier wave,
   * even if the operator validated it. Operators may validate everything that a mat has read, including readings of
   * participants who were waiting on the mat.
   */
  #isLongBefore({ at }: Reading): boolean {
    return this.#startedAt !== null && at < this.#startedAt - EARLY_MS;
  }

  /**
   * Whether a validated reading at the start comes from a participant who was only waiting there. This is assumed if
   * they were read there again when their wave left. The operator may have validated everything that the mat has read,
   * for example after a race was opened late.
   */
  #wasWaiting(reading: Reading, readings: readonly Reading[]): boolean {
    const { at, passing } = reading;
    const { waveStart } = this.#rules;
    const leavesAt = waveStart - EARLY_MS;
    const isStart = isValidatedByHand(passing) && !passing.lap_by_hand && this.#isAtStart(reading);
    if (!isStart || at >= leavesAt) return false;
    const next = readings.find((other) => other.at >= leavesAt || (other.at > at && !this.#isAtStart(other)));
    if (!next || !this.#isAtStart(next) || next.at >= waveStart + NEAR_MAT_MS) return false;
    // If the operator validated the next crossing separately, it may be the finish.
    return !isValidatedByHand(next.passing) || next.passing.validation === passing.validation;
  }

  /**
   * Whether the participant left just before the gun. They then get a synthetic start at the gun. If start and finish
   * share a mat, their next crossing is the finish.
   */
  #isEarlyStart(reading: Reading): boolean {
    const isEarly = isJustBefore(reading.at, this.#startedAt) && this.#isAtStart(reading);
    return isEarly && !isRefused(this.#input.storedStart);
  }

  #mayStartAgain(reading: Reading): boolean {
    return this.#rules.isLastStart && this.#isAtStart(reading) && !isAnywhere(reading);
  }

  /**
   * Whether this reading shows that a participant who was waiting on the mat has started. The reading may be just
   * before the start of their wave, because that time may have been noted a little late.
   */
  #leavesWithWave(reading: Reading, { at: cameAt }: Reading): boolean {
    const isThere = this.#isAtStart(reading) && !isAnywhere(reading);
    return isThere && isJustBefore(reading.at, this.#rules.waveStart) && reading.at > cameAt + CROSSING_MS;
  }

  #isAtStart({ places }: Reading): boolean {
    return isAt(places, this.#tokenAt(this.#rules.start));
  }

  #tokenAt(entry: number): string | null | undefined {
    return this.#rules.entries[entry]?.checkpoint_token;
  }

  #entriesAt({ places }: Reading): number[] {
    return this.#rules.entries.flatMap(({ checkpoint_token }, index) =>
      isAt(places, checkpoint_token) ? index : [],
    );
  }

  /** Returns the index of the entry whose lap the operator named, or -1. */
  #namedEntry(reading: Reading): number {
    const lap = reading.passing.lap_by_hand?.lap_id;
    const isNamed = (entry: number) => lap != null && this.#rules.entries[entry]!.lap_id === lap;
    return this.#entriesAt(reading).find(isNamed) ?? -1;
  }

  /** Whether the operator's later decisions already fill all entries that the earlier decision could fill. */
  readonly #hasNoRoom = (later: readonly Reading[], earlier: Reading): boolean => {
    const there = later.filter(({ places }) => places === earlier.places);
    const named = this.#namedEntry(earlier);
    const isTaken = named !== -1 && there.some((reading) => this.#namedEntry(reading) === named);
    const count = this.#entriesAt(earlier).length;
    return isTaken || (count > 0 && there.length >= count);
  };

  /**
   * Returns the entries that a validated crossing may fill. If the operator named the start or the finish, only that
   * entry is possible. If the operator named a lap between start and finish, other laps are possible, too, because
   * earlier laps may have been missed.
   */
  #entriesByHand(reading: Reading): { entries: number[]; named: number } {
    const named = this.#namedEntry(reading);
    const isBetween = (entry: number) =>
      this.#rules.entries[entry]!.checkpoint_type === CHECKPOINT_TYPE.INTERMEDIATE;
    if (named !== -1 && !isBetween(named)) return { entries: [named], named };
    const entries = this.#entriesAt(reading);
    return { entries: named === -1 ? entries : entries.filter(isBetween), named };
  }

  #fill(last: Row) {
    const isBlocked = !last.start && !this.#rules.isStartOptional;
    for (let row: Row | null = last; row?.crossing; row = row.before) {
      const { reading } = row.crossing;
      if (isValidatedByHand(reading.passing)) this.#filled.set(row.entry, reading);
      else if (isBlocked) continue;
      else if (this.#isSinceStart(reading)) this.#filled.set(row.entry, reading);
      else this.#leftWithGun = true;
    }
  }

  /** A validated crossing counts even if it is out of order. It then replaces the reading at its entry. */
  #fillByHand(reading: Reading, { entries, named }: { entries: readonly number[]; named: number }) {
    if ([...this.#filled.values()].includes(reading)) return;
    const free = entries.find((entry) => !this.#filled.has(entry));
    this.#filled.set(named === -1 ? (free ?? entries.at(-1)!) : named, reading);
  }

  #countAt(entry: number, reading: Reading): Decision {
    const { checkpoint_token, lap_id } = this.#rules.entries[entry]!;
    const status = isValidatedByHand(reading.passing)
      ? PASSING_STATUS.VALIDATED_BY_USER
      : entry === this.#rules.start && this.#replacesStart(reading)
        ? PASSING_STATUS.VALIDATED_BY_POLICY
        : PASSING_STATUS.VALID;
    return { checkpointToken: checkpoint_token ?? null, verdict: { status, lap_id: lap_id ?? undefined } };
  }

  #replacesStart(start: Reading): boolean {
    const { storedStart } = this.#input;
    if (storedStart && !isRefused(storedStart)) return true;
    return this.#candidates.some((crossing) => this.#isStartBefore(crossing.reading, start));
  }

  #isStartBefore(reading: Reading, start: Reading | undefined): boolean {
    const isBefore = start !== undefined && reading.at < start.at && this.#isSinceStart(reading);
    return isBefore && this.#isAtStart(reading);
  }

  /** Returns the status and the checkpoint of a crossing that does not fill an entry. */
  #refuse(reading: Reading, validated: ValidatedCrossings): Decision {
    const replacement = validated.replacementOf(reading);
    const checkpointToken = this.#placeOf(reading, replacement?.places as string | undefined);
    const refuse = (status: PassingStatus, lap_id?: number) => ({
      checkpointToken,
      verdict: { status, lap_id },
    });
    const start = this.#filled.get(this.#rules.start);
    if (isValidatedByHand(reading.passing)) {
      const isElsewhere = validated.counts(reading) && this.#entriesAt(reading).length === 0;
      return refuse(isElsewhere ? PASSING_STATUS.VALIDATED_BY_USER : PASSING_STATUS.EOTR);
    }
    if (!this.#isSinceStart(reading)) return refuse(PASSING_STATUS.TIME_INVALID);
    if (replacement) return refuse(PASSING_STATUS.EOTR);
    if (this.#isStartBefore(reading, start)) return refuse(PASSING_STATUS.INVALIDATED_BY_POLICY, 0);
    const hasStarted = reading.at >= Math.min(start?.at ?? Infinity, this.#rules.waveStart);
    if (!hasStarted) return refuse(PASSING_STATUS.TIME_INVALID);
    const isBlocked = !start && !this.#leftWithGun && !this.#rules.isStartOptional;
    return refuse(isBlocked ? PASSING_STATUS.BLOCKED_MISSING_START : PASSING_STATUS.EOTR);
  }

  /**
   * Chooses one of a reading's possible checkpoints. This is the checkpoint of the crossing to which the reading
   * belongs, otherwise the one that the participant passed last.
   */
  #placeOf({ places, at }: Reading, ofCrossing: string | null = null): string | null {
    if (typeof places === 'string') return places || null;
    if (isAt(places, ofCrossing)) return ofCrossing;
    const passed = [...this.#filled]
      .filter(([entry, reading]) => reading.at <= at && isAt(places, this.#tokenAt(entry)))
      .sort(([a], [b]) => a - b)
      .at(-1);
    return (passed ? this.#tokenAt(passed[0]) : places[0]) ?? null;
  }
}

const isRefused = (start: StoredPassing | undefined) => start?.status === PASSING_STATUS.INVALIDATED_BY_USER;
