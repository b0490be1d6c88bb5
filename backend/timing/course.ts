import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { StoredPassing } from '../storage/records';

export { isValidPassingStatus as isCounted } from '../../renderer/domain/rules/statuses';

/** If there are several possible checkpoints, the participant's other crossings decide between them. */
export type Places = string | readonly string[];

export interface Reading {
  passing: StoredPassing;
  /** Wall-clock milliseconds. */
  at: number;
  places: Places;
  /** Whether the participant has stayed at the mat since the previous reading. */
  isStaying: boolean;
}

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

export interface Course {
  placesOfTyped: Places;
  /** The readings are sorted by time. Readings that are refused regardless of other readings are not included. */
  decide(readings: readonly Reading[]): Decision[];
  participantStatus(): string;
}

export const isAt = (places: Places, checkpointToken: string | null | undefined): boolean =>
  typeof places === 'string' ? places === checkpointToken : places.includes(checkpointToken ?? '');

export function sharedPlace(a: Places, b: Places): string | null {
  if (typeof a === 'string') return isAt(b, a) ? a : null;
  return (typeof b === 'string' ? [b] : b).find((place) => a.includes(place)) ?? null;
}

/** A validated passing counts, unless a later decision of the operator replaces it. */
export const isValidatedByHand = ({ status, validation }: StoredPassing): boolean =>
  validation !== undefined || status === PASSING_STATUS.VALIDATED_BY_USER;

/** Whether only the operator can change the passing's status. */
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

/** Whether a status refuses only this record of a reading. Another record of the same reading may still count. */
export const isRecordRefused = (status: string): boolean => RECORD_REFUSALS.has(status);
