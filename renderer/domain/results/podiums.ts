import { projectGroupRankingRows } from '../rules/participantGroupRules';
import type { RankedRow } from './competitionRanking';
import { fieldOfScope, RANK_FIELD_BY_SCOPE, rankPathOfScope } from './rankingScopes';
import {
  compareByRankPath,
  getRankAtPath,
  groupRowsByKey,
  isFinisherWithTime,
  topRowsByRank,
  type FinishFields,
} from './resultRows';
import { computeTimeTrialGaps, type TimeTrialFields } from './timeTrialGaps';

/** Classical rows and time-trial rows each have only some of these fields. */
export interface PodiumSourceRow extends RankedRow, FinishFields, TimeTrialFields {
  participant_token?: string | null;
  race_time_millis?: number | null;
  pace?: string | null;
}

export interface PodiumOptions {
  scope: string;
  /**
   * Selects the podium for one value of the scope's field, such as one age group. If undefined, every value gets its
   * own podium.
   */
  groupKey?: unknown;
  topN: number;
  /**
   * Size of the gender podiums. Participants on these podiums are left out of the age-group podiums. 0 leaves nobody
   * out.
   */
  excludedWinners: number;
}

export function computePodiumRows<Row extends PodiumSourceRow>(
  rows: readonly Row[],
  options: PodiumOptions,
  isTimeTrial: boolean,
): Row[] {
  const { scope, groupKey, topN, excludedWinners } = options;
  if (rows.length === 0 || !(topN > 0)) return [];
  const source = scope === 'GROUP' ? projectGroupRankingRows(rows, groupKey as string | null) : rows;
  const field = fieldOfScope(scope);
  const rankPath = rankPathOfScope(scope);

  const isOnGenderPodium = new Set<unknown>();
  if (scope === 'AGE_GROUP') {
    const genderOptions = { scope: 'GENDER', topN: excludedWinners, excludedWinners: 0 };
    for (const row of computePodiumRows(source, genderOptions, isTimeTrial))
      isOnGenderPodium.add(row.participant_token);
  }

  const isInGroup = (row: Row) => !field || groupKey == null || row[field] === groupKey;
  // Group members can be ranked while they are still racing: see `isRankedInGroup`.
  const canBeRanked = (row: Row) => scope === 'GROUP' || isFinisherWithTime(row);
  const finishers = source.filter((row) => canBeRanked(row) && isInGroup(row));
  const partitions = field
    ? groupRowsByKey(withSubgroupRanks(finishers, field, rankPath), field)
    : ([[null, finishers]] as const);
  return [...partitions].flatMap(([, partition]) => {
    const candidates = partition.filter((row) => !isOnGenderPodium.has(row.participant_token));
    const podium = topRowsByRank(candidates, (row) => getRankAtPath(row, rankPath), topN);
    return isTimeTrial ? withGaps(podium) : podium;
  });
}

/**
 * Adds missing ranks in the scope to rows from other sources. Within each subgroup, these ranks follow the overall
 * ranks.
 */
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

function withGaps<Row extends PodiumSourceRow>(podium: readonly Row[]): Row[] {
  const gaps = computeTimeTrialGaps(podium, { keepOrder: true });
  return podium.map((row) => {
    const { intervalMillis, intervalLaps, gapMillis, gapLaps } = gaps.get(row)!;
    return {
      ...row,
      tt_interval_millis: intervalMillis,
      tt_interval_laps: intervalLaps,
      tt_gap_millis: gapMillis,
      tt_gap_laps: gapLaps,
    };
  });
}
