/*
 * Checks the helpers that turn records into result rows: copying status details, building
 * participants from passings, counting laps, computing gaps, ranking, and normalizing names. Each
 * case uses small literal rows and compares whole results. Some also check object identity,
 * because callers can then tell unchanged rows from changed ones.
 */
import { describe, expect, it } from 'vitest';
import { createGenderNormalizer, isSameSegment } from './builderPrimitives';
import { rankRowsByScopes, type RankedRow } from './competitionRanking';
import {
  getLeaderLaps,
  getRankAtPath,
  normalizeStatusKey,
  overlayParticipantStatusFields,
  projectParticipantsFromPassings,
  sanitizeConsumerName,
  topRowsByRank,
} from './resultRows';
import { computeTimeTrialGaps } from './timeTrialGaps';

it("copies participants' current status details to their rows", () => {
  const rows = [
    { participant_token: 'a' },
    {
      participant_token: 'b',
      status_reason: null,
      penalty_or_reward_time_seconds: 5,
      penalty_or_reward_reason: null,
    },
    { participant_token: 'unknown' },
  ];
  const participants = new Map([
    ['a', { status_reason: 'late' }],
    ['b', { penalty_or_reward_time_seconds: 5 }],
  ]);
  const laid = overlayParticipantStatusFields(rows, participants);
  expect(laid[0]).toEqual({
    participant_token: 'a',
    status_reason: 'late',
    penalty_or_reward_time_seconds: null,
    penalty_or_reward_reason: null,
  });
  // Row b already agrees, since a detail that is absent on the participant counts as null, and the
  // third row has no participant. Both must come back as the same objects, not as equal copies.
  expect([laid[1] === rows[1], laid[2] === rows[2]]).toEqual([true, true]);
  // A second pass changes nothing, because the first one filled the missing details with null.
  expect(overlayParticipantStatusFields(laid, participants)[0]).toBe(laid[0]);
  expect(overlayParticipantStatusFields(rows, new Map())).toBe(rows);
});

it('creates each participant from their first passing in the list', () => {
  // The entry without a token is skipped, and the second passing of 'a' must not replace bib '1'.
  // For 'b', the status of the passing stands in for the missing participant status.
  const passings = [
    { participant_token: 'a', bib: '1', participant_status: 'FINISH' },
    { bib: 'nobody' },
    { participant_token: 'b', status: 'VALID' },
    { participant_token: 'a', bib: 'old' },
  ];
  expect(projectParticipantsFromPassings(passings)).toMatchObject([
    { participant_token: 'a', bib: '1', status: 'FINISH', name: null },
    { participant_token: 'b', participant_status: 'VALID' },
  ]);
});

it('finds the highest lap among participants who are still in the race', () => {
  const laps = [{ lap_no: 10 }];
  // The lap 12 belongs to somebody who is out of the race, even with spaces and lower case in the
  // status. The second row has completed 9 laps but has a lap numbered 10, so 10 wins.
  expect(getLeaderLaps([{ status: ' dnf ', current_lap: 12 }, { completed_laps_count: 9, laps }, {}])).toBe(
    10,
  );
  expect(getLeaderLaps([])).toBe(0);
});

it('calculates time-trial gaps to the leader and to the previous participant', () => {
  const [leader, second, third] = [
    { completed_laps_count: 10, total_elapsed_time_millis: 100_000 },
    { completed_laps_count: 10, total_elapsed_time_millis: 101_000 },
    { completed_laps_count: 9, total_elapsed_time_millis: 95_000, tt_interval_millis: null },
  ];
  // The rows go in last to first, so the order of the input cannot decide who leads. The third
  // rider has the shortest time but only 9 laps, and so comes behind both others.
  const gaps = computeTimeTrialGaps([third, second, leader]);
  expect(Object.values(gaps.get(leader)!)).toEqual([null, null, null, null]);
  expect(gaps.get(second)).toEqual({ gapMillis: 1000, gapLaps: 0, intervalMillis: 1000, intervalLaps: null });
  expect(gaps.get(third)).toEqual({ gapMillis: null, gapLaps: 1, intervalMillis: 0, intervalLaps: 1 });
});

describe('ranks', () => {
  it('returns the best rows by rank', () => {
    // Gives bibs 12, 11, 10, 9 and 8 the ranks 3, 2, 1, 0 and 2.
    const rows = [3, 2, 1, 0, 2].map((rank, index) => ({
      bib: String(12 - index),
      rankings: { global_rank: rank },
    }));
    const top = topRowsByRank(rows, (row) => getRankAtPath(row, 'rankings.global_rank'), 2);
    // Three rows come back for a limit of 2, because bibs 8 and 11 tie on rank 2. Bib 8 comes
    // first because bibs compare as numbers.
    expect(top.map(({ bib }) => bib)).toEqual(['10', '8', '11']);
    // A rank of 0 and a missing rank both read as null.
    expect([
      getRankAtPath(rows[3], 'rankings.global_rank'),
      getRankAtPath(rows[0], 'rankings.city_rank'),
    ]).toEqual([null, null]);
  });

  it('writes overall and group ranks into the given rows', () => {
    const rows: (RankedRow & { time: number })[] = [
      { time: 12, participant_token: 'c', group_id: 'A' },
      { time: 10, participant_token: 'b', group_id: ' A ' },
      { time: 10, participant_token: 'a', group_id: ' ' },
    ];
    rankRowsByScopes(
      rows,
      'time',
      { groups: [{ label: 'A', ranking_exclusions: ['OVERALL'] }] },
      { includeGroupRank: true },
    );
    // Group A is excluded from the overall ranking, so the third row is first there. The spaces
    // around ' A ' do not matter, and a blank group gets no group rank.
    expect(rows.map((row) => [row.rankings!.global_rank, row.rankings!.group_rank])).toEqual([
      [null, 2],
      [null, 1],
      [1, null],
    ]);
  });
});

it('identifies segments by token, or by their definition if they have no token', () => {
  const segment = { name: 'Climb', order: 1, checkpoint_from: 'a', lap_from: 1 };
  expect(isSameSegment(segment, { ...segment })).toBe(true);
  expect(isSameSegment({ ...segment, segment_token: 'x' }, { ...segment, segment_token: 'y' })).toBe(false);
  expect(isSameSegment(segment, undefined)).toBe(false);
});

it("replaces genders with the first spelling in the event's mapping", () => {
  const normalize = createGenderNormalizer({ gender_mapping: { value_for_female: 'W, F, Female' } });
  // 'W' is the first spelling in the list, so it replaces the others in any case. Values outside
  // the mapping are only trimmed and put in upper case.
  expect(['female', 'f', 'W', ' m ', 'X ', null].map(normalize)).toEqual(['W', 'W', 'W', 'M', 'X', '']);
});

it('normalizes status names', () => {
  expect([normalizeStatusKey(' finish '), normalizeStatusKey(''), normalizeStatusKey(null)]).toEqual([
    'FINISH',
    null,
    null,
  ]);
  // The run ' / ' becomes a single underscore, a blank name becomes 'unknown', and long names are
  // cut to 96 characters.
  expect([
    sanitizeConsumerName('a / b'),
    sanitizeConsumerName('  '),
    sanitizeConsumerName('x'.repeat(200)).length,
  ]).toEqual(['a_b', 'unknown', 96]);
});
