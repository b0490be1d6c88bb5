import type { StoredParticipant, StoredPassing, StoredRace } from '../storage/records';
import { formatWallClock } from '../../renderer/domain/formats/wallClock';
import {
  CHECKPOINT_TYPE,
  PARTICIPANT_STATUS,
  PASSING_STATUS,
} from '../../renderer/domain/rules/domainConstants';
import type { Course, Reading, Verdict } from './course';
import { ownStart } from './ownStart';

/** A START that nobody read, made from the race's start time. */
export interface SyntheticStart {
  checkpoint_token: string;
  timestamp: string;
  status: string;
}

export interface ClassicalCourse extends Course {
  /** What the synthetic START is after all readings were taken; null: none is needed. */
  syntheticStart(): SyntheticStart | null;
}

interface ClassicalInput {
  race: StoredRace;
  participant: StoredParticipant;
  readings: readonly Reading[];
  /** The synthetic START stored before, if any. */
  storedStart: StoredPassing | undefined;
  groupOffsetSeconds: number;
}

export function classicalCourse(input: ClassicalInput): ClassicalCourse {
  const { race, participant, readings, storedStart, groupOffsetSeconds } = input;
  const entries = race.checkpoints ?? [];
  const startIndex = entries.findIndex((entry) => entry.checkpoint_type === CHECKPOINT_TYPE.START);
  const startToken = entries[startIndex]?.checkpoint_token;
  const startedAt = ownStart(race, participant);
  const lastStartCounts =
    race.start_creation_mode === 'AUTO_SELECT_LAST_START_TIME' &&
    entries.every((entry, index) => index === startIndex || entry.checkpoint_token !== startToken);
  const isStoredStartRefused = storedStart?.status === PASSING_STATUS.INVALIDATED_BY_USER;
  const createsStart = Boolean(race.auto_create_missing_start) && !isStoredStartRefused;

  const taken = new Set<number>();
  /** Entries that the operator gave a passing: no reading takes them. */
  const givenByHand = new Map<StoredPassing, number>();
  let furthest = -1;
  let countedSomething = false;
  let usesSyntheticStart = false;
  let lastStart: Verdict | null = null;

  for (const { passing } of readings) {
    const index = entryGivenByHand(passing);
    if (index === -1) continue;
    givenByHand.set(passing, index);
    taken.add(index);
  }

  function entryGivenByHand(passing: StoredPassing): number {
    const lap = passing.lap_by_hand?.lap_id;
    if (lap == null || passing.status !== PASSING_STATUS.VALIDATED_BY_USER) return -1;
    return entries.findIndex(
      (entry) => entry.checkpoint_token === passing.checkpoint_token && entry.lap_id === lap,
    );
  }

  function nextEntry(matches: (index: number) => boolean): number {
    return entries.findIndex((_, index) => index > furthest && !taken.has(index) && matches(index));
  }

  const isAt = (checkpointToken: string | null) => (index: number) =>
    entries[index]?.checkpoint_token === checkpointToken;

  /** A checkpoint whose reader has a wrong clock seems to be passed too late; its only entry is still meant. */
  function overtakenEntry(checkpointToken: string): number {
    const index = entries.findIndex((_, entry) => isAt(checkpointToken)(entry));
    const isOnlyOne = entries.every((_, entry) => entry === index || !isAt(checkpointToken)(entry));
    const isFree = isOnlyOne && !taken.has(index);
    return isFree && entries[index]?.checkpoint_type === CHECKPOINT_TYPE.INTERMEDIATE ? index : -1;
  }

  function takeEntry(index: number): number | undefined {
    taken.add(index);
    furthest = Math.max(furthest, index);
    countedSomething = true;
    return entries[index]?.lap_id ?? undefined;
  }

  const isStartMissing = () => startIndex !== -1 && !taken.has(startIndex) && !usesSyntheticStart;

  /** Of several readings at the start the last one before the next checkpoint counts. */
  function takeLastStart(): Verdict {
    if (furthest > startIndex || (taken.has(startIndex) && !lastStart))
      return { status: PASSING_STATUS.EOTR };
    if (lastStart) lastStart.status = PASSING_STATUS.INVALIDATED_BY_POLICY;
    const status = lastStart ? PASSING_STATUS.VALIDATED_BY_POLICY : realStartStatus();
    lastStart = { status, lap_id: takeEntry(startIndex) };
    return lastStart;
  }

  /** A real START replaces the synthetic one. */
  function realStartStatus(): string {
    const replacesStoredStart = storedStart && !isStoredStartRefused;
    return replacesStoredStart ? PASSING_STATUS.VALIDATED_BY_POLICY : PASSING_STATUS.VALID;
  }

  return {
    startedAt,

    hasCheckpoint: (checkpointToken) => entries.some((entry) => entry.checkpoint_token === checkpointToken),

    nextCheckpoint(choice) {
      const needsStart = !race.auto_create_missing_start && !race.allow_finish_without_start;
      const isPossible = (index: number) =>
        choice.length > 0
          ? choice.includes(entries[index]?.checkpoint_token ?? '')
          : index !== startIndex || needsStart;
      const entry = entries[nextEntry(isPossible)] ?? entries.findLast((_, index) => isPossible(index));
      return entry?.checkpoint_token ?? null;
    },

    isAfterCutoff: () => false,

    isReplaceable: (checkpointToken) => lastStartCounts && checkpointToken === startToken,

    take(_, checkpointToken) {
      if (lastStartCounts && checkpointToken === startToken) return takeLastStart();

      const next = nextEntry(isAt(checkpointToken));
      const index = next === -1 ? overtakenEntry(checkpointToken) : next;
      if (index === -1) return { status: PASSING_STATUS.EOTR };
      if (index === startIndex) return { status: realStartStatus(), lap_id: takeEntry(index) };

      if (isStartMissing()) {
        if (createsStart) usesSyntheticStart = true;
        else if (!race.allow_finish_without_start) return { status: PASSING_STATUS.BLOCKED_MISSING_START };
      }
      return { status: PASSING_STATUS.VALID, lap_id: takeEntry(index) };
    },

    takeByHand({ passing }, checkpointToken) {
      const status = PASSING_STATUS.VALIDATED_BY_USER;
      const next = givenByHand.get(passing) ?? nextEntry(isAt(checkpointToken));
      const index = next === -1 ? entries.findLastIndex((_, entry) => isAt(checkpointToken)(entry)) : next;
      if (index > startIndex && isStartMissing() && createsStart) usesSyntheticStart = true;
      if (index === startIndex && lastStart) {
        lastStart.status = PASSING_STATUS.INVALIDATED_BY_POLICY;
        lastStart = null;
      }
      countedSomething = true;
      const lap = index === -1 ? undefined : takeEntry(index);
      return { status, lap_id: passing.lap_by_hand?.lap_id ?? lap };
    },

    participantStatus() {
      if (!countedSomething) return PARTICIPANT_STATUS.NOT_STARTED;
      const isFinish = (index: number) => entries[index]?.checkpoint_type === CHECKPOINT_TYPE.FINISH;
      return [...taken].some(isFinish) ? PARTICIPANT_STATUS.FINISH : PARTICIPANT_STATUS.IN_RACE;
    },

    syntheticStart() {
      if (!usesSyntheticStart || startedAt === null || !startToken) return null;
      // The group's offset counts only from the gun; with an own start time the timestamp has to carry it.
      const offset = participant.individual_start_time ? groupOffsetSeconds * 1000 : 0;
      return {
        checkpoint_token: startToken,
        timestamp: formatWallClock(startedAt + offset),
        status: PASSING_STATUS.SYNTHETIC_START_CREATED,
      };
    },
  };
}
