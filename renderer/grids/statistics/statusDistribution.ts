/*
 * Turns participants, or counts that are already known, into the items of the status chart and its
 * legend. Participants are first counted per bucket, and the counts then become items with a
 * label, colour and share. Callers that already have counts can start at the second step, so both
 * routes give the same order, colours and percentages.
 */
import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import {
  adjustmentBucket,
  STATUS_CHART_BUCKETS,
  statusChartBucket,
  type CountedParticipant,
  type StatusChartBucket,
} from '../../domain/rules/participantStatistics';
import { shareOf, type ChartItem } from './chartItems';

/** Penalties and bonuses are independent of the status: a finisher can also have a penalty. */
export function isAdjustmentBucket(bucket: unknown): boolean {
  return bucket === 'PENALTY' || bucket === 'TIME_BONUS';
}

/**
 * Accepts a single value or lists nested to any depth and returns the first exact bucket name, or
 * null. For example, ['x', ['PENALTY'], 'FINISH'] gives 'PENALTY'.
 */
export function firstStatusChartBucket(value: unknown): StatusChartBucket | null {
  const candidates: unknown[] = [value].flat(Infinity);
  return candidates.find(isStatusChartBucket) ?? null;
}

function isStatusChartBucket(value: unknown): value is StatusChartBucket {
  return (STATUS_CHART_BUCKETS as readonly unknown[]).includes(value);
}

export type StatusCounts = Partial<Record<StatusChartBucket, number>>;

interface StatusDistributionInput {
  participants: readonly CountedParticipant[];
  t: TFunction;
  theme: Theme;
}

export function buildStatusDistribution({ participants, t, theme }: StatusDistributionInput): ChartItem[] {
  const counts: StatusCounts = {};
  const add = (bucket: StatusChartBucket | null) => {
    if (bucket) counts[bucket] = (counts[bucket] ?? 0) + 1;
  };
  for (const participant of participants) {
    // `status` is used only if `participant_status` is null or undefined; an empty string does not
    // fall back.
    add(statusChartBucket(participant.participant_status ?? participant.status));
    // This comes on top of the status, so one participant can raise two counts.
    add(adjustmentBucket(participant.penalty_or_reward_time_seconds));
  }
  // The total is the number of participants and not the sum of the counts, because that sum would
  // include penalties and bonuses.
  return buildStatusChartItems({ counts, participantsCount: participants.length, t, theme });
}

interface StatusChartInput {
  counts: StatusCounts;
  participantsCount?: number | null;
  t: TFunction;
  theme: Theme;
}

export function buildStatusChartItems({
  counts,
  participantsCount,
  t,
  theme,
}: StatusChartInput): ChartItem[] {
  const countOf = (bucket: StatusChartBucket) => counts[bucket] ?? 0;
  // Zero is a valid total. A missing or negative one is replaced by the sum of the status counts.
  const isTotalGiven = typeof participantsCount === 'number' && participantsCount >= 0;
  // Adjustments stay out of the sum because those participants already count under their status.
  // With 8 FINISH, 2 DID_NOT and 3 PENALTY the total is 10, so penalties show as 30%.
  const statuses = STATUS_CHART_BUCKETS.filter((bucket) => !isAdjustmentBucket(bucket));
  const total = isTotalGiven ? participantsCount : statuses.reduce((sum, bucket) => sum + countOf(bucket), 0);

  // Empty buckets are left out, and the rest keep the order of STATUS_CHART_BUCKETS.
  return STATUS_CHART_BUCKETS.filter((bucket) => countOf(bucket) > 0).map((bucket) => ({
    id: bucket,
    label: participantStatusBucketLabel(t, bucket),
    value: countOf(bucket),
    color: participantStatusBucketColor(theme, bucket),
    percentage: shareOf(countOf(bucket), total),
    excludeFromChart: isAdjustmentBucket(bucket),
  }));
}

/**
 * The Record type makes the compiler demand a label key for each new bucket.
 */
const labelKeys: Record<StatusChartBucket, string> = {
  NOT_STARTED: 'participants.status.notStarted',
  IN_RACE: 'participants.status.inRace',
  FINISH: 'participants.status.finish',
  DID_NOT: 'participants.status.notClassified',
  PENALTY: 'participants.adjustment.timePenalties',
  TIME_BONUS: 'participants.adjustment.timeBonuses',
};

/**
 * A bucket without a label key is shown as it is.
 */
export function participantStatusBucketLabel(t: TFunction, bucket: string): string {
  const key = labelKeys[bucket as StatusChartBucket];
  return key ? t(key) : bucket;
}

function participantStatusBucketColor({ palette }: Theme, bucket: string): string {
  const { participantStatusColors: statuses, success, error } = palette;
  const colors: Record<string, string | undefined> = {
    NOT_STARTED: statuses.NOT_STARTED,
    IN_RACE: statuses.IN_RACE,
    FINISH: statuses.FINISH,
    DID_NOT: statuses.DNF,
    PENALTY: error.dark,
    TIME_BONUS: success.dark,
  };
  // Covers an unknown bucket as well as a colour that the palette lacks.
  return colors[bucket] ?? statuses.default;
}
