/*
 * Checks how the measurements are collected and summarized, and how settings are read as flags.
 * The registry is shared by all tests, so it is reset before each one. The frame test drives a
 * stubbed requestAnimationFrame by hand.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest';
import {
  isTruthyFlag,
  recordPerfMetric,
  resetPerfMetrics,
  snapshotRendererPerf,
  startFrameMonitor,
} from './rendererPerformance';

beforeEach(resetPerfMetrics);

const metric = () => snapshotRendererPerf().metrics.work?.build;

it('summarizes durations, sizes and errors of an operation', () => {
  for (const durationMs of [10, 30, 20]) recordPerfMetric({ group: 'work', key: 'build', durationMs });
  // This run has no duration, so it raises count to 4 while durationMs.count stays 3.
  recordPerfMetric({ group: 'work', key: 'build', error: true });
  expect(metric()).toMatchObject({
    count: 4,
    errors: 1,
    durationMs: { count: 3, avg: 20, min: 10, max: 30, p50: 20, p95: 30, p99: 30, last: 20 },
    inputSize: { count: 0, avg: null, p50: null },
  });
});

it('calculates percentiles from the latest samples only', () => {
  // The first run stores -1 and the next 20,000 store 5, which fills the ring and overwrites -1.
  // The minimum still remembers it.
  for (let run = 0; run <= 20_000; run++) {
    recordPerfMetric({ group: 'work', key: 'build', durationMs: run === 0 ? -1 : 5 });
  }
  expect(metric()?.durationMs).toMatchObject({ count: 20_001, min: -1, p50: 5 });
});

it('clears all metrics on reset', () => {
  recordPerfMetric({ group: 'work', key: 'build' });
  const { resetCount } = snapshotRendererPerf();
  resetPerfMetrics();
  expect(snapshotRendererPerf()).toMatchObject({ resetCount: resetCount + 1, metrics: {} });
});

it('counts frames that take longer than 50 ms', () => {
  const frames: FrameRequestCallback[] = [];
  vi.stubGlobal('requestAnimationFrame', (onFrame: FrameRequestCallback) => frames.push(onFrame));
  startFrameMonitor();
  startFrameMonitor();
  resetPerfMetrics();
  // The intervals are 50 and 50.1 ms, and only the second is over the limit. Each callback
  // requests the next frame, so one remains.
  for (const time of [100, 150, 200.1]) frames.pop()?.(time);

  expect(frames).toHaveLength(1);
  expect(snapshotRendererPerf().frames).toMatchObject({
    longFramesOver50ms: 1,
    intervalsMs: { count: 2, min: 50 },
  });
  vi.unstubAllGlobals();
});

describe('isTruthyFlag', () => {
  it.each([
    [true, true],
    [1, true],
    ['1', true],
    [' TRUE ', true],
    [' 1 ', false],
    [2, false],
    ['yes', false],
    [null, false],
  ])('reads the setting %j as %s', (value, expected) => {
    expect(isTruthyFlag(value)).toBe(expected);
  });
});
