import type { FootageWindow } from '../../../domain/formats/footage';

/** What to play, and where to start. */
export interface PlaybackSource {
  /** The path of a playlist in the recording's folder. */
  path: string;
  /** In seconds from the start of the video. */
  position?: number;
  paused?: boolean;
  /** Starts with the newest footage and ignores the position. */
  latest?: boolean;
  windowInfo?: FootageWindow;
}

/** Where a player continues: at a position in a playlist, at a time that must be looked up, or not at all. */
export type PlaybackSnapshot = PlaybackSource | { utcMs: number } | { unavailable: true };

export type VideoState =
  'Loading video…' | 'Playing' | 'Paused' | 'Buffering…' | 'End of recorded interval' | 'Press play to watch';
