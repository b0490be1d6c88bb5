import { formatDistanceToNow, isValid } from 'date-fns';
import type { TFunction } from 'i18next';
import { clamp } from '../../domain/rules/clamp';
import type { RealmSyncStatus } from './realmStore';
import { describeSyncError, formatUploadSupportCode, syncErrorNeedsAttention } from './syncErrors';
import { classifySyncStatus, formatByteSize, isFiniteNumber, isPreparingDownloadedData } from './syncStatus';

export type SyncTone = 'none' | 'info' | 'success' | 'warning' | 'error';

interface TransferBar {
  /** In percent. */
  value: number;
  /** The transfer is running, but its progress is unknown. */
  moving: boolean;
}

interface Transfer {
  bar: TransferBar;
  /** For the dialog. */
  state: string;
  /** For the small panel. */
  summary: string;
  detail: string;
  tone: SyncTone;
}

/** `peak` is the highest number of queued changes so far in this batch. */
export function syncPanelModel(sync: RealmSyncStatus, peak: number | null, t: TFunction) {
  const gateMode = sync.upload_gate_mode?.trim().toUpperCase() === 'PAUSED' ? 'PAUSED' : 'LIVE';
  const state: PanelState = {
    sync,
    t,
    peak,
    paused: gateMode === 'PAUSED',
    linked: Boolean(sync.connected) && !sync.connecting,
    summary: classifySyncStatus(sync),
  };

  return {
    gateMode,
    paused: state.paused,
    connection: connectionOf(state),
    lastSync: timeSince(sync.last_sync, t),
    upload: uploadOf(state),
    download: downloadOf(state),
    errors: errorLines(sync, t),
    supportCode: formatUploadSupportCode(sync.upload_error),
  };
}

interface PanelState {
  sync: RealmSyncStatus;
  t: TFunction;
  peak: number | null;
  paused: boolean;
  /** Connected, and not reconnecting. */
  linked: boolean;
  summary: ReturnType<typeof classifySyncStatus>;
}

export function timeSince(time: string | null | undefined, t: TFunction): string {
  const date = new Date(time ?? '');
  return isValid(date) ? formatDistanceToNow(date, { addSuffix: true }) : t('Never');
}

function connectionOf({ sync, paused, t }: PanelState): { label: string; tone: SyncTone } {
  if (paused) return { label: t('Paused'), tone: 'warning' };
  if (sync.connected) return { label: t('Connected'), tone: 'success' };
  return { label: t(sync.connecting ? 'Connecting...' : 'Disconnected'), tone: 'error' };
}

function errorState(error: string, t: TFunction): string {
  return t(syncErrorNeedsAttention(error) ? 'Needs attention' : 'Retrying');
}

function toneOf({ paused, linked }: PanelState, error: unknown, complete: boolean): SyncTone {
  if (paused || !linked) return 'none';
  if (syncErrorNeedsAttention(error)) return 'error';
  return complete ? 'success' : 'info';
}

function uploadOf(state: PanelState): Transfer {
  const { sync, t } = state;
  const bar = uploadBar(state);
  const queue = sync.upload_queue_count;
  const bytes = sync.upload_queue_bytes == null ? '' : ` · ${formatByteSize(sync.upload_queue_bytes)}`;
  return {
    bar,
    state: uploadState(state, bar),
    summary: uploadSummary(state),
    detail:
      queue == null ? t('Queue size unavailable') : t('{{count}} changes pending', { count: queue }) + bytes,
    tone: toneOf(state, sync.upload_error, state.summary.uploadComplete),
  };
}

function uploadBar({ sync, peak, paused, linked, summary }: PanelState): TransferBar {
  const queue = sync.upload_queue_count;
  if (paused) return { value: 0, moving: false };
  if (sync.upload_error) return { value: 0, moving: !syncErrorNeedsAttention(sync.upload_error) };
  if (!linked || queue == null) return { value: 0, moving: false };
  if (queue === 0) return summary.uploadComplete ? { value: 100, moving: false } : { value: 0, moving: true };

  const longest = peak ?? queue;
  return { value: clamp(((longest - queue) / longest) * 100, 0, 100), moving: false };
}

function uploadState({ sync, paused, linked, summary, t }: PanelState, bar: TransferBar): string {
  if (paused) return t('Paused');
  if (sync.upload_error) return errorState(sync.upload_error, t);
  if (!linked) return t('Waiting for connection');
  if (summary.uploadComplete) return `${t('Up to date')} · 100%`;
  if (sync.upload_queue_count == null) return t('Unknown');
  if (sync.upload_queue_count === 0) return t('Cloud confirmation pending');
  return `${t('Uploading changes…')} · ${Math.min(99, Math.round(bar.value))}%`;
}

function uploadSummary({ sync, peak, paused, summary, t }: PanelState): string {
  const queue = sync.upload_queue_count;
  const bytes = sync.upload_queue_bytes == null ? '' : ` (${formatByteSize(sync.upload_queue_bytes)})`;
  if (paused) {
    const held = t('Cloud sync paused');
    return queue ? `${held}: ${queue}${bytes}` : held;
  }
  if (sync.upload_error) return errorState(sync.upload_error, t);
  if (queue == null) return t('Unknown');
  if (queue === 0) return t(summary.uploadComplete ? 'Up to date' : 'Cloud confirmation pending');
  return `${t('Queue')}: ${peak ? `${queue}/${peak}` : queue}${bytes}`;
}

function downloadOf(state: PanelState): Transfer {
  const { sync, t, summary } = state;
  const percent = downloadPercent(sync);
  const text = downloadText(state, percent);
  return {
    bar: downloadBar(state, percent),
    state: summary.downloadComplete ? `${t('Up to date')} · 100%` : text,
    summary: text,
    detail: downloadDetail(state),
    tone: toneOf(state, sync.download_error, summary.downloadComplete),
  };
}

function downloadPercent(sync: RealmSyncStatus): number | null {
  const { download_progress: progress, downloaded_ops: received, total_ops: total } = sync;
  if (!['SYNCING', 'FIRST_SYNC_STARTED'].includes(sync.download_status ?? '')) return null;
  if (!isFiniteNumber(progress)) return null;

  const countedComplete =
    sync.has_synced && progress >= 1 && received != null && total != null && received >= total;
  const nearlySynced = sync.has_synced && (sync.upload_queue_count ?? 0) > 0 && progress >= 0.99;
  return countedComplete || nearlySynced ? null : clamp(Math.round(progress * 100), 0, 99);
}

function downloadBar({ sync, paused, linked, summary }: PanelState, percent: number | null): TransferBar {
  if (paused) return { value: 0, moving: false };
  if (sync.download_error) return { value: 0, moving: !syncErrorNeedsAttention(sync.download_error) };

  const progress = sync.download_progress;
  const withoutMeasure = summary.downloading && (!isFiniteNumber(progress) || progress >= 1);
  if (withoutMeasure || isPreparingDownloadedData(sync)) return { value: 0, moving: true };
  if (!linked) return { value: 0, moving: false };
  return { value: percent ?? (summary.downloadComplete ? 100 : 0), moving: false };
}

function downloadText({ sync, paused, linked, summary, t }: PanelState, percent: number | null): string {
  if (paused) return t('Paused');
  if (sync.download_error) return errorState(sync.download_error, t);
  if (!linked) return t('Waiting for connection');
  if (isPreparingDownloadedData(sync)) return t('Preparing downloaded data…');
  if (percent !== null) {
    const { downloaded_ops: received, total_ops: total } = sync;
    return received != null && total != null ? `${percent}% (${received}/${total})` : `${percent}%`;
  }
  if (summary.downloadComplete) return t('Up to date');
  return t(summary.downloading ? 'Cloud confirmation pending' : 'Not syncing');
}

function downloadDetail({ sync, paused, linked, summary, t }: PanelState): string {
  const { downloaded_ops: received, total_ops: total } = sync;
  if (summary.downloadComplete) return t('Latest cloud changes received on this computer.');
  if (linked && !paused && received != null && total != null) {
    return t('{{received}} of {{total}} changes received', { received, total });
  }
  return t('Cloud changes are received on this computer.');
}

function errorLines(sync: RealmSyncStatus, t: TFunction): { text: string; tone: SyncTone }[] {
  const directions = [
    { label: 'Upload', direction: 'upload', error: sync.upload_error },
    { label: 'Download', direction: 'download', error: sync.download_error },
  ] as const;
  return directions.flatMap(({ label, direction, error }) => {
    if (!error) return [];
    const text = `${t(label)}: ${describeSyncError(error, t, direction)}`;
    return [{ text, tone: syncErrorNeedsAttention(error) ? 'error' : 'info' }];
  });
}
