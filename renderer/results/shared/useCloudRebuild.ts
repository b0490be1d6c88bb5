import { useState } from 'react';
import { useRecalculation } from '../../data/read-models/useRecalculation';
import {
  cloudReadModelStatus,
  READ_MODEL_REFRESH_STATUSES,
  readModelErrorOf,
} from '../../domain/contracts/readModels';

interface CloudRebuild {
  eventToken: string;
  /** The responses that the view shows. The cloud may still be rebuilding any of them. */
  readModels: readonly unknown[];
  polled: Parameters<typeof useRecalculation>[0]['state'];
  onReady?: () => unknown;
}

/** Whether the cloud is rebuilding the race's read models. `onReady` is called only when a rebuild ends. */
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
