/*
 * Checks `clockChangeDuring` against one real clock change, with the time zone and the current
 * time fixed by each row so that results do not depend on the computer.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { clockChangeDuring } from './clockChange';

// Restores `TZ`, so that the zone of one case does not leak into the next.
afterEach(() => vi.unstubAllEnvs());

// In Madrid, clocks go back at 03:00 on 25 October 2026, which is 01:00 UTC.
it.each([
  ['Europe/Madrid', '2026-10-24T20:00:00', '2026-10-24T19:00:00Z', true],
  ['Europe/Madrid', '2026-10-24T20:00:00', '2026-10-25T08:00:00Z', true],
  ['Europe/Madrid', null, '2026-10-24T12:00:00Z', true],
  ['Europe/Madrid', null, '2026-10-25T08:00:00Z', false],
  ['Europe/Madrid', '2026-10-25T09:00:00', '2026-10-25T10:00:00Z', false],
  ['Europe/Madrid', '2026-10-23T09:00:00', '2026-10-23T10:00:00Z', false],
  // A race from last summer that was never closed.
  ['Europe/Madrid', '2026-07-01T09:00:00', '2026-12-01T10:00:00Z', false],
  ['Etc/GMT-2', '2026-10-24T20:00:00', '2026-10-24T19:00:00Z', false],
])(
  'detects whether clocks change during a race (time zone %s, gun time %s, now %s): %s',
  (zone, start_timestamp, now, isWarned) => {
    // Must come before `change` runs, because `Date` takes its offsets from this zone.
    vi.stubEnv('TZ', zone);
    const change = (process_passings: boolean) =>
      clockChangeDuring({ process_passings, start_timestamp }, Date.parse(now))?.toISOString();
    expect(change(true)).toBe(isWarned ? '2026-10-25T01:00:00.000Z' : undefined);
    // A race that does not process passings gets no warning, whatever the dates.
    expect(change(false)).toBeUndefined();
  },
);
