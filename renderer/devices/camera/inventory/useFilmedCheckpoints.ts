/*
 * Polls the recordings of each camera that has any available and collects the checkpoints they
 * were made at. The returned function adds the camera's current checkpoint, so it already gives an
 * answer before the first read has finished.
 */
import { useCallback, useState } from 'react';
import { useCameraPolling } from '../service/useCameraPolling';
import { pagesOf, type VistrelClient } from '../service/vistrelClient';
import type { VistrelCamera } from '../service/vistrelRecords';

const REFRESH_MS = 60_000;

type Checkpoints = Record<string, string[]>;

/** Returns a function that lists the checkpoints where a camera is filming or has filmed. */
export function useFilmedCheckpoints(
  eventToken: string,
  cameras: readonly VistrelCamera[],
  source: VistrelClient,
): (camera: VistrelCamera) => string[] {
  const [filmed, setFilmed] = useState<Checkpoints>({});
  // Changes only if a camera was moved or made its first recording.
  const recorded = JSON.stringify(
    cameras
      .filter((camera) => camera.recordingSummary?.availableCount)
      .map(({ id, assignment }) => [id, assignment?.checkpointToken]),
  );

  // Depends on the JSON string and not on the array, so a new camera list with the same content
  // does not restart the polling.
  const read = useCallback(async () => {
    const found: Checkpoints = {};
    for (const [id] of JSON.parse(recorded) as [string][]) {
      const tokens = new Set<string>();
      for await (const { items } of pagesOf((cursor) => source.recordings(id, eventToken, cursor)))
        for (const { checkpointToken } of items ?? []) if (checkpointToken) tokens.add(checkpointToken);
      found[id] = [...tokens];
    }
    // The state is set once for all cameras, after the last page has been read.
    return () => setFilmed(found);
  }, [recorded, eventToken, source]);
  useCameraPolling(recorded === '[]' ? null : read, REFRESH_MS);

  // The set removes duplicates: a camera now at A that has filmed at A and B gives A and B.
  return ({ id, assignment }) => [...new Set([assignment?.checkpointToken ?? [], filmed[id] ?? []].flat())];
}
