/** What the playback host tells about a recording. Times are epoch milliseconds, as the recorder estimates them. */

interface FootageInterval {
  startUtcMs: number;
  endUtcMs: number;
}

export interface VistrelTimeline {
  startUtcMs: number;
  finalized: boolean;
  recordedSeconds: number;
  segments: { mediaStartSeconds: number; durationSeconds: number; startUtcMs?: number | null }[];
  runs?: (FootageInterval & { epoch: string })[];
  gaps?: FootageInterval[];
}

/** A recorded interval with a playlist of its own, and the place of the asked time in it. */
export interface FootageWindow {
  startUtcMs: number;
  /** Missing while the interval, and its playlist, still grow. */
  endUtcMs?: number;
  playlist: string;
  offsetSeconds: number;
  nextUtcMs?: number;
}

export type FootageStatus = 'gap' | 'ambiguous' | 'unknown' | 'before' | 'after' | 'pending' | 'empty';

export type VistrelSeekAnswer =
  { kind: 'recorded'; window: FootageWindow } | { kind: FootageStatus; nextUtcMs?: number };

/** 2024-05-01T09:30:00 in UTC; the empty text for what is no time. */
export function formatFootageTimestamp(millis: number | null | undefined): string {
  const date = new Date(Math.ceil(millis ?? NaN));
  return Number.isNaN(date.getTime()) ? '' : date.toISOString().slice(0, 19);
}

/** NaN for what is not a whole timestamp, or names a day that doesn't exist. */
export function parseFootageTimestamp(text: string): number {
  const millis = Date.parse(`${text}Z`);
  return formatFootageTimestamp(millis) === text ? millis : NaN;
}

export function formatUtcDateTime(value: number | string | null | undefined): string {
  const millis = typeof value === 'string' ? Date.parse(value) : value;
  return formatFootageTimestamp(millis).replace('T', ' ') || '—';
}

export function formatRecordingDuration(seconds: number | null | undefined): string {
  if (seconds == null || !Number.isFinite(seconds) || seconds < 0) return '—';
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return `${minutes}m ${Math.floor(seconds % 60)}s`;
  return `${Math.floor(minutes / 60)}h ${minutes % 60}m`;
}
