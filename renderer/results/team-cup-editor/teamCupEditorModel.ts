import type { TeamCup } from '../../domain/generated/records';
import { clamp } from '../../domain/rules/clamp';
import { createDefaultTeamCup, scoringOf, tieBreakersOf } from '../../domain/rules/teamCup';

export const MAX_CUP_NAME_LENGTH = 20;
const MIN_CUP_NAME_LENGTH = 3;
const MIN_TEAM_SIZE = 2;

/** Each error is a translation key, or an empty string if the field is valid. */
export const TEAM_CUP_EDITOR_EMPTY_ERRORS = { name: '', races: '' };

type RuleSet = 'teamRules' | 'ageRules' | 'rosterRules' | 'classificationRules' | 'scoringRules';

export function withRules<Name extends RuleSet>(cup: TeamCup, name: Name, changes: TeamCup[Name]): TeamCup {
  return { ...cup, [name]: { ...cup[name], ...changes } };
}

export function normalizeTeamCup(given: TeamCup | null | undefined): TeamCup {
  const cup = given ? structuredClone(given) : createDefaultTeamCup();
  return {
    ...cup,
    excludedTeamIds: cup.excludedTeamIds ?? [],
    rosterRules: { ...cup.rosterRules, minimumMembers: minimumOf(cup), allowIncompleteTeams: false },
    scoringRules: { ...cup.scoringRules, ...scoringOf(cup.scoringRules) },
    tieBreakers: tieBreakersOf(cup),
  };
}

const minimumOf = ({ rosterRules }: TeamCup) => Math.max(MIN_TEAM_SIZE, rosterRules?.minimumMembers ?? 0);

/** Races that were already selected keep their rules. */
export function withRaces(cup: TeamCup, tokens: readonly string[]): TeamCup {
  const raceRules = tokens.map(
    (raceToken) =>
      cup.raceRules?.find((rule) => rule.raceToken === raceToken) ?? {
        raceToken,
        weight: 1,
        mandatory: false,
      },
  );
  return { ...cup, raceRules };
}

export function numbersOf({ teamRules, rosterRules, classificationRules, ageRules }: TeamCup) {
  return {
    minFemaleMembers: teamRules?.minFemaleMembers ?? 1,
    minMaleMembers: teamRules?.minMaleMembers ?? 1,
    minGenderPercentage: teamRules?.minGenderPercentage ?? 30,
    minimumMembers: rosterRules?.minimumMembers,
    maximumMembers: rosterRules?.maximumMembers ?? 0,
    bestOfCount: classificationRules?.bestOfCount,
    minAge: ageRules?.minAge,
    maxAge: ageRules?.maxAge,
  };
}
export type CupNumber = keyof ReturnType<typeof numbersOf>;

/** Limits the number to the allowed range, and adjusts the numbers that depend on it. */
export function withNumber(cup: TeamCup, field: CupNumber, text: string): TeamCup {
  const typed = Math.max(0, Math.trunc(Number(text)) || 0);
  const age = text.trim() === '' ? null : typed;
  const { minAge, maxAge } = numbersOf(cup);
  switch (field) {
    case 'minFemaleMembers':
    case 'minMaleMembers':
      return withRules(cup, 'teamRules', { [field]: Math.max(1, typed) });
    case 'minGenderPercentage':
      return withRules(cup, 'teamRules', { minGenderPercentage: clamp(Number(text) || 0, 10, 50) });
    case 'minimumMembers':
      return withMinimumMembers(cup, Math.max(MIN_TEAM_SIZE, typed));
    case 'maximumMembers':
      return withRules(cup, 'rosterRules', { maximumMembers: typed && Math.max(minimumOf(cup), typed) });
    case 'bestOfCount':
      return withRules(cup, 'classificationRules', { bestOfCount: Math.max(minimumOf(cup), typed) });
    case 'minAge':
      return withRules(cup, 'ageRules', {
        minAge: age,
        maxAge: maxAge == null ? null : Math.max(typed, maxAge),
      });
    case 'maxAge':
      return withRules(cup, 'ageRules', { maxAge: age === null ? null : Math.max(age, minAge ?? 0) });
  }
}

function withMinimumMembers(cup: TeamCup, minimumMembers: number): TeamCup {
  const { maximumMembers, bestOfCount } = numbersOf(cup);
  const sized = withRules(cup, 'rosterRules', {
    minimumMembers,
    maximumMembers: maximumMembers && Math.max(minimumMembers, maximumMembers),
  });
  if (cup.classificationRules?.mode !== 'TOP_X') return sized;
  return withRules(sized, 'classificationRules', { bestOfCount: Math.max(minimumMembers, bestOfCount ?? 0) });
}

export function teamCupErrors(name: string | null | undefined, raceCount: number) {
  const { length } = (name ?? '').trim();
  const ofName = (text: string) => ({ ...TEAM_CUP_EDITOR_EMPTY_ERRORS, name: text });
  if (length === 0) return ofName('Team cup name is required');
  if (length < MIN_CUP_NAME_LENGTH) return ofName('Name must be at least 3 characters');
  if (length > MAX_CUP_NAME_LENGTH) return ofName('Name must be 20 characters or fewer');
  return raceCount === 0
    ? { ...TEAM_CUP_EDITOR_EMPTY_ERRORS, races: 'Select at least one race for this cup' }
    : null;
}
