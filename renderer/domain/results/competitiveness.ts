/*
 * Describes how the finish times of one cohort, such as an age group or a club, are spread, next
 * to the time range of the whole scope. Rows are first reduced to finishers with a positive time,
 * then split into the scope's population and the requested cohort. The best finisher of the cohort
 * sets the number of laps that a time must cover to be compared. Quartiles and winner are given
 * only if enough comparable times remain.
 */
import type { GenderMapping } from '../generated/records';
import { getParticipantGroupIds, type GroupMember } from '../rules/participantGroupRules';
import { classifyGenderBucket } from '../rules/participantStatistics';
import { normalizeEnumToken, trimToNull } from '../rules/recordValues';
import {
  GROUP_FIELD_BY_SCOPE,
  RESULT_RANKING_SCOPES,
  rankPathOfScope,
  SCOPE_TO_LABEL,
  type RankingScope,
} from './rankingScopes';
import { compareNumbers, getRankAtPath, isPositive } from './resultRows';

/** All times are in milliseconds. */
export interface CompetitivenessModel {
  scope: RankingScope;
  scopeLabel: string;
  /** Null for the overall scope, and for the cohort of finishers without a value in the scope's field. */
  cohortKey: string | null;
  cohortLabel: string;
  filterLabel: string;
  /**
   * Counts the whole cohort, including lapped finishers, so it can reach `minimumSample` while
   * `hasEnoughData` is false.
   */
  finishersCount: number;
  minimumSample: number;
  hasEnoughData: boolean;
  /**
   * The fastest and slowest time in the whole scope. In a laps race, only finishers with as many laps as the winner are
   * included.
   */
  domainMin: number;
  /**
   * At least 1 ms above `domainMin`, so the range never has zero width.
   */
  domainMax: number;
  /**
   * This field and the ones below it are null together when `hasEnoughData` is false.
   */
  min: number | null;
  q1: number | null;
  median: number | null;
  q3: number | null;
  max: number | null;
  winnerLabel: string | null;
  /**
   * May be greater than `min`, because an official rank takes precedence over time when the winner
   * is chosen.
   */
  winnerTime: number | null;
}

type CompetitivenessRow = Partial<
  Record<
    | 'participant_status'
    | 'status'
    | 'race_time_millis'
    | 'total_elapsed_time_millis'
    | 'race_time_total_millis'
    | 'bib'
    | 'name'
    | 'lastname'
    | 'gender'
    | 'age_group'
    | 'club'
    | 'city'
    | 'country'
    | 'team'
    | 'group_id'
    | 'group_ids'
    | 'group_race_time_millis'
    | 'completed_laps_count'
    | 'rankings',
    unknown
  >
>;

interface Finisher {
  row: CompetitivenessRow;
  /** All groups, including the primary group. */
  groups: readonly string[];
  time: number;
  /**
   * The same as `time` if the row has no positive group time.
   */
  groupTime: number;
  /** 0 except in laps races. */
  laps: number;
}

export function buildCompetitivenessModel({
  rows,
  scope: requestedScope,
  cohortKey: requestedKey = null,
  t,
  genderMapping = null,
  minimumSample = 3,
}: {
  rows: readonly CompetitivenessRow[] | null | undefined;
  scope: unknown;
  cohortKey?: unknown;
  t: (text: string) => string;
  genderMapping?: GenderMapping | null;
  minimumSample?: number;
}): CompetitivenessModel | null {
  const finishers = finishersOf(rows ?? []);
  if (finishers.length === 0) return null;

  const scopeName = String(requestedScope ?? '')
    .trim()
    .toUpperCase();
  // An unknown or missing scope becomes OVERALL; ' age_group ' is recognized as AGE_GROUP.
  const scope = RESULT_RANKING_SCOPES.find((known) => known === scopeName) ?? 'OVERALL';
  const cohortKey = scope === 'OVERALL' ? null : trimToNull(requestedKey);
  const { population, cohort } = selectCohort(finishers, scope, cohortKey, genderMapping);
  // A group's own ranking segment applies only to participants whose primary group it is.
  const timeOf = ({ row, time, groupTime }: Finisher) =>
    scope === 'GROUP' && trimToNull(row.group_id) === cohortKey ? groupTime : time;

  // Times over different numbers of laps cannot be compared.
  const winner = bestRanked(cohort, scope, timeOf) ?? bestRanked(finishers, 'OVERALL', timeOf)!;
  const isComparable = ({ laps }: Finisher) => laps === winner.laps;
  const rangeOf = (among: readonly Finisher[]) => {
    let [min, max] = [Infinity, -Infinity];
    for (const finisher of among) {
      if (!isComparable(finisher)) continue;
      min = Math.min(min, timeOf(finisher));
      max = Math.max(max, timeOf(finisher));
    }
    return [min, max] as const;
  };
  // The population may hold nobody with the winner's laps. This happens, for example, if the
  // cohort is empty and the overall winner has no value in the scope's field. `rangeOf` would then
  // return Infinity and -Infinity, so all finishers are used, who include the winner.
  const [domainMin, domainMax] = rangeOf(population.some(isComparable) ? population : finishers);
  const plotted = cohort.filter(isComparable);
  const hasEnoughData = plotted.length >= minimumSample;
  return {
    scope,
    cohortKey,
    ...cohortLabels({ scope, cohortKey }, t, genderMapping),
    finishersCount: cohort.length,
    minimumSample,
    hasEnoughData,
    domainMin,
    domainMax: domainMax - domainMin < 1 ? domainMin + 1 : domainMax,
    ...(hasEnoughData
      ? {
          ...distributionOf(plotted.map(timeOf)),
          winnerLabel: participantLabel(winner.row),
          winnerTime: timeOf(winner),
        }
      : NO_DISTRIBUTION),
  };
}

/** Cached, because callers request all cohorts of the same rows, one after the other. */
const knownFinishers = new WeakMap<readonly CompetitivenessRow[], Finisher[]>();

function finishersOf(rows: readonly CompetitivenessRow[]): Finisher[] {
  // The key is the array itself, not its content. Callers must pass a new array when rows change,
  // or they get the finishers of the earlier state.
  const known = knownFinishers.get(rows);
  if (known) return known;
  const finishers = rows.flatMap((row) => {
    if (normalizeEnumToken(row.participant_status || row.status) !== 'FINISH') return [];
    const times = [row.race_time_millis, row.total_elapsed_time_millis, row.race_time_total_millis];
    // The first usable time wins. `Number(null)` is 0, so the check for a positive value also
    // skips null: with times of null and 558000, the result is 558000.
    const time = times.map(Number).find((value) => Number.isFinite(value) && value > 0);
    if (time === undefined) return [];
    const groupTime = isPositive(row.group_race_time_millis) ? Number(row.group_race_time_millis) : time;
    const groups = getParticipantGroupIds(row as GroupMember);
    return [{ row, groups, time, groupTime, laps: Number(row.completed_laps_count ?? 0) }];
  });
  knownFinishers.set(rows, finishers);
  return finishers;
}

/**
 * Rows without a rank are compared by laps and time. So are the rows of a group, because their rank may come from a
 * different group.
 */
function bestRanked(
  cohort: readonly Finisher[],
  scope: RankingScope,
  timeOf: (finisher: Finisher) => number,
): Finisher | undefined {
  // Infinity places finishers without a rank behind the ranked ones.
  const rankOf = ({ row }: Finisher) =>
    (scope === 'GROUP' ? null : getRankAtPath(row, rankPathOfScope(scope))) ?? Infinity;
  // More laps beat a shorter time: 6 laps in 558 s are better than 5 laps in 520 s.
  const isBetter = (a: Finisher, b: Finisher) =>
    (compareNumbers(rankOf(a), rankOf(b)) || b.laps - a.laps || timeOf(a) - timeOf(b)) < 0;
  // On a tie the earlier finisher stays the best. An empty cohort gives undefined.
  return cohort.reduce<Finisher | undefined>(
    (best, each) => (best && !isBetter(each, best) ? best : each),
    undefined,
  );
}

function selectCohort(
  finishers: Finisher[],
  scope: RankingScope,
  cohortKey: string | null,
  mapping: GenderMapping | null,
): { population: Finisher[]; cohort: Finisher[] } {
  const field = GROUP_FIELD_BY_SCOPE[scope];
  if (!field) return { population: finishers, cohort: finishers };
  if (scope === 'GENDER') {
    // The key and the row values go through the same classification, so 'W' also finds rows with
    // 'female'. The population includes finishers of unknown gender.
    const bucket = classifyGenderBucket(cohortKey, mapping);
    const cohort = finishers.filter(({ row }) => classifyGenderBucket(row.gender, mapping) === bucket);
    return { population: finishers, cohort };
  }
  // Gives a list for every scope: several groups, one field value, or nothing if the field is
  // blank.
  const valuesOf = ({ row, groups }: Finisher) =>
    scope === 'GROUP' ? groups : [trimToNull(row[field])].filter((value) => value !== null);
  if (cohortKey === null) {
    // Finishers without a value are not part of the usual population, so their cohort is set
    // against all finishers.
    return { population: finishers, cohort: finishers.filter((each) => valuesOf(each).length === 0) };
  }
  const population = finishers.filter((each) => valuesOf(each).length > 0);
  // A finisher with several groups belongs to the cohort of each of them.
  return { population, cohort: population.filter((each) => valuesOf(each).includes(cohortKey)) };
}

export function cohortLabels(
  { scope, cohortKey }: Pick<CompetitivenessModel, 'scope' | 'cohortKey'>,
  t: (text: string) => string,
  mapping: GenderMapping | null,
) {
  const scopeLabel = t(SCOPE_TO_LABEL[scope]);
  if (scope === 'OVERALL') return { scopeLabel, cohortLabel: scopeLabel, filterLabel: scopeLabel };
  const cohortLabel = labelOfCohort(scope, cohortKey, t, mapping);
  return { scopeLabel, cohortLabel, filterLabel: `${scopeLabel}: ${cohortLabel}` };
}

function labelOfCohort(
  scope: RankingScope,
  cohortKey: string | null,
  t: (text: string) => string,
  mapping: GenderMapping | null,
): string {
  if (cohortKey === null) return t('Unknown');
  // Scopes other than gender take the 'UNKNOWN' path, which shows the key itself. A gender key
  // that cannot be classified is shown the same way.
  const bucket = scope === 'GENDER' ? classifyGenderBucket(cohortKey, mapping) : 'UNKNOWN';
  if (bucket === 'UNKNOWN') return cohortKey;
  return t(bucket === 'FEMALE' ? 'Female' : 'Male');
}

const NO_DISTRIBUTION = {
  min: null,
  q1: null,
  median: null,
  q3: null,
  max: null,
  winnerLabel: null,
  winnerTime: null,
};

/**
 * Calculates the quartiles as the medians of the lower and the upper half. With an odd number of values, the middle
 * value belongs to neither half.
 */
function distributionOf(unordered: readonly number[]) {
  // The comparison function is needed because the default order is by text, which puts 1000 before
  // 200.
  const times = unordered.toSorted((a, b) => a - b);
  // With 100, 200, 300, 400, 500 the half is 2, so q1 is the median of 100 and 200, which is 150,
  // and q3 is 450. A single time has empty halves, and both quartiles fall back to that time.
  const half = Math.floor(times.length / 2);
  return {
    min: times[0]!,
    q1: median(times.slice(0, half)) ?? median(times),
    median: median(times),
    q3: median(times.slice(times.length - half)) ?? median(times),
    max: times.at(-1)!,
  };
}

/**
 * Expects ascending values. For 3 values both indexes are 1, so the middle value is averaged with
 * itself; for 4 values they are 1 and 2.
 */
export function median(sorted: readonly number[]): number | null {
  const middle = sorted.length / 2;
  if (sorted.length === 0) return null;
  return (sorted[Math.ceil(middle) - 1]! + sorted[Math.floor(middle)]!) / 2;
}

function participantLabel(row: Pick<CompetitivenessRow, 'bib' | 'name' | 'lastname'>): string {
  const bib = trimToNull(row.bib);
  const name = [trimToNull(row.name), trimToNull(row.lastname)].filter((part) => part !== null).join(' ');
  // Missing parts leave no stray spaces: a row with only the bib 7 becomes '#7'.
  return [bib && `#${bib}`, name].filter(Boolean).join(' ') || 'Unknown participant';
}
