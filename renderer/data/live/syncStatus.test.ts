import type { TFunction } from 'i18next';
import { describe, expect, it } from 'vitest';
import type { RealmSyncStatus } from './realmStore';
import { describeSyncError, formatUploadSupportCode, syncErrorNeedsAttention } from './syncErrors';
import { syncPanelModel } from './syncPanelModel';
import { classifySyncStatus, formatByteSize, isPreparingDownloadedData } from './syncStatus';

const t = ((key: string, values: Record<string, unknown> = {}) =>
  key.replace(/{{(\w+)}}/g, (_, name: string) => String(values[name]))) as unknown as TFunction;

const synced: RealmSyncStatus = {
  connected: true,
  connecting: false,
  has_synced: true,
  upload_queue_count: 0,
  upload_status: 'UPLOAD_UP_TO_DATE',
  download_status: 'DOWNLOAD_UP_TO_DATE',
  upload_gate_mode: 'LIVE',
};

describe('classifySyncStatus', () => {
  it.each<[string, RealmSyncStatus | null, { confirmed: boolean; pending: boolean }]>([
    ['no status', null, { confirmed: false, pending: false }],
    ['everything synced', synced, { confirmed: true, pending: false }],
    ['paused uploads', { ...synced, upload_gate_mode: 'PAUSED' }, { confirmed: false, pending: false }],
    ['queued changes', { ...synced, upload_queue_count: 3 }, { confirmed: false, pending: true }],
    ['a pending first sync', { has_synced: false }, { confirmed: false, pending: true }],
    ['an unknown first sync', { has_synced: null }, { confirmed: false, pending: false }],
    ['local data only', { has_synced: false, sync_disabled: true }, { confirmed: false, pending: false }],
    ['a running download', { download_progress: 0.4 }, { confirmed: false, pending: true }],
  ])('classifies synchronization as confirmed, pending or neither: %s', (_case, status, expected) => {
    expect(classifySyncStatus(status)).toMatchObject(expected);
  });
});

it('detects that the first download is still being processed', () => {
  const arrived = { connected: true, has_synced: false, download_status: 'SYNCING', download_progress: 1 };
  expect(isPreparingDownloadedData(arrived)).toBe(true);
  expect(isPreparingDownloadedData({ ...arrived, download_progress: 0.5 })).toBe(false);
  expect(isPreparingDownloadedData({ ...arrived, has_synced: true })).toBe(false);
});

it.each([
  ['getaddrinfo ENOTFOUND sync', 'Cannot reach the sync server. Check your internet connection.', false],
  [
    'write EACCES /data',
    'Local storage needs attention. Keep TVK open and check available disk space and access.',
    true,
  ],
  ['status 401', 'Authentication failed. Please sign in again.', true],
  ['E11000 duplicate', 'Cloud upload is retrying an already-synced change.', false],
  ['HTTP 503', 'Download interrupted. We will retry automatically.', false],
])('describes the error %j as %j', (error, text, needsAttention) => {
  expect(describeSyncError(error, t, 'download')).toBe(text);
  expect(syncErrorNeedsAttention(error)).toBe(needsAttention);
});

it.each([
  [
    'Error: STAGE_UPLOAD_FAILED (phase=put_batch status=413 code=PAYLOAD_TOO_LARGE)',
    'STAGE_UPLOAD_FAILED · put_batch · HTTP 413 · PAYLOAD_TOO_LARGE',
  ],
  ['STAGE_UPLOAD_FAILED (phase=PUT)', null],
  ['STAGE_UPLOAD_FAILED (phase=put status=650)', null],
  ['STAGE_UPLOAD_FAILED (phase=put) and more', null],
])('returns the support code of an upload error, or null if it has none: %j', (error, code) => {
  expect(formatUploadSupportCode(error)).toBe(code);
});

it.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [10_240, '10 KB'],
  [1_073_741_824, '1.0 GB'],
  [-1, '-'],
  [null, '-'],
])('formats %s bytes as %s', (bytes, text) => {
  expect(formatByteSize(bytes)).toBe(text);
});

describe('syncPanelModel', () => {
  it('measures the upload progress against the longest queue so far', () => {
    const { upload } = syncPanelModel({ ...synced, upload_queue_count: 10 }, 40, t);
    expect(upload.bar).toEqual({ value: 75, moving: false });
    expect(upload.summary).toBe('Queue: 10/40');
  });

  it.each<[RealmSyncStatus, string]>([
    [{ download_progress: 0.42 }, '42%'],
    [{ download_progress: 0.42, downloaded_ops: 42, total_ops: 100 }, '42% (42/100)'],
    [{ download_progress: 0.999 }, '99%'],
    [{ download_progress: 0.99, has_synced: true, upload_queue_count: 2 }, 'Cloud confirmation pending'],
    [{ download_error: 'HTTP 503' }, 'Retrying'],
    [{ connected: false }, 'Waiting for connection'],
    [{ upload_gate_mode: 'PAUSED' }, 'Paused'],
  ])('describes the download state %o as %j', (status, text) => {
    const downloading = { connected: true, has_synced: false, download_status: 'SYNCING', ...status };
    expect(syncPanelModel(downloading, null, t).download.summary).toBe(text);
  });
});
