import { describe, expect, it } from 'vitest';
import {
  ALL_DISCIPLINES,
  ALL_PARTICIPANT_STATUSES,
  ALL_PASSING_STATUSES,
  calculateAgeGroupBirthBounds,
  CFG,
  getGroupRankEntries,
  getParticipantGroupIds,
  getParticipantRankingExclusions,
  isGroupRankable,
  isParticipantGroupRankable,
  parseGroupIds,
  projectGroupRankingRows,
} from './domainConstants';

it('lists the values of the domain in one flat table', () => {
  const keys = Object.keys(CFG);
  expect(keys).toHaveLength(76);
  expect(keys[0]).toBe('EVENT_STATUS_DRAFT');
  expect(keys.at(-1)).toBe('LAP_FINISH');
  expect(keys.filter((key) => /SECTOR|LAP_GATE|RACE_FLAG/.test(key))).toEqual([]);
  expect(CFG.PARTICIPANT_STATUS_DID_NOT_START).toBe('DNS');
  expect(CFG.JOB_PUBLISH_RESULTS_V2).toBe('publish_results_v2');
});

it('lists all statuses and disciplines in the order of their declaration', () => {
  expect(ALL_PARTICIPANT_STATUSES).toEqual(['FINISH', 'IN_RACE', 'NOT_STARTED', 'DNS', 'DNF', 'DSQ', 'DNQ']);
  expect(ALL_PASSING_STATUSES).toHaveLength(20);
  expect(ALL_DISCIPLINES).toHaveLength(6);
});

describe('groups of a participant', () => {
  it.each([
    [JSON.stringify([' A ', 'B', 'A', '', 7]), ['A', 'B']],
    ['A, B', []],
    ['{"A":1}', []],
    [null, []],
  ])('parses the groups stored as %j', (value, expected) => {
    expect(parseGroupIds(value)).toEqual(expected);
  });

  it('lists the primary group last', () => {
    expect(getParticipantGroupIds({ group_id: ' C ', group_ids: ['A', 'B'] })).toEqual(['A', 'B', 'C']);
    expect(getParticipantGroupIds({ group_id: 'A', group_ids: ['A', 'B'] })).toEqual(['A', 'B']);
    expect(getParticipantGroupIds({ group_id: ' ' })).toEqual([]);
  });

  it('ranks a group unless its ranking is turned off', () => {
    const groups = [{ label: ' A ' }, { label: 'B', is_rankable: false }];
    expect(groups.map(isGroupRankable)).toEqual([true, false]);
    expect(isParticipantGroupRankable({}, 'A', groups)).toBe(true);
    expect(isParticipantGroupRankable({ group_id: 'B' }, 'B', groups)).toBe(false);
    expect(isParticipantGroupRankable({ group_id: 'C' }, 'C', groups)).toBe(true);
    expect(isParticipantGroupRankable({ group_id: 'C', group_ids: ['C'] }, 'C', groups)).toBe(true);
  });

  it("combines the ranking exclusions of all the participant's groups", () => {
    const groups = [
      { label: 'A', ranking_exclusions: ['age group', 'TEAM'] },
      { label: 'B', ranking_exclusions: ['OVERALL'] },
      { label: 'C', ranking_exclusions: ['GENDER'] },
      { label: 'D', ranking_exclusions: null },
    ];
    const participant = { group_id: 'A', group_ids: ['B', 'D'] };
    expect(getParticipantRankingExclusions(participant, groups)).toEqual(['OVERALL', 'AGE_GROUP']);
    expect(getParticipantRankingExclusions(participant)).toEqual([]);
  });
});

describe('group rankings', () => {
  const row = {
    group_id: 'A',
    race_time_millis: 60_000,
    pace: '4:00 min/Km',
    race_order_override_applied: true,
  };

  it('uses the rank in the primary group if a row has no list of group ranks', () => {
    const entries = [
      { group_id: 'A', rank: 3 },
      { group_id: 'B', rank: 0 },
    ];
    expect(getGroupRankEntries({ ...row, rankings: { group_rank: 9, group_ranks: entries } })).toEqual([
      entries[0],
    ]);
    expect(getGroupRankEntries({ ...row, rankings: { group_rank: 9 } })).toEqual([
      { group_id: 'A', rank: 9 },
    ]);
    expect(getGroupRankEntries({ ...row, rankings: { group_rank: null } })).toEqual([]);
    expect(getGroupRankEntries({ rankings: { group_rank: 1 } })).toEqual([]);
  });

  it('shows the overall race time in every group except the primary one', () => {
    const ranked = {
      ...row,
      rankings: {
        global_rank: 5,
        group_ranks: [
          { group_id: 'A', rank: 1 },
          { group_id: 'B', rank: 4 },
        ],
      },
    };
    const [own, other] = projectGroupRankingRows([ranked]);
    expect(own).toMatchObject({ group_id: 'A', primary_group_id: 'A', race_order_override_applied: true });
    expect(own).not.toHaveProperty('group_race_time_millis');
    expect(other).toMatchObject({
      group_id: 'B',
      primary_group_id: 'A',
      group_race_time_millis: 60_000,
      group_pace: '4:00 min/Km',
      race_order_override_applied: false,
      rankings: { global_rank: 5, group_rank: 4 },
    });
    expect(projectGroupRankingRows([ranked], 'B')).toEqual([other]);
  });
});

describe('calculateAgeGroupBirthBounds', () => {
  it.each([
    [20, 29, '2024-06-15', '1994-06-16', '2004-06-15'],
    [40, 44, '2024-12-31', '1980-01-01', '1984-12-31'],
    [0, 0, '2024-01-01', '2023-01-02', '2024-01-01'],
    [20, 29, '2024-02-29', '1994-03-01', '2004-02-29'],
    ['18', 9999, '2024-12-31T23:30:00.000', '0001-01-01', '2006-12-31'],
    [30, 29, '2024-06-15', null, null],
    [-1, 29, '2024-06-15', null, null],
    [20.5, 29, '2024-06-15', null, null],
    [null, 29, '2024-06-15', null, null],
    [20, 29, 'soon', null, null],
  ])(
    'calculates the birth dates for ages %s to %s on %s',
    (min_age, max_age, season_date, min_dob, max_dob) => {
      expect(calculateAgeGroupBirthBounds({ min_age, max_age }, { season_date })).toEqual({
        min_dob,
        max_dob,
      });
    },
  );

  it('calculates each age limit from its own reference date', () => {
    const dates = { season_date: '2024-12-31', start_date: '2024-05-01' };
    const ages = { min_age: 20, max_age: 29 };
    expect(calculateAgeGroupBirthBounds({ ...ages, min_age_reference: 'EVENT_START_DATE' }, dates)).toEqual({
      min_dob: '1995-01-01',
      max_dob: '2004-05-01',
    });
    expect(calculateAgeGroupBirthBounds({ ...ages, age_reference: 'EVENT_START_DATE' }, dates)).toEqual({
      min_dob: '1994-05-02',
      max_dob: '2004-05-01',
    });
    expect(calculateAgeGroupBirthBounds(ages, { start_date: '2024-05-01' })).toEqual({
      min_dob: '1994-05-02',
      max_dob: '2004-05-01',
    });
    expect(calculateAgeGroupBirthBounds(ages)).toEqual({ min_dob: null, max_dob: null });
  });
});
