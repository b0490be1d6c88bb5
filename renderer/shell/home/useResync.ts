import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { ResyncPowerSyncDocument } from '../../data/generated/graphql';
import { isMutationSuccess } from '../../data/mutationAnswers';
import { showErrorToast } from '../../ui/toasts/toasts';

/** Why the backend does not replace its data now; each has a text of its own. */
const REFUSALS = [
  'PENDING_TOKEN',
  'RESYNC_NOT_READY',
  'RESYNC_REQUIRES_LIVE',
  'RESYNC_BUSY',
  'RESYNC_PENDING_DATA',
  'RESYNC_RECOVERY_REQUIRED',
];

/** A download that replaces the local data of a company. */
interface FreshDownload {
  companyKey: string;
  revision: number;
  status: 'pending' | 'failed' | 'done';
}

/** Replaces the local data by a fresh download from the cloud, and follows it until the events are there. */
export function useResync(companyKey: string) {
  const [revision, setRevision] = useState(0);
  const [download, setDownload] = useState<FreshDownload | null>(null);
  const [request, { loading: isRequesting }] = useMutation(ResyncPowerSyncDocument);
  if (download && download.companyKey !== companyKey) setDownload(null);

  async function resync(): Promise<void> {
    const own = { companyKey, revision: revision + 1 };
    setRevision(own.revision);
    setDownload({ ...own, status: 'pending' });
    try {
      const { data } = await request();
      const answer = data?.resyncPowerSync ?? '';
      if (isMutationSuccess(answer)) return;
      showErrorToast(REFUSALS.includes(answer) ? `RESYNC_REASON_${answer}` : 'RESYNC_FAILED');
    } catch (error) {
      showErrorToast(error, 'RESYNC_FAILED');
    }
    setDownload((current) => (current?.revision === own.revision ? null : current));
  }

  return {
    resync,
    isRequesting,
    /** Another one starts the list of events anew. */
    revision,
    /** The events are those that the download brings. */
    isRequired: download !== null,
    isPending: isRequesting || download?.status === 'pending',
    hasFailed: download?.status === 'failed',
    /** The list of events has its answer after the download. */
    settle(hasFailed: boolean): void {
      const status = hasFailed ? 'failed' : 'done';
      setDownload((current) =>
        current?.revision === revision && current.status !== status ? { ...current, status } : current,
      );
    },
  };
}

export type Resync = ReturnType<typeof useResync>;
