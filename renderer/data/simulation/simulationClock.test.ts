/*
 * Checks the pure clock functions with plain numbers, without a running simulation. The table
 * covers padding, overtime, clamping of negative times, hours beyond 99 and NaN. The later tests
 * turn `clocks` into snapshots with a simulation start of 1000 and read the display at chosen
 * elapsed times.
 */
import { expect, it } from 'vitest';
import { formatSimulationClock, getRaceClockDisplay, raceClockSnapshots } from './simulationClock';

it.each<[number, boolean, string]>([
  [0, false, '00:00:00'],
  [3_725_000, false, '01:02:05'],
  [-5000, true, '+00:00:05'],
  [-5000, false, '00:00:00'],
  [360_000_000, false, '100:00:00'],
  [NaN, true, '00:00:00'],
])('formats %s ms (countdown: %s) as %s', (ms, countdown, text) =>
  expect(formatSimulationClock(ms, countdown)).toBe(text),
);

/**
 * 'trial' starts 1000 ms into the simulation and has a limit of one hour, 'run' has to fall back
 * to its first passing, and 'unread' is left out because it has no last passing.
 */
const clocks = [
  { race_token: 'trial', race_start_ms: 2000, last_passing_ms: 4_002_000, duration_limit_ms: 3_600_000 },
  { race_token: 'run', first_passing_ms: 1000, last_passing_ms: 61_000 },
  { race_token: 'unread', race_start_ms: 1000 },
];

it('returns a separate clock for each simulated race', () => {
  const races = raceClockSnapshots(clocks, 1000)!;
  expect([...races.keys()]).toEqual(['trial', 'run']);
  const shown = (race: string, elapsed: number) => {
    const { formatted, isActive } = getRaceClockDisplay(races.get(race)!, elapsed);
    return [formatted, isActive];
  };
  expect(shown('trial', 500)).toEqual(['01:00:00', true]);
  expect(shown('trial', 601_000)).toEqual(['00:50:00', true]);
  // The elapsed time is held at the window of 4,000,000 ms, which is 400,000 ms over the limit, so
  // overtime stops at 6:40.
  expect(shown('trial', 9_000_000)).toEqual(['+00:06:40', false]);
  expect(shown('run', 30_000)).toEqual(['00:00:30', true]);
  expect(shown('run', 90_000)).toEqual(['00:01:00', false]);
});

it('returns null if the start time of the simulation is unknown', () => {
  expect(raceClockSnapshots([], 1000)?.size).toBe(0);
  expect(raceClockSnapshots(clocks, null)).toBeNull();
});
