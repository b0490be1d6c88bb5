import { useState } from 'react';
import { useDashboardStates } from '../../data/live/useDashboardStates';
import { useRecalculation } from '../../data/read-models/useRecalculation';
import {
  cloudReadModelStatus,
  matchesRaceScope,
  READ_MODEL_REFRESH_STATUSES,
  readModelErrorOf,
  type RaceScope,
} from '../../domain/contracts/readModels';
import { LONGEST_REFETCH_WAIT_MS, useRefetchOnPassingEvents } from '../../domain/stores/passingEvents';

/**
 * Reads again once nothing has happened in the race for so long, no passing and no change such as a penalty, or when that
 * takes too long.
 */
export function useRefetchWhenQuiet(
  { event_token, race_token }: RaceScope,
  quietMs: number,
  refetch: () => unknown,
  { isActive = true, maxWaitMs = LONGEST_REFETCH_WAIT_MS } = {},
) {
  const tellNews = useRefetchOnPassingEvents({
    raceToken: race_token,
    settleMs: quietMs,
    refreshDuringActivity: false,
    maxWaitMs,
    isActive,
    onRefetch: refetch,
  });
  useDashboardStates(event_token, (state) => {
    if (matchesRaceScope(state, event_token, race_token)) tellNews();
  });
}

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
