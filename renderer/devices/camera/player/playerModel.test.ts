import { expect, it } from 'vitest';
import { estimateVideoUtc, FIRST_PLAYER_STATE, type PlayerState } from './playerModel';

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
  [{ mediaTime: 1, source: null }, null],
])('estimates the time on screen at %j', (state, utcMs) => {
  expect(estimateVideoUtc({ ...FIRST_PLAYER_STATE, timeline, source: { path: 'index' }, ...state })).toBe(
    utcMs,
  );
});
