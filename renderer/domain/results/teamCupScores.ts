import type { Participant, RaceRankings, TeamCup } from '../generated/records';
import { scoringOf, type TeamCupRankSource, type TeamCupScoring } from '../rules/teamCup';
import { pointsForPosition } from './competitionRanking';
import { median } from './competitiveness';
import { isPositive, statusKeyOf } from './resultRows';
import type { Team } from './teamCupRosters';

type Person = Pick<Participant, 'participant_token' | 'bib' | 'name' | 'lastname' | 'gender'>;

export interface CupResult extends Person {
  participant_status?: string | null;
  rankings: RaceRankings;
  race_time_millis?: number | null;
  total_elapsed_time_millis?: number | null;
  completed_laps_count?: number;
}

export interface TeamCupContributor extends Person {
  team_cup_rank: number | null;
  team_cup_rank_source: TeamCupRankSource;
  team_cup_time_millis: number | null;
  /** 0 except in laps races. */
  team_cup_laps: number;
  team_cup_position_score: number | null;
  /** The rank, the points from the table or the time, depending on how the cup is scored. */
  team_cup_contribution_value: number;
  /**
   * The same value as points, before the race's weight is applied. Negative in cups by time or position, where a lower
   * value is better.
   */
  team_cup_contribution_points: number;
}

export interface TeamCupRaceContribution {
  raceToken: string;
  raceName: string;
  points: number;
  /** The team's total, average or median time, before the race's weight is applied. Set only in a cup by time. */
  timeAggregate: number | null;
  contributors: TeamCupContributor[];
}

export interface ScoredRace {
  raceToken: string;
  raceName: string;
  weight: number;
  mandatory: boolean;
  /** By participant token. */
  finishers: ReadonlyMap<string | null | undefined, CupResult>;
}

export interface TeamScore {
  team: Team;
  points: number;
  /** The races that count for the team. */
  perRace: TeamCupRaceContribution[];
  /** Finishers who could have scored, but were not needed. */
  reserves: TeamCupContributor[];
  finisherCount: number;
}

const RANK_OF = { GLOBAL: 'global_rank', GENDER: 'gender_rank', AGE_GROUP: 'age_group_rank' } as const;

export const sum = (values: readonly number[]): number => values.reduce((total, value) => total + value, 0);

/** Rounding errors must not separate equal totals. */
const rounded = (points: number) => Math.round(points * 1000) / 1000 || 0;

export function finishersOf(results: readonly CupResult[]): ScoredRace['finishers'] {
  const finishers = results.filter((row) => statusKeyOf(row) === 'FINISH');
  return new Map(finishers.map((row) => [row.participant_token, row]));
}

/** Returns null if no race counts for the team, or if a mandatory race does not count. */
export function scoreTeam(cup: TeamCup, team: Team, races: readonly ScoredRace[]): TeamScore | null {
  const takesAll = cup.classificationRules?.mode === 'ALL';
  const needed = Math.max(
    1,
    (takesAll ? cup.rosterRules?.minimumMembers : cup.classificationRules?.bestOfCount) ?? 1,
  );
  const score: TeamScore = { team, points: 0, perRace: [], reserves: [], finisherCount: 0 };

  for (const race of races) {
    const finishers = team.roster.flatMap(
      ({ participant_token }) => race.finishers.get(participant_token) ?? [],
    );
    const candidates = bestFirst(cup, finishers);
    const counts = candidates.length >= needed;
    if (!counts && race.mandatory) return null;

    const scorers = counts ? candidates.slice(0, takesAll ? undefined : needed) : [];
    if (counts) score.perRace.push(contributionOf(scoringOf(cup.scoringRules), race, scorers));
    score.reserves.push(...candidates.slice(scorers.length));
    score.finisherCount += finishers.length;
  }
  if (score.perRace.length === 0) return null;
  return { ...score, points: rounded(sum(score.perRace.map(({ points }) => points))) };
}

function bestFirst(cup: TeamCup, finishers: readonly CupResult[]): TeamCupContributor[] {
  const { mode, rankSource } = scoringOf(cup.scoringRules);
  const source = mode === 'TIME' ? 'GLOBAL' : rankSource;
  const rankOf = (row: CupResult) => row.rankings[RANK_OF[source]] ?? null;
  const timeOf = (row: CupResult) => row.race_time_millis ?? row.total_elapsed_time_millis ?? null;
  const measureOf = (row: CupResult) => (mode === 'TIME' ? timeOf(row) : rankOf(row)) ?? 0;
  // In a cup by time, finishers without a rank, such as relays, do not score. The exception is a cup for one group.
  const isLeftOut = (row: CupResult) => mode === 'TIME' && !cup.eligibility_group_id?.trim() && !rankOf(row);
  const lapsOf = (row: CupResult) => row.completed_laps_count ?? 0;
  // Laps are compared first, because lapped participants can have shorter times.
  const compareTimes = (a: CupResult, b: CupResult) =>
    lapsOf(b) - lapsOf(a) || (timeOf(a) ?? 0) - (timeOf(b) ?? 0);

  return finishers
    .filter((row) => isPositive(measureOf(row)) && !isLeftOut(row))
    .sort((a, b) => (mode === 'TIME' ? 0 : measureOf(a) - measureOf(b)) || compareTimes(a, b))
    .map((row) => {
      const { participant_token, bib, name, lastname, gender } = row;
      const isByTable = mode === 'POINTS_TABLE';
      const value = isByTable
        ? pointsForPosition(measureOf(row), cup.scoringRules?.customPointsTable)
        : measureOf(row);
      return {
        participant_token,
        bib,
        name,
        lastname,
        gender,
        team_cup_rank: rankOf(row),
        team_cup_rank_source: source,
        team_cup_time_millis: timeOf(row),
        team_cup_laps: lapsOf(row),
        team_cup_position_score: rankOf(row),
        team_cup_contribution_value: value,
        team_cup_contribution_points: isByTable ? value : -value,
      };
    });
}

function contributionOf(
  { mode, timeAggregation }: TeamCupScoring,
  { raceToken, raceName, weight }: ScoredRace,
  contributors: TeamCupContributor[],
): TeamCupRaceContribution {
  const values = contributors.map((scorer) => scorer.team_cup_contribution_value);
  const timeAggregate = mode === 'TIME' ? aggregate(values, timeAggregation) : null;
  const points = mode === 'POINTS_TABLE' ? sum(values) : -(timeAggregate ?? sum(values));
  return { raceToken, raceName, points: rounded(points * weight), timeAggregate, contributors };
}

function aggregate(times: readonly number[], aggregation: TeamCupScoring['timeAggregation']): number | null {
  if (aggregation === 'MEDIAN') return median(times.toSorted((a, b) => a - b));
  return aggregation === 'AVERAGE' ? sum(times) / times.length : sum(times);
}
