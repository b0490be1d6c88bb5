import { skipToken, useSubscription as useGraphqlSubscription } from '@apollo/client/react';
import {
  createContext,
  useContext,
  useEffect,
  useMemo,
  useState,
  useSyncExternalStore,
  type ReactNode,
} from 'react';
import {
  EventConfigurationUpdatedDocument,
  RealmChangedDocument,
  RealmUpdatedDocument,
} from '../generated/graphql';
import { isDesktopApp } from '../runMode';
import { fanOutEventConfigurationChange } from './eventConfigurationChanges';
import { useLivePassings } from './livePassings';
import {
  DEFAULT_REALM_SYNC_STATUS,
  realmChangeStore,
  type RealmChange,
  type RealmSyncStatus,
} from './realmStore';

interface LiveState {
  /** Every field is missing until the local backend has told; always so in the web build. */
  realmSyncStatus: RealmSyncStatus;
}

const SubscriptionContext = createContext<LiveState | null>(null);

export function useSubscription(): LiveState {
  const state = useContext(SubscriptionContext);
  if (!state) throw new Error('useSubscription must be used within a SubscriptionProvider');
  return state;
}

/** The latest change to the local data; also outside the provider. */
export function useRealmChange(): RealmChange {
  return useSyncExternalStore(realmChangeStore.subscribe, realmChangeStore.getSnapshot);
}

/** Keeps the live subscriptions that concern the whole workspace. */
export function SubscriptionProvider({
  event_token,
  children,
}: {
  event_token: string;
  children: ReactNode;
}) {
  const [realmSyncStatus, setRealmSyncStatus] = useState(DEFAULT_REALM_SYNC_STATUS);

  useLivePassings(event_token);

  useGraphqlSubscription(RealmUpdatedDocument, {
    skip: !isDesktopApp,
    ignoreResults: true,
    onData: ({ data }) => {
      if (data.data?.realmUpdated) setRealmSyncStatus(data.data.realmUpdated);
    },
  });
  useGraphqlSubscription(RealmChangedDocument, {
    skip: !isDesktopApp,
    ignoreResults: true,
    onData: ({ data }) => realmChangeStore.setSnapshot(data.data?.realmChanged ?? {}),
  });

  useGraphqlSubscription(
    EventConfigurationUpdatedDocument,
    isDesktopApp && event_token
      ? {
          variables: { event_token },
          ignoreResults: true,
          onData: ({ client, data }) => {
            const change = data.data?.eventConfigurationUpdated;
            if (change) fanOutEventConfigurationChange(client, change);
          },
        }
      : skipToken,
  );

  useEffect(() => realmChangeStore.reset(), [event_token]);

  const state = useMemo(() => ({ realmSyncStatus }), [realmSyncStatus]);
  return <SubscriptionContext value={state}>{children}</SubscriptionContext>;
}
