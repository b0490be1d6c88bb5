/*
 * Holds the state of the recording player and derives from it what the player shows. A position in
 * the video becomes a clock time through the window of the source or, without one, through the
 * segments of the timeline. The answer to a seek yields either a warning or the start of the next
 * interval. The functions only read their arguments, so the caller decides when to evaluate them
 * again.
 */
import type { FootageStatus, VistrelSeekAnswer, VistrelTimeline } from '../../../domain/formats/footage';
import { hasFreshReport } from '../inventory/recordingStatus';
import type { PlaybackSource, VideoState } from '../playback/playbackSource';
import type { VistrelRecording } from '../service/vistrelRecords';

const LIVE_WITHIN_SECONDS = 10;

export const FOOTAGE_STATUS_MESSAGES: Record<FootageStatus, string> = {
  gap: 'No footage was recorded at this time.',
  ambiguous: 'Clock estimates overlap at this time. Select another interval.',
  unknown: 'This footage has no reliable clock mapping.',
  before: 'This time is before the recording.',
  after: 'This time is after the recording.',
  pending: 'Footage for this time is not stored yet.',
  empty: 'No completed footage is available yet.',
};

export interface PlayerState {
  timeline: VistrelTimeline | null;
  status: VideoState | 'No footage';
  /** A translation key. */
  error: string | null;
  /** In seconds from the start of the source. */
  mediaTime: number;
  source: PlaybackSource | null;
  jumpText: string;
  seekAnswer: VistrelSeekAnswer | null;
  isBusy: boolean;
}

export const INITIAL_PLAYER_STATE: PlayerState = {
  timeline: null,
  status: 'Loading video…',
  error: null,
  mediaTime: 0,
  source: null,
  jumpText: '',
  seekAnswer: null,
  isBusy: false,
};

/** In epoch milliseconds. */
export function estimateVideoUtc({ source, timeline, mediaTime, status }: PlayerState): number | null {
  if (!source) return null;
  const window = source.windowInfo;
  // A window is one unbroken stretch, so its clock advances with the media time. The end caps the
  // result: 3 s into 70 000–72 000 gives 72 000, not 73 000.
  if (window) return Math.min(window.startUtcMs + 1000 * mediaTime, window.endUtcMs ?? Infinity);

  // This relies on segments being ordered by media start. A position on a boundary belongs to the
  // later segment.
  const segment = timeline?.segments.findLast(({ mediaStartSeconds }) => mediaStartSeconds <= mediaTime);
  if (segment?.startUtcMs == null) return null;
  const played = mediaTime - segment.mediaStartSeconds;
  const isAtTheEnd =
    status === 'End of recorded interval' && timeline?.finalized && segment === timeline.segments.at(-1);
  // A position beyond a segment has no known time. Only at the end of a finalized recording is it
  // cut back to the segment's duration, because the media time may slightly exceed it.
  if (played >= segment.durationSeconds && !isAtTheEnd) return null;
  return segment.startUtcMs + 1000 * Math.min(played, segment.durationSeconds);
}

export function isLive(state: PlayerState, recording: VistrelRecording, now: number): boolean {
  const { source, timeline, status, mediaTime } = state;
  if (source?.windowInfo || !timeline || timeline.finalized || status !== 'Playing') return false;
  const isRecording = recording.phase === 'RECORDING' && hasFreshReport(recording, now);
  // With 60 s recorded, position 51 counts as live and position 50 does not.
  return isRecording && timeline.recordedSeconds - mediaTime < LIVE_WITHIN_SECONDS;
}

export function footageWarning(answer: VistrelSeekAnswer | null): string | null {
  if (!answer || answer.kind === 'recorded') return null;
  // The fallback covers a kind that the table does not list, since the answer comes from outside
  // the type checker's reach.
  return FOOTAGE_STATUS_MESSAGES[answer.kind] ?? FOOTAGE_STATUS_MESSAGES.unknown;
}

export function nextFootageTime({
  seekAnswer,
  timeline,
}: Pick<PlayerState, 'seekAnswer' | 'timeline'>): number | null {
  if (seekAnswer?.kind !== 'recorded') return seekAnswer?.nextUtcMs ?? null;
  // The timeline may contain a newer interval than the response.
  const { nextUtcMs, startUtcMs } = seekAnswer.window;
  // The comparison is strict, so the answer's own run is skipped. The first match is the nearest
  // one only if the runs are in chronological order.
  return nextUtcMs ?? timeline?.runs?.find((run) => run.startUtcMs > startUtcMs)?.startUtcMs ?? null;
}

/** In chronological order. */
export function intervalsOf({ runs, gaps }: VistrelTimeline) {
  return [
    ...(runs ?? []).map((run) => ({ ...run, isGap: false })),
    ...(gaps ?? []).map((gap) => ({ ...gap, isGap: true })),
  ].sort((a, b) => a.startUtcMs - b.startUtcMs);
}
