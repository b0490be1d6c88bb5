/*
 * Turns status counts of uncertain shape into numbers and summarises the progress of a race.
 * `parseStatusCounts` reads a raw record, and `selectStatusCounts` picks between the counts of the
 * page and of the live state. `buildRaceProgressSummary` then prefers given counts and fills gaps
 * by tallying rows, whose statuses pass through `normalizeProgressStatus`.
 */
import { isRecord } from '../formats/isRecord';
import type { RaceStatusCounts } from '../generated/records';
import { ALL_PARTICIPANT_STATUSES } from '../rules/domainConstants';
import { normalizeEnumToken } from '../rules/recordValues';
import {
  OUT_OF_RACE_STATUSES,
  ACTIVE_PARTICIPANT_STATUSES,
  type OutOfRaceStatus,
  type ParticipantStatus,
  type RaceStage,
} from '../rules/statuses';
import type { ProgressParticipantRow } from './raceLeaders';

export type StatusCounts = {
  [Status in ParticipantStatus | 'total']: NonNullable<RaceStatusCounts[Status]>;
};

/**
 * `totalEligible` is the sum of `stageCounts`, so participants who are out of the race are not
 * part of it.
 */
export interface RaceProgressCounts {
  stageCounts: Record<RaceStage, number>;
  totalEligible: number;
  excludedCounts: Record<OutOfRaceStatus, number>;
  excludedTotal: number;
  completedCount: number;
}

export function parseStatusCounts(value: unknown): StatusCounts | null {
  if (!isRecord(value)) return null;
  const numbers = ALL_PARTICIPANT_STATUSES.map((status) => Number(value[status]));
  // At least one status needs a usable number. A record with just a total is rejected, because it
  // says nothing about the statuses.
  if (!numbers.some(Number.isFinite)) return null;

  const counts = ALL_PARTICIPANT_STATUSES.map(
    (status, index) => [status, Number.isFinite(numbers[index]) ? numbers[index]! : 0] as const,
  );
  // A total that was sent wins over the sum, even if the two differ.
  const total = Number(value.total);
  const sum = counts.reduce((all, [, count]) => all + count, 0);
  return { ...Object.fromEntries(counts), total: Number.isFinite(total) ? total : sum } as StatusCounts;
}

/**
 * `NOT_STARTED` has no spellings because it is the fallback for unknown values.
 */
const STATUS_SPELLINGS: Readonly<Record<Exclude<ParticipantStatus, 'NOT_STARTED'>, readonly string[]>> = {
  IN_RACE: ['IN_RACE', 'INRACE', 'RACING', 'IN_PROGRESS', 'ON_COURSE', 'ONCOURSE', 'STARTED'],
  FINISH: ['FINISH', 'FINISHED', 'FINISHER', 'COMPLETED'],
  DNS: ['DNS', 'DID_NOT_START', 'DIDNOTSTART'],
  DNF: ['DNF', 'DID_NOT_FINISH', 'DIDNOTFINISH'],
  DSQ: ['DSQ', 'DISQUALIFIED', 'DISQ'],
  DNQ: ['DNQ', 'DOES_NOT_QUALIFY', 'DOESNOTQUALIFY'],
};
const STATUS_BY_SPELLING = new Map(
  Object.entries(STATUS_SPELLINGS).flatMap(([status, spellings]) =>
    spellings.map((spelling) => [spelling, status as ParticipantStatus] as const),
  ),
);

export function normalizeProgressStatus(status: unknown): ParticipantStatus {
  return STATUS_BY_SPELLING.get(normalizeEnumToken(status)) ?? 'NOT_STARTED';
}

/** Counts that the backend did not send are calculated from the rows. */
export function buildRaceProgressSummary(
  rows: readonly ProgressParticipantRow[] | null | undefined,
  statusCounts: Partial<StatusCounts> | null | undefined,
): RaceProgressCounts {
  // Rows are tallied unless each status has a finite number. Strings are not converted here, so
  // '7' counts as missing, unlike in `parseStatusCounts`.
  const isComplete = ALL_PARTICIPANT_STATUSES.every((status) => Number.isFinite(statusCounts?.[status]));
  const tally = new Map<ParticipantStatus, number>();
  for (const row of isComplete ? [] : (rows ?? [])) {
    // `||` also skips empty strings, so the first field with content decides.
    const status = normalizeProgressStatus(row.participant_status || row.status || row.participantStatus);
    tally.set(status, (tally.get(status) ?? 0) + 1);
  }

  const countOf = (status: ParticipantStatus) => {
    const known = statusCounts?.[status];
    // The choice is made for each status separately, so one summary can mix given counts and
    // tallied ones. A given 0 is kept.
    return Number.isFinite(known) ? known! : (tally.get(status) ?? 0);
  };
  const countEach = <Status extends ParticipantStatus>(statuses: readonly Status[]) =>
    Object.fromEntries(statuses.map((status) => [status, countOf(status)])) as Record<Status, number>;
  const stageCounts = countEach(ACTIVE_PARTICIPANT_STATUSES);
  const excludedCounts = countEach(OUT_OF_RACE_STATUSES);
  return {
    stageCounts,
    totalEligible: sumOfCounts(stageCounts),
    excludedCounts,
    excludedTotal: sumOfCounts(excludedCounts),
    completedCount: stageCounts.FINISH,
  };
}

export const sumOfCounts = (counts: Readonly<Record<string, number>>): number =>
  Object.values(counts).reduce((sum, count) => sum + count, 0);

export function selectStatusCounts({
  pageIsCurrent,
  pageCounts,
  stateCounts,
}: {
  pageIsCurrent?: boolean;
  pageCounts?: StatusCounts | null;
  stateCounts?: StatusCounts | null;
}): StatusCounts | null {
  // The preferred source falls back to the other one if it is missing. Without `pageIsCurrent`,
  // the live state is preferred.
  return (pageIsCurrent ? (pageCounts ?? stateCounts) : (stateCounts ?? pageCounts)) ?? null;
}
