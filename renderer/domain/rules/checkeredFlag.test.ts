import { expect, it } from 'vitest';
import type { Race } from '../generated/records';
import { needsNewWinner } from './checkeredFlag';

const TEN_LAPS = { target_laps: 10, fixed_laps_checkered_on_winner: true };
const AN_HOUR = { duration_limit_ms: 3_600_000, cutoff_enforced: true };

it.each([
  ['ten laps that ended in the fifth', { ...TEN_LAPS, checkered_virtual_lap: 5 }, true],
  ['ten laps that ended with the tenth', { ...TEN_LAPS, checkered_virtual_lap: 10 }, false],
  ['ten laps for every participant', { target_laps: 10, checkered_virtual_lap: 10 }, true],
  ['an hour that ended early', { ...AN_HOUR, checkered_at_ts: '2026-05-01T09:59:59.000' }, true],
  [
    'an hour that ended with the time limit',
    { ...AN_HOUR, checkered_at_ts: '2026-05-01T10:00:01.000' },
    false,
  ],
  ['an hour without a cutoff', { duration_limit_ms: 3_600_000 }, true],
  ['an hour with another winner', { checkered_by: 'b', duration_limit_ms: 3_600_000 }, false],
  ['any distance without a flag', { checkered_by: null }, false],
] as [string, Partial<Race>, boolean][])(
  'after a race over %s, only the operator can name another winner: %s',
  (_, race, expected) => {
    const flagged = { start_timestamp: '2026-05-01T09:00:00.000', checkered_by: 'a', ...race };
    expect(needsNewWinner(flagged as Race, { participant_token: 'a' })).toBe(expected);
  },
);
