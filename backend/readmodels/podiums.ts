import type { RaceRankings } from '../../renderer/domain/generated/records';
import { createRankingEngine } from '../../renderer/domain/results/rankingEngine';
import { PODIUM_SCOPES } from '../../renderer/domain/results/podiumPlaces';
import { podiumSettingsFromPublication } from '../../renderer/domain/results/podiumSettings';
import {
  fieldOfScope,
  rankPathOfScope,
  type RankingScope,
} from '../../renderer/domain/results/rankingScopes';
import {
  getRankAtPath,
  groupRowsByKey,
  isFinisherWithTime,
  topRowsByRank,
} from '../../renderer/domain/results/resultRows';
import { projectGroupRankingRows } from '../../renderer/domain/rules/participantGroupRules';
import type { RaceModel, ResultRow } from './raceModel';

const SIZES = [1, 2, 3, 4, 5, 6, 7, 8, 9, 10];
const MAX_SIZE = 10;
const WITH_WINNERS = { applyExclusionRules: false, exclusionRules: false };

/**
 * Scopes with few groups, whose podiums are sent in every size. For clubs or cities, which can be hundreds, only the
 * largest podium is sent, and the page shortens it.
 */
const SCOPES_IN_EVERY_SIZE: readonly RankingScope[] = ['OVERALL', 'GENDER', 'AGE_GROUP', 'GROUP'];

type PodiumRows = Record<string, unknown>[];

interface PodiumGroup {
  key: string;
  /** Number of ranked finishers in the group, including those who are not on the podium. */
  count: number;
  rows: PodiumRows;
  rowsByLimit: Record<string, PodiumRows> | undefined;
  /** Like `rowsByLimit`, but without participants who are on a gender podium of the same size. */
  rowsByLimitExcludeWinners: Record<string, PodiumRows> | undefined;
}

/**
 * Returns a race's podiums in every size that an operator can select.
 *
 * The podiums of all scopes take megabytes in a large race. If `wantedScope` is set, the result therefore contains only
 * that scope and the first available one, which the page shows if the wanted scope has no podiums.
 */
export function podiumsOf(race: RaceModel, wantedScope?: string | null) {
  const availableScopes = race.ranking.getAvailableScopes().filter((scope) => hasRanked(race, scope));
  const firstScope = PODIUM_SCOPES.find((scope) => availableScopes.includes(scope));
  const scopes = Object.fromEntries(
    availableScopes
      .filter((scope) => !wantedScope || scope === wantedScope || scope === firstScope)
      .map((scope) => [scope, { groups: race.cached(`podiums ${scope}`, () => podiumGroups(race, scope)) }]),
  );
  const { top_n, exclude_winners } = podiumSettingsFromPublication(race.race);
  const counts = availableScopes.flatMap((scope) => {
    const ranked = rankedByGroup(race, scope);
    if (scope !== 'AGE_GROUP' || !exclude_winners) return [...ranked.values()];
    const places = groupRowsByKey(race.ranking.buildPodiumRows({ scope, topN: top_n }), 'age_group');
    return [...ranked.keys()].map((key) => places.get(key)?.length ?? 0);
  });
  return {
    availableScopes,
    scopes,
    hasWinnersToExclude: race.ranking.hasWinnersToExclude(top_n),
    sourceCount: race.results.length,
    summary: {
      podiumsCount: counts.length,
      filledPodiumsCount: counts.filter((count) => count >= top_n).length,
    },
  };
}

/** A race for walkers, for example, may only have places within groups. */
function hasRanked(race: RaceModel, scope: RankingScope): boolean {
  return [...rankedByGroup(race, scope).values()].some((count) => count > 0);
}

function rankedByGroup(race: RaceModel, scope: RankingScope): Map<string, number> {
  return race.cached(`ranked ${scope}`, () => {
    const { ranking, results } = race;
    const rows = scope === 'GROUP' ? projectGroupRankingRows(results) : results.filter(isFinisherWithTime);
    const ranked = rows.filter((row) => getRankAtPath(row, rankPathOfScope(scope)) !== null);
    const groups = groupRowsByKey(ranked, (row) => groupKeyOf(row, scope));
    const keys = scope === 'OVERALL' ? ['OVERALL'] : ranking.getSubgroupKeys(scope);
    return new Map(keys.map((key) => [key, groups.get(key)?.length ?? 0]));
  });
}

function groupKeyOf(row: ResultRow, scope: RankingScope): string {
  const field = fieldOfScope(scope);
  return field ? String(row[field]) : 'OVERALL';
}

function podiumGroups(race: RaceModel, scope: RankingScope): PodiumGroup[] {
  const { ranking } = race;
  const podiums = groupRowsByKey(ranking.buildPodiumRows({ scope, topN: MAX_SIZE, ...WITH_WINNERS }), (row) =>
    groupKeyOf(row, scope),
  );
  const rankOf = (row: ResultRow) => getRankAtPath(row, rankPathOfScope(scope));
  const smaller = (podium: readonly ResultRow[], size: number) => topRowsByRank(podium, rankOf, size);
  const withoutWinners = scope === 'AGE_GROUP' ? podiumsWithoutWinners(race) : null;
  const shownRows = (podium: readonly ResultRow[]) => podium.map((row) => podiumRow(row, scope));
  const forEverySize = (podiumOf: (size: number) => readonly ResultRow[]) =>
    Object.fromEntries(SIZES.map((size) => [size, shownRows(podiumOf(size))]));

  return [...rankedByGroup(race, scope)].map(([key, count]) => {
    const podium = podiums.get(key) ?? [];
    return {
      key,
      count,
      rows: shownRows(podium),
      rowsByLimit: SCOPES_IN_EVERY_SIZE.includes(scope)
        ? forEverySize((size) => smaller(podium, size))
        : undefined,
      rowsByLimitExcludeWinners: withoutWinners
        ? forEverySize((size) => withoutWinners.get(size)!.get(key) ?? [])
        : undefined,
    };
  });
}

/**
 * Returns the age group podiums without the gender winners, for each size. Ranks only the few participants who can
 * reach such a podium.
 */
function podiumsWithoutWinners({ ranking, isTimeTrial }: RaceModel) {
  const winners = ranking.buildPodiumRows({ scope: 'GENDER', topN: MAX_SIZE, ...WITH_WINNERS });
  const topN = MAX_SIZE + winners.length;
  const candidates = ranking.buildPodiumRows({ scope: 'AGE_GROUP', topN, ...WITH_WINNERS });
  const rows = new Map([...winners, ...candidates].map((row) => [row.participant_token, row]));
  const candidateRanking = createRankingEngine([...rows.values()], isTimeTrial);
  return new Map(
    SIZES.map((size) => [
      size,
      groupRowsByKey(candidateRanking.buildPodiumRows({ scope: 'AGE_GROUP', topN: size }), (row) =>
        String(row.age_group),
      ),
    ]),
  );
}

const SHOWN = [
  'participant_token',
  'bib',
  'name',
  'lastname',
  'gender',
  'age_group',
  'group_id',
  'club',
  'team',
  'city',
  'country',
  'participant_status',
  'race_time_millis',
  'pace',
  'total_elapsed_time_millis',
  'completed_laps_count',
  'target_laps',
  'current_lap',
  'fastest_lap_no',
  'fastest_lap_millis',
  'tt_gap_laps',
  'tt_gap_millis',
  'tt_interval_laps',
  'tt_interval_millis',
];
/** These fields are only sent if the group is ranked by its own segment. */
const OWN_SEGMENT = [
  'race_order_override_applied',
  'group_race_time_millis',
  'group_pace',
  'group_race_order_segment_token',
  'group_race_order_segment_name',
];

/** The podiums of a large race have thousands of rows, so unused fields are removed. */
function podiumRow(row: ResultRow, scope: RankingScope): Record<string, unknown> {
  const rank = rankPathOfScope(scope).replace('rankings.', '') as keyof RaceRankings;
  const shownRows: Record<string, unknown> = { rankings: { [rank]: row.rankings[rank] } };
  const fields = row as unknown as Record<string, unknown>;
  for (const field of SHOWN) if (fields[field] != null) shownRows[field] = fields[field];
  if (fields.race_order_override_applied) for (const field of OWN_SEGMENT) shownRows[field] = fields[field];
  return shownRows;
}
