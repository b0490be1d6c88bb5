import type { GenderMapping, Participant } from '../generated/records';
import { mapGenderValue } from './genderMapping';
import { getParticipantGroupIds } from './participantGroupRules';
import { OUT_OF_RACE_STATUSES, ACTIVE_PARTICIPANT_STATUSES } from './statuses';

/** A participant with a penalty or bonus is also counted under their status. */
export const STATUS_CHART_BUCKETS = [
  'NOT_STARTED',
  'IN_RACE',
  'FINISH',
  'DID_NOT',
  'PENALTY',
  'TIME_BONUS',
] as const;
export type StatusChartBucket = (typeof STATUS_CHART_BUCKETS)[number];

export const GENDER_BUCKETS = ['FEMALE', 'MALE', 'UNKNOWN'] as const;
type GenderBucket = (typeof GENDER_BUCKETS)[number];

export const DEMOGRAPHICS_MODES = ['gender', 'age_group', 'group'] as const;
export type DemographicsMode = (typeof DEMOGRAPHICS_MODES)[number];

export type CountedParticipant = Pick<
  Participant,
  | 'participant_status'
  | 'status'
  | 'penalty_or_reward_time_seconds'
  | 'gender'
  | 'age_group'
  | 'group_id'
  | 'group_ids'
>;

export interface DemographicsFilter {
  mode: DemographicsMode;
  /** A gender bucket, an age group or a group. */
  value: string;
}

export const NO_GROUP_KEY = '__NO_GROUP__';
export const NO_AGE_GROUP = '__NO_AGE_GROUP__';

export function statusChartBucket(status: unknown): StatusChartBucket | null {
  const text = String(status ?? '')
    .trim()
    .toUpperCase();
  const stage = ACTIVE_PARTICIPANT_STATUSES.find((known) => known === text);
  return stage ?? (OUT_OF_RACE_STATUSES.some((known) => known === text) ? 'DID_NOT' : null);
}

/** Uses the event's own gender mapping first, then common letters and words such as "M" and "woman". */
export function classifyGenderBucket(
  gender: unknown,
  mapping: GenderMapping | null | undefined,
): GenderBucket {
  const text = String(gender ?? '').trim();
  if (text === '') return 'UNKNOWN';
  const { isFemale, isMale } = mapGenderValue(mapping, text);
  if (isFemale) return 'FEMALE';
  if (isMale) return 'MALE';
  const word = text.toUpperCase();
  if (['F', 'FEMALE', 'W', 'WOMAN'].includes(word)) return 'FEMALE';
  return ['M', 'MALE', 'MAN'].includes(word) ? 'MALE' : 'UNKNOWN';
}

export function adjustmentBucket(seconds: unknown): StatusChartBucket | null {
  const adjustment = Number(seconds);
  if (adjustment > 0) return 'PENALTY';
  return adjustment < 0 ? 'TIME_BONUS' : null;
}

export function matchesStatusBucket(participant: CountedParticipant, bucket: string): boolean {
  if (adjustmentBucket(participant.penalty_or_reward_time_seconds) === bucket) return true;
  return statusChartBucket(participant.participant_status ?? participant.status) === bucket;
}

export function matchesDemographics(
  participant: CountedParticipant,
  { mode, value }: DemographicsFilter,
  mapping: GenderMapping | null | undefined,
): boolean {
  if (mode === 'gender') return classifyGenderBucket(participant.gender, mapping) === value;
  if (mode === 'group') {
    const groups = getParticipantGroupIds(participant);
    return value === NO_GROUP_KEY ? groups.length === 0 : groups.includes(value);
  }
  const ageGroup = (participant.age_group ?? '').trim();
  return value === NO_AGE_GROUP ? ageGroup === '' : ageGroup === value;
}
