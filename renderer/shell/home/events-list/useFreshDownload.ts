import { useState } from 'react';
import { useSubscription } from '../../../data/live/SubscriptionProvider';
import { DEFAULT_REALM_SYNC_STATUS } from '../../../data/live/realmStore';
import { isPreparingDownloadedData } from '../../../data/live/syncStatus';

const DOWNLOAD_DONE = ['FIRST_SYNC_COMPLETED', 'DOWNLOAD_UP_TO_DATE'];
const DOWNLOAD_STARTED = ['RESETTING', 'FIRST_SYNC_STARTED'];

/** Whether the events must still wait for a download that replaces the local data. */
export function useFreshDownload(isExpected: boolean) {
  const { realmSyncStatus: sync, initialSyncCompletion } = useSubscription();
  const [completionsBefore] = useState(initialSyncCompletion);
  const [hasStarted, setHasStarted] = useState(false);
  const status = sync.download_status ?? '';

  const isStarting = DOWNLOAD_STARTED.includes(status) || sync.phase === 'initializing';
  if (isExpected && isStarting && !hasStarted) setHasStarted(true);

  const isUpToDate = DOWNLOAD_DONE.includes(status);
  const hasCompleted = initialSyncCompletion > completionsBefore && (isUpToDate || sync.has_synced === true);
  const isDone = hasCompleted || (hasStarted && isUpToDate);
  return {
    isWaiting: isExpected && !isDone,
    isPreparing: isPreparingDownloadedData(sync),
    /** From here on the page hears of events that come by way of the cloud. */
    isListening: sync !== DEFAULT_REALM_SYNC_STATUS,
    /** Raised with each first download: what was loaded before is old then. */
    initialSyncCompletion,
  };
}
