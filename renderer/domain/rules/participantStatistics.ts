import type { GenderMapping, Participant } from '../generated/records';
import { mapGenderValue } from './genderMapping';
import { getParticipantGroupIds } from './participantGroupRules';

/** What a participant counts as in charts and filters; penalties and bonuses count beside the status. */
export type StatusChartBucket = 'NOT_STARTED' | 'IN_RACE' | 'FINISH' | 'DID_NOT' | 'PENALTY' | 'TIME_BONUS';
export type GenderBucket = 'FEMALE' | 'MALE' | 'UNKNOWN';
export type DemographicsMode = 'gender' | 'age_group' | 'group';

export interface DemographicsFilter {
  mode: DemographicsMode;
  value: string;
}

export const NO_GROUP = '__NO_GROUP__';
export const NO_AGE_GROUP = '__NO_AGE_GROUP__';

const OUT_OF_RACE = ['DNS', 'DNF', 'DSQ', 'DNQ'];

export function statusChartBucket(status: unknown): StatusChartBucket | null {
  const text = String(status ?? '')
    .trim()
    .toUpperCase();
  if (text === 'NOT_STARTED' || text === 'IN_RACE' || text === 'FINISH') return text;
  return OUT_OF_RACE.includes(text) ? 'DID_NOT' : null;
}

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

export function matchesStatusBucket(participant: Participant, bucket: string): boolean {
  const seconds = Number(participant.penalty_or_reward_time_seconds);
  if (bucket === 'PENALTY') return seconds > 0;
  if (bucket === 'TIME_BONUS') return seconds < 0;
  return statusChartBucket(participant.participant_status ?? participant.status) === bucket;
}

export function matchesDemographics(
  participant: Participant,
  { mode, value }: DemographicsFilter,
  mapping: GenderMapping | null | undefined,
): boolean {
  if (mode === 'gender') return classifyGenderBucket(participant.gender, mapping) === value;
  if (mode === 'group') {
    const groups = getParticipantGroupIds(participant);
    return value === NO_GROUP ? groups.length === 0 : groups.includes(value);
  }
  const ageGroup = (participant.age_group ?? '').trim();
  return value === NO_AGE_GROUP ? ageGroup === '' : ageGroup === value;
}
