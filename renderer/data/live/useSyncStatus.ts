import { useSubscription } from '@apollo/client/react';
import { useEffect, useRef, useState } from 'react';
import { RealmChangedDocument, RealmUpdatedDocument } from '../generated/graphql';
import { mergeRendererContext } from '../incidents';
import { useConnectivity } from '../useConnectivity';
import { LOCAL_MESSAGES } from './localMessages';
import {
  DEFAULT_REALM_CHANGE,
  DEFAULT_REALM_SYNC_STATUS,
  realmChangeStore,
  type RealmSyncStatus,
} from './realmStore';
import { useSyncActivityReports } from './sync-activity/useSyncActivityReports';

export interface SyncState {
  /** Default values until the local backend reports its status, and always in the web build. */
  realmSyncStatus: RealmSyncStatus;
  /** Increases each time a first download of the account's data is complete. */
  initialSyncCompletion: number;
}

export function useSyncStatus(event_token: string): SyncState {
  const [realmSyncStatus, setRealmSyncStatus] = useState(DEFAULT_REALM_SYNC_STATUS);
  const [initialSyncCompletion, setInitialSyncCompletion] = useState(0);
  const isFirstSyncDone = useRef(false);

  // Must come before the subscription to the status. Its first status message then shows that changes are reported too.
  useSubscription(RealmChangedDocument, {
    ...LOCAL_MESSAGES,
    onData: ({ data }) => realmChangeStore.setSnapshot(data.data?.realmChanged ?? {}),
  });

  useSubscription(RealmUpdatedDocument, {
    ...LOCAL_MESSAGES,
    onData: ({ data }) => {
      const status = data.data?.realmUpdated;
      if (!status) return;
      const { download_status, phase } = status;
      if (download_status === 'FIRST_SYNC_STARTED' || phase === 'initializing') {
        isFirstSyncDone.current = false;
      }
      const isComplete = download_status === 'FIRST_SYNC_COMPLETED' || phase === 'initial_sync_completed';
      if (isComplete && !isFirstSyncDone.current) {
        isFirstSyncDone.current = true;
        setInitialSyncCompletion((count) => count + 1);
      }
      setRealmSyncStatus(status);
    },
  });

  useEffect(() => realmChangeStore.setSnapshot(DEFAULT_REALM_CHANGE), [event_token]);

  useSyncActivityReports(event_token, realmSyncStatus);
  useDiagnosticContext(event_token, realmSyncStatus);
  return { realmSyncStatus, initialSyncCompletion };
}

function useDiagnosticContext(event_token: string, sync: RealmSyncStatus): void {
  const internetStatus = useConnectivity('internetStatus');
  useEffect(() => {
    mergeRendererContext({
      eventToken: event_token || null,
      sync: {
        internetStatus,
        uploadQueueCount: sync.upload_queue_count ?? null,
        uploadStatus: sync.upload_status ?? null,
        downloadStatus: sync.download_status ?? null,
        connected: sync.connected ?? null,
        uploadError: sync.upload_error == null ? null : String(sync.upload_error),
        phase: sync.phase ?? null,
      },
    });
  }, [event_token, internetStatus, sync]);
}
