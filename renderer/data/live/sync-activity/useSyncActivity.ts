import { useQuery, useSubscription } from '@apollo/client/react';
import {
  GetSyncActivityDocument,
  SyncActivityUpdatedDocument,
  type GetSyncActivityQuery,
} from '../../generated/graphql';
import { isDesktopApp } from '../../runMode';

export type SyncActivity = NonNullable<GetSyncActivityQuery['getSyncActivity']>;

/** How much of the event the desktop application has uploaded, as reported by the cloud. Null on the desktop. */
export function useSyncActivity(event_token: string): SyncActivity | null {
  const ofEvent = { variables: { event_token }, skip: isDesktopApp || !event_token };
  const { data, previousData } = useQuery(GetSyncActivityDocument, {
    ...ofEvent,
    fetchPolicy: 'network-only',
  });
  useSubscription(SyncActivityUpdatedDocument, {
    ...ofEvent,
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: ({ client, data: message }) => {
      const getSyncActivity = message.data?.syncActivityUpdated;
      if (!getSyncActivity) return;
      client.writeQuery({
        query: GetSyncActivityDocument,
        variables: { event_token },
        data: { getSyncActivity },
      });
    },
  });
  return (data ?? previousData)?.getSyncActivity ?? null;
}
