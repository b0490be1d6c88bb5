/*
 * Checks how a playback position becomes a recording time, and how the next interval is chosen.
 * Both tests use a timeline whose two segments adjoin in media time but start a minute apart by
 * the clock, so each expected value shows which segment's start time was used.
 */
import { expect, it } from 'vitest';
import { estimateVideoUtc, INITIAL_PLAYER_STATE, nextFootageTime, type PlayerState } from './playerModel';

const timeline = {
  startUtcMs: 10_000,
  finalized: true,
  recordedSeconds: 4,
  segments: [
    { mediaStartSeconds: 0, durationSeconds: 2, startUtcMs: 10_000 },
    { mediaStartSeconds: 2, durationSeconds: 2, startUtcMs: 70_000 },
  ],
};
const windowInfo = { playlist: 'window', offsetSeconds: 0, startUtcMs: 70_000, endUtcMs: 72_000 };

it.each<[Partial<PlayerState>, number | null]>([
  [{ mediaTime: 1.5 }, 11_500],
  [{ mediaTime: 2.5 }, 70_500],
  [{ mediaTime: 4 }, null],
  [{ mediaTime: 4.1, status: 'End of recorded interval' }, 72_000],
  [{ mediaTime: 1, source: { path: 'window', windowInfo } }, 71_000],
  [{ mediaTime: 3, source: { path: 'window', windowInfo } }, 72_000],
  [{ mediaTime: 3, source: { path: 'window', windowInfo: { ...windowInfo, endUtcMs: undefined } } }, 73_000],
  [{ mediaTime: 1, source: null }, null],
])('estimates the time at which the visible frame was recorded: %j', (state, utcMs) => {
  // The case is spread last and overrides the defaults. At 2.5 s the second segment has played for
  // 0.5 s, which gives 70 000 + 500 = 70 500.
  expect(estimateVideoUtc({ ...INITIAL_PLAYER_STATE, timeline, source: { path: 'index' }, ...state })).toBe(
    utcMs,
  );
});

it('finds the next recorded interval in an updated timeline', () => {
  const seekAnswer = { kind: 'recorded' as const, window: windowInfo };
  const run = (startUtcMs: number) => ({ startUtcMs, endUtcMs: startUtcMs + 2000, epoch: '' });
  const runs = [run(10_000), run(70_000)];
  // The run at 70 000 is the one in the answer, so it does not count as next.
  expect(nextFootageTime({ seekAnswer, timeline: { ...timeline, runs } })).toBeNull();
  runs.push(run(80_000));
  expect(nextFootageTime({ seekAnswer, timeline: { ...timeline, runs } })).toBe(80_000);
});
