import { useState } from 'react';
import { useRecalculation } from '../../data/read-models/useRecalculation';
import {
  cloudReadModelStatus,
  READ_MODEL_REFRESH_STATUSES,
  readModelErrorOf,
} from '../../domain/contracts/readModels';

interface CloudRebuild {
  eventToken: string;
  /** The answers on screen; the first that has a status decides, unless another is being built. */
  readModels: readonly unknown[];
  /** The query that is asked again meanwhile. */
  polled: Parameters<typeof useRecalculation>[0]['state'];
  onReady?: () => unknown;
}

/** Whether the cloud is building the race's figures anew. Only a rebuild that was seen to begin is told to have ended. */
export function useCloudRebuild({
  eventToken,
  readModels,
  polled,
  onReady = () => undefined,
}: CloudRebuild): boolean {
  const statuses = readModels.map(cloudReadModelStatus);
  const busy = statuses.find((status) => READ_MODEL_REFRESH_STATUSES.includes(status));
  const [wasBusy, setWasBusy] = useState(false);
  if (busy && !wasBusy) setWasBusy(true);

  const ending = statuses.find(Boolean) === 'failed' ? 'failed' : 'ready';
  useRecalculation({
    eventToken,
    status: busy ?? (wasBusy ? ending : null),
    error: readModels.map(readModelErrorOf).find(Boolean) ?? null,
    state: polled,
    onReady,
  });
  return busy !== undefined;
}
