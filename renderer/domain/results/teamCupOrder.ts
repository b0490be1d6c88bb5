import type { TeamCup } from '../generated/records';
import { scoringOf, tieBreakersOf, type TeamCupTieBreaker } from '../rules/teamCup';
import { compareNumbers } from './resultRows';
import { sum, type TeamCupContributor, type TeamCupRaceContribution, type TeamScore } from './teamCupScores';

/** Figures that are compared one after the other: the smaller is the better, and any is better than none. */
type Figures = readonly number[];
type Criterion = (score: TeamScore, tied: readonly TeamScore[]) => Figures;

/** The teams from first to last; those that nothing tells apart stand in one list. */
export function orderTeams(cup: TeamCup, scores: readonly TeamScore[]): (readonly TeamScore[])[] {
  const resultOf = (points: number, races: readonly TeamCupRaceContribution[]) => [
    ...fullness(cup, races),
    -points,
  ];
  const beats = (own: TeamCupRaceContribution, other: TeamCupRaceContribution) =>
    own.raceToken === other.raceToken &&
    compareFigures(resultOf(own.points, [own]), resultOf(other.points, [other])) < 0;

  const tieBreakers: Record<TeamCupTieBreaker, Criterion> = {
    BEST_INDIVIDUAL: ({ perRace }) => ranksOf(scorersOf(perRace)).slice(0, 1),
    BEST_NEXT_SCORER: ({ reserves }) => ranksOf(reserves),
    MOST_FINISHERS: ({ finisherCount }) => [-finisherCount],
    TOTAL_TIME: ({ perRace }) => [
      sum(scorersOf(perRace).map((scorer) => scorer.team_cup_time_millis ?? Infinity)),
    ],
    HEAD_TO_HEAD: ({ perRace }, tied) => {
      const others = tied.flatMap((score) => score.perRace);
      return [-sum(perRace.map((own) => others.filter((other) => beats(own, other)).length))];
    },
  };
  const criteria: Criterion[] = [
    ({ points, perRace }) => resultOf(points, perRace),
    ...tieBreakersOf(cup).map((name) => tieBreakers[name]),
  ];
  return criteria.reduce((places, criterion) => places.flatMap((tied) => split(tied, criterion)), [scores]);
}

/** Ranks and times are counted against a team, so a missing result must not help it. */
function fullness(cup: TeamCup, races: readonly TeamCupRaceContribution[]): Figures {
  const { mode, timeAggregation } = scoringOf(cup.scoringRules);
  if (mode === 'POINTS_TABLE') return [];
  const isSummed = mode === 'POSITION' || timeAggregation === 'SUM';
  return [-races.length, isSummed ? -scorersOf(races).length : 0];
}

const scorersOf = (races: readonly TeamCupRaceContribution[]) => races.flatMap((race) => race.contributors);

/** In a cup by time one may score without a rank. */
function ranksOf(people: readonly TeamCupContributor[]): Figures {
  return people.map((person) => person.team_cup_rank ?? Number.MAX_SAFE_INTEGER).sort(compareNumbers);
}

function split(tied: readonly TeamScore[], criterion: Criterion): TeamScore[][] {
  const judged = tied
    .map((score) => ({ score, figures: criterion(score, tied) }))
    .sort((a, b) => compareFigures(a.figures, b.figures));
  const places: TeamScore[][] = [];
  judged.forEach(({ score, figures }, index) => {
    const before = judged[index - 1];
    if (before && compareFigures(before.figures, figures) === 0) places.at(-1)?.push(score);
    else places.push([score]);
  });
  return places;
}

function compareFigures(a: Figures, b: Figures): number {
  for (let index = 0; index < Math.max(a.length, b.length); index += 1) {
    const order = compareNumbers(a[index] ?? Infinity, b[index] ?? Infinity);
    if (order !== 0) return order;
  }
  return 0;
}
