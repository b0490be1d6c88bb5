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
const LARGEST = 10;
const WITH_WINNERS = { applyExclusionRules: false, exclusionRules: false };

/**
 * Scopes with few groups, whose podiums are sent ready for every size. A race has hundreds of clubs and cities: there
 * the page takes smaller podiums from the largest one.
 */
const READY_SCOPES: readonly RankingScope[] = ['OVERALL', 'GENDER', 'AGE_GROUP', 'GROUP'];

type PodiumRows = Record<string, unknown>[];

interface PodiumGroup {
  key: string;
  /** Ranked finishers of the group, on the podium or not. */
  count: number;
  rows: PodiumRows;
  rowsByLimit: Record<string, PodiumRows> | undefined;
  /** Without those who stand on a gender podium of the same size. */
  rowsByLimitExcludeWinners: Record<string, PodiumRows> | undefined;
}

/**
 * The podiums of a race, each with as many places as an operator can choose. All scopes together are megabytes in a large
 * race: a request for one scope gets only that and the first one, which the page shows when the race lacks the other. The
 * summary still counts them all.
 */
export function podiumsOf(race: RaceModel, wantedScope?: string | null) {
  const availableScopes = race.ranking.getAvailableScopes().filter((scope) => hasRanked(race, scope));
  const firstScope = PODIUM_SCOPES.find((scope) => availableScopes.includes(scope));
  const scopes = Object.fromEntries(
    availableScopes
      .filter((scope) => !wantedScope || scope === wantedScope || scope === firstScope)
      .map((scope) => [scope, { groups: race.kept(`podiums ${scope}`, () => podiumGroups(race, scope)) }]),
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
    sourceCount: race.results.length,
    summary: {
      podiumsCount: counts.length,
      filledPodiumsCount: counts.filter((count) => count >= top_n).length,
    },
  };
}

/** Walkers who are left out of the other rankings have places in their group only. */
function hasRanked(race: RaceModel, scope: RankingScope): boolean {
  return [...rankedByGroup(race, scope).values()].some((count) => count > 0);
}

/** How many have a rank there, in the order of the scope's podiums. */
function rankedByGroup(race: RaceModel, scope: RankingScope): Map<string, number> {
  return race.kept(`ranked ${scope}`, () => {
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
  const podiums = groupRowsByKey(ranking.buildPodiumRows({ scope, topN: LARGEST, ...WITH_WINNERS }), (row) =>
    groupKeyOf(row, scope),
  );
  const rankOf = (row: ResultRow) => getRankAtPath(row, rankPathOfScope(scope));
  const smaller = (podium: readonly ResultRow[], size: number) => topRowsByRank(podium, rankOf, size);
  const withoutWinners = scope === 'AGE_GROUP' ? podiumsWithoutWinners(race) : null;
  const shown = (podium: readonly ResultRow[]) => podium.map((row) => podiumRow(row, scope));
  const forEverySize = (podiumOf: (size: number) => readonly ResultRow[]) =>
    Object.fromEntries(SIZES.map((size) => [size, shown(podiumOf(size))]));

  return [...rankedByGroup(race, scope)].map(([key, count]) => {
    const podium = podiums.get(key) ?? [];
    return {
      key,
      count,
      rows: shown(podium),
      rowsByLimit: READY_SCOPES.includes(scope) ? forEverySize((size) => smaller(podium, size)) : undefined,
      rowsByLimitExcludeWinners: withoutWinners
        ? forEverySize((size) => withoutWinners.get(size)!.get(key) ?? [])
        : undefined,
    };
  });
}

/** Chosen among those alone who can come onto such a podium, which are few of a large race. */
function podiumsWithoutWinners({ ranking, isTimeTrial }: RaceModel) {
  const winners = ranking.buildPodiumRows({ scope: 'GENDER', topN: LARGEST, ...WITH_WINNERS });
  const topN = LARGEST + winners.length;
  const candidates = ranking.buildPodiumRows({ scope: 'AGE_GROUP', topN, ...WITH_WINNERS });
  const rows = new Map([...winners, ...candidates].map((row) => [row.participant_token, row]));
  const among = createRankingEngine([...rows.values()], isTimeTrial);
  return new Map(
    SIZES.map((size) => [
      size,
      groupRowsByKey(among.buildPodiumRows({ scope: 'AGE_GROUP', topN: size }), (row) =>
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
/** Only where the group is ranked by a segment of its own. */
const OWN_SEGMENT = [
  'race_order_override_applied',
  'group_race_time_millis',
  'group_pace',
  'group_race_order_segment_token',
  'group_race_order_segment_name',
];

/** What a podium shows of a result row, and nothing else: the podiums of a large race have thousands of rows. */
function podiumRow(row: ResultRow, scope: RankingScope): Record<string, unknown> {
  const rank = rankPathOfScope(scope).replace('rankings.', '') as keyof RaceRankings;
  const shown: Record<string, unknown> = { rankings: { [rank]: row.rankings[rank] } };
  const fields = row as unknown as Record<string, unknown>;
  for (const field of SHOWN) if (fields[field] != null) shown[field] = fields[field];
  if (fields.race_order_override_applied) for (const field of OWN_SEGMENT) shown[field] = fields[field];
  return shown;
}
