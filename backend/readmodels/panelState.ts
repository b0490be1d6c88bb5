/*
 * Assembles the state of a race's panel from its counts, demographics, podiums and competitiveness
 * models. The models for all chart slices are built together and kept through the race's cache, so
 * another selection only picks a different entry. A selection consists of a mode, which gives the
 * ranking scope, and a value, which is the key within that scope. menuSummary is independent of
 * this and returns the finisher counts of all races.
 */
import {
  buildCompetitivenessModel,
  type CompetitivenessModel,
} from '../../renderer/domain/results/competitiveness';
import type { RankingScope } from '../../renderer/domain/results/rankingScopes';
import {
  classifyGenderBucket,
  NO_AGE_GROUP,
  NO_GROUP_KEY,
} from '../../renderer/domain/rules/participantStatistics';
import type { DemographicsOptions } from './demographics';
import type { EventModel } from './eventModel';
import { podiumsOf } from './podiums';
import type { RaceModel } from './raceModel';
import { classifiedRows } from './resultsPage';

/** The page translates these strings. */
const untranslated = (text: string) => text;

export function panelState(
  event: EventModel,
  race: RaceModel,
  slice: DemographicsOptions & { podium_scope?: string | null },
) {
  const { statusCounts, results, demographics } = race;
  // The cache key does not name the slice, so the callback must not depend on the selection.
  const competitivenessByScope = race.cached('competitiveness', () => competitiveness(event, race));
  // A missing or unknown mode becomes OVERALL, whose only key is __ALL__. A selected value that
  // has no model, or whose model is null, also ends at that overall model.
  const scope = SCOPE_OF_MODE[slice.demographics_mode ?? ''] ?? 'OVERALL';
  return {
    read_model_version: race.version,
    finishers_count: statusCounts.FINISH,
    in_race_count: statusCounts.IN_RACE,
    grid_count: classifiedRows(race).length,
    total_count: results.length,
    demographics,
    podiums: podiumsOf(race, slice.podium_scope),
    competitiveness:
      competitivenessByScope[scope]?.[slice.demographics_value ?? ''] ??
      competitivenessByScope.OVERALL?.__ALL__,
    competitivenessByScope,
  };
}

const SCOPE_OF_MODE: Partial<Record<string, RankingScope>> = {
  gender: 'GENDER',
  age_group: 'AGE_GROUP',
  group: 'GROUP',
};

/**
 * Slices with these values keep their own key in the result, but their model is built with null as
 * the cohort instead of the placeholder text.
 */
const NO_VALUE: readonly string[] = ['UNKNOWN', NO_AGE_GROUP, NO_GROUP_KEY];

/** Returns how close the race was, overall and for each slice of the charts. */
function competitiveness({ data }: EventModel, { results, demographics }: RaceModel) {
  const genderMapping = data.event.gender_mapping;
  const modelOf = (scope: RankingScope, cohortKey: string | null) =>
    buildCompetitivenessModel({ rows: results, scope, cohortKey, t: untranslated, genderMapping });
  const modelsOf = (
    scope: RankingScope,
    slices: Iterable<string>,
  ): Record<string, CompetitivenessModel | null> =>
    Object.fromEntries(
      [...slices].map((slice) => [slice, modelOf(scope, NO_VALUE.includes(slice) ? null : slice)]),
    );

  // Several stored values can fall into one gender bucket, so the set below builds one model for
  // each bucket. The keys of the GENDER scope are therefore buckets, not the stored values.
  const genders = demographics.genderRows.map(({ value }) => classifyGenderBucket(value, genderMapping));
  const valuesOf = (rows: typeof demographics.groupRows) => rows.map(({ value }) => value ?? '');
  const byScope: Partial<Record<RankingScope, Record<string, CompetitivenessModel | null>>> = {
    OVERALL: { __ALL__: modelOf('OVERALL', null) },
    GENDER: modelsOf('GENDER', new Set(genders)),
    AGE_GROUP: modelsOf('AGE_GROUP', valuesOf(demographics.ageGroupRows)),
    GROUP: modelsOf('GROUP', valuesOf(demographics.groupRows)),
  };
  return byScope;
}

export function menuSummary({ races }: EventModel) {
  return {
    races: races.map(({ token, statusCounts }) => ({
      race_token: token,
      finishers_count: statusCounts.FINISH,
    })),
  };
}
