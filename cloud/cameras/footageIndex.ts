import type { VistrelSeekAnswer, VistrelTimeline } from '../../renderer/domain/formats/footage';
import type { Recording, Segment } from './recordings';

/**
 * A larger difference between a segment's start time and the end of the current run starts a new run. While the video
 * itself continues, the limit is higher, because the wall clocks of cameras are uneven.
 */
const MAX_DRIFT_MS = { isContinuous: 250, isCut: 50 };

/** Footage without a gap. A frame's time is the start of its run plus the playing time up to that frame. */
interface Run {
  startUtcMs: number;
  endUtcMs: number;
  first: number;
  last: number;
}

/** In the order of filming, which differs from the order of the timestamps if the camera's clock was set back. */
function runsOf(segments: readonly Segment[]): Run[] {
  const runs: Run[] = [];
  for (const { number, start, seconds, is_cut } of segments) {
    const run = runs.at(-1);
    const maxDrift = is_cut ? MAX_DRIFT_MS.isCut : MAX_DRIFT_MS.isContinuous;
    if (run && Math.abs(start - run.endUtcMs) <= maxDrift) {
      run.endUtcMs += 1000 * seconds;
      run.last = number;
    } else {
      runs.push({ startUtcMs: start, endUtcMs: start + 1000 * seconds, first: number, last: number });
    }
  }
  return runs;
}

const byStartTime = (runs: readonly Run[]) => runs.toSorted((a, b) => a.startUtcMs - b.startUtcMs);

function gapsBetween(runs: readonly Run[]) {
  const [first, ...others] = byStartTime(runs);
  let filmedUntil = first?.endUtcMs ?? 0;
  return others.flatMap(({ startUtcMs, endUtcMs }) => {
    const gap = { startUtcMs: filmedUntil, endUtcMs: startUtcMs };
    filmedUntil = Math.max(filmedUntil, endUtcMs);
    return gap.endUtcMs > gap.startUtcMs ? gap : [];
  });
}

export function timelineOf(recording: Recording, segments: readonly Segment[]): VistrelTimeline {
  const runs = runsOf(segments);
  let recordedSeconds = 0;
  const placed = segments.map(({ start, seconds }) => {
    const mediaStartSeconds = recordedSeconds;
    recordedSeconds += seconds;
    return { mediaStartSeconds, durationSeconds: seconds, startUtcMs: start };
  });
  return {
    startUtcMs: segments[0]?.start ?? recording.opened_at,
    finalized: recording.closed_at !== null,
    recordedSeconds,
    segments: placed,
    runs: runs.map(({ startUtcMs, endUtcMs, first }) => ({ startUtcMs, endUtcMs, epoch: String(first) })),
    gaps: gapsBetween(runs),
  };
}

export function seekIn(segments: readonly Segment[], utcMs: number, isFinalized: boolean): VistrelSeekAnswer {
  const runs = runsOf(segments);
  if (runs.length === 0) return { kind: 'empty' };

  const ordered = byStartTime(runs);
  const next = ordered.find((run) => run.startUtcMs > utcMs);
  const nextUtcMs = next?.startUtcMs;
  const [run, another] = runs.filter(({ startUtcMs, endUtcMs }) => startUtcMs <= utcMs && utcMs < endUtcMs);
  if (another) return { kind: 'ambiguous', nextUtcMs };
  if (run) {
    const { startUtcMs, first } = run;
    // The end of a run is unknown while the run still grows.
    const endUtcMs = isFinalized || run !== runs.at(-1) ? run.endUtcMs : undefined;
    const playlist = `window-${first}.m3u8`;
    const offsetSeconds = (utcMs - startUtcMs) / 1000;
    return { kind: 'recorded', window: { playlist, offsetSeconds, startUtcMs, endUtcMs, nextUtcMs } };
  }
  if (next) return { kind: next === ordered[0] ? 'before' : 'gap', nextUtcMs };
  return { kind: isFinalized ? 'after' : 'pending' };
}

/** The playlist of the run that starts with this segment. It grows with the run. */
export function windowPlaylistOf(
  segments: readonly Segment[],
  first: number,
  isFinalized: boolean,
  query = '',
): string | null {
  const runs = runsOf(segments);
  const run = runs.find((each) => each.first === first);
  if (!run) return null;
  return playlistOf(segments.slice(first, run.last + 1), isFinalized || run !== runs.at(-1), query);
}

/** `query` is appended to the name of each segment. */
export function playlistOf(segments: readonly Segment[], isComplete: boolean, query = ''): string {
  const runStarts = new Set(runsOf(segments).map((run) => run.first));
  const longest = segments.reduce((most, { seconds }) => Math.max(most, seconds), 1);
  return [
    '#EXTM3U',
    '#EXT-X-VERSION:3',
    '#EXT-X-PLAYLIST-TYPE:EVENT',
    `#EXT-X-TARGETDURATION:${Math.ceil(longest)}`,
    ...segments.flatMap(({ number, start, seconds, is_cut }, index) => [
      ...(index > 0 && (is_cut || runStarts.has(number)) ? ['#EXT-X-DISCONTINUITY'] : []),
      `#EXT-X-PROGRAM-DATE-TIME:${new Date(start).toISOString()}`,
      `#EXTINF:${seconds},`,
      `${number}.ts${query}`,
    ]),
    ...(isComplete ? ['#EXT-X-ENDLIST'] : []),
    '',
  ].join('\n');
}
