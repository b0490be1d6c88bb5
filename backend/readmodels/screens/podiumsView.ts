import type { EventScreen } from '../../../renderer/domain/generated/records';
import type { ScopePodiumRow } from '../../../renderer/domain/results/podiumRows';
import { podiumSettingsFromPublication } from '../../../renderer/domain/results/podiumSettings';
import { SCOPE_TO_LABEL, type RankingScope } from '../../../renderer/domain/results/rankingScopes';
import type { PodiumsView, ScreenRanking } from '../../../renderer/domain/results/screenViews';
import { classifyGenderBucket } from '../../../renderer/domain/rules/participantStatistics';
import {
  PODIUM_TYPE_TO_SCOPE,
  podiumPairsOf,
  podiumSizeOf,
} from '../../../renderer/domain/contracts/screenOptions';
import type { EventModel } from '../eventModel';
import type { RaceModel } from '../raceModel';
import { completedLapsText, gapText, personOf, timeText, viewRaceOf } from './viewParts';

const SHOWCASE_PODIUM_SIZE = 3;

export function podiumsView(
  model: EventModel,
  screen: EventScreen,
  ageGroupNames: ReadonlyMap<string, string>,
): PodiumsView {
  const selections = podiumPairsOf(screen).flatMap((pair) => {
    const race = model.race(pair.race_token);
    if (!race) return [];
    const scope = PODIUM_TYPE_TO_SCOPE[pair.podium_type];
    const podiums = podiumsOf(race, scope, podiumSizeOf(screen), screen.exclude_winners !== false);
    const groups = podiums.map(({ key, rankings }) => ({
      id: `${pair.key}:${key}`,
      ...captionOf(race, scope, key, ageGroupNames),
      ranking_segment: rankings[0]?.ranking_segment,
      rankings,
    }));
    return [{ ...pair, groups }];
  });
  const races = model.races.filter(({ token }) => selections.some(({ race_token }) => race_token === token));
  return { races: races.map(viewRaceOf), selections };
}

export function genderPodiumsOf(race: RaceModel) {
  const podiums = podiumsOf(race, 'GENDER', SHOWCASE_PODIUM_SIZE, false);
  return {
    male: podiums.find(({ key }) => genderOf(race, key) === 'MALE')?.rankings ?? [],
    female: podiums.find(({ key }) => genderOf(race, key) === 'FEMALE')?.rankings ?? [],
  };
}

const genderOf = ({ event }: RaceModel, gender: string) => classifyGenderBucket(gender, event.gender_mapping);

function captionOf(
  race: RaceModel,
  scope: RankingScope,
  key: string,
  ageGroupNames: ReadonlyMap<string, string>,
) {
  if (scope === 'OVERALL') return { label: SCOPE_TO_LABEL.OVERALL, code: 'All' };
  const gender = scope === 'GENDER' ? genderOf(race, key) : 'UNKNOWN';
  if (gender !== 'UNKNOWN') return { label: gender === 'MALE' ? 'Male' : 'Female', code: key };
  const name = scope === 'AGE_GROUP' && ageGroupNames.get(key);
  return name && name !== key ? { label: name, code: key } : { label: key, code: SCOPE_TO_LABEL[scope] };
}

/**
 * Sorts podiums by name, so that their order stays the same when new finishers arrive. The excluded winners are always
 * those on the race's own podiums, however many places the screen shows.
 */
function podiumsOf(race: RaceModel, scope: RankingScope, limit: number, excludesWinners: boolean) {
  const { top_n: winners, exclude_winners } = podiumSettingsFromPublication(race.race);
  const applyExclusionRules = excludesWinners && exclude_winners;
  return race.cached(`podiums of screens ${scope} ${limit} ${applyExclusionRules}`, () =>
    [...race.ranking.buildScopeSets({ scope, limit, applyExclusionRules, winners })]
      .map(([key, rows]) => ({ key: String(key), rankings: rankingLines(race, rows) }))
      .filter(({ rankings }) => rankings.length > 0)
      .sort((a, b) => a.key.localeCompare(b.key, 'en', { numeric: true })),
  );
}

function rankingLines(race: RaceModel, rows: readonly ScopePodiumRow[]): ScreenRanking[] {
  return rows.map((row) => ({
    ...personOf(row),
    id: `${race.token}:${row.id}`,
    place: row.rank,
    laps: completedLapsText(row.completed_laps_count),
    time: timeText(race, row.ranking_race_time_millis),
    gap: gapText(race, row.gap_millis, row.gap_laps),
    ranking_segment: row.ranking_race_order_segment_name,
  }));
}
