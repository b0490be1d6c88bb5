/*
 * Holds only types, with no runtime code. Each report entry combines a participant's identifying
 * fields with the outcome of the assignment, and the report sorts entries into lists beside a
 * summary of counts.
 */
import type { AgeGroup, Participant } from '../generated/records';

/* The report that the operator sees after age groups have been assigned. The cloud may omit any field. */

export type AgeGroupIssueReason =
  | 'MISSING_DOB'
  | 'INVALID_DOB'
  | 'UNMAPPED_GENDER'
  | 'MISSING_RACE'
  | 'MULTIPLE_MATCHING_GROUPS'
  | 'NO_MATCHING_GROUP';

/**
 * Explains why a single group was turned down, whereas `AgeGroupIssueReason` explains the outcome
 * for the participant.
 */
export type AgeGroupRejectionReason =
  | 'AGE_BELOW_ENTRY_THRESHOLD'
  | 'AGE_ABOVE_MAX'
  | 'NEXT_ENTRY_THRESHOLD_REACHED'
  | 'RACE_MISMATCH'
  | 'GENDER_MISMATCH';

export interface EvaluatedAgeGroup extends Pick<AgeGroup, 'code' | 'min_age' | 'max_age'> {
  age: number | null;
  age_reference: string;
  rejection_reasons: AgeGroupRejectionReason[];
}

export interface AgeGroupReportEntry extends Pick<
  Participant,
  'participant_token' | 'bib' | 'name' | 'lastname' | 'dob'
> {
  ages_by_reference?: { SEASON_DATE?: number | null; EVENT_START_DATE?: number | null };
  age_group?: string;
  changed?: boolean;
  reason_code?: AgeGroupIssueReason;
  evaluated_groups?: EvaluatedAgeGroup[];
  retained_age_group?: string | null;
}

/**
 * These values are also the keys of the report's lists and of its counts, so a renamed value
 * changes both.
 */
export type AgeGroupIssue = 'no_age_group_available' | 'duplicity' | 'insufficient_info';

type Counted =
  AgeGroupIssue | 'participants_scanned' | 'assigned' | 'changed' | 'unchanged' | 'yob_corrected';

/**
 * Lists can be missing and counts can also be null, so callers must handle both.
 */
export interface AgeGroupReport extends Partial<Record<AgeGroupIssue | 'applied', AgeGroupReportEntry[]>> {
  summary?: Partial<Record<Counted, number | null>> & { age_group_counts?: Record<string, number> | null };
  meta?: { season_date?: string | null; event_start_date?: string | null; yob_corrected?: number | null };
}
