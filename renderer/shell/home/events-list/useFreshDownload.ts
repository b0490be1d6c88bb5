import { useState } from 'react';
import { useSubscription } from '../../../data/live/SubscriptionProvider';
import { DEFAULT_REALM_SYNC_STATUS } from '../../../data/live/realmStore';
import { isPreparingDownloadedData } from '../../../data/live/syncStatus';

const DOWNLOAD_DONE = ['FIRST_SYNC_COMPLETED', 'DOWNLOAD_UP_TO_DATE'];
const DOWNLOAD_STARTED = ['RESETTING', 'FIRST_SYNC_STARTED'];

/** Tracks the download that replaces the local data, and whether the events list must still wait for it. */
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
    /** True once the page receives the changes that arrive through the cloud. */
    isListening: sync !== DEFAULT_REALM_SYNC_STATUS,
    /** Increases after each first download, which makes data that was loaded before it outdated. */
    initialSyncCompletion,
  };
}
