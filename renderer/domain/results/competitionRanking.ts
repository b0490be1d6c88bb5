import type { GroupRank, RaceRankings, TeamCupPoints } from '../generated/records';
import {
  getGroupRankingExclusions,
  getParticipantGroupIds,
  isParticipantGroupRankable,
  type RankingExclusion,
} from '../rules/participantGroupRules';
import { groupsOf, hasMultiGroupRankingData, normalizeStatusKey, type GroupSource } from './resultRows';

/**
 * Competition ranking: equal values share a rank, and the next one takes its own place (1, 1, 3). The ranking
 * operations write into the `rankings` record of the given rows.
 */

export interface RankedRow {
  participant_token?: string | null;
  gender?: string | null;
  age_group?: string | null;
  club?: string | null;
  city?: string | null;
  country?: string | null;
  team?: string | null;
  group_id?: string | null;
  group_ids?: string[] | null;
  rankings?: RaceRankings | null;
}

/** The name of the field that holds what rows are ranked by, or a function that tells it. */
export type RankingMetric<Row> = (string & keyof Row) | ((row: Row) => number);

type RankName = Exclude<keyof RaceRankings, 'group_ranks'>;
type PartitionField = Exclude<keyof RankedRow, 'rankings' | 'group_ids' | 'participant_token'>;

const RANKED_SCOPES: readonly { scope: string; field: PartitionField | null; rank: RankName }[] = [
  { scope: 'OVERALL', field: null, rank: 'global_rank' },
  { scope: 'GENDER', field: 'gender', rank: 'gender_rank' },
  { scope: 'AGE_GROUP', field: 'age_group', rank: 'age_group_rank' },
  { scope: 'club', field: 'club', rank: 'club_rank' },
  { scope: 'city', field: 'city', rank: 'city_rank' },
  { scope: 'country', field: 'country', rank: 'country_rank' },
  { scope: 'team', field: 'team', rank: 'team_rank' },
];

export function emptyRankings(): RaceRankings {
  return {
    global_rank: null,
    gender_rank: null,
    age_group_rank: null,
    club_rank: null,
    city_rank: null,
    country_rank: null,
    team_rank: null,
    group_rank: null,
  };
}

export type RankingExclusions = ReadonlyMap<string, ReadonlySet<RankingExclusion>>;

/** The scopes that each group leaves its members out of, for the groups that do so. */
export function groupRankingExclusions(event: GroupSource): RankingExclusions {
  const exclusions = new Map<string, ReadonlySet<RankingExclusion>>();
  for (const group of groupsOf(event)) {
    const label = group.label?.trim();
    const scopes = getGroupRankingExclusions(group);
    if (label && scopes.length > 0) exclusions.set(label, new Set(scopes));
  }
  return exclusions;
}

export function isRankedInScope(row: RankedRow, scope: string, exclusions: RankingExclusions): boolean {
  if (exclusions.size === 0) return true;
  return !getParticipantGroupIds(row).some((groupId) => exclusions.get(groupId)?.has(scope as RankingExclusion));
}

/** Ranks rows overall and within each gender, age group, club, city, country, team and, if asked for, group. */
export function rankRowsByScopes<Row extends RankedRow>(
  rows: readonly Row[],
  metric: RankingMetric<Row>,
  event: GroupSource,
  { includeGroupRank = false } = {},
): void {
  const ordered = orderByMetric(rows, metricReader(metric));
  const exclusions = groupRankingExclusions(event);
  for (const { row } of ordered) row.rankings ??= emptyRankings();

  for (const { scope, field, rank } of RANKED_SCOPES) {
    const competition = new Competition();
    for (const { row, value } of ordered) {
      const partition = field === null ? 'all' : trimmedText(row[field]);
      const takesPart = partition !== '' && isRankedInScope(row, scope, exclusions);
      row.rankings![rank] = takesPart ? competition.rankNext(partition, value) : null;
    }
  }

  if (!includeGroupRank) return;
  for (const { row } of ordered) row.rankings!.group_rank = null;
  rankGroupRows(rows, metric, event);
}

/**
 * Ranks rows within their groups. Once an event tells which groups are rankable, or rows name several groups,
 * each row is ranked in every group it belongs to; otherwise only in its primary group.
 */
export function rankGroupRows<Row extends RankedRow>(
  rows: readonly Row[],
  metric: RankingMetric<Row>,
  event: GroupSource,
): void {
  if (hasMultiGroupRankingData(rows, groupsOf(event))) return rankMultiGroupRows(rows, metric, event);

  const competition = new Competition();
  for (const { row, value } of orderByMetric(rows, metricReader(metric))) {
    const group = trimmedText(row.group_id);
    if (group === '' || !isTime(value)) continue;
    row.rankings ??= emptyRankings();
    row.rankings.group_rank = competition.rankNext(group, value);
  }
}

export function rankMultiGroupRows<Row extends RankedRow>(
  rows: readonly Row[],
  metric: RankingMetric<Row>,
  event: GroupSource,
): void {
  const groups = groupsOf(event);
  const valueOf = metricReader(metric);
  const members = new Map<string, { row: Row; value: number }[]>();
  for (const row of rows) {
    row.rankings ??= emptyRankings();
    row.rankings.group_rank = null;
    row.rankings.group_ranks = [];
    for (const groupId of getParticipantGroupIds(row)) {
      // A group's own order of the race holds only for those whose primary group it is.
      const isOwnTime = metric !== 'group_race_time_millis' || groupId === trimmedText(row.group_id);
      const value = isOwnTime ? valueOf(row) : Number((row as { race_time_millis?: unknown }).race_time_millis);
      if (!isTime(value) || !isParticipantGroupRankable(row, groupId, groups)) continue;
      const group = members.get(groupId);
      if (group) group.push({ row, value });
      else members.set(groupId, [{ row, value }]);
    }
  }

  for (const [group_id, group] of members) {
    const competition = new Competition();
    for (const { row, value } of group.sort((a, b) => a.value - b.value)) {
      const rank = competition.rankNext(group_id, value);
      (row.rankings!.group_ranks as GroupRank[]).push({ group_id, rank });
      if (group_id === trimmedText(row.group_id)) row.rankings!.group_rank = rank;
    }
  }
}
