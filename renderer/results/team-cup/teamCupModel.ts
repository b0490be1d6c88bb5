import type { TFunction } from 'i18next';
import type { TeamCup } from '../../domain/generated/records';
import type { TeamEligibilityReason } from '../../domain/results/teamCupRosters';
import type {
  MemberProfile,
  TeamCupResultRow,
  TeamCupStandings,
} from '../../domain/results/teamCupStandings';
import { scoringOf, teamNameKey, type TeamCupScoring } from '../../domain/rules/teamCup';

export interface CupFacts {
  name: string;
  scoring: TeamCupScoring;
  exportSubtitle: string;
}

const REASON_TEXTS: Record<TeamEligibilityReason, string> = {
  below_minimum_roster: 'Below minimum roster size',
  above_maximum_roster: 'Above maximum roster size',
  mixed_min_one_each: 'Mixed teams must include at least one male and one female',
  mixed_percentage: 'Gender percentage requirement not met',
  min_female: 'Not enough female members',
  min_male: 'Not enough male members',
  below_required_scorers: 'Not enough finishers to score yet',
  excluded_by_user: 'Excluded manually',
};

const SCORING_LABELS = {
  TIME: { SUM: 'Time: sum', AVERAGE: 'Time: average', MEDIAN: 'Time: median' },
  POINTS_TABLE: {
    GLOBAL: 'Points table: global rank',
    GENDER: 'Points table: gender rank',
    AGE_GROUP: 'Points table: age-group rank',
  },
  POSITION: {
    GLOBAL: 'Position: global rank',
    GENDER: 'Position: gender rank',
    AGE_GROUP: 'Position: age-group rank',
  },
};

export const reasonText = (reason: TeamEligibilityReason, t: TFunction): string =>
  t(REASON_TEXTS[reason] ?? reason);

export function memberText({ bib, name, lastname }: MemberProfile): string {
  return [bib && `#${bib}`, name, lastname].filter(Boolean).join(' ');
}

export function describeCup(cup: TeamCup | null, raceNames: readonly string[], t: TFunction) {
  const { mode, rankSource, timeAggregation } = scoringOf(cup?.scoringRules);
  const type = cup?.teamRules?.type;
  const count = cup?.classificationRules?.bestOfCount ?? 0;
  const further = raceNames.length > 2 ? ` +${raceNames.length - 2}` : '';

  const races = raceNames.length > 0 ? raceNames.slice(0, 2).join(', ') + further : t('No races selected');
  const composition = t(type === 'MALE' ? 'Male teams' : type === 'FEMALE' ? 'Female teams' : 'Mixed teams');
  const bestOf = cup?.classificationRules?.mode === 'TOP_X' ? t('Best {{count}} score', { count }) : null;
  const scoring = t(
    mode === 'TIME' ? SCORING_LABELS.TIME[timeAggregation] : SCORING_LABELS[mode][rankSource],
  );
  const allRaces = raceNames.length > 0 ? `${t('Races')}: ${raceNames.join(', ')}` : races;
  const exportSubtitle = [allRaces, composition, count > 0 && bestOf, scoring].filter(Boolean).join(' · ');
  return { races, composition, bestOf, scoring, exportSubtitle };
}

export function withExclusion(excluded: readonly string[], teamName: string, isExcluded: boolean): string[] {
  const others = excluded.filter((name) => name && teamNameKey(name) !== teamNameKey(teamName));
  return isExcluded ? [...others, teamName.trim()] : others;
}

/** The id is the team name, or the row's index if the team has no name. */
export function withRowIds(rows: readonly TeamCupResultRow[]): TeamCupResultRow[] {
  return rows.map((row, index) => ({ ...row, id: row.id || row.teamId || row.team || `row-${index}` }));
}

export type OverviewTab = 'available' | 'eligible' | 'classified';
export type TeamLists = ReturnType<typeof teamListsOf>;

export function teamListsOf({ availableTeams, eligibility, results }: TeamCupStandings) {
  const rows = new Map(results.rows.map((row) => [teamNameKey(row.teamName), row]));
  const eligible = eligibility.filter(({ isEligible }) => isEligible);
  const classified = eligible.flatMap((team) => {
    const row = rows.get(teamNameKey(team.teamName));
    return row ? { ...team, row } : [];
  });
  return {
    available: availableTeams,
    eligible,
    ineligible: eligibility.filter(({ isEligible }) => !isEligible),
    classified: classified.sort((a, b) => a.row.rank - b.row.rank),
    notScoring: eligible.filter(({ teamName }) => !rows.has(teamNameKey(teamName))),
  };
}
