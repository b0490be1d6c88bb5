import { errorMessage } from '../../../domain/formats/errorMessage';
import { settings } from '../../../settings';
import { mergeRendererContext } from '../../incidents';
import type { RealmSyncStatus } from '../realmStore';
import { LatestPayloadSender } from './LatestPayloadSender';

const REPORT = `mutation ReportSyncActivity($event_token: ID!, $upload_pending: Int!, $upload_peak: Int, $status: SyncActivityStatus) {
  reportSyncActivity(event_token: $event_token, upload_pending: $upload_pending, upload_peak: $upload_peak, status: $status) {
    event_token status upload_pending upload_peak updated_at
  }
}`;

export interface SyncActivityPayload {
  event_token: string;
  upload_pending: number;
  /** The highest number of queued uploads since the queue was last empty. */
  upload_peak: number | null;
  status: 'IDLE' | 'UPLOADING' | 'ERROR';
}

export type Uploads = Pick<RealmSyncStatus, 'upload_queue_count' | 'upload_status' | 'upload_error'>;

export function nextSyncActivity(
  last: SyncActivityPayload | null,
  event_token: string,
  { upload_queue_count: pending, upload_status, upload_error }: Uploads,
): SyncActivityPayload | null {
  if (!event_token || pending == null) return null;
  const isSameBurst = last?.event_token === event_token && last.upload_pending > 0;
  const peak = Math.max(pending, isSameBurst ? (last.upload_peak ?? 0) : 0);
  const activity = upload_status === 'SYNCING' || pending > 0 ? 'UPLOADING' : 'IDLE';
  const report: SyncActivityPayload = {
    event_token,
    upload_pending: pending,
    upload_peak: peak || null,
    status: upload_error ? 'ERROR' : activity,
  };
  return JSON.stringify(report) === JSON.stringify(last) ? null : report;
}

export function createSyncActivitySender(): LatestPayloadSender<SyncActivityPayload> {
  return new LatestPayloadSender({ send: sendReport, onError: noteFailure });
}

async function sendReport(variables: SyncActivityPayload, signal: AbortSignal): Promise<void> {
  const { graphqlUrl, apiKey } = settings.cloudApi;
  if (!graphqlUrl || !apiKey) return;
  const response = await fetch(graphqlUrl, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'x-api-key': apiKey },
    body: JSON.stringify({ query: REPORT, variables }),
    signal,
  });
  if (!response.ok) throw new Error(`Sync activity report failed (${response.status})`);
  mergeRendererContext({ syncActivityReporter: { status: 'sent', lastSuccessAt: new Date().toISOString() } });
}

function noteFailure(failure: unknown): void {
  const error = errorMessage(failure);
  mergeRendererContext({
    syncActivityReporter: { status: 'error', lastErrorAt: new Date().toISOString(), error },
  });
  console.warn('Failed to report sync activity:', error);
}
