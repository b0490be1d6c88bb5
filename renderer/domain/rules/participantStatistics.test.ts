import { expect, test } from 'vitest';
import { classifyGenderBucket, matchesDemographics, matchesStatusBucket } from './participantStatistics';

const mapping = { value_for_male: 'H, Homme', value_for_female: 'D' };

test.each([
  ['homme ', 'MALE'],
  ['d', 'FEMALE'],
  ['woman', 'FEMALE'],
  ['M', 'MALE'],
  ['x', 'UNKNOWN'],
  [null, 'UNKNOWN'],
])('assigns the gender "%s" to the category %s', (gender, bucket) => {
  expect(classifyGenderBucket(gender, mapping)).toBe(bucket);
});

test('checks whether a participant belongs to a chart category', () => {
  const participant = {
    participant_status: 'DSQ',
    penalty_or_reward_time_seconds: -5,
    gender: 'D',
    group_id: 'Club',
    group_ids: ['Wave 1'],
    age_group: '',
  };
  const buckets = ['NOT_STARTED', 'IN_RACE', 'FINISH', 'DID_NOT', 'PENALTY', 'TIME_BONUS'];
  expect(buckets.filter((bucket) => matchesStatusBucket(participant, bucket))).toEqual([
    'DID_NOT',
    'TIME_BONUS',
  ]);
  const matches = (mode: 'gender' | 'group' | 'age_group', value: string) =>
    matchesDemographics(participant, { mode, value }, mapping);
  expect([matches('gender', 'FEMALE'), matches('gender', 'MALE')]).toEqual([true, false]);
  expect([matches('group', 'Club'), matches('group', 'Wave 1'), matches('group', '__NO_GROUP__')]).toEqual([
    true,
    true,
    false,
  ]);
  expect([matches('age_group', '__NO_AGE_GROUP__'), matches('age_group', 'M40')]).toEqual([true, false]);
});
