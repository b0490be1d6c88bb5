import { formatRaceTime } from '../formats/formatRaceTime';
import type { Race, RaceRankings } from '../generated/records';
import { projectGroupRankingRows } from '../rules/participantGroupRules';
import {
  getRaceOrderOverride,
  getScopeRankingPace,
  getScopeRankingTime,
  type RankedRow,
} from './competitionRanking';
import { formatPaceForRaceType } from './pace';
import { RANK_FIELD_BY_SCOPE, rankPathOfScope, type RankingScope } from './rankingScopes';
import { isFinishStatus, placesOnPodium, topRowsByRank } from './resultRows';

export const PODIUM_SCOPES: readonly RankingScope[] = [
  'OVERALL',
  'GENDER',
  'AGE_GROUP',
  'GROUP',
  'CLUB',
  'CITY',
  'COUNTRY',
  'TEAM',
];

export const PODIUM_TOP_N_OPTIONS = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10];

export interface PodiumCandidate extends RankedRow {
  participant_status?: string | null;
  race_time_millis?: number | null;
  total_elapsed_time_millis?: number | null;
  completed_laps_count?: number | null;
  fastest_lap_millis?: number | null;
  fastest_lap_no?: number | null;
  pace?: string | null;
  id?: string | null;
  bib?: string | null;
  chip?: string | null;
  name?: string | null;
  lastname?: string | null;
  rank?: number | null;
  tt_average_pace?: string | null;
  tt_gap_millis?: number | null;
  tt_gap_laps?: number | null;
  tt_interval_millis?: number | null;
  tt_interval_laps?: number | null;
  lapGapMillis?: number | null;
  lapGapLaps?: number | null;
  lapIntervalMillis?: number | null;
  lapIntervalLaps?: number | null;
  interval_millis?: number | null;
  lap_interval_laps?: number | null;
}

/** The keys of `rowsByLimit` and `rowsByLimitExcludeWinners` are podium sizes. */
export interface PodiumGroup<Row = PodiumCandidate> {
  key?: string | null;
  /** Number of ranked finishers in the group, including those who are not on the podium. */
  count?: number;
  rows?: readonly Row[];
  rowsByLimit?: Record<string, readonly Row[]>;
  /** The same podiums, but without participants who are on a gender podium of the same size. */
  rowsByLimitExcludeWinners?: Record<string, readonly Row[]>;
  rowsExcludeWinnersCandidates?: readonly Row[];
}

/** `scopes` contains only the first scope and the requested one. */
export interface CompactPodiums {
  availableScopes?: readonly string[];
  scopes?: Partial<Record<string, { groups?: readonly PodiumGroup[] }>>;
  /** Whether a participant is both on a gender podium and on their age group's podium. */
  hasWinnersToExclude?: boolean;
  sourceCount?: number;
  summary?: { podiumsCount?: number; filledPodiumsCount?: number };
}

interface PodiumPlace {
  id: string;
  participant_token: string;
  /** Position on this podium. Tied participants share a position. `source_rank` is the rank in the results. */
  rank: number;
  source_rank: number;
  race_time_millis: number | null;
  gap_millis: number | null;
  gap_display: string;
  lapGapMillis: number | null;
  lapGapLaps: number | null;
  lapIntervalMillis: number | null;
  lapIntervalLaps: number | null;
  tt_average_pace: string | null;
  pace: string | null;
  ranking_race_time_millis: number | null;
  ranking_race_order_segment_name: string | null;
  ranking_race_order_segment_token: string | null;
  ranking_race_order_override_applied: boolean;
  __groupValue: unknown;
}

export type PodiumRow<Row = PodiumCandidate> = Omit<Row, keyof PodiumPlace> & PodiumPlace;

type RankKey = Exclude<keyof RaceRankings, 'group_ranks' | '__typename'>;

function rankKeyOf(rankPath: string): RankKey {
  return rankPath.replace('rankings.', '') as RankKey;
}

function rankOrNull(value: unknown): number | null {
  return typeof value === 'number' && value > 0 ? value : null;
}

function rankOfRow(row: PodiumCandidate & Partial<Record<RankKey, unknown>>, key: RankKey): number | null {
  return rankOrNull(row[key]) ?? rankOrNull(row.rankings?.[key]);
}

interface Selection<Row> {
  group: PodiumGroup<Row> | null | undefined;
  scope: string;
  limit: number;
  excludeWinners: boolean;
}

/** If several candidates tie for the last place, there are more rows than `limit`. */
export function selectPodiumRows<Row extends PodiumCandidate>({
  group,
  scope,
  limit,
  excludeWinners,
}: Selection<Row>): readonly Row[] {
  const rankKey = rankKeyOf(rankPathOfScope(scope));
  if (scope === 'AGE_GROUP' && excludeWinners) {
    const ready = group?.rowsByLimitExcludeWinners?.[limit];
    if (ready) return ready;
    const others = group?.rowsExcludeWinnersCandidates?.filter(
      (row) => (rankOfRow(row, 'gender_rank') ?? Infinity) > limit,
    );
    if (others) return bestRanked(others, rankKey, limit);
  }

  const ready = group?.rowsByLimit?.[limit];
  if (ready) return ready;
  const rows = group?.rows ?? [];
  return bestRanked<Row>(
    scope === 'GROUP' ? projectGroupRankingRows(rows, group?.key) : rows,
    rankKey,
    limit,
  );
}

function bestRanked<Row extends PodiumCandidate>(rows: readonly Row[], key: RankKey, limit: number): Row[] {
  const best = topRowsByRank(rows, (row) => rankOfRow(row, key), limit);
  return best.length > 0 ? best : rows.slice(0, limit);
}

interface Preparation<Row> {
  /** In rank order. */
  rows: readonly Row[] | null | undefined;
  /** The scope's rank path, such as "rankings.global_rank". */
  rankField: string;
  groupField?: string | null;
  timekeeping?: string | null;
  limit: number;
  isTimeTrial: boolean;
  lapLengthMeters?: number | null;
  raceType?: Race['type'];
}

export function preparePodiumRows<Row extends PodiumCandidate>(podium: Preparation<Row>): PodiumRow<Row>[] {
  const { rows, rankField, groupField, timekeeping, limit, isTimeTrial } = podium;
  const isGroupScope = rankField === RANK_FIELD_BY_SCOPE.GROUP || groupField === 'group_id';
  const scope = isGroupScope ? 'GROUP' : 'OVERALL';
  const finishers = (rows ?? []).flatMap((row) => {
    const rank = scopeRankOf(row, rankKeyOf(rankField));
    // Group members can be ranked while they are still racing: see `isRankedInGroup`.
    if (rank === null || !(isGroupScope || isFinishStatus(row.participant_status))) return [];
    return [{ row, rank, bib: row.bib, time: getScopeRankingTime(row, scope) ?? null }];
  });
  const onPodium = topRowsByRank(finishers, ({ rank }) => rank, limit);
  const places = placesOnPodium(onPodium.map(({ rank }) => rank));
  const leaderTime = onPodium.reduce((best, { time }) => Math.min(best, time ?? Infinity), Infinity);

  return onPodium.map(({ row, rank, time }, index) => {
    const id = row.participant_token ?? row.id ?? row.bib ?? row.chip ?? `podium-${index}`;
    // Lapped participants can have shorter times than the winner. In a laps race, the gap is therefore not calculated
    // from the times.
    const lapsGap = places[index] === 1 ? 0 : (row.tt_gap_millis ?? null);
    const gap = isTimeTrial ? lapsGap : time === null ? null : time - leaderTime;
    const override = getRaceOrderOverride(row);
    const isOverridden = isGroupScope && override.applied;
    const place: PodiumPlace = {
      id,
      participant_token: row.participant_token ?? id,
      rank: places[index]!,
      source_rank: rank,
      race_time_millis: time,
      gap_millis: gap,
      gap_display: gap ? formatRaceTime(timekeeping, gap) : '—',
      lapGapMillis: row.lapGapMillis ?? gap,
      lapGapLaps: row.lapGapLaps ?? row.tt_gap_laps ?? null,
      lapIntervalMillis: row.lapIntervalMillis ?? row.tt_interval_millis ?? row.interval_millis ?? null,
      lapIntervalLaps: row.lapIntervalLaps ?? row.tt_interval_laps ?? row.lap_interval_laps ?? null,
      tt_average_pace: row.tt_average_pace ?? row.pace ?? paceOverLaps(row, time, podium),
      pace: (isGroupScope && getScopeRankingPace(row, scope)) || (row.pace ?? null),
      ranking_race_time_millis: time,
      ranking_race_order_segment_name: isOverridden ? override.segmentName : null,
      ranking_race_order_segment_token: isOverridden ? override.segmentToken : null,
      ranking_race_order_override_applied: isOverridden,
      __groupValue: groupField ? row[groupField as keyof Row] : null,
    };
    return { ...row, ...place };
  });
}

/**
 * Returns the rank in a scope. If `rankings` contains an empty rank, the row is not ranked in this scope. The row's
 * `rank` is used only if `rankings` does not contain the scope.
 */
function scopeRankOf({ rankings, rank }: PodiumCandidate, key: RankKey): number | null {
  return rankOrNull(rankings && key in rankings ? rankings[key] : (rank ?? rankings?.global_rank));
}

function paceOverLaps(
  row: PodiumCandidate,
  time: number | null,
  { isTimeTrial, lapLengthMeters, raceType }: Preparation<unknown>,
): string | null {
  if (!isTimeTrial) return null;
  return formatPaceForRaceType(raceType, Number(row.completed_laps_count) * Number(lapLengthMeters), time);
}
