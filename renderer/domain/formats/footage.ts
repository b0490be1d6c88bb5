/** Times are epoch milliseconds, as estimated by the recorder. */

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

/** A recorded interval that contains the requested time, with its own playlist and the offset of this time. */
export interface FootageWindow {
  startUtcMs: number;
  /** Missing while the interval is still being recorded. */
  endUtcMs?: number;
  playlist: string;
  offsetSeconds: number;
  nextUtcMs?: number;
}

export type FootageStatus = 'gap' | 'ambiguous' | 'unknown' | 'before' | 'after' | 'pending' | 'empty';

export type VistrelSeekAnswer =
  { kind: 'recorded'; window: FootageWindow } | { kind: FootageStatus; nextUtcMs?: number };

/** Returns the time in UTC, such as 2024-05-01T09:30:00. */
export function formatFootageTimestamp(millis: number | null | undefined): string {
  const date = new Date(Math.ceil(millis ?? NaN));
  return Number.isNaN(date.getTime()) ? '' : date.toISOString().slice(0, 19);
}

/** Returns NaN if the timestamp is incomplete or its day does not exist. */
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
