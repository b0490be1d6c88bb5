/*
 * Checks how age groups are cut into gap, covered and overlap slices, and how clashing reference
 * dates are reported. Most cases go through a helper that reduces the analysis of one gender to a
 * string of statuses, so an expectation reads like the chart from left to right.
 */
import { expect, it } from 'vitest';
import type { AgeGroup } from '../generated/records';
import { analyzeAgeCoverage } from './ageCoverage';

/**
 * The dates are 14 months apart, so reaching 30 means being born by 1994-01-01 for the season but
 * by 1995-03-01 for the event.
 */
const dates = { season_date: '2024-01-01', start_date: '2025-03-01' };
const men = (min_age: number, max_age: number | null, more: AgeGroup = {}): AgeGroup => ({
  code: `M${min_age}`,
  gender: 'M',
  min_age,
  max_age,
  ...more,
});
/**
 * Gives undefined when the analysis returns null, which is what the case without a chart expects.
 */
const bar = (groups: AgeGroup[], gender = 'MALE', race?: string) =>
  analyzeAgeCoverage(groups, dates, race)
    ?.slices.filter(({ genderKey }) => genderKey === gender)
    .map(({ status }) => status)
    .join(' ');

it.each([
  [
    'neighbouring groups and an overlap',
    [men(18, 29), men(30, 39), men(35, 49)],
    'covered covered overlap covered',
  ],
  ['a gap', [men(18, 29), men(40, 49)], 'covered gap covered'],
  ['a group for everybody overlaps one for men', [men(18, 29), men(18, 29, { gender: 'ALL' })], 'overlap'],
  [
    'no chart if all groups are invalid',
    [men(18, 29, { gender: 'NS' }), men(30, 20), men(30, null)],
    undefined,
  ],
  [
    'independent limits with different reference dates',
    [
      men(18, 29, { min_age_reference: 'SEASON_DATE' }),
      men(30, 39, { min_age_reference: 'EVENT_START_DATE' }),
    ],
    'covered overlap covered',
  ],
  [
    'a category ends where the next one begins',
    [men(18, 29), men(30, 39, { min_age_reference: 'EVENT_START_DATE' })],
    'covered covered',
  ],
])('shows how age groups cover the ages of men: %s', (_what, groups, statuses) =>
  expect(bar(groups)).toBe(statuses),
);

it('shows a gap if a gender has no age groups', () => {
  // Without a race both groups count, so the breakpoints 18, 25, 30 and 35 also cut the empty
  // female row into three gaps.
  const groups = [men(18, 29), men(25, 34, { races: ['A'] })];
  expect(bar(groups, 'FEMALE')).toBe('gap gap gap');
  expect(bar(groups, 'MALE', 'A')).toBe('covered overlap covered');
  expect(bar(groups, 'MALE', 'B')).toBe('covered');
});

it('reports a conflict if participants reach the older age group before the younger one', () => {
  // The cutoffs are 2015-01-01 for M9 and 2015-03-01 for M10, so a child born in between turns 10
  // for M10 before reaching M9.
  const groups = [men(9, 9), men(10, 10, { age_reference: ' event_start_date ' })];
  expect(analyzeAgeCoverage(groups, dates)).toMatchObject({
    dateBased: false,
    mixedReferenceTransitions: 1,
    referenceConflicts: [{ lowerGroupCode: 'M9', upperGroupCode: 'M10' }],
  });
});
