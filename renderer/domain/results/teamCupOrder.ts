import type { TeamCup } from '../generated/records';
import { scoringOf, tieBreakersOf, type TeamCupTieBreaker } from '../rules/teamCup';
import { compareNumbers, groupRowsByKey } from './resultRows';
import { sum, type TeamCupContributor, type TeamCupRaceContribution, type TeamScore } from './teamCupScores';

/** Values that are compared one after the other. A smaller value is better, and a missing value is the worst. */
type SortValues = readonly number[];

const TIE_BREAKERS: Record<Exclude<TeamCupTieBreaker, 'HEAD_TO_HEAD'>, (score: TeamScore) => SortValues> = {
  BEST_INDIVIDUAL: ({ perRace }) => ranksOf(scorersOf(perRace)).slice(0, 1),
  BEST_NEXT_SCORER: ({ reserves }) => ranksOf(reserves),
  MOST_FINISHERS: ({ finisherCount }) => [-finisherCount],
  TOTAL_TIME: ({ perRace }) => [
    -meanLapsOf(perRace),
    sum(scorersOf(perRace).map((scorer) => scorer.team_cup_time_millis ?? Infinity)),
  ],
};

/** Teams that are still tied after all tie-breakers are in the same list. */
export function orderTeams(cup: TeamCup, scores: readonly TeamScore[]): TeamScore[][] {
  let places = groupEqual(scores, ({ points, perRace }) => resultOf(cup, points, perRace));
  for (const name of tieBreakersOf(cup)) {
    places = places.flatMap((tied) =>
      groupEqual(tied, name === 'HEAD_TO_HEAD' ? headToHead(cup, tied) : TIE_BREAKERS[name]),
    );
  }
  return places;
}

/** With ranks and times, a lower total is better, so a missing result must not be an advantage. */
function resultOf(cup: TeamCup, points: number, races: readonly TeamCupRaceContribution[]): SortValues {
  const { mode, timeAggregation } = scoringOf(cup.scoringRules);
  if (mode === 'POINTS_TABLE') return [-points];
  const isSummed = mode === 'POSITION' || timeAggregation === 'SUM';
  const laps = mode === 'TIME' ? meanLapsOf(races) : 0;
  return [-races.length, isSummed ? -scorersOf(races).length : 0, -laps, -points];
}

/** Laps are compared before times, because more laps take more time. */
function meanLapsOf(races: readonly TeamCupRaceContribution[]): number {
  const scorers = scorersOf(races);
  return sum(scorers.map((scorer) => scorer.team_cup_laps)) / scorers.length;
}

/** Only races that count for both teams are compared. */
function headToHead(cup: TeamCup, tied: readonly TeamScore[]): (score: TeamScore) => SortValues {
  const wins = new Map<TeamCupRaceContribution, number>();
  const contributions = tied.flatMap(({ perRace }) => perRace);
  for (const rivals of groupRowsByKey(contributions, 'raceToken').values()) {
    let behind = rivals.length;
    for (const equals of groupEqual(rivals, (own) => resultOf(cup, own.points, [own]))) {
      behind -= equals.length;
      for (const own of equals) wins.set(own, behind);
    }
  }
  return ({ perRace }) => [-sum(perRace.map((own) => wins.get(own) ?? 0))];
}

const scorersOf = (races: readonly TeamCupRaceContribution[]) => races.flatMap((race) => race.contributors);

/** In a cup by time, scorers may have no rank. */
function ranksOf(people: readonly TeamCupContributor[]): SortValues {
  return people.map((person) => person.team_cup_rank ?? Number.MAX_SAFE_INTEGER).sort(compareNumbers);
}

/** Returns the entries from best to worst. Equal entries are in the same list. */
function groupEqual<Entry>(entries: readonly Entry[], sortValuesOf: (entry: Entry) => SortValues): Entry[][] {
  const sorted = entries
    .map((entry) => ({ entry, sortValues: sortValuesOf(entry) }))
    .sort((a, b) => compareSortValues(a.sortValues, b.sortValues));
  const places: Entry[][] = [];
  sorted.forEach(({ entry, sortValues }, index) => {
    const before = sorted[index - 1];
    if (before && compareSortValues(before.sortValues, sortValues) === 0) places.at(-1)?.push(entry);
    else places.push([entry]);
  });
  return places;
}

function compareSortValues(a: SortValues, b: SortValues): number {
  for (let index = 0; index < Math.max(a.length, b.length); index += 1) {
    const order = compareNumbers(a[index] ?? Infinity, b[index] ?? Infinity);
    if (order !== 0) return order;
  }
  return 0;
}
