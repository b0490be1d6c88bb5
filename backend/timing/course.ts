import { CHECKPOINT_TYPE, PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { StoredPassing, StoredRace } from '../storage/records';

/** A reading on its way through the rules, with its time as wall-clock milliseconds. */
export interface Reading {
  passing: StoredPassing;
  at: number;
}

/** What is decided about a reading: its status and, where it counts, its lap. */
export interface Verdict {
  status: string;
  lap_id?: number;
  lap_no?: number;
  virtual_lap?: number;
  closes_lap?: boolean;
  tt_initial_section?: boolean;
  sector_seq?: number;
}

/**
 * One participant's way through the race. It is asked about his readings in time order and remembers what counted. One
 * passing counts for each entry of the course, and laps are numbered by their time. What the operator validated takes
 * its entry from a reading, and his later word takes it from an earlier one.
 */
export interface Course {
  /** Start of the participant's own clock, as wall-clock milliseconds. */
  startedAt: number | null;
  hasCheckpoint(checkpointToken: string): boolean;
  /** The checkpoint that comes next for the participant among these, or among all of the race when there are none. */
  nextCheckpoint(choice: readonly string[], at: number): string | null;
  isAfterCutoff(reading: Reading, checkpointToken: string): boolean;
  /** Several readings may follow each other here without bouncing, since a later one replaces the one before. */
  isReplaceable(checkpointToken: string, at: number): boolean;
  /** Who is still there since he last crossed the checkpoint does not pass it once more. */
  take(reading: Reading, checkpointToken: string, isStillThere: boolean): Verdict;
  takeByHand(reading: Reading, checkpointToken: string | null): Verdict;
  /** The status that follows from what counted. */
  participantStatus(): string;
}

const COUNTED = new Set<string>([
  PASSING_STATUS.VALID,
  PASSING_STATUS.VALIDATED_BY_POLICY,
  PASSING_STATUS.VALIDATED_BY_USER,
  PASSING_STATUS.SYNTHETIC_START_CREATED,
]);

/** Only these passings enter times, laps and ranks. */
export const isCounted = (status: string): boolean => COUNTED.has(status);

/** The operator said that it counts. It does, unless a later word of his has taken its place. */
export const isValidatedByHand = ({ status, validation }: StoredPassing): boolean =>
  validation !== undefined || status === PASSING_STATUS.VALIDATED_BY_USER;

/**
 * Where a validated passing counts. It keeps its place whatever else changes, unless the participant has come into a
 * race that does not pass there.
 */
export function placeByHand(race: StoredRace, passing: StoredPassing): string | null {
  const { checkpoint_token, checkpoint_choice } = passing;
  const entries = race.checkpoints ?? [];
  const isThere = (token: string | null) => entries.some((entry) => entry.checkpoint_token === token);
  if (!checkpoint_choice || isThere(checkpoint_token)) return checkpoint_token;
  if (checkpoint_choice.length > 0) return checkpoint_choice.find(isThere) ?? checkpoint_token;
  const passesBy: (string | null | undefined)[] = [CHECKPOINT_TYPE.START, CHECKPOINT_TYPE.SECTOR];
  return entries.find((entry) => !passesBy.includes(entry.checkpoint_type))?.checkpoint_token ?? null;
}

/** These stay until the operator changes them. */
export const isDecidedByHand = (passing: StoredPassing): boolean =>
  isValidatedByHand(passing) || passing.status === PASSING_STATUS.INVALIDATED_BY_USER;

const COUNTS_NOWHERE = new Set<string>([
  PASSING_STATUS.DEVICE_CLOSED,
  PASSING_STATUS.CHECKPOINT_CLOSED,
  PASSING_STATUS.RACE_CLOSED,
  PASSING_STATUS.WRONG_RACE,
  PASSING_STATUS.RE_PROCESSED,
]);

/** The reading was refused where it stands, so that another record of it may count. */
export const countsNowhere = (status: string): boolean => COUNTS_NOWHERE.has(status);
