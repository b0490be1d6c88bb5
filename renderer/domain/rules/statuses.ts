import { ALL_PARTICIPANT_STATUSES, PARTICIPANT_STATUS, PASSING_STATUS } from './domainConstants';

/**
 * Every status that a passing can have. The compiler asks for all that belongs to a new one. The last is for the timing
 * alone: nobody sends or sets it.
 */
export type PassingStatus = keyof typeof PASSING_STATUS | 'AFTER_CUTOFF';

const VALID_PASSING_STATUSES: ReadonlySet<unknown> = new Set<PassingStatus>([
  PASSING_STATUS.VALID,
  PASSING_STATUS.VALIDATED_BY_POLICY,
  PASSING_STATUS.VALIDATED_BY_USER,
  PASSING_STATUS.SYNTHETIC_START_CREATED,
]);

/** Only these passings enter times, laps and ranks. */
export function isValidPassingStatus(status: unknown): boolean {
  // Nearly all are: a comparison takes half the time.
  return status === PASSING_STATUS.VALID || VALID_PASSING_STATUSES.has(status);
}

export type ParticipantStatus = (typeof ALL_PARTICIPANT_STATUSES)[number];

/** How far a participant has come. Every other status takes him out of the race. */
export const RACE_STAGES = Object.freeze([
  PARTICIPANT_STATUS.NOT_STARTED,
  PARTICIPANT_STATUS.IN_RACE,
  PARTICIPANT_STATUS.FINISH,
]);
export type RaceStage = (typeof RACE_STAGES)[number];
export type OutOfRaceStatus = Exclude<ParticipantStatus, RaceStage>;

export const OUT_OF_RACE_STATUSES = Object.freeze(ALL_PARTICIPANT_STATUSES.filter(takesOutOfRace));

function takesOutOfRace(status: ParticipantStatus): status is OutOfRaceStatus {
  return !(RACE_STAGES as readonly ParticipantStatus[]).includes(status);
}

/** He is on the way or home, and not out of the race. */
export function hasSetOut(status: unknown): boolean {
  return status === PARTICIPANT_STATUS.IN_RACE || status === PARTICIPANT_STATUS.FINISH;
}
