import type { FootageWindow } from '../../../domain/formats/footage';

/** What to play, and where to start. */
export interface PlaybackSource {
  /** The path of a playlist in the recording's folder. */
  path: string;
  /** In seconds from the start of the video. */
  position?: number;
  paused?: boolean;
  /** If true, playback starts with the newest footage, and `position` is ignored. */
  latest?: boolean;
  windowInfo?: FootageWindow;
}

/**
 * Where playback continues: at a position in a playlist, or at a time whose footage has to be found first. If
 * `unavailable` is true, there is nothing to continue.
 */
export type PlaybackSnapshot = PlaybackSource | { utcMs: number } | { unavailable: true };

export type VideoState =
  'Loading video…' | 'Playing' | 'Paused' | 'Buffering…' | 'End of recorded interval' | 'Press play to watch';
