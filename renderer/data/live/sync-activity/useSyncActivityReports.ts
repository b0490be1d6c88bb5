import { useEffect, useRef } from 'react';
import { useCloudOnline } from '../../cloudOnline';
import {
  createSyncActivitySender,
  nextSyncActivity,
  type SyncActivityPayload,
  type Uploads,
} from './syncActivityReports';

/** Does nothing in the web build, which has no uploads. */
export function useSyncActivityReports(event_token: string, uploads: Uploads): void {
  const { upload_queue_count, upload_status, upload_error } = uploads;
  const online = useCloudOnline();
  const sender = useRef<ReturnType<typeof createSyncActivitySender>>(null);
  const last = useRef<SyncActivityPayload>(null);

  useEffect(() => {
    const created = createSyncActivitySender();
    sender.current = created;
    last.current = null;
    return () => created.dispose();
  }, []);

  useEffect(() => sender.current?.setOnline(online), [online]);

  useEffect(() => {
    const report = nextSyncActivity(last.current, event_token, {
      upload_queue_count,
      upload_status,
      upload_error,
    });
    if (!report) return;
    last.current = report;
    sender.current?.update(report);
  }, [event_token, upload_queue_count, upload_status, upload_error]);
}
