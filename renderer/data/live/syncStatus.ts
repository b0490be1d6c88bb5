import { decimalText } from '../../domain/formats/pageLocale';
import type { RealmSyncStatus } from './realmStore';

const DOWNLOAD_DONE = ['DOWNLOAD_UP_TO_DATE', 'FIRST_SYNC_COMPLETED'];
const DOWNLOAD_STOPPED = ['PAUSED', 'LOCAL_ONLY', 'STOPPED', 'DISCONNECTED', 'SYNC_FAILED'];

export interface SyncStatusSummary {
  queueKnown: boolean;
  queuedUploads: boolean;
  uploading: boolean;
  downloading: boolean;
  initialDownloadPending: boolean;
  uploadComplete: boolean;
  downloadComplete: boolean;
  /** The upload and the download are complete. */
  confirmed: boolean;
  pending: boolean;
}

/** Whether this computer's events are not synchronized with a cloud. */
export function isLocalOnly(sync: RealmSyncStatus): boolean {
  return (
    sync.sync_disabled === true ||
    sync.phase === 'local_only' ||
    sync.download_status === 'LOCAL_ONLY' ||
    sync.upload_status === 'LOCAL_ONLY'
  );
}

export function classifySyncStatus(status: RealmSyncStatus | null = {}): SyncStatusSummary {
  const sync = status ?? {};
  const download = sync.download_status ?? '';
  const progress = sync.download_progress;
  const queue = sync.upload_queue_count;

  const running = !isLocalOnly(sync) && sync.upload_gate_mode !== 'PAUSED';
  const synced = running && sync.connected === true && !sync.connecting && Boolean(sync.has_synced);
  const downloadDone = DOWNLOAD_DONE.includes(download);
  const transferring = download === 'SYNCING' || download === 'FIRST_SYNC_STARTED';
  const underWay = isFiniteNumber(progress) && progress >= 0 && progress < 1;

  const queueKnown = isFiniteNumber(queue) && queue >= 0;
  const queuedUploads = queueKnown && queue > 0;
  const uploading = running && sync.upload_status === 'SYNCING';
  const downloading = running && !downloadDone && (transferring || underWay);
  const initialDownloadPending =
    running &&
    sync.has_synced === false &&
    !downloadDone &&
    ![...DOWNLOAD_STOPPED, 'WAITING_FOR_TOKEN'].includes(download);
  const uploadComplete =
    synced && queue === 0 && sync.upload_status === 'UPLOAD_UP_TO_DATE' && !sync.upload_error;
  const downloadComplete = synced && downloadDone && !sync.download_error;

  return {
    queueKnown,
    queuedUploads,
    uploading,
    downloading,
    initialDownloadPending,
    uploadComplete,
    downloadComplete,
    confirmed: uploadComplete && downloadComplete,
    pending: queuedUploads || uploading || downloading || initialDownloadPending,
  };
}

/** The first download has arrived, but the local replica is still processing it. */
export function isPreparingDownloadedData(status: RealmSyncStatus | null): boolean {
  if (!status?.connected || status.connecting || status.has_synced || status.sync_disabled) return false;
  if (status.upload_gate_mode === 'PAUSED') return false;
  if (status.download_error || status.upload_error || status.error) return false;
  if ([...DOWNLOAD_STOPPED, ...DOWNLOAD_DONE].includes(status.download_status ?? '')) return false;

  const { download_progress: progress, total_ops: total, downloaded_ops: received } = status;
  const allReceived = isFiniteNumber(total) && total > 0 && isFiniteNumber(received) && received >= total;
  return allReceived || (isFiniteNumber(progress) && progress >= 1);
}

const BYTE_UNITS = ['B', 'KB', 'MB', 'GB', 'TB'];

export function formatByteSize(bytes: number | null | undefined): string {
  if (!isFiniteNumber(bytes) || bytes < 0) return '-';
  let value = bytes;
  let unit = 0;
  while (value >= 1024 && unit < BYTE_UNITS.length - 1) {
    value /= 1024;
    unit += 1;
  }
  return `${decimalText(value, value >= 10 || unit === 0 ? 0 : 1)} ${BYTE_UNITS[unit]}`;
}

export function isFiniteNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}
