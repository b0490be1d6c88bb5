/*
 * Ranks result rows by a metric in seven scopes at once, from overall to team, and on request also
 * within participant groups. Field values become partition numbers, a `Standing` compares the rows
 * of each partition, and the ranks are read back by scope index, so that index must mean the same
 * in `ScopePartitions` and `rankingsOf`. Rows are placed first, then the standing is updated, and
 * only then are ranks read. The later functions work on single rows: they choose the time, pace
 * and label when a group is ranked by a segment of its own, and look up the points for a position.
 */
import type { RaceRankings, TeamCupPoints } from '../generated/records';
import {
  normalizeRankingExclusions,
  getParticipantGroupIds,
  type RankingExclusion,
} from '../rules/participantGroupRules';
import { trimToNull } from '../rules/recordValues';
import { GroupStanding } from './groupStanding';
import { groupsOf, hasMultiGroupRankingData, normalizeStatusKey, type GroupSource } from './resultRows';
import { PartitionNumbers, Standing } from './standing';

/**
 * Competition ranking: equal values share a rank, and the following ranks are skipped (1, 1, 3). The functions write
 * into the `rankings` record of the given rows.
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

/** The field with the value to rank by, or a function that returns this value. */
export type RankingMetric<Row> = (string & keyof Row) | ((row: Row) => number);

/**
 * Returns a new object on each call, because callers store it in a row and then write to it.
 * `group_ranks` is left out, not set to null.
 */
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

/**
 * A group that is missing from the map is ranked in every scope.
 */
export type RankingExclusions = ReadonlyMap<string, ReadonlySet<RankingExclusion>>;

/** Returns the scopes in which members of a group are not ranked, by group label. */
export function groupRankingExclusions(event: GroupSource): RankingExclusions {
  const exclusions = new Map<string, ReadonlySet<RankingExclusion>>();
  for (const group of groupsOf(event)) {
    const label = group.label?.trim();
    const scopes = normalizeRankingExclusions(group);
    // Groups without exclusions are left out, so an event without them gives an empty map and
    // `isRankedInScope` can return early. If two groups with exclusions share a label, the later
    // one replaces the earlier.
    if (label && scopes.length > 0) exclusions.set(label, new Set(scopes));
  }
  return exclusions;
}

/**
 * One excluding group is enough. If a row is in groups A and B and only B excludes GENDER, the row
 * is not ranked by gender but still counts in OVERALL.
 */
export function isRankedInScope(row: RankedRow, scope: string, exclusions: RankingExclusions): boolean {
  if (exclusions.size === 0) return true;
  return !getParticipantGroupIds(row).some((groupId) =>
    exclusions.get(groupId)?.has(scope as RankingExclusion),
  );
}

/**
 * Finds the partition in which a row competes, for each scope of `rankRowsByScopes`. In the gender scope, for example,
 * the partition is the row's gender.
 */
export class ScopePartitions {
  /**
   * Must equal the number of values listed in `of` and the number of scope indexes read in
   * `rankingsOf`.
   */
  static readonly count = 7;
  /**
   * Each scope numbers its values separately, so a club and a city with the same name do not share
   * a numbering.
   */
  private readonly names = Array.from({ length: ScopePartitions.count }, () => new PartitionNumbers());
  private readonly exclusions: RankingExclusions;

  constructor(event: GroupSource) {
    this.exclusions = groupRankingExclusions(event);
  }

  of(row: RankedRow): number[] {
    // The position in this list is the scope index. All rows share the constant 'all', which makes
    // the overall scope a single partition.
    const values = ['all', row.gender, row.age_group, row.club, row.city, row.country, row.team];
    for (let scope = 0; scope < EXCLUDABLE_SCOPES.length; scope += 1) {
      // An excluded row gets null, the same value as a row whose field is null.
      if (!isRankedInScope(row, EXCLUDABLE_SCOPES[scope]!, this.exclusions)) values[scope] = null;
    }
    return values.map((value, scope) => this.names[scope]!.of(value));
  }
}

/**
 * The order matters: each index here must point to the same scope in the `values` list of
 * `ScopePartitions.of`, so OVERALL is 0, GENDER is 1 and AGE_GROUP is 2.
 */
const EXCLUDABLE_SCOPES = ['OVERALL', 'GENDER', 'AGE_GROUP'];

/**
 * Without `groups`, `group_rank` is null and the `group_ranks` key is absent. Because of that,
 * merging the result into an existing record leaves its `group_ranks` as they were.
 */
export function rankingsOf(entry: number, standing: Standing, groups?: GroupStanding): RaceRankings {
  const { group_rank = null, group_ranks } = groups?.ranksOf(entry) ?? {};
  const rankings: RaceRankings = {
    global_rank: standing.rankOf(entry, 0),
    gender_rank: standing.rankOf(entry, 1),
    age_group_rank: standing.rankOf(entry, 2),
    club_rank: standing.rankOf(entry, 3),
    city_rank: standing.rankOf(entry, 4),
    country_rank: standing.rankOf(entry, 5),
    team_rank: standing.rankOf(entry, 6),
    group_rank,
  };
  if (group_ranks) rankings.group_ranks = group_ranks;
  return rankings;
}

export function rankRowsByScopes<Row extends RankedRow>(
  rows: readonly Row[],
  metric: RankingMetric<Row>,
  event: GroupSource,
  { includeGroupRank = false } = {},
): void {
  // The row's index serves as its entry number, so `rows` must keep its order between placing and
  // reading.
  const standing = new Standing(ScopePartitions.count);
  const partitions = new ScopePartitions(event);
  const valueOf = metricReader(metric);
  rows.forEach((row, entry) => standing.place(entry, valueOf(row), partitions.of(row)));
  standing.update();
  rows.forEach((row, entry) => {
    // When group ranks are not requested, the earlier `group_rank` is carried over, because
    // `rankingsOf` would overwrite it with null. When they are requested, it is reset to null and
    // `rankGroupRows` fills it in.
    const { group_rank = null } = (!includeGroupRank && row.rankings) || {};
    row.rankings = Object.assign(row.rankings ?? {}, rankingsOf(entry, standing), { group_rank });
  });
  if (!includeGroupRank) return;
  rankGroupRows(rows, metric, event);
}

/**
 * If the event defines which groups are rankable, or rows have several groups, each row is ranked in all its groups.
 * Otherwise it is ranked only in its primary group.
 */
function rankGroupRows<Row extends RankedRow>(
  rows: readonly Row[],
  metric: RankingMetric<Row>,
  event: GroupSource,
): void {
  if (hasMultiGroupRankingData(rows, event)) return rankMultiGroupRows(rows, metric, event);

  const standing = standingInGroups(rows, metric, new GroupStanding(groupsOf(event), false));
  rows.forEach((row, entry) => {
    const { group_rank } = standing.ranksOf(entry);
    // Rows without a group rank are not touched, so no rankings record is created just to hold a
    // null.
    if (group_rank !== null) (row.rankings ??= emptyRankings()).group_rank = group_rank;
  });
}

function rankMultiGroupRows<Row extends RankedRow>(
  rows: readonly Row[],
  metric: RankingMetric<Row>,
  event: GroupSource,
): void {
  const standing = standingInGroups(rows, metric, new GroupStanding(groupsOf(event), true));
  rows.forEach((row, entry) => {
    row.rankings = Object.assign(row.rankings ?? emptyRankings(), standing.ranksOf(entry));
  });
}

function standingInGroups<Row extends RankedRow>(
  rows: readonly Row[],
  metric: RankingMetric<Row>,
  standing: GroupStanding,
): GroupStanding {
  const valueOf = metricReader(metric);
  rows.forEach((row, entry) => {
    // With the metric `group_race_time_millis`, a row with a group time of 50 and a race time of
    // 90 competes with 50 in its primary group and with 90 in its other groups. Other metrics,
    // including functions, give the same value in every group.
    standing.place(entry, row, (isPrimary) => {
      // A group's own ranking segment applies only to participants whose primary group it is.
      const isOwnTime = isPrimary || metric !== 'group_race_time_millis';
      return isOwnTime ? valueOf(row) : Number((row as { race_time_millis?: unknown }).race_time_millis);
    });
  });
  standing.update([...rows.keys()]);
  return standing;
}

/**
 * `group_ranks` is compared as JSON text, so the same ranks in a different order count as a
 * change. Two records that both lack it are equal.
 */
export function isSameRankings(a: RaceRankings, b: RaceRankings): boolean {
  return (
    a.global_rank === b.global_rank &&
    a.gender_rank === b.gender_rank &&
    a.age_group_rank === b.age_group_rank &&
    a.club_rank === b.club_rank &&
    a.city_rank === b.city_rank &&
    a.country_rank === b.country_rank &&
    a.team_rank === b.team_rank &&
    a.group_rank === b.group_rank &&
    JSON.stringify(a.group_ranks) === JSON.stringify(b.group_ranks)
  );
}

function metricReader<Row>(metric: RankingMetric<Row>): (row: Row) => number {
  // A field that holds null or an empty string is read as 0, while an undefined one becomes NaN.
  return typeof metric === 'function' ? metric : (row) => Number(row[metric]);
}

export interface RaceOrderOverride {
  /**
   * False unless the flag is exactly `true` and both the group and the segment name are present.
   * The other fields are filled in either way, so check this one first.
   */
  applied: boolean;
  groupId: string;
  segmentName: string;
  segmentToken: string;
  groupRaceTimeMillis?: number;
  groupPace: string;
}

interface ScopeTimeFields {
  group_id?: unknown;
  race_order_override_applied?: unknown;
  group_race_order_segment_name?: unknown;
  group_race_order_segment_token?: unknown;
  group_race_time_millis?: unknown;
  group_pace?: unknown;
  race_time_millis?: unknown;
  total_elapsed_time_millis?: unknown;
  pace?: unknown;
  tt_average_pace?: unknown;
}

export function getRaceOrderOverride(row: ScopeTimeFields): RaceOrderOverride {
  const groupId = trimToNull(row.group_id) ?? '';
  const segmentName = trimToNull(row.group_race_order_segment_name) ?? '';
  return {
    applied: row.race_order_override_applied === true && groupId !== '' && segmentName !== '',
    groupId,
    segmentName,
    segmentToken: trimToNull(row.group_race_order_segment_token) ?? '',
    groupRaceTimeMillis: numberOrUndefined(row.group_race_time_millis),
    groupPace: trimToNull(row.group_pace) ?? '',
  };
}

/**
 * Zero is kept as a real value. '1500' becomes 1500, while null, an empty string and 'abc' become
 * undefined.
 */
function numberOrUndefined(value: unknown): number | undefined {
  return value == null || value === '' || Number.isNaN(Number(value)) ? undefined : Number(value);
}

export function getScopeRankingTime(row: ScopeTimeFields, scope: unknown): number | undefined {
  if (normalizeStatusKey(scope) === 'GROUP') {
    const override = getRaceOrderOverride(row);
    // An applied override may still lack a time, in which case the normal race time is used. With
    // a group time of 50000 and a race time of 90000, the GROUP scope gets 50000 and other scopes
    // get 90000.
    if (override.applied && override.groupRaceTimeMillis !== undefined) return override.groupRaceTimeMillis;
  }
  return numberOrUndefined(row.race_time_millis ?? row.total_elapsed_time_millis);
}

export function getScopeRankingPace(row: ScopeTimeFields, scope: unknown): string {
  if (normalizeStatusKey(scope) === 'GROUP') {
    const override = getRaceOrderOverride(row);
    if (override.applied && override.groupPace) return override.groupPace;
  }
  return trimToNull(row.pace ?? row.tt_average_pace) ?? '';
}

/**
 * Receives the text with its placeholders still in it, so a translator has to fill in `group` and
 * `segment` itself.
 */
type Translate = (text: string, parameters: { group: string; segment: string }) => string;

export function formatGroupRankedByLabel(row: ScopeTimeFields, translate?: Translate): string {
  return overrideLabel(row, '{{group}} ranked by {{segment}}', translate);
}

export function formatRankedBySegmentLabel(row: ScopeTimeFields, translate?: Translate): string {
  return overrideLabel(row, 'by {{segment}}', translate);
}

export function formatGroupOverrideNote(row: ScopeTimeFields, translate?: Translate): string {
  return overrideLabel(row, '{{group}} group rankings use {{segment}} as race order segment', translate);
}

/**
 * Returns an empty string if no override applies. Otherwise both parameters are non-empty, because
 * `applied` requires them.
 */
function overrideLabel(row: ScopeTimeFields, text: string, translate: Translate = fillIn): string {
  const { applied, groupId, segmentName } = getRaceOrderOverride(row);
  return applied ? translate(text, { group: groupId, segment: segmentName }) : '';
}

function fillIn(text: string, parameters: Record<string, string>): string {
  // 'by {{segment}}' with the segment 'Finish' becomes 'by Finish'. A placeholder without a
  // parameter is removed.
  return text.replace(/{{(\w+)}}/g, (_, name: string) => parameters[name] ?? '');
}

/**
 * An entry of the table covers one position, or all positions from `position` to `endPosition`. An `endPosition` of 0
 * means that there is no last position.
 */
export function pointsForPosition(
  position: number,
  table: readonly TeamCupPoints[] | null | undefined,
): number {
  if (!isPlace(position)) return 0;
  // The first matching entry wins if entries overlap. With 10 points for position 1, 5 for 2 to 3
  // and 1 from 4 on, position 3 gets 5 and position 9 gets 1. Without a match the value is NaN,
  // which becomes 0 below.
  const points = Number(table?.find((entry) => coversPosition(entry, position))?.points);
  return Number.isFinite(points) ? points : 0;
}

function coversPosition({ position: from, endPosition: to }: TeamCupPoints, position: number): boolean {
  if (!isPlace(from)) return false;
  if (to == null) return position === from;
  // Has to come before the range check, since `isPlace` rejects 0 and an open-ended entry would
  // then cover nothing.
  if (to === 0) return position >= from;
  return isPlace(to) && to >= from && position >= from && position <= to;
}

function isPlace(position: unknown): position is number {
  // `Number.isInteger` does not convert its argument, so the string '3' is not a place.
  return Number.isInteger(position) && Number(position) > 0;
}
