import { ALL_PARTICIPANT_STATUSES, PARTICIPANT_STATUS, PASSING_STATUS } from './domainConstants';

/**
 * Every status that a passing can have, including `AFTER_CUTOFF`, which `PASSING_STATUS` lacks. If you add one, the
 * compiler reports every other place that must handle it.
 */
export type PassingStatus = keyof typeof PASSING_STATUS | 'AFTER_CUTOFF';

const VALID_PASSING_STATUSES: ReadonlySet<unknown> = new Set<PassingStatus>([
  PASSING_STATUS.VALID,
  PASSING_STATUS.VALIDATED_BY_POLICY,
  PASSING_STATUS.VALIDATED_BY_USER,
  PASSING_STATUS.SYNTHETIC_START_CREATED,
]);

/** Whether a passing with this status counts for times, laps and ranks. */
export function isValidPassingStatus(status: unknown): boolean {
  // Nearly all passings are `VALID`, and this comparison takes half the time of a lookup.
  return status === PASSING_STATUS.VALID || VALID_PASSING_STATUSES.has(status);
}

export type ParticipantStatus = (typeof ALL_PARTICIPANT_STATUSES)[number];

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

export function isRacingOrFinished(status: unknown): boolean {
  return status === PARTICIPANT_STATUS.IN_RACE || status === PARTICIPANT_STATUS.FINISH;
}
