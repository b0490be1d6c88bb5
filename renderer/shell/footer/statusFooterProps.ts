/*
 * Flattens the sync status and the latest realm change into one object for the footer. Absent
 * sources yield the same fields filled with null, false or '', so readers need no separate check.
 * Changed tables are joined into a string because a new array would count as a changed prop on
 * each call.
 */
import type { TFunction } from 'i18next';
import type { RealmChange, RealmSyncStatus } from '../../data/live/realmStore';
import { isLocalOnly } from '../../data/live/syncStatus';

/** Flat props, so that the memoized footer renders only when a value changes. */
export function buildStatusFooterProps(
  syncStatus: RealmSyncStatus | null | undefined,
  realmChange: RealmChange | null | undefined,
  t: TFunction,
) {
  const sync = syncStatus ?? {};
  const change = realmChange ?? {};
  // Fields using || also turn '' into null, while those using ?? keep 0 and false as real values.
  return {
    downloadStatus: sync.download_status || null,
    uploadStatus: sync.upload_status || null,
    syncDisabled: isLocalOnly(sync),
    lastSyncAt: sync.last_sync || null,
    connected: sync.connected ?? false,
    connecting: sync.connecting ?? false,
    hasSynced: sync.has_synced ?? false,
    downloadProgress: sync.download_progress ?? null,
    downloadedOps: sync.downloaded_ops ?? null,
    totalOps: sync.total_ops ?? null,
    uploadQueueCount: sync.upload_queue_count ?? null,
    uploadQueueBytes: sync.upload_queue_bytes ?? null,
    uploadGateMode: sync.upload_gate_mode ?? null,
    downloadError: sync.download_error || null,
    uploadError: sync.upload_error || null,
    syncError: sync.error || null,
    actionType: change.type || null,
    collection: change.collection || null,
    source: change.source || null,
    last_sync: change.last_sync || null,
    changeList: change.type === 'row-updated' ? changedTables(change.changes, t) : '',
  };
}

/**
 * The builder does not supply these two flags; they must be added beside its result.
 */
export type StatusFooterProps = ReturnType<typeof buildStatusFooterProps> & {
  freshSyncPending: boolean;
  freshSyncError: boolean;
};

/**
 * A PUT on races becomes 'races (PUT)'; a missing list gives ''.
 */
function changedTables(changes: RealmChange['changes'], t: TFunction): string {
  const text = (code: string | null | undefined) => t(code ?? '');
  return (changes ?? []).map((change) => `${text(change?.table)} (${text(change?.action)})`).join(', ');
}
