import { ALL_PARTICIPANT_STATUSES, PARTICIPANT_STATUS, PASSING_STATUS } from './domainConstants';

/**
 * Every status that a passing can have. If you add a status, the compiler reports everything else that it needs.
 * `AFTER_CUTOFF` is only used inside the timing, and is never sent or set.
 */
export type PassingStatus = keyof typeof PASSING_STATUS | 'AFTER_CUTOFF';

const VALID_PASSING_STATUSES: ReadonlySet<unknown> = new Set<PassingStatus>([
  PASSING_STATUS.VALID,
  PASSING_STATUS.VALIDATED_BY_POLICY,
  PASSING_STATUS.VALIDATED_BY_USER,
  PASSING_STATUS.SYNTHETIC_START_CREATED,
]);

/** Only these passings count for times, laps and ranks. */
export function isValidPassingStatus(status: unknown): boolean {
  // Nearly all passings are valid, and a comparison takes half the time of a lookup.
  return status === PASSING_STATUS.VALID || VALID_PASSING_STATUSES.has(status);
}

export type ParticipantStatus = (typeof ALL_PARTICIPANT_STATUSES)[number];

/** The stages of a race. Every other status takes a participant out of the race. */
export const ACTIVE_PARTICIPANT_STATUSES = Object.freeze([
  PARTICIPANT_STATUS.NOT_STARTED,
  PARTICIPANT_STATUS.IN_RACE,
  PARTICIPANT_STATUS.FINISH,
]);
export type RaceStage = (typeof ACTIVE_PARTICIPANT_STATUSES)[number];
export type OutOfRaceStatus = Exclude<ParticipantStatus, RaceStage>;

export const OUT_OF_RACE_STATUSES = Object.freeze(ALL_PARTICIPANT_STATUSES.filter(takesOutOfRace));

function takesOutOfRace(status: ParticipantStatus): status is OutOfRaceStatus {
  return !(ACTIVE_PARTICIPANT_STATUSES as readonly ParticipantStatus[]).includes(status);
}

/** Whether a participant is racing or has finished, and is not out of the race. */
export function isRacingOrFinished(status: unknown): boolean {
  return status === PARTICIPANT_STATUS.IN_RACE || status === PARTICIPANT_STATUS.FINISH;
}
