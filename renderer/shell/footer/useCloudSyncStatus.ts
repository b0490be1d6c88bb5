/*
 * Assembles what the footer says about cloud synchronization. It subscribes to the event's
 * preparation notice, words the current error and passes both with the caller's input to
 * describeSyncStatus. The tooltip and dialog texts are then derived from the chosen state, with
 * the pending queue as a fallback.
 */
import { useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import {
  eventDataPreparationKey,
  getEventDataPreparationNotice,
  subscribeEventDataPreparationNotice,
} from '../../data/live/eventDataPreparation';
import type { RealmSyncStatus } from '../../data/live/realmStore';
import { describeSyncError, syncErrorNeedsAttention, type SyncDirection } from '../../data/live/syncErrors';
import { timeSince } from '../../data/live/syncPanelModel';
import { formatByteSize } from '../../data/live/syncStatus';
import { describeSyncStatus, type SyncStatusInput } from './syncStatusView';

export interface CloudSyncStatusProps extends Omit<
  SyncStatusInput,
  'notice' | 'friendlyError' | 'errorRequiresAttention'
> {
  eventToken: string | null;
}

export function useCloudSyncStatus({ eventToken, ...input }: CloudSyncStatusProps) {
  const { t } = useTranslation();
  const notice = usePreparationNotice(eventToken);
  const { sync, authenticated, online } = input;
  // errorDirection must test the errors in this same order, or the message would be worded for the
  // wrong direction.
  const error = sync.upload_error || sync.download_error || sync.error;

  const state = describeSyncStatus(t, {
    ...input,
    notice,
    friendlyError: describeSyncError(error, t, errorDirection(sync)) ?? '',
    errorRequiresAttention: syncErrorNeedsAttention(error),
  });

  // Signed out, the queue counts as 0, so no pending text appears beside the request to sign in.
  const queue = authenticated ? (sync.upload_queue_count ?? 0) : 0;
  // The size is left out only when unknown, and it is shown only together with a positive count.
  const bytes = sync.upload_queue_bytes == null ? '' : ` · ${formatByteSize(sync.upload_queue_bytes)}`;
  const pending = queue > 0 ? t('{{count}} changes pending', { count: queue }) + bytes : '';
  const isDone = state.tone === 'success';

  // The state's own detail takes precedence; the fallbacks fill an empty one, success before
  // pending.
  let dialogDetail = state.detail;
  if (!dialogDetail && isDone) dialogDetail = t('All local changes are confirmed in the cloud.');
  if (!dialogDetail && pending) dialogDetail = t('Local changes are waiting for cloud confirmation.');

  return {
    state,
    tooltipDetail: isDone ? t('No changes pending.') : state.detail || pending,
    dialogDetail,
    connection: t(connectionWord(sync, online)),
    lastSync: timeSince(sync.last_sync, t),
  };
}

function usePreparationNotice(eventToken: string | null) {
  const key = eventDataPreparationKey(eventToken);
  // React compares snapshots by identity, so the getter has to return the same object until the
  // notice changes.
  return useSyncExternalStore(
    (listener) => subscribeEventDataPreparationNotice(key, listener),
    () => getEventDataPreparationNotice(key),
  );
}

function errorDirection(sync: RealmSyncStatus): SyncDirection {
  if (sync.upload_error) return 'upload';
  return sync.download_error ? 'download' : 'sync';
}

function connectionWord(sync: RealmSyncStatus, online: boolean): string {
  // Tested first so that a paused gate is reported even while the connection is up.
  if (sync.upload_gate_mode === 'PAUSED') return 'Paused';
  if (online && sync.connected) return 'Connected';
  return online && sync.connecting ? 'Connecting...' : 'Disconnected';
}
