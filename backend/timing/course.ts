import { PASSING_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { StoredPassing } from '../storage/records';

export { isValidPassingStatus as isCounted } from '../../renderer/domain/rules/statuses';

/** A checkpoint, or several of which the participant's way decides. */
export type Places = string | readonly string[];

/** A reading on its way through the rules. */
export interface Reading {
  passing: StoredPassing;
  /** Wall-clock milliseconds. */
  at: number;
  places: Places;
  /** He has not left the mat since the reading before. */
  isStaying: boolean;
}

/** What is decided about a reading: its status and, where it counts, its lap. */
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

/** One participant's way through the race. */
export interface Course {
  /** Where a bib may count that was typed when somebody came by. */
  placesOfTyped: Places;
  /** Decides about his readings, in the order of time; those that something refuses whatever else was read are left out. */
  decide(readings: readonly Reading[]): Decision[];
  /** The status that follows from what counted. */
  participantStatus(): string;
}

export const isAt = (places: Places, checkpointToken: string | null | undefined): boolean =>
  typeof places === 'string' ? places === checkpointToken : places.includes(checkpointToken ?? '');

/** A checkpoint at which two readings may both count. */
export function sharedPlace(a: Places, b: Places): string | null {
  if (typeof a === 'string') return isAt(b, a) ? a : null;
  return (typeof b === 'string' ? [b] : b).find((place) => a.includes(place)) ?? null;
}

/** The operator said that it counts. It does, unless a later word of his has taken its place. */
export const isValidatedByHand = ({ status, validation }: StoredPassing): boolean =>
  validation !== undefined || status === PASSING_STATUS.VALIDATED_BY_USER;

/** These stay until the operator changes them. */
export const isDecidedByHand = (passing: StoredPassing): boolean =>
  isValidatedByHand(passing) || passing.status === PASSING_STATUS.INVALIDATED_BY_USER;

/** Typed by the operator when somebody came by, wherever that was. */
export const isFloating = ({ checkpoint_choice }: StoredPassing): boolean => checkpoint_choice?.length === 0;

/** So typed, and no reader has told where that was. */
export const isAnywhere = ({ passing, places }: Pick<Reading, 'passing' | 'places'>): boolean =>
  isFloating(passing) && typeof places !== 'string';

export const isClosed = ({ closed_gates }: StoredPassing, gate: string | null): boolean =>
  gate !== null && (closed_gates?.includes(gate) ?? false);

const REFUSED_WHERE_IT_STANDS = new Set<string>([
  PASSING_STATUS.DEVICE_CLOSED,
  PASSING_STATUS.CHECKPOINT_CLOSED,
  PASSING_STATUS.RACE_CLOSED,
  PASSING_STATUS.WRONG_RACE,
  PASSING_STATUS.RE_PROCESSED,
]);

/** Another record of the same reading may count all the same. */
export const isRefusedWhereItStands = (status: string): boolean => REFUSED_WHERE_IT_STANDS.has(status);
