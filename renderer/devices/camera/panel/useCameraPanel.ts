import { useCallback, useReducer, useState } from 'react';
import { useCameraPolling } from '../service/useCameraPolling';
import type { VistrelClient } from '../service/vistrelClient';
import { hasCode } from '../service/vistrelErrors';
import type { VistrelCamera } from '../service/vistrelRecords';
import {
  findRecordingAt,
  joinRecordings,
  withFirstPage,
  withOlderPage,
  type CameraSession,
} from './cameraPanelModel';

const REFRESH_MS = 10_000;
/** After these errors, the camera is no longer shown, because the operator may have lost access to it. */
const CAMERA_IS_GONE = /NOT_ASSIGNED|ACCESS_DENIED|SIGN_IN_REQUIRED|NOT_FOUND/;

export interface CameraPanelProps {
  eventToken: string;
  cameraId: string;
  source: VistrelClient;
  /** If true, the panel loads nothing. */
  suspended: boolean;
  session: CameraSession;
}

/** The list and the selection are stored in `session`, so they are kept while the panel is closed. */
export function useCameraPanel({ eventToken, cameraId, source, suspended, session }: CameraPanelProps) {
  const [camera, setCamera] = useState<VistrelCamera | null>(null);
  const [older, setOlder] = useState<{ isLoading?: boolean; error?: unknown }>({});
  const [, showSession] = useReducer((count: number) => count + 1, 0);

  const read = useCallback(async () => {
    const { moment } = session;
    const readPage = (cursor?: string) => source.recordings(cameraId, eventToken, cursor);
    const [fresh, page, found] = await Promise.all([
      source.get(cameraId, eventToken),
      readPage(),
      moment && findRecordingAt(moment, readPage),
    ]);
    return () => {
      const history = withFirstPage(session.history, page, session.selectedId);
      if (moment && found && moment === session.moment) {
        history.items = joinRecordings(history.items, [found]);
        session.snapshots[found.id] = { utcMs: moment.utcMs };
        session.selectedId = found.id;
        session.moment = undefined;
      }
      session.history = history;
      session.selectedId ??= recordingsOf(fresh, session).find((one) => one.playbackAvailable)?.id;
      setCamera(fresh);
      setOlder(({ isLoading }) => ({ isLoading }));
    };
  }, [source, cameraId, eventToken, session]);
  const { load, error } = useCameraPolling(suspended ? null : read, REFRESH_MS);

  async function loadOlder(): Promise<void> {
    const cursor = session.history?.nextCursor ?? undefined;
    setOlder({ isLoading: true });
    try {
      const page = await source.recordings(cameraId, eventToken, cursor);
      // If a refresh has changed the end of the list, this page no longer fits.
      if (session.history && session.history.nextCursor === cursor)
        session.history = withOlderPage(session.history, page);
      setOlder({});
    } catch (olderError) {
      setOlder({ error: olderError });
    }
  }

  function select(recordingId: string): void {
    session.selectedId = recordingId;
    session.moment = undefined;
    showSession();
  }

  const recordings = recordingsOf(camera, session);
  return {
    camera: hasCode(error, CAMERA_IS_GONE) ? null : camera,
    error,
    load,
    recordings,
    /** No recording of the requested passing was found. No other recording is shown instead. */
    isMomentMissing: session.moment !== undefined,
    selected: session.moment ? undefined : recordings.find(({ id }) => id === session.selectedId),
    select,
    older: { ...older, exist: Boolean(session.history?.nextCursor), load: loadOlder },
  };
}

function recordingsOf(camera: VistrelCamera | null, { history }: CameraSession) {
  return joinRecordings(camera?.activeRecording && [camera.activeRecording], history?.items);
}
