/*
 * Applies the status and demographics filters chosen in the statistics to a list of participants,
 * and words the same filters as text lines. Both functions take the same optional pair of filters,
 * and a missing one neither removes participants nor adds a line.
 */
import type { TFunction } from 'i18next';
import type { GenderMapping } from '../../domain/generated/records';
import {
  matchesDemographics,
  matchesStatusBucket,
  type CountedParticipant,
  type DemographicsFilter,
  type StatusChartBucket,
} from '../../domain/rules/participantStatistics';
import { ageGroupLabel, genderBucketLabel, groupLabel } from './demographics';
import { isAdjustmentBucket, participantStatusBucketLabel } from './statusDistribution';

interface StatisticsFilters {
  statusFilter?: StatusChartBucket | null;
  demographicsFilter?: DemographicsFilter | null;
}

interface FilterInput<Entry> extends StatisticsFilters {
  participants: readonly Entry[];
  genderMapping?: GenderMapping | null;
}

/**
 * A participant must pass both filters to be kept. The input order and the caller's own row type
 * are preserved, and the input list is not changed.
 */
export function filterParticipantsByStatistics<Entry extends CountedParticipant>(
  input: FilterInput<Entry>,
): Entry[] {
  const { participants, statusFilter, demographicsFilter, genderMapping } = input;
  return participants.filter(
    (participant) =>
      (!statusFilter || matchesStatusBucket(participant, statusFilter)) &&
      (!demographicsFilter || matchesDemographics(participant, demographicsFilter, genderMapping)),
  );
}

export function statisticsFilterSummaryLines(filters: StatisticsFilters & { t: TFunction }): string[] {
  const { statusFilter, demographicsFilter, t } = filters;
  const lines: string[] = [];
  if (statusFilter) {
    // Penalties and bonuses are not statuses, so they get their own title.
    const title = isAdjustmentBucket(statusFilter) ? t('participants.adjustment.filterLabel') : t('Status');
    lines.push(`${title}: ${participantStatusBucketLabel(t, statusFilter)}`);
  }
  if (demographicsFilter) lines.push(demographicsLine(demographicsFilter, t));
  return lines;
}

/**
 * A mode other than gender or group is worded as an age group.
 */
function demographicsLine({ mode, value }: DemographicsFilter, t: TFunction): string {
  if (mode === 'gender') return `${t('Gender')}: ${genderBucketLabel(t, value)}`;
  if (mode === 'group') return `${t('Group')}: ${groupLabel(t, value)}`;
  return `${t('Age_group')}: ${ageGroupLabel(t, value)}`;
}
