import { formatGapCompact, formatTimeTrialGap } from '../formats/gaps';
import { getGroupRankEntries, isRankedInGroup } from '../rules/participantGroupRules';
import { trimToNull } from '../rules/recordValues';
import { createPodiumRows, type ScopePodiumRow } from './podiumRows';
import { computePodiumRows, type PodiumSourceRow } from './podiums';
import {
  fieldOfScope,
  GROUP_FIELD_BY_SCOPE,
  RANK_FIELD_BY_SCOPE,
  RESULT_RANKING_SCOPES,
  rankPathOfScope,
  SCOPE_TO_LABEL,
  type RankingScope,
} from './rankingScopes';
import { getRankAtPath, groupRowsByKey, isFinisherWithTime } from './resultRows';

export interface ParticipantRankingEntry {
  id: string;
  label: string;
  value: unknown;
  place: number;
  total: number;
  scope: RankingScope;
  group_key: string | null;
}

/**
 * Participants on gender podiums are left out of age-group podiums, unless `applyExclusionRules` or `exclusionRules` is
 * false.
 */
interface ExclusionOptions {
  applyExclusionRules?: boolean;
  exclusionRules?: unknown;
  /** Size of the gender podiums. The default is the size of the requested podium. */
  winners?: number;
}

export type RankingEngine<Row extends PodiumSourceRow = PodiumSourceRow> = ReturnType<
  typeof createRankingEngine<Row>
>;

/** If the rows change, create a new engine. */
export function createRankingEngine<Row extends PodiumSourceRow>(
  resultRows: readonly Row[] | null | undefined,
  isTimeTrial = false,
) {
  const rows: readonly Row[] = Array.isArray(resultRows) ? resultRows : [];
  const finishers = rows.filter(isFinisherWithTime);
  const knownPodiums = new Map<string, Row[]>();

  /**
   * Returns each finisher's value in the scope's field. In the group scope, returns all groups in which rows are
   * ranked.
   */
  function valuesIn(scope: string): unknown[] {
    if (scope === 'GROUP') return rows.flatMap(getGroupRankEntries).map((entry) => entry.group_id);
    const field = fieldOfScope(scope);
    return field ? finishers.map((row) => row[field]).filter((value) => trimToNull(value) !== null) : [];
  }

  function getAvailableScopes(): RankingScope[] {
    return RESULT_RANKING_SCOPES.filter((scope) => {
      if (scope === 'OVERALL') return finishers.some((row) => overallRankOf(row) !== null);
      if (scope === 'GROUP' && rows.some(isRankedInGroup)) return true;
      return finishers.some((row) => trimToNull(row[fieldOfScope(scope)!]) !== null);
    });
  }

  function getSubgroupKeys(scope: string): string[] {
    const keys = [...new Set(valuesIn(scope).map(String))];
    if (scope === 'GENDER') return keys.sort((a, b) => a.localeCompare(b));
    const isNumber = (key: string) => key.trim() !== '' && Number.isFinite(Number(key));
    return [
      ...keys.filter(isNumber).sort((a, b) => Number(a) - Number(b)),
      ...keys.filter((key) => !isNumber(key)),
    ];
  }

  function getSubgroupCounts(scope: string): Map<unknown, number> {
    const groups = groupRowsByKey(valuesIn(scope), (value) => value);
    return new Map([...groups].map(([key, values]) => [key, values.length]));
  }

  function buildPodiumRows({
    scope = 'OVERALL',
    groupKey,
    topN = 3,
    ...exclusion
  }: { scope?: string; groupKey?: unknown; topN?: number } & ExclusionOptions = {}): Row[] {
    const excludedWinners = isExclusionOn(exclusion) ? (exclusion.winners ?? topN) : 0;
    const key = JSON.stringify([scope, groupKey ?? null, topN, excludedWinners]);
    const known = knownPodiums.get(key);
    if (known) return known;
    const candidates = scope === 'GROUP' ? rows : finishers;
    const podium = computePodiumRows(candidates, { scope, groupKey, topN, excludedWinners }, isTimeTrial);
    knownPodiums.set(key, podium);
    return podium;
  }

  /** Whether a participant is both on a gender podium and on their age group's podium. */
  function hasWinnersToExclude(topN: number): boolean {
    const podiumsOf = (scope: RankingScope) => buildPodiumRows({ scope, topN, applyExclusionRules: false });
    const winners = new Set(podiumsOf('GENDER').map((row) => row.participant_token));
    return winners.size > 0 && podiumsOf('AGE_GROUP').some((row) => winners.has(row.participant_token));
  }

  function buildScopeSets({
    scope = 'OVERALL',
    limit = 3,
    onlyCompleted = false,
    ...exclusion
  }: { scope?: string; limit?: number; onlyCompleted?: boolean } & ExclusionOptions = {}): Map<
    unknown,
    ScopePodiumRow[]
  > {
    const field = fieldOfScope(scope);
    const candidates = buildPodiumRows({ scope, topN: limit, ...exclusion });
    const podiums = field ? groupRowsByKey(candidates, field) : new Map([['OVERALL' as unknown, candidates]]);
    const keys = field ? valuesIn(scope) : ['OVERALL'];

    const sets = new Map<unknown, ScopePodiumRow[]>();
    for (const key of new Set(keys)) {
      const podium = podiums.get(key) ?? [];
      if (onlyCompleted && podium.length < limit) continue;
      sets.set(key, createPodiumRows(podium, scope, field ? key : null, isTimeTrial));
    }
    return sets;
  }

  function buildParticipantRankingRows(
    participantToken: string | null | undefined,
  ): { participant: Row; rankings: Map<string, ParticipantRankingEntry> } | null {
    const participant = participantToken && rows.find((row) => row.participant_token === participantToken);
    if (!participant) return null;
    const entries = RESULT_RANKING_SCOPES.flatMap((scope) => {
      if (scope === 'GROUP' && Array.isArray(participant.rankings?.group_ranks))
        return groupEntries(participant);
      return scopeEntry(participant, scope) ?? [];
    });
    return { participant, rankings: new Map(entries) };
  }

  function groupEntries(participant: Row): [string, ParticipantRankingEntry][] {
    return getGroupRankEntries(participant).map(({ group_id, rank }) => {
      const isMember = (row: Row) => getGroupRankEntries(row).some((entry) => entry.group_id === group_id);
      const entry: ParticipantRankingEntry = {
        id: `GROUP-${group_id}`,
        label: SCOPE_TO_LABEL.GROUP,
        value: group_id,
        place: Number(rank),
        total: rows.filter(isMember).length,
        scope: 'GROUP',
        group_key: group_id ?? null,
      };
      return [`GROUP:${group_id}`, entry];
    });
  }

  function scopeEntry(participant: Row, scope: RankingScope): [[string, ParticipantRankingEntry]] | null {
    const field = fieldOfScope(scope);
    const value = field && participant[field];
    const rankOf = (row: Row) => (field ? getRankAtPath(row, rankPathOfScope(scope)) : overallRankOf(row));
    const place = rankOf(participant);
    if (place === null || (field && !value)) return null;

    const label = SCOPE_TO_LABEL[scope];
    const competitors = rows.filter((row) => rankOf(row) !== null && (!field || row[field] === value));
    const id = `${scope}-${value ?? 'OVERALL'}`;
    const entry = {
      id,
      label,
      value: value ?? label,
      place,
      total: competitors.length,
      scope,
      group_key: value ?? null,
    };
    return [[scope, entry]];
  }

  return {
    getAvailableScopes,
    getSubgroupKeys,
    getSubgroupCounts,
    buildPodiumRows,
    hasWinnersToExclude,
    buildScopeSets,
    buildParticipantRankingRows,
    constants: {
      SCOPE_TO_LABEL,
      GROUP_FIELD_BY_SCOPE,
      RANK_FIELD_BY_SCOPE,
      formatGapCompact,
      formatTimeTrialGap,
    },
  };
}

function isExclusionOn({ applyExclusionRules, exclusionRules }: ExclusionOptions): boolean {
  return applyExclusionRules !== false && exclusionRules !== false;
}

/** Some rows store their overall rank outside `rankings`. */
function overallRankOf(row: PodiumSourceRow): number | null {
  return getRankAtPath(row, RANK_FIELD_BY_SCOPE.OVERALL) ?? getRankAtPath(row, 'global_rank');
}
