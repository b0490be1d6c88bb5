/*
 * Tests the rules for clock texts, for the race that a rotation shows, and for swipes. The clock
 * and rotation cases count back from a fixed `NOW`, so their results do not depend on when the
 * tests run.
 */
import { describe, expect, test } from 'vitest';
import type { RaceClockFields } from '../../domain/results/screenViews';
import { showcaseClockText } from '../showcase/showcaseModel';
import { followActivity, shownKey, type Rotation } from './activityRotation';
import { formatScreenRaceClock } from './screenRaceClock';
import { swipeStep } from './useSwipe';

const NOW = Date.UTC(2026, 4, 1, 12);

describe('clocks', () => {
  // Negative minutes lie in the future: `since(-90)` starts in an hour and a half.
  const ago = (minutes: number) => NOW - minutes * 60_000;
  // Each pause is a pair of minutes before now, start first. A single number leaves the pause
  // open.
  const since = (minutes: number, ...pauses: number[][]): RaceClockFields => ({
    process_passings: true,
    start_timestamp: ago(minutes),
    pauses: pauses.map(([from = 0, to]) => ({
      start_ts: ago(from),
      end_ts: to === undefined ? null : ago(to),
    })),
  });
  // The limit of two hours makes the screens' clock count down. After 60 minutes with the last 30
  // paused, 120 - (60 - 30) leaves 90 minutes, so it shows 01:30:00.
  const limited = (race: RaceClockFields) => ({
    ...race,
    timing_format: 'TIME_TRIAL',
    duration_limit_ms: 7_200_000,
  });

  test.each([
    ['no start', { process_passings: true }, '--:--:--', '--:--:--'],
    ['before the start', since(-90), '01:30:00', '01:30:00'],
    ['after 100 hours', since(6000), '100:00:00', '100:00:00'],
    ['a pause without a time limit', since(60, [40, 30]), '01:00:00', '00:50:00'],
    ['an open pause without a time limit', since(60, [40]), '01:00:00', '⏸00:20:00'],
    ['an open pause of a time trial', limited(since(60, [30])), '01:30:00', '-01:00:00'],
    ['overlapping pauses', limited(since(60, [40, 30], [35, 25])), '01:20:00', '-01:00:00'],
    ['overtime', limited(since(125)), '+00:05:00', '-00:00:00'],
  ])('formats the clocks of the screens and of the showcase: %s', (_case, race, onScreens, onShowcase) => {
    expect([formatScreenRaceClock(race, 'BY_START', NOW), showcaseClockText(race, NOW)]).toEqual([
      onScreens,
      onShowcase,
    ]);
  });

  test('sorts pauses by their start time only if the order is "BY_START"', () => {
    // The pause listed first is still 5 minutes ahead. As listed, the past pause has no effect and
    // 60 minutes remain; once sorted, its 10 minutes count and 70 remain.
    const race = limited(since(60, [-5, -10], [40, 30]));
    expect(formatScreenRaceClock(race, 'AS_LISTED', NOW)).toBe('01:00:00');
    expect(formatScreenRaceClock(race, 'BY_START', NOW)).toBe('01:10:00');
  });
});

describe('a screen that shows race A', () => {
  /** All arguments are in seconds before now. */
  function follow(stayed: number, seen: number, arrivals: number[]): Rotation {
    const items = arrivals.map((age, index) => ({
      key: 'ABC'[index]!,
      lastArrivalTs: NOW - age * 1000,
      hasRows: true,
    }));
    return followActivity(
      { key: 'A', switchedAt: NOW - stayed * 1000, seenAt: NOW - seen * 1000 },
      items,
      NOW,
    );
  }

  // Race B interrupts race A early only if its arrival is newer than `seen`. With 9 seen and an
  // arrival 1 second ago it does; with 1 seen it does not, and A stays until 15 seconds have
  // passed.
  test.each([
    ['stays for at least two seconds', 1.9, 99, [99, 1], 'A'],
    ['switches to the only active race', 2, 0, [99, 30], 'B'],
    ['switches to the race with the newest arrival', 20, 9, [9, 1, 9], 'B'],
    ['stays for up to 15 seconds while several races are active', 14, 1, [5, 1], 'A'],
    [
      'shows the next active race after 15 seconds, even if somebody arrives in race A',
      15,
      9,
      [1, 99, 9],
      'C',
    ],
    ['stays for up to 30 seconds while all races are idle', 29, 40, [40, 50], 'A'],
    ['shows the next race after 30 seconds while all races are idle', 30, 40, [40, 50], 'B'],
    ['shows the next race even if the clock was set back', -3600, 40, [40, 50], 'B'],
  ])('%s', (_case, stayed, seen, arrivals, key) => {
    expect(follow(stayed, seen, arrivals).key).toBe(key);
  });

  test('remembers the arrival that made it switch to another race', () => {
    expect(follow(5, 9, [9, 1])).toEqual({ key: 'B', switchedAt: NOW, seenAt: NOW - 1000 });
  });

  test('shows another race if race A is deleted', () => {
    const left = [{ key: 'B', lastArrivalTs: 0, hasRows: true }];
    expect(shownKey({ key: 'A', switchedAt: NOW, seenAt: 0 }, left)).toBe('B');
  });
});

// The distance must be at least 50 pixels and 1.2 times the vertical movement: -60 by 60 fails
// because 60 is less than 72.
test.each([
  [-40, 0, null],
  [-60, 60, null],
  [-80, 20, 1],
  [50, 0, -1],
])('turns the page only after a long horizontal swipe: %i by %i pixels', (dx, dy, step) => {
  expect(swipeStep(dx, dy)).toBe(step);
});
