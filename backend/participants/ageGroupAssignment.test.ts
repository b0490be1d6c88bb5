import { expect, it } from 'vitest';
import type { StoredAgeGroup } from '../storage/records';
import { assignAgeGroups } from './ageGroupAssignment';

const event = {
  season_date: '2025-01-01',
  start_date: '2025-06-01',
  gender_mapping: { value_for_male: 'H', value_for_female: 'M' },
};
const group = (
  code: string,
  min_age: number,
  max_age: number,
  age_reference = 'SEASON_DATE',
): StoredAgeGroup => ({
  code,
  gender: code[0],
  min_age,
  max_age,
  age_reference,
});
const assign = async (groups: StoredAgeGroup[], gender: string, dob: string) =>
  (await assignAgeGroups([{ participant_token: 'P', gender, dob }], groups, event)).report;

it.each([
  ['a man with the gender "H"', [group('M20', 20, 39), group('F20', 20, 39)], 'H', '2000-01-01', 'M20'],
  ['a woman with the gender "M"', [group('M20', 20, 39), group('F20', 20, 39)], 'M', '2000-01-01', 'F20'],
  [
    'a participant who enters the next age group in spring',
    [group('M20', 20, 29), group('M30', 30, 39, 'EVENT_START_DATE')],
    'H',
    '1995-03-01',
    'M30',
  ],
  [
    'a participant who is too old, but not yet in the next age group',
    [group('M20', 20, 29, 'EVENT_START_DATE'), group('M30', 30, 39)],
    'H',
    '1995-03-01',
    'M20',
  ],
])('assigns exactly one age group to %s', async (_participant, groups, gender, dob, code) => {
  expect((await assign(groups, gender, dob)).summary.age_group_counts).toEqual({ [code]: 1 });
});

it('reports a participant whose age is between two age groups', async () => {
  const next = { ...group('M10', 10, 10, 'EVENT_START_DATE'), min_age_reference: 'EVENT_START_DATE' };
  const { report } = await assignAgeGroups(
    [{ participant_token: 'P', gender: 'H', dob: '2014-03-01' }],
    [group('M9', 9, 9), next],
    { ...event, season_date: '2024-01-01' },
  );
  expect(report.no_age_group_available[0]?.evaluated_groups?.map((each) => each.rejection_reasons)).toEqual([
    ['NEXT_ENTRY_THRESHOLD_REACHED'],
    ['AGE_ABOVE_MAX'],
  ]);
});
