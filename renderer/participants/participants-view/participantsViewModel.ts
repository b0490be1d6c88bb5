/*
 * Holds the calculations of the participants view, free of React and of requests. Summary rows
 * become counts per chart segment; the segments decide which stored filters still apply; and the
 * filters that apply become variables of the page query. Filters that were dropped also yield
 * corrections for the stored values. Separately, loaded rows can be overlaid with a race reset
 * that they do not reflect yet.
 */
import type { GetParticipantsPageQueryVariables } from '../../data/generated/graphql';
import type { ParticipantsRegistrationSummary } from '../../domain/generated/records';
import {
  statusChartBucket,
  type DemographicsFilter,
  type DemographicsMode,
  type StatusChartBucket,
} from '../../domain/rules/participantStatistics';
import type { ChartItem, SummaryRow } from '../../grids/statistics/chartItems';
import {
  demographicsCorrections,
  effectiveDemographics,
  type DemographicsDistributions,
  type StoredDemographics,
} from '../../grids/statistics/demographics';
import {
  firstStatusChartBucket,
  isAdjustmentBucket,
  type StatusCounts,
} from '../../grids/statistics/statusDistribution';
import type { ParticipantRow } from '../participantOperations';

type Summary = ParticipantsRegistrationSummary | null | undefined;
type SummaryRows = readonly (SummaryRow | null)[] | null | undefined;

export function registeredCount(summary: Summary): number {
  return rowsOf(summary?.total_participants).reduce((sum, row) => sum + countOf(row), 0);
}

/** A participant with a penalty or bonus is counted twice: for their status, and for the penalty or bonus. */
export function statusCounts(summary: Summary): StatusCounts {
  // Several statuses can share a bucket, so counts are added and not assigned: DNS 1 and DNF 1
  // give DID_NOT 2. A status without a bucket is skipped, and a bucket without rows stays absent.
  const counts: StatusCounts = {};
  const add = (bucket: StatusChartBucket | null, row: SummaryRow) => {
    if (bucket) counts[bucket] = (counts[bucket] ?? 0) + countOf(row);
  };
  for (const row of rowsOf(summary?.status_summary)) add(statusChartBucket(row.value), row);
  for (const row of rowsOf(summary?.time_adjustments_summary)) {
    if (isAdjustmentBucket(row.value)) add(firstStatusChartBucket(row.value), row);
  }
  return counts;
}

function rowsOf(rows: SummaryRows): SummaryRow[] {
  // Both the list and its single entries may be null, so callers can loop without checks.
  return (rows ?? []).filter((row) => row !== null);
}

function countOf({ count }: SummaryRow): number {
  // A count that is absent or not numeric becomes NaN or 0 and ends as 0, which keeps one bad row
  // from spoiling a sum.
  return Number(count) || 0;
}

export interface StoredFilters extends StoredDemographics {
  /**
   * Typed unknown because it comes from stored tab values; firstStatusChartBucket turns it into a
   * bucket or null.
   */
  participantStatusFilter?: unknown;
  /** Stored by an older version. */
  statusFilters?: unknown;
}

export interface EffectiveFilters {
  statusFilter: StatusChartBucket | null;
  demographicsMode: DemographicsMode;
  demographicsFilter: DemographicsFilter | null;
}

/** Drops filters that have no segment in a donut. The operator could neither see nor remove them. */
export function effectiveFilters(
  stored: StoredFilters,
  statusItems: readonly ChartItem[],
  distributions: DemographicsDistributions,
): EffectiveFilters {
  // The older key is read only when the current one is null or undefined.
  const bucket = firstStatusChartBucket(stored.participantStatusFilter ?? stored.statusFilters);
  return {
    statusFilter: statusItems.some(({ id }) => id === bucket) ? bucket : null,
    ...effectiveDemographics(stored, distributions),
  };
}

/**
 * Returns only the keys that must change, so an empty object means that the stored values can
 * stay. The older status key is not corrected itself; the null goes into participantStatusFilter.
 */
export function filterCorrections(
  stored: StoredFilters,
  effective: EffectiveFilters,
  distributions: DemographicsDistributions,
): StoredFilters {
  const corrections: StoredFilters = demographicsCorrections(stored, distributions);
  const storedStatus = stored.participantStatusFilter ?? stored.statusFilters;
  // A stored value that yields no bucket has no effect as a filter and needs no correction.
  if (firstStatusChartBucket(storedStatus) && !effective.statusFilter)
    corrections.participantStatusFilter = null;
  return corrections;
}

interface PageRequest {
  event_token: string;
  raceToken: string;
  page: number;
  pageSize: number;
  search: string;
  filters: EffectiveFilters;
}

/**
 * Pages count from 0, so page 3 with 100 rows starts at offset 300. Empty texts are sent as null,
 * meaning no restriction. The demographics mode is sent only together with a filter, because the
 * mode alone just selects a chart.
 */
export function participantsPageVariables(request: PageRequest): GetParticipantsPageQueryVariables {
  const { event_token, raceToken, page, pageSize, search, filters } = request;
  return {
    event_token,
    race_token: raceToken || null,
    offset: page * pageSize,
    limit: pageSize,
    search: search || null,
    status: filters.statusFilter,
    demographics_mode: filters.demographicsFilter?.mode ?? null,
    demographics_value: filters.demographicsFilter?.value ?? null,
  };
}

/** A reset that the loaded rows do not include yet. */
export interface RaceResetOverride {
  /**
   * Identifies one reset, so that a finished refetch can remove its own override and leave a newer
   * one alone.
   */
  id: number;
  /** Null if the whole event was reset. */
  raceToken: string | null;
}

export function withResetOverride(
  rows: readonly ParticipantRow[],
  override: RaceResetOverride | null,
): readonly ParticipantRow[] {
  if (!override) return rows;
  return rows.map((row) => {
    // Rows of other races are returned as the same objects, so they keep their identity.
    if (override.raceToken !== null && row.race_token !== override.raceToken) return row;
    // Status and reason each exist under two names on a row, and both are overwritten so that no
    // reader sees the old value.
    return {
      ...row,
      status: 'NOT_STARTED',
      status_reason: null,
      participant_status: 'NOT_STARTED',
      participant_status_reason: null,
    };
  });
}
