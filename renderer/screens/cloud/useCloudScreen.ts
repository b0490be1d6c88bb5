/*
 * Combines the list of screens, the snapshot, its decoding and the registration lookup into one
 * object for the page. The list entry allows a stored code to be tried, the accepted code brings a
 * raw payload, and the decoded payload supplies the record with its view.
 */
import { listOf } from '../screenEntry';
import { useCloudScreenList } from './useCloudScreenList';
import { useCloudSnapshot } from './useCloudSnapshot';
import { useRegistrationLookup } from './useRegistrationLookup';
import { useScreensSnapshotPayload } from './useScreensSnapshotPayload';

export function useCloudScreen(eventToken: string, screenToken: string) {
  const list = useCloudScreenList(eventToken, screenToken);
  const snapshot = useCloudSnapshot(eventToken, screenToken, list.screen);
  const isBibCheck = list.screen?.screen_type === 'bib-check';
  const decoded = useScreensSnapshotPayload(isBibCheck ? null : snapshot.rawPayload);
  const { payload } = decoded;
  const record = listOf(payload?.screens).find(({ screen_token }) => screen_token === screenToken);

  // The record from the snapshot replaces the list entry once it is decoded. A connection counts
  // as lost only after unlocking; before that, the lock form reports the failure.
  return {
    listed: list.screen,
    screen: record ?? list.screen,
    view: record?.view_key ? payload?.views?.[record.view_key] : undefined,
    event: payload?.event,
    isBibCheck,
    lookupRegistration: useRegistrationLookup(eventToken, screenToken, snapshot.code),
    isLookingUp: list.isPending,
    isPending: list.isPending || decoded.isDecoding,
    hasFailed: list.hasFailed || snapshot.hasFailed || decoded.hasFailed === true,
    isDisconnected: snapshot.code !== null && (snapshot.hasFailed || snapshot.staleSince !== null),
    staleSince: snapshot.staleSince,
    lock: {
      isLocked: snapshot.code === null,
      error: snapshot.lockError,
      submit: (code: string) => void snapshot.submit(code),
      clearError: snapshot.clearLockError,
    },
    // Repeats both requests, but the snapshot request is skipped while the page is locked.
    retry() {
      list.reload();
      snapshot.reload();
    },
  };
}
