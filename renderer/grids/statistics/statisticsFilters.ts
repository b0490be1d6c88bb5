import type { TFunction } from 'i18next';
import type { GenderMapping } from '../../domain/generated/records';
import { getParticipantGroupIds } from '../../domain/rules/participantGroupRules';
import { classifyGenderBucket, statusChartBucket } from '../../domain/rules/participantStatistics';
import {
  ageGroupLabel,
  genderBucketLabel,
  groupLabel,
  NO_AGE_GROUP,
  NO_GROUP,
  type DemographicsFilter,
} from './demographics';
import {
  adjustmentBucket,
  isAdjustmentBucket,
  participantStatusBucketLabel,
  type CountedParticipant,
  type StatusChartBucket,
} from './statusDistribution';

interface StatisticsFilters {
  statusFilter?: StatusChartBucket | null;
  demographicsFilter?: DemographicsFilter | null;
}

interface FilterInput<Entry> extends StatisticsFilters {
  participants: readonly Entry[];
  genderMapping?: GenderMapping | null;
}

/** The participants behind the chosen parts of the donuts. */
export function filterParticipantsByStatistics<Entry extends CountedParticipant>(
  input: FilterInput<Entry>,
): Entry[] {
  const { participants, statusFilter, demographicsFilter, genderMapping } = input;
  return participants.filter(
    (participant) =>
      (!statusFilter || isInStatusBucket(participant, statusFilter)) &&
      (!demographicsFilter || isInDemographicsBucket(participant, demographicsFilter, genderMapping)),
  );
}

function isInStatusBucket(participant: CountedParticipant, bucket: StatusChartBucket): boolean {
  if (isAdjustmentBucket(bucket))
    return adjustmentBucket(participant.penalty_or_reward_time_seconds) === bucket;
  return statusChartBucket(participant.participant_status ?? participant.status) === bucket;
}

function isInDemographicsBucket(
  participant: CountedParticipant,
  { mode, value }: DemographicsFilter,
  genderMapping: GenderMapping | null | undefined,
): boolean {
  if (mode === 'gender') return classifyGenderBucket(participant.gender, genderMapping) === value;
  if (mode === 'group') {
    const groupIds = getParticipantGroupIds(participant);
    return value === NO_GROUP ? groupIds.length === 0 : groupIds.includes(value);
  }
  const ageGroup = participant.age_group?.trim() ?? '';
  return value === NO_AGE_GROUP ? ageGroup === '' : ageGroup === value;
}

/** The active filters in words, one line each. */
export function statisticsFilterSummaryLines(filters: StatisticsFilters & { t: TFunction }): string[] {
  const { statusFilter, demographicsFilter, t } = filters;
  const lines: string[] = [];
  if (statusFilter) {
    const title = isAdjustmentBucket(statusFilter) ? t('participants.adjustment.filterLabel') : t('Status');
    lines.push(`${title}: ${participantStatusBucketLabel(t, statusFilter)}`);
  }
  if (demographicsFilter) lines.push(demographicsLine(demographicsFilter, t));
  return lines;
}

function demographicsLine({ mode, value }: DemographicsFilter, t: TFunction): string {
  if (mode === 'gender') return `${t('Gender')}: ${genderBucketLabel(t, value)}`;
  if (mode === 'group') return `${t('Group')}: ${groupLabel(t, value)}`;
  return `${t('Age_group')}: ${ageGroupLabel(t, value)}`;
}
