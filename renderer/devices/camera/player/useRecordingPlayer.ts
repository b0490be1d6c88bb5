/*
 * Ties the playback of one recording to the life of a React component. An effect creates the
 * playback, which reports its state through `setState`, and closes it when the recording, the
 * client, the event or the suspension changes. Closing yields a snapshot, from which the next
 * start of the same recording continues.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { createVistrelPlaybackAccess } from '../playback/playbackAccess';
import type { PlaybackSnapshot } from '../playback/playbackSource';
import { VideoController } from '../playback/VideoController';
import type { VistrelClient } from '../service/vistrelClient';
import type { VistrelRecording } from '../service/vistrelRecords';
import { INITIAL_PLAYER_STATE } from './playerModel';
import { RecordingPlayback } from './RecordingPlayback';

export interface RecordingPlayerProps {
  source: VistrelClient;
  eventToken: string;
  recording: VistrelRecording;
  /** Starts with the newest footage if the recording has no snapshot. */
  latest: boolean;
  /** If true, nothing is loaded or played. */
  suspended: boolean;
  /** Where playback continues, by recording id. */
  snapshots: Record<string, PlaybackSnapshot>;
}

export function useRecordingPlayer({
  source,
  eventToken,
  recording,
  latest,
  suspended,
  snapshots,
}: RecordingPlayerProps) {
  const videoRef = useRef<HTMLVideoElement>(null);
  const [state, setState] = useState(INITIAL_PLAYER_STATE);
  const [playback, setPlayback] = useState<RecordingPlayback | null>(null);
  const { id } = recording;
  // An effect event reads the current `latest` without being a dependency, so a change of it does
  // not restart playback.
  const start = useEffectEvent((started: RecordingPlayback) => started.start(snapshots[id], latest));

  useEffect(() => {
    if (suspended) return;
    const access = createVistrelPlaybackAccess(() => source.playback(id, eventToken), id);
    // The controller is created through a callback that reads the ref, so the video element must
    // be mounted when it is called.
    const started = new RecordingPlayback(
      access,
      (listener) => new VideoController(videoRef.current!, access, listener),
      setState,
    );
    setPlayback(started);
    start(started);
    return () => {
      // React runs this before the next effect, with the old `id`, so the position is stored under
      // the recording that was playing.
      snapshots[id] = started.close();
    };
  }, [source, eventToken, id, suspended, snapshots]);

  return { videoRef, state, playback };
}
