import { projectGroupRankingRows } from '../rules/participantGroupRules';
import type { RankedRow } from './competitionRanking';
import { fieldOfScope, RANK_FIELD_BY_SCOPE, rankPathOfScope } from './rankingScopes';
import {
  compareByRankPath,
  getRankAtPath,
  groupRowsByKey,
  isFinisherWithTime,
  statusKeyOf,
  topRowsByRank,
  type FinishFields,
} from './resultRows';
import { compareTimeTrialRows, computeTimeTrialGaps, type TimeTrialFields } from './timeTrialGaps';

/** What podiums read of a result row; classical rows and time-trial rows each have a part of it. */
export interface PodiumSourceRow extends RankedRow, FinishFields, TimeTrialFields {
  participant_token?: string | null;
  race_time_millis?: number | null;
  pace?: string | null;
}

export interface PodiumOptions {
  scope: string;
  /** One value of the scope's field; without it every value gets its podium. */
  groupKey?: unknown;
  topN: number;
  /** Leaves those on a gender podium out of the age-group podiums. */
  excludesGenderPodiums: boolean;
}

/** The rows on the podiums of a scope, one podium after the other. */
export function computePodiumRows<Row extends PodiumSourceRow>(
  rows: readonly Row[],
  options: PodiumOptions,
  isTimeTrial: boolean,
): Row[] {
  const { scope, groupKey, topN, excludesGenderPodiums } = options;
  if (rows.length === 0 || !(topN > 0)) return [];
  const source = scope === 'GROUP' ? projectGroupRankingRows(rows, groupKey as string | null) : rows;
  const field = fieldOfScope(scope);
  const rankPath = rankPathOfScope(scope);

  const isOnGenderPodium = new Set<unknown>();
  if (scope === 'AGE_GROUP' && excludesGenderPodiums) {
    const genderOptions = { scope: 'GENDER', topN, excludesGenderPodiums: false };
    for (const row of computePodiumRows(source, genderOptions, isTimeTrial))
      isOnGenderPodium.add(row.participant_token);
  }

  const isInGroup = (row: Row) => !field || groupKey == null || row[field] === groupKey;
  const finishers = source.filter((row) => isFinisherWithTime(row) && isInGroup(row));
  const partitions = field
    ? groupRowsByKey(withSubgroupRanks(finishers, field, rankPath), field)
    : ([[null, finishers]] as const);
  return [...partitions].flatMap(([, partition]) => {
    const candidates = partition.filter((row) => !isOnGenderPodium.has(row.participant_token));
    return isTimeTrial
      ? selectTimeTrialPodium(candidates, topN, rankPath)
      : topRowsByRank(candidates, rankPath, topN);
  });
}

/** Rows of other sources may lack a rank altogether: they get their place among their subgroup's overall ranks. */
function withSubgroupRanks<Row extends PodiumSourceRow>(
  rows: readonly Row[],
  field: string,
  rankPath: string,
): Row[] {
  const rankName = rankPath.replace('rankings.', '');
  const lacksRank = (row: Row) => !Object.hasOwn(row.rankings ?? {}, rankName);
  if (!rows.some(lacksRank)) return [...rows];

  const places = new Map<Row, number>();
  for (const group of groupRowsByKey(rows, field).values()) {
    const ordered = group.toSorted((a, b) => compareByRankPath(a, b, RANK_FIELD_BY_SCOPE.OVERALL));
    ordered.forEach((row, index) => places.set(row, index + 1));
  }
  return rows.map((row) =>
    lacksRank(row) ? { ...row, rankings: { ...row.rankings, [rankName]: places.get(row) } } : row,
  );
}

/** The first n rows by rank, with the gaps among them; a tie at the cut is cut. */
function selectTimeTrialPodium<Row extends PodiumSourceRow>(
  rows: readonly Row[],
  n: number,
  rankPath: string,
): Row[] {
  const ordered = rows
    .filter((row) => getRankAtPath(row, rankPath) !== null && statusKeyOf(row) !== null)
    .sort((a, b) => getRankAtPath(a, rankPath)! - getRankAtPath(b, rankPath)! || compareTimeTrialRows(a, b));
  const gaps = computeTimeTrialGaps(ordered, { keepOrder: true });
  const podium = ordered.slice(0, n).map((row) => {
    const { intervalMillis, intervalLaps, gapMillis, gapLaps } = gaps.get(row)!;
    return {
      ...row,
      tt_interval_millis: intervalMillis,
      tt_interval_laps: intervalLaps,
      tt_gap_millis: gapMillis,
      tt_gap_laps: gapLaps,
    };
  });

  // Rows that are equal in laps and time stand by their intervals.
  let run = 0;
  const runs = podium.map((row, index) => {
    const before = podium[index - 1];
    const isTie =
      before?.completed_laps_count === row.completed_laps_count &&
      before?.total_elapsed_time_millis === row.total_elapsed_time_millis;
    return { row, run: isTie ? run : (run += 1) };
  });
  runs.sort((a, b) => a.run - b.run || (a.row.tt_interval_millis ?? 0) - (b.row.tt_interval_millis ?? 0));
  return runs.map(({ row }) => row);
}
