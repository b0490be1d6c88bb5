/*
 * Runs `needsNewWinner` on a race that starts at 09:00 and is flagged by participant `a`, with
 * each row overriding some of its fields. The rows cover lap targets, time limits, another winner
 * and no flag.
 */
import { expect, it } from 'vitest';
import type { Race } from '../generated/records';
import { needsNewWinner } from './checkeredFlag';

const TEN_LAPS = { target_laps: 10, fixed_laps_checkered_on_winner: true };
/**
 * One hour is 3,600,000 ms: a flag at 09:59:59 comes after 3,599,000 ms and needs a new winner,
 * one at 10:00:01 does not.
 */
const AN_HOUR = { duration_limit_ms: 3_600_000, cutoff_enforced: true };

it.each([
  ['a ten-lap race that ended in the fifth lap', { ...TEN_LAPS, checkered_virtual_lap: 5 }, true],
  ['a ten-lap race that ended with the tenth lap', { ...TEN_LAPS, checkered_virtual_lap: 10 }, false],
  [
    'a race in which every participant completes ten laps',
    { target_laps: 10, checkered_virtual_lap: 10 },
    true,
  ],
  ['a one-hour race that ended early', { ...AN_HOUR, checkered_at_ts: '2026-05-01T09:59:59.000' }, true],
  [
    'a one-hour race that ended at the time limit',
    { ...AN_HOUR, checkered_at_ts: '2026-05-01T10:00:01.000' },
    false,
  ],
  ['a one-hour race without a cutoff', { duration_limit_ms: 3_600_000 }, true],
  ['a one-hour race with a different winner', { checkered_by: 'b', duration_limit_ms: 3_600_000 }, false],
  ['a race without a flag', { checkered_by: null }, false],
] as [string, Partial<Race>, boolean][])(
  'decides whether the operator must name a new winner after %s: %s',
  (_, race, expected) => {
    // `race` is spread last so that a row can replace the default `checkered_by`.
    const flagged = { start_timestamp: '2026-05-01T09:00:00.000', checkered_by: 'a', ...race };
    expect(needsNewWinner(flagged as Race, { participant_token: 'a' })).toBe(expected);
  },
);
