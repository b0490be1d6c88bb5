/*
 * Loads the event's device list into the reducer and keeps it current. Each request has a number,
 * and only the answer to the newest one is applied. Reloads through the returned function, by
 * query name or after a cloud change to the events all use the same replaced `refetch`, while
 * reader messages are dispatched directly.
 */
import { useApolloClient, useSubscription } from '@apollo/client/react';
import { useCallback, useEffect, useRef, type Dispatch } from 'react';
import {
  GetEventDevicesListDocument,
  LocalDeviceUpdatedDocument,
  type GetEventDevicesListQuery,
} from '../../data/generated/graphql';
import { LOCAL_MESSAGES } from '../../data/live/localMessages';
import { realmChangeStore } from '../../data/live/realmStore';
import type { DevicesAction } from './devicesState';

/**
 * Loads the event's devices and updates them when readers send messages. Returns a function that reloads the list and
 * never rejects.
 */
export function useDeviceList(
  event_token: string,
  dispatch: Dispatch<DevicesAction>,
): () => Promise<unknown> {
  const client = useApolloClient();
  const list = useRef<{ refetch(): Promise<unknown> }>(null);

  useEffect(() => {
    const options = {
      query: GetEventDevicesListDocument,
      variables: { event_token },
      fetchPolicy: 'no-cache',
    } as const;
    // The first read has number 0 and reloads start at 1, so a late first answer is dropped after
    // any reload.
    let newestRead = 0;
    const applyResponse = (read: number, data: Partial<GetEventDevicesListQuery> | undefined) => {
      if (read !== newestRead) return;
      // Data without a list counts as an empty list, but no data at all is a failure.
      const devices = data && (data.getEventDevicesList ?? []);
      dispatch(devices ? { type: 'SET_DEVICES_INFO', devices } : { type: 'READ_FAILED' });
    };

    // The query stays active, so that it can be refetched by name. Its own `refetch` could apply an outdated response.
    const query = client.watchQuery(options);
    const reload = async () => {
      const read = ++newestRead;
      // Must come before the request, so that messages are collected for its whole duration.
      dispatch({ type: 'RESET_REFRESH_TELEMETRY' });
      const answer = await client.query(options).catch(() => ({ data: undefined }));
      applyResponse(read, answer.data);
      return answer;
    };
    const refetch = () => {
      const answer = reload();
      return Object.assign(answer, { retain: () => answer });
    };
    // Replaces the method on the active query itself, so refetches by name also use the numbered
    // reload.
    list.current = Object.assign(query, { refetch });
    const firstRead = query.subscribe(({ loading, data }) => {
      if (!loading) applyResponse(0, data as GetEventDevicesListQuery | undefined);
    });
    return () => {
      list.current = null;
      firstRead.unsubscribe();
    };
  }, [client, event_token, dispatch]);

  // Looks up the query when called, so the function stays the same when the event changes.
  const read = useCallback(async () => list.current?.refetch(), []);

  useSubscription(LocalDeviceUpdatedDocument, {
    ...LOCAL_MESSAGES,
    onData: ({ data }) => {
      const telemetry = data.data?.localDeviceUpdated;
      if (!telemetry?.device_token || telemetry.event_token !== event_token) return;
      dispatch({ type: 'UPSERT_DEVICE_INFO', device_token: telemetry.device_token.trim(), telemetry });
    },
  });

  useEffect(
    () =>
      realmChangeStore.subscribe(() => {
        const { collection, source } = realmChangeStore.getSnapshot();
        if (collection === 'Events' && source === 'cloud') void read();
      }),
    [read],
  );
  return read;
}
