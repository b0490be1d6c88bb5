import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { ResyncPowerSyncDocument } from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationResults';
import { showErrorToast } from '../../ui/toasts/toasts';

/** The backend's reasons to refuse a resync. Each reason has its own error message. */
const REFUSALS = [
  'PENDING_TOKEN',
  'RESYNC_NOT_READY',
  'RESYNC_REQUIRES_LIVE',
  'RESYNC_BUSY',
  'RESYNC_PENDING_DATA',
  'RESYNC_RECOVERY_REQUIRED',
];

interface FreshDownload {
  companyKey: string;
  revision: number;
  displayStatus: 'pending' | 'failed' | 'done';
}

/** Replaces the local data with a fresh download from the cloud, and tracks it until the events are loaded. */
export function useResync(companyKey: string) {
  const [revision, setRevision] = useState(0);
  const [download, setDownload] = useState<FreshDownload | null>(null);
  const [request, { loading: resyncLoading }] = useMutation(ResyncPowerSyncDocument);
  if (download && download.companyKey !== companyKey) setDownload(null);

  async function resync(): Promise<void> {
    const own = { companyKey, revision: revision + 1 };
    setRevision(own.revision);
    setDownload({ ...own, displayStatus: 'pending' });
    try {
      const { data } = await request();
      const result = data?.resyncPowerSync ?? '';
      if (isMutationSuccess(result)) return;
      showErrorToast(REFUSALS.includes(result) ? `RESYNC_REASON_${result}` : 'RESYNC_FAILED');
    } catch (error) {
      showErrorToast(error, 'RESYNC_FAILED');
    }
    setDownload((current) => (current?.revision === own.revision ? null : current));
  }

  return {
    resync,
    resyncLoading,
    /** Increases with each resync. Used as the key of the list of events, so that the list is mounted again. */
    revision,
    isRequired: download !== null,
    isPending: resyncLoading || download?.displayStatus === 'pending',
    hasFailed: download?.displayStatus === 'failed',
    /** Called when the list of events has loaded, or could not be loaded. */
    settle(hasFailed: boolean): void {
      const status = hasFailed ? 'failed' : 'done';
      setDownload((current) =>
        current?.revision === revision && current.displayStatus !== status
          ? { ...current, displayStatus: status }
          : current,
      );
    },
  };
}

export type Resync = ReturnType<typeof useResync>;
