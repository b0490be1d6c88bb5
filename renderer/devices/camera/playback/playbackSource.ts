import type { FootageWindow } from '../../../domain/formats/footage';

export interface PlaybackSource {
  /** A playlist in the recording's folder. */
  path: string;
  /** In seconds from the start of the video. */
  position?: number;
  paused?: boolean;
  /** Starts with the newest footage, and ignores `position`. */
  latest?: boolean;
  windowInfo?: FootageWindow;
}

/** Where playback continues: at a position, or at a time whose footage has to be found first. */
export type PlaybackSnapshot = PlaybackSource | { utcMs: number } | { unavailable: true };

export type VideoState =
  'Loading video…' | 'Playing' | 'Paused' | 'Buffering…' | 'End of recorded interval' | 'Press play to watch';
