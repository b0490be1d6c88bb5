import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { StoredPassing } from '../storage/records';

export { isValidPassingStatus as isCounted } from '../../renderer/domain/rules/statuses';

/**
 * One checkpoint, or several possible ones. If there are several, the participant's other crossings decide between
 * them.
 */
export type Places = string | readonly string[];

/** A passing that is being classified. */
export interface Reading {
  passing: StoredPassing;
  /** Wall-clock milliseconds. */
  at: number;
  places: Places;
  /** Whether the participant has not left the mat since the previous reading. */
  isStaying: boolean;
}

/** The status of a reading and, if it counts, its lap. */
export interface Verdict {
  status: StoredPassing['status'];
  lap_id?: number;
  lap_no?: number;
  virtual_lap?: number;
  closes_lap?: boolean;
  tt_initial_section?: boolean;
  sector_seq?: number;
}

export interface Decision {
  checkpointToken: string | null;
  verdict: Verdict;
}

/** Classifies one participant's readings by the rules of the race's format. */
export interface Course {
  /** The possible checkpoints of a bib that was typed without a checkpoint. */
  placesOfTyped: Places;
  /**
   * Classifies the participant's readings, which are sorted by time. Readings that are refused regardless of other
   * readings are not included.
   */
  decide(readings: readonly Reading[]): Decision[];
  /** The participant's status, which follows from the counted passings. */
  participantStatus(): string;
}

export const isAt = (places: Places, checkpointToken: string | null | undefined): boolean =>
  typeof places === 'string' ? places === checkpointToken : places.includes(checkpointToken ?? '');

/** Returns a checkpoint at which both readings may count, or null. */
export function sharedPlace(a: Places, b: Places): string | null {
  if (typeof a === 'string') return isAt(b, a) ? a : null;
  return (typeof b === 'string' ? [b] : b).find((place) => a.includes(place)) ?? null;
}

/** Whether the operator validated the passing. It counts, unless a later decision of the operator replaces it. */
export const isValidatedByHand = ({ status, validation }: StoredPassing): boolean =>
  validation !== undefined || status === PASSING_STATUS.VALIDATED_BY_USER;

/** Whether the operator validated or invalidated the passing. Only the operator can then change its status. */
export const isDecidedByHand = (passing: StoredPassing): boolean =>
  isValidatedByHand(passing) || passing.status === PASSING_STATUS.INVALIDATED_BY_USER;

/** Whether a bib was typed without a checkpoint. */
export const isFloating = ({ checkpoint_choice }: StoredPassing): boolean => checkpoint_choice?.length === 0;

/** Whether a bib was typed without a checkpoint, and no chip reading has shown yet which checkpoint is meant. */
export const isAnywhere = ({ passing, places }: Pick<Reading, 'passing' | 'places'>): boolean =>
  isFloating(passing) && typeof places !== 'string';

export const isClosed = ({ closed_gates }: StoredPassing, gate: string | null): boolean =>
  gate !== null && (closed_gates?.includes(gate) ?? false);

const RECORD_REFUSALS = new Set<string>([
  PASSING_STATUS.DEVICE_CLOSED,
  PASSING_STATUS.CHECKPOINT_CLOSED,
  PASSING_STATUS.RACE_CLOSED,
  PASSING_STATUS.WRONG_RACE,
  PASSING_STATUS.RE_PROCESSED,
]);

/**
 * Whether a status refuses only this record of a reading, so that another record of the same reading may still count.
 */
export const isRecordRefused = (status: string): boolean => RECORD_REFUSALS.has(status);
