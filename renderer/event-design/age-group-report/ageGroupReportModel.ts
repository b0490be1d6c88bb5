/*
 * Turns an age group report into the numbers and texts that the notice and the dialog display.
 * Counts prefer the report's summary and fall back to its lists, since either may be missing. The
 * text helpers work on a single entry, put a dash where a value is absent, and take the translate
 * function as a parameter where they need it.
 */
import type { TFunction } from 'i18next';
import { pageLocale } from '../../domain/formats/pageLocale';
import type {
  AgeGroupIssue,
  AgeGroupReport,
  AgeGroupReportEntry,
  EvaluatedAgeGroup,
} from '../../domain/rules/ageGroupReport';

/**
 * Each key is a property name in both the report and its summary. The order sets the order of the
 * tabs and the category that firstIssueOf prefers.
 */
export const AGE_GROUP_REPORT_ISSUES = [
  { key: 'no_age_group_available', label: 'No match', description: 'No matching age group' },
  { key: 'duplicity', label: 'Multiple matches', description: 'Multiple matches' },
  { key: 'insufficient_info', label: 'Missing data', description: 'Insufficient participant data' },
] as const;

/**
 * The undefined in the type makes callers handle codes without a label; referenceOf then shows the
 * code itself.
 */
const AGE_REFERENCE_LABELS: Record<string, string | undefined> = {
  SEASON_DATE: 'Season',
  EVENT_START_DATE: 'Event',
};

/**
 * A summary of 1500 wins over a list of 200. A missing or negative summary value gives the list
 * length, and no list gives 0. A summary of 0 counts as valid, even beside a filled list.
 */
export function countReportItems(report: AgeGroupReport, issue: AgeGroupIssue): number {
  const summaryValue = report.summary?.[issue];
  return typeof summaryValue === 'number' && summaryValue >= 0 ? summaryValue : (report[issue]?.length ?? 0);
}

export function firstIssueOf(report: AgeGroupReport): AgeGroupIssue {
  return (
    AGE_GROUP_REPORT_ISSUES.find(({ key }) => countReportItems(report, key) > 0)?.key ??
    'no_age_group_available'
  );
}

/** A count that is missing in the report's summary is computed from its lists. */
export function reportCounts(report: AgeGroupReport) {
  const { summary, meta } = report;
  // With 90 applied entries, 20 of them changed, and 10 entries in the issue lists, an absent
  // summary gives 100 scanned, 90 assigned, 20 changed and 70 unchanged.
  const applied = report.applied ?? [];
  const changed = applied.filter((entry) => entry.changed).length;
  const overIssues = (count: (issue: AgeGroupIssue) => number) =>
    AGE_GROUP_REPORT_ISSUES.reduce((sum, { key }) => sum + count(key), 0);
  // An array is rejected below because Object.entries would turn its indexes into group codes.
  const ageGroupCounts = summary?.age_group_counts;
  return {
    scanned:
      summary?.participants_scanned ?? applied.length + overIssues((issue) => report[issue]?.length ?? 0),
    assigned: summary?.assigned ?? applied.length,
    changed: summary?.changed ?? changed,
    unchanged: summary?.unchanged ?? applied.length - changed,
    needAttention: overIssues((issue) => countReportItems(report, issue)),
    yearsCorrected: summary?.yob_corrected ?? meta?.yob_corrected ?? 0,
    byAgeGroup:
      ageGroupCounts && !Array.isArray(ageGroupCounts)
        ? Object.entries(ageGroupCounts)
        : countByAgeGroup(applied),
  };
}

/**
 * Groups appear in the order of their first entry. Entries without an age group are skipped, so
 * the sum can be lower than the number applied.
 */
function countByAgeGroup(applied: readonly AgeGroupReportEntry[]): [string, number][] {
  const counts = new Map<string, number>();
  for (const { age_group } of applied) if (age_group) counts.set(age_group, (counts.get(age_group) ?? 0) + 1);
  return [...counts];
}

export function formatReportDate(value: string | null | undefined): string {
  if (!value) return '—';
  const date = new Date(value);
  if (Number.isNaN(date.getTime())) return value;
  // A date-only string is parsed as midnight UTC. Formatted in a zone west of UTC, 2012-05-01
  // would show as 30 April.
  return date.toLocaleDateString(pageLocale(), {
    day: '2-digit',
    month: '2-digit',
    year: 'numeric',
    timeZone: 'UTC',
  });
}

/**
 * Bib 12 with both names gives "#12 · Name Lastname". Missing parts leave no stray separator.
 */
export function formatReportParticipant({ bib, name, lastname }: AgeGroupReportEntry): string {
  return [bib && `#${bib}`, [name, lastname].filter(Boolean).join(' ')].filter(Boolean).join(' · ') || '—';
}

export function formatAgesByReference(
  { ages_by_reference: ages }: AgeGroupReportEntry,
  t: TFunction,
): string {
  // Number.isFinite does not convert its argument, so null becomes a dash while an age of 0 is
  // kept.
  const [season, event] = [ages?.SEASON_DATE, ages?.EVENT_START_DATE].map((age) =>
    Number.isFinite(age) ? age : '—',
  );
  return season === '—' && event === '—' ? '—' : `${t('Season')} ${season} · ${t('Event')} ${event}`;
}

export function describeAgeGroupIssue(
  { reason_code, evaluated_groups }: AgeGroupReportEntry,
  t: TFunction,
): string {
  const groups = evaluated_groups ?? [];
  switch (reason_code) {
    case 'MISSING_DOB':
      return t('Missing date of birth');
    case 'INVALID_DOB':
      return t('Invalid date of birth');
    case 'UNMAPPED_GENDER':
      return t('Gender is not mapped');
    case 'MISSING_RACE':
      return t('Race is required');
    case 'MULTIPLE_MATCHING_GROUPS': {
      // An empty list joins to an empty string, which selects the general sentence below.
      const matches = groups
        .map((group) => `${group.code || '—'} (${group.age ?? '—'} ${referenceOf(group, t)})`)
        .join(', ');
      return matches ? t('Matches: {{matches}}', { matches }) : t('More than one age group matches');
    }
    case 'NO_MATCHING_GROUP':
      return (
        groups.map((group) => `${group.code}: ${rejectionOf(group, t)}`).join(' · ') ||
        t('No configured group matches')
      );
    default:
      return t('Review participant data');
  }
}

const referenceOf = ({ age_reference }: EvaluatedAgeGroup, t: TFunction) =>
  `@ ${t(AGE_REFERENCE_LABELS[age_reference] ?? age_reference)}`;

function rejectionOf(group: EvaluatedAgeGroup, t: TFunction): string {
  // Only the first reason found is shown, with age ahead of race and gender. Age 13 against a
  // maximum of 12 reads "13 > 12 @ Season". Missing reasons give an empty set and end at "criteria
  // not met".
  const reasons = new Set(group.rejection_reasons);
  if (reasons.has('AGE_BELOW_ENTRY_THRESHOLD'))
    return `${group.age} < ${group.min_age} ${referenceOf(group, t)}`;
  if (reasons.has('AGE_ABOVE_MAX')) return `${group.age} > ${group.max_age} ${referenceOf(group, t)}`;
  if (reasons.has('NEXT_ENTRY_THRESHOLD_REACHED')) return t('next entry threshold reached');
  if (reasons.has('RACE_MISMATCH')) return t('race does not match');
  return reasons.has('GENDER_MISMATCH') ? t('gender does not match') : t('criteria not met');
}
