import type { FootageWindow } from '../../../domain/formats/footage';

/** What is played, and from where. */
export interface PlaybackSource {
  /** Of a playlist in the recording's folder. */
  path: string;
  /** In seconds of the video. */
  position?: number;
  paused?: boolean;
  /** From the newest footage, whatever the position. */
  latest?: boolean;
  windowInfo?: FootageWindow;
}

/** Where a player begins: at a place in a playlist, at a time that it has yet to find, or with nothing to play. */
export type PlaybackSnapshot = PlaybackSource | { utcMs: number } | { unavailable: true };

export type VideoState =
  'Loading video…' | 'Playing' | 'Paused' | 'Buffering…' | 'End of recorded interval' | 'Press play to watch';
