/*
 * Chooses the one sync state to display when several conditions may hold at once.
 * describeSyncStatus returns at its first matching rule, so a rule's position is its priority:
 * problems and sign-in come first, then local-only, offline and paused states, then running work,
 * with confirmed success near the end. The small builders below it keep tone, icon and busy flag
 * consistent for each sort of outcome. Results depend on the arguments alone, so callers may
 * recompute them at will.
 */
import type { TFunction } from 'i18next';
import type { EventDataPreparationNotice } from '../../data/live/eventDataPreparation';
import type { RealmSyncStatus } from '../../data/live/realmStore';
import { classifySyncStatus, isFiniteNumber, isPreparingDownloadedData } from '../../data/live/syncStatus';

export interface SyncStatusInput {
  authenticated: boolean;
  online: boolean;
  /**
   * Only 'checking' has a special meaning here: it keeps a false online flag from being shown as
   * offline.
   */
  internetStatus: string;
  sync: RealmSyncStatus;
  /** True while the home page loads the company's events. */
  freshSyncPending: boolean;
  freshSyncError: boolean;
  notice: EventDataPreparationNotice | null;
  /** The current sync error in words for the operator, or "". */
  friendlyError: string;
  errorRequiresAttention: boolean;
}

export interface SyncStatusView {
  label: string;
  detail: string;
  tone: 'default' | 'info' | 'success' | 'warning' | 'error';
  icon: 'sync' | 'done' | 'off' | 'attention';
  /**
   * Independent of the tone: a pending queue is a warning, yet busy while connected.
   */
  busy: boolean;
}

/** The first matching rule applies. */
export function describeSyncStatus(t: TFunction, input: SyncStatusInput): SyncStatusView {
  const { sync, notice, friendlyError, errorRequiresAttention, online, internetStatus } = input;
  // Null or undefined means the count is unknown, which the upload rules below treat differently
  // from 0.
  const queue = sync.upload_queue_count;

  // Precedes the sign-in rule so that a preparation problem shows even when signed out.
  if (notice?.needsAttention) return alarm(notice.title, notice.detail);
  if (!input.authenticated) return view(t('Sign in to synchronize'));
  if (input.freshSyncError) return alarm(t('Unable to load events'), t('Retry from the event list.'));
  // Urgent errors outrank being offline or paused. Other errors wait for the retry rule further
  // down.
  if (friendlyError && errorRequiresAttention) return alarm(t('Cloud sync needs attention'), friendlyError);
  // Tested before the connection, because being offline is irrelevant when synchronization is
  // disabled.
  if (sync.sync_disabled) {
    if (notice?.active) return running(notice, t);
    if (notice?.ready) return completed(notice);
    return view(t('Local only'), { detail: t('Events stay on this computer.'), icon: 'off' });
  }
  if (!online && internetStatus !== 'checking') return offline(notice, t);
  if (sync.upload_gate_mode === 'PAUSED') {
    const detail = t('Local timing continues. Uploads and downloads are paused.');
    return view(t('Cloud sync paused'), { detail, tone: 'warning', icon: 'off' });
  }
  if (friendlyError) return working(t('Retrying cloud synchronization'), friendlyError);
  // An existing sync connection makes the pending internet check irrelevant.
  if (internetStatus === 'checking' && !sync.connected) return view(t('Checking connection…'));
  if (isPreparingDownloadedData(sync)) return working(t('Preparing downloaded data…'));
  if (sync.download_status === 'SYNCING' || sync.download_status === 'FIRST_SYNC_STARTED') {
    return working(downloadLabel(sync.download_progress, t));
  }
  if (input.freshSyncPending) {
    // Data that is already downloaded leaves just the event list to load; otherwise the download
    // itself is still to come.
    const isLoading = sync.has_synced && sync.download_status === 'DOWNLOAD_UP_TO_DATE';
    return working(t(isLoading ? 'Loading events…' : 'Starting a fresh synchronization…'));
  }
  if (notice?.active) return running(notice, t);
  // Stands before the upload status so that a known number is preferred to a general 'Uploading
  // changes…'.
  if (isFiniteNumber(queue) && queue > 0) {
    const label = t('{{count}} changes pending', { count: queue });
    return view(label, { tone: 'warning', busy: sync.connected === true });
  }
  if (sync.upload_status === 'SYNCING') {
    // With a queue of 0 nothing is left to send and only the confirmation is outstanding.
    return working(t(queue === 0 ? 'Cloud confirmation pending' : 'Uploading changes…'));
  }
  if (notice?.ready) return completed(notice);
  if (sync.connecting) return working(t('Connecting to cloud…'));
  // The sole source of the 'success' tone, which useCloudSyncStatus reads as everything being
  // confirmed. It must stay below the pending and upload rules.
  if (classifySyncStatus(sync).confirmed) return view(t('Up to date'), { tone: 'success', icon: 'done' });
  return view(t('Cloud confirmation pending'));
}

function view(label: string, rest: Partial<SyncStatusView> = {}): SyncStatusView {
  return { label, detail: '', tone: 'default', icon: 'sync', busy: false, ...rest };
}

function working(label: string, detail = ''): SyncStatusView {
  return view(label, { detail, tone: 'info', busy: true });
}

/**
 * Phases starting with 'EPOCH_' replace the notice's title but keep its detail.
 */
function running({ maintenancePhase, title, detail }: EventDataPreparationNotice, t: TFunction) {
  return working(
    maintenancePhase?.startsWith('EPOCH_') ? t('Publication validation pending') : title,
    detail,
  );
}

/**
 * Uses 'info' because a finished preparation does not prove that the cloud has confirmed anything.
 */
function completed({ title, detail }: EventDataPreparationNotice): SyncStatusView {
  return view(title, { detail, tone: 'info' });
}

function alarm(label: string, detail: string): SyncStatusView {
  return view(label, { detail, tone: 'error', icon: 'attention' });
}

function offline(notice: EventDataPreparationNotice | null, t: TFunction): SyncStatusView {
  if (notice?.localReadingsSaved) {
    const detail = t('Readings are saved on this computer. Cloud confirmation will continue when connected.');
    return view(t('Offline · saved locally'), { detail, icon: 'off' });
  }
  const detail = t('Cloud changes will synchronize when a connection is available.');
  return view(t('Offline'), { detail, icon: 'off' });
}

/**
 * A progress of 1 or more shows no percentage, since confirmation is still due. Below that, 0.456
 * gives 46%, 0.996 rounds to 100% and negative values give 0%.
 */
function downloadLabel(progress: number | null | undefined, t: TFunction): string {
  if (!isFiniteNumber(progress)) return t('Downloading...');
  if (progress >= 1) return t('Cloud confirmation pending');
  const percent = Math.min(100, Math.max(0, Math.round(progress * 100)));
  return t('Downloading... {{progress}}%', { progress: percent });
}
