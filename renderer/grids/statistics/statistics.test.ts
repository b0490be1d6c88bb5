/*
 * Pins down the rules behind the statistics charts and filters: how participants are sorted into
 * status, gender, age and group buckets, how shares are calculated, and which participants a
 * chosen filter keeps. The cases use small plain objects and run the real domain rules, with only
 * the translation function replaced.
 */
import { describe, expect, it } from 'vitest';
import {
  classifyGenderBucket,
  NO_AGE_GROUP,
  NO_GROUP_KEY,
  statusChartBucket,
} from '../../domain/rules/participantStatistics';
import { darkTheme as theme } from '../../ui/theme/darkTheme';
import { percentageText } from './chartItems';
import {
  buildDemographicsDistributions,
  demographicsDistributionsFromSummary,
  normalizeDemographicsFilter,
} from './demographics';
import { filterParticipantsByStatistics, statisticsFilterSummaryLines } from './statisticsFilters';
import { buildStatusDistribution, firstStatusChartBucket } from './statusDistribution';

/**
 * Returns the key itself, so the expected labels below are translation keys or their plain English
 * text.
 */
const t = ((key: string) => key) as never;
/**
 * One field can list several accepted values, separated by commas.
 */
const genderMapping = { value_for_female: 'F, Mujer', value_for_male: 'M' };

describe('status chart', () => {
  it('shows penalties and bonuses only in the legend', () => {
    // One status comes from `status` instead of `participant_status`, which covers the fallback.
    // The sign of the seconds decides between penalty (30) and bonus (-10).
    const participants = [
      { participant_status: 'FINISH', penalty_or_reward_time_seconds: 30 },
      { participant_status: 'DNF', penalty_or_reward_time_seconds: -10 },
      { status: 'IN_RACE' },
    ];
    const items = buildStatusDistribution({ participants, t, theme });
    // IN_RACE comes first although its participant is last, because the items follow the fixed
    // bucket order and not the input.
    expect(items.map(({ id, value, excludeFromChart }) => [id, value, excludeFromChart])).toEqual([
      ['IN_RACE', 1, false],
      ['FINISH', 1, false],
      ['DID_NOT', 1, false],
      ['PENALTY', 1, true],
      ['TIME_BONUS', 1, true],
    ]);
    // Each bucket holds 1 of 3 participants, so each shows 33%. Penalties and bonuses are also
    // shares of the participants, which is why the five values add up to more than 100%.
    expect(items.map(({ percentage }) => percentageText(percentage))).toEqual(Array(5).fill('33%'));
  });

  it('ignores stored filters that are not valid statuses', () => {
    // Case and surrounding spaces don't matter, but a long form such as 'DID_NOT_FINISH' is not
    // recognised.
    expect([' dnq ', 'finish', 'DID_NOT_FINISH', null].map(statusChartBucket)).toEqual([
      'DID_NOT',
      'FINISH',
      null,
      null,
    ]);
    // The first valid bucket wins, even inside a nested list. 'DNF' is a participant status and
    // not a bucket name, so it gives null here.
    expect([['x', ['PENALTY'], 'FINISH'], 'FINISH', 'DNF', undefined].map(firstStatusChartBucket)).toEqual([
      'PENALTY',
      'FINISH',
      null,
      null,
    ]);
  });

  // 9.96 keeps its decimal although it rounds to 10.0, while exactly 10 has none. NaN must not
  // reach the screen.
  it.each([
    [9.96, '10.0%'],
    [10, '10%'],
    [0.04, '0.0%'],
    [NaN, '0%'],
  ])('formats a percentage of %s as %s', (percentage, text) => expect(percentageText(percentage)).toBe(text));
});

describe('demographics chart', () => {
  // 'W' counts as female although the mapping doesn't list it, so the mapping adds to built-in
  // values.
  it.each([
    [' mujer', 'FEMALE'],
    ['W', 'FEMALE'],
    ['m', 'MALE'],
    ['X', 'UNKNOWN'],
    ['', 'UNKNOWN'],
  ])('counts a participant with the gender "%s" as %s', (gender, bucket) =>
    expect(classifyGenderBucket(gender, genderMapping)).toBe(bucket),
  );

  it('counts a participant in each of their groups', () => {
    // A has both participants (2 of 2, 100%) and B has one (1 of 2, 50%), so group shares can
    // exceed 100% in total. 'A' appears in both group fields of the first participant but counts
    // once.
    const participants = [
      { gender: 'F', age_group: 'F40', group_id: 'A', group_ids: ['A', 'B'] },
      { gender: 'M', group_id: 'A' },
    ];
    const { gender, age_group, group } = buildDemographicsDistributions({
      participants,
      t,
      theme,
      genderMapping,
    });
    expect(group.map(({ id, value, percentage }) => [id, value, percentage])).toEqual([
      ['A', 2, 100],
      ['B', 1, 50],
    ]);
    expect(age_group.map(({ id }) => id)).toEqual(['F40']);
    expect(gender.map(({ id }) => id)).toEqual(['FEMALE', 'MALE']);
  });

  it('uses the participant counts from the backend', () => {
    // 'F' and 'Mujer' merge into one bucket of 2. The group row with a null value is dropped along
    // with its count of 9, which leaves a total of 4: 3 of 4 is 75% and 1 of 4 is 25%.
    const { gender, group } = demographicsDistributionsFromSummary({
      genderRows: [
        { value: 'F', count: 1 },
        { value: 'Mujer', count: 1 },
        { value: 'M', count: 2 },
      ],
      groupRows: [
        { value: NO_GROUP_KEY, count: 1 },
        { value: ' A ', count: 3 },
        { value: null, count: 9 },
      ],
      t,
      theme,
      genderMapping,
    });
    expect(gender.map(({ id, value }) => [id, value])).toEqual([
      ['FEMALE', 2],
      ['MALE', 2],
    ]);
    expect(group.map(({ label, percentage }) => [label, percentage])).toEqual([
      ['A', 75],
      ['No group available', 25],
    ]);
  });
});

describe('statistics filters', () => {
  // Ana matches both DID_NOT and PENALTY. Leo has no `group_id`, only the list, and his age group
  // has spaces that must be trimmed to match 'M40'.
  const participants = [
    { name: 'Ana', gender: 'F', group_id: 'A', participant_status: 'DNS', penalty_or_reward_time_seconds: 5 },
    { name: 'Bea', gender: 'F', age_group: 'F40', participant_status: 'FINISH' },
    { name: 'Leo', gender: 'M', group_ids: ['A', 'B'], age_group: ' M40 ', status: 'FINISH' },
  ];

  it.each([
    [{ statusFilter: 'DID_NOT' as const }, ['Ana']],
    [{ statusFilter: 'PENALTY' as const }, ['Ana']],
    [{ demographicsFilter: { mode: 'gender' as const, value: 'MALE' } }, ['Leo']],
    [{ demographicsFilter: { mode: 'group' as const, value: 'A' } }, ['Ana', 'Leo']],
    [{ demographicsFilter: { mode: 'group' as const, value: NO_GROUP_KEY } }, ['Bea']],
    [{ demographicsFilter: { mode: 'age_group' as const, value: 'M40' } }, ['Leo']],
    [
      {
        statusFilter: 'FINISH' as const,
        demographicsFilter: { mode: 'age_group' as const, value: NO_AGE_GROUP },
      },
      [],
    ],
  ])('applies the filter %o, which keeps only %o', (filters, names) => {
    // In the last case both filters must match: Bea and Leo finished but have an age group, and
    // Ana has none but did not start, so nobody is left.
    const kept = filterParticipantsByStatistics({ participants, genderMapping, ...filters });
    expect(kept.map(({ name }) => name)).toEqual(names);
  });

  it('describes the active filters in exports', () => {
    // An unknown mode falls back to gender and the value is trimmed. A blank value gives no filter
    // at all.
    const demographicsFilter = normalizeDemographicsFilter({ mode: 'other', value: ' FEMALE ' });
    expect(demographicsFilter).toEqual({ mode: 'gender', value: 'FEMALE' });
    expect(normalizeDemographicsFilter({ mode: 'group', value: ' ' })).toBeNull();
    expect(statisticsFilterSummaryLines({ statusFilter: 'PENALTY', demographicsFilter, t })).toEqual([
      'participants.adjustment.filterLabel: participants.adjustment.timePenalties',
      'Gender: Female',
    ]);
  });
});
