/*
 * Drives RendererLivenessMonitor with a hand-set clock, so that minutes pass without waiting.
 * run() ticks it as the watchdog would and collects pings and failures, while the tests move the
 * clock or answer pings between runs.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import { RendererLivenessMonitor } from './RendererLivenessMonitor';

const POLICY = { pingIntervalMs: 15_000, ackTimeoutMs: 5_000, missedPingLimit: 3 };
const TICK_MS = 250;

let now: number;
let monitor: RendererLivenessMonitor;

beforeEach(() => {
  // Not zero, so run() subtracts it to give times since the start.
  now = 1_000;
  monitor = new RendererLivenessMonitor(() => now, POLICY);
});

/** Returns the sent pings and the failures, each with its time since the start. */
function run(milliseconds: number, active = true) {
  const pings: [number, number][] = [];
  const failures: number[] = [];
  const end = now + milliseconds;
  // The end itself is excluded: run(35_250) ticks last at 35,000, and the next run begins at
  // 35,250.
  for (; now < end; now += TICK_MS) {
    const { sequence, failure } = monitor.tick(active);
    if (sequence !== null) pings.push([sequence, now - 1_000]);
    if (failure) failures.push(now - 1_000);
  }
  return { pings, failures };
}

describe('an unresponsive page', () => {
  it('is reported at the third missed ping, 35 seconds after the first ping', () => {
    const { pings, failures } = run(35_250);
    expect(pings).toEqual([
      [1, 0],
      [2, 15_000],
      [3, 30_000],
    ]);
    expect(failures).toEqual([35_000]);
    expect(monitor.failure()).toMatchObject({ consecutiveMissedPings: 3, lastAckSequence: null });
  });

  it('is reported only once until a response clears the missed pings', () => {
    run(35_250);
    monitor.markAlerted();
    expect(run(30_000).failures).toEqual([]);
    // Ping 5 went out at 60 seconds and is the newest, so its answer clears the older misses too.
    // Pings 6 to 8 follow at 75, 90 and 105 seconds, and the failure returns at 110.
    monitor.notePong(5);
    expect(run(60_000).failures.length).toBeGreaterThan(0);
  });

  it('is reported again after three more missed pings if the operator chose to wait', () => {
    run(35_250);
    monitor.markAlerted();
    monitor.forgetMisses();
    // New pings go out at 45, 60 and 75 seconds, and the last of them expires at 80.
    expect(run(45_000).failures[0]).toBe(80_000);
    // forgetMisses() has removed ping 1, so its answer is no longer known.
    expect(monitor.notePong(1)).toBeNull();
  });

  it('counts as recovered only after it has answered all three missed pings', () => {
    run(35_250);
    monitor.markAlerted();
    expect([1, 2, 3].map((sequence) => monitor.notePong(sequence))).toMatchObject([
      { late: true, outstandingMissedPings: 2, canDismissWarning: false, recovered: false },
      { late: true, outstandingMissedPings: 1, canDismissWarning: false, recovered: false },
      { late: true, outstandingMissedPings: 0, canDismissWarning: true, recovered: true },
    ]);
  });
});

it('ignores repeated responses, and responses to pings from before a reset', () => {
  run(500);
  expect(monitor.notePong(1)).toMatchObject({ late: false, recovered: false });
  expect(monitor.notePong(1)).toBeNull();
  run(15_000);
  monitor.reset();
  // The reset also forgets the last ping time, so ping 3 goes out at once instead of at 30
  // seconds.
  run(500);
  // Ping 2 was dropped by the reset, 3.5 and '3' are not integers, and 99 was never sent.
  expect([2, 3.5, '3', 99].map((sequence) => monitor.notePong(sequence))).toEqual([null, null, null, null]);
  expect(monitor.notePong(3)).not.toBeNull();
});

it('is not reported because of a delay in the main process', () => {
  run(500);
  // The last tick was at 250 ms and the next comes at 6,500, a gap of 6,250 against the 5,000
  // allowed.
  now += 6_000;
  expect(monitor.tick(true)).toMatchObject({ resetReason: 'main-loop-gap', failure: null, sequence: 2 });
  expect(monitor.tick(false)).toMatchObject({ resetReason: 'inactive', sequence: null });
  expect(monitor.tick(false)).toMatchObject({ resetReason: null });
});

it('is not reported because of pings that could not be sent', () => {
  run(250);
  monitor.cancelSend(1);
  // The cancelled ping still starts the interval, so the next one is due at 15,000 and not
  // immediately.
  expect(run(14_750).pings).toEqual([]);
  expect(run(250).pings).toEqual([[2, 15_000]]);
});
