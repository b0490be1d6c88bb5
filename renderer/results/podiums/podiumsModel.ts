/*
 * Translates the podium settings of a race into concrete podium rows and puts age groups in a
 * sensible order. Both the screen and the PDF export go through these functions, so they agree on
 * who stands on a podium. Candidates are selected first, with winner exclusion applied, and are
 * then prepared for display; the filled check needs just the first step.
 */
import type { AgeGroup, Race } from '../../domain/generated/records';
import {
  preparePodiumRows,
  selectPodiumRows,
  type CompactPodiums,
  type PodiumGroup,
  type PodiumRow,
} from '../../domain/results/podiumPlaces';
import type { PodiumSettings } from '../../domain/results/podiumSettings';
import { fieldOfScope, rankPathOfScope, type RankingScope } from '../../domain/results/rankingScopes';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';

export interface PodiumRules {
  race: Race;
  scope: RankingScope;
  settings: PodiumSettings;
  timekeeping: string | null | undefined;
}

/**
 * Gives an empty string for a missing group or key, so callers can compare and print keys without
 * checking.
 */
export const keyOf = (group: PodiumGroup | undefined): string => String(group?.key ?? '');

export function groupsOfScope(
  podiums: CompactPodiums | null | undefined,
  scope: RankingScope,
): readonly PodiumGroup[] {
  // Podiums that are not loaded, or a scope without data, give an empty list instead of an error.
  return podiums?.scopes?.[scope]?.groups ?? [];
}

/**
 * Shared by `isFilled` and `podiumOf`, so that both apply the same limit and exclusion rule.
 */
function candidatesFor(group: PodiumGroup | undefined, { scope, settings }: PodiumRules) {
  const { top_n: limit, exclude_winners: excludeWinners } = settings;
  return selectPodiumRows({ group, scope, limit, excludeWinners });
}

/** Winners who are excluded from this podium do not count. */
export const isFilled = (group: PodiumGroup, rules: PodiumRules): boolean =>
  candidatesFor(group, rules).length >= rules.settings.top_n;

export function podiumOf(group: PodiumGroup | undefined, rules: PodiumRules): PodiumRow[] {
  const { race, scope, settings, timekeeping } = rules;
  return preparePodiumRows({
    rows: candidatesFor(group, rules),
    rankField: rankPathOfScope(scope),
    groupField: fieldOfScope(scope),
    timekeeping,
    limit: settings.top_n,
    isTimeTrial: isTimeTrialRace(race),
    lapLengthMeters: race.lap_length_meters,
    raceType: race.type,
  });
}

const GENDER_ORDER = ['M', 'F', 'ALL'];
const byText = new Intl.Collator(undefined, { sensitivity: 'base' });
/**
 * Makes codes, labels and group keys comparable: `m40 ` and `M40` both become `M40`.
 */
const lookupKey = (text: string | null | undefined) => (text ?? '').trim().toUpperCase();

/** Sorts age groups by age, then men before women. Age groups that the event does not define come last. */
export function sortByAgeGroup(
  groups: readonly PodiumGroup[],
  definitions: readonly AgeGroup[],
): PodiumGroup[] {
  const places = new Map<string, number[]>();
  definitions.forEach(({ code, label, min_age, max_age, gender }, position) => {
    const genderPlace = GENDER_ORDER.indexOf(lookupKey(gender) || 'ALL');
    // The numbers are compared from left to right. A missing age bound sorts after real ages, an
    // unknown gender comes after the known ones, and a missing gender counts as `ALL`. The
    // position breaks ties between definitions that are otherwise equal.
    const place = [
      min_age ?? Number.MAX_SAFE_INTEGER,
      max_age ?? Number.MAX_SAFE_INTEGER,
      genderPlace < 0 ? GENDER_ORDER.length : genderPlace,
      position,
    ];
    // A group may be named by code or by label, so both lead to the same place. If two definitions
    // share a name, the later one wins.
    for (const name of [code, label].map(lookupKey)) if (name) places.set(name, place);
  });

  return groups.toSorted((a, b) => {
    const [first, second] = [a, b].map((group) => places.get(lookupKey(keyOf(group))));
    // The first difference that is not zero decides. M40 with [40, 49, 0, 1] and F40 with [40, 49,
    // 1, 0] differ first in gender, giving -1, so M40 comes first.
    if (first && second) return first.map((number, index) => number - second[index]!).find(Boolean) ?? 0;
    // A defined group counts as 0 and an undefined one as 1, which puts defined groups in front.
    // Two undefined groups give 0 and are compared by name.
    return Number(!first) - Number(!second) || byText.compare(keyOf(a), keyOf(b));
  });
}
