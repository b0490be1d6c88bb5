/*
 * Checks how `timelineOf` divides footage into runs and gaps, and how `seekIn` finds a moment in
 * it. Both tests use made-up two-second segments whose start times drift, pause or jump back, as a
 * camera's clock might.
 */
import { expect, it } from 'vitest';
import { seekIn, timelineOf } from './footageIndex';
import type { Recording, Segment } from './recordings';

const RECORDING = { opened_at: 0, closed_at: 1 } as Recording;

/** Two-second segments with these start times in milliseconds. */
const film = (...starts: number[]): Segment[] =>
  starts.map((start, number) => ({ number, start, seconds: 2, is_cut: 0 }));

// Each case lists the segments, the expected runs and the expected gaps. The uneven clock must end
// at 5 × 2 s = 10,000 and not at 7960 + 2000 = 9960. After the clock is set back, the gap starts
// at 14,000, the latest end so far, and not at 13,000.
it.each([
  ['an uneven clock', film(0, 2080, 3930, 6040, 7960), [[0, 10_000]], []],
  [
    'a pause',
    film(0, 2000, 5000),
    [
      [0, 4000],
      [5000, 7000],
    ],
    [[4000, 5000]],
  ],
  [
    'a clock that is set back',
    film(10_000, 12_000, 9000, 11_000, 20_000),
    [
      [10_000, 14_000],
      [9000, 13_000],
      [20_000, 22_000],
    ],
    [[14_000, 20_000]],
  ],
])('splits footage with %s into continuous parts and gaps', (_name, segments, runs, gaps) => {
  const timeline = timelineOf(RECORDING, segments);
  const ends = (list: typeof timeline.gaps) =>
    list?.map(({ startUtcMs, endUtcMs }) => [startUtcMs, endUtcMs]);
  expect([ends(timeline.runs), ends(timeline.gaps)]).toEqual([runs, gaps]);
});

it("finds footage from before and after the camera's clock was set back", () => {
  const segments = film(10_000, 12_000, 9000, 11_000, 20_000);
  const seek = (utcMs: number) => {
    const answer = seekIn(segments, utcMs, true);
    return answer.kind === 'recorded' ? answer.window.playlist : `${answer.kind}, then ${answer.nextUtcMs}`;
  };
  // The runs cover 10,000 to 14,000 and 9000 to 13,000. So 9500 lies only in the second, which
  // begins with segment 2, while 11,000 lies in both and is ambiguous. 13,500 lies only in the
  // first.
  expect([8000, 9500, 11_000, 13_500, 15_000].map(seek)).toEqual([
    'before, then 9000',
    'window-2.m3u8',
    'ambiguous, then 20000',
    'window-0.m3u8',
    'gap, then 20000',
  ]);
});
