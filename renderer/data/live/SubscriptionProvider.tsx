import { skipToken, useSubscription as useGraphqlSubscription } from '@apollo/client/react';
import { createContext, useContext, useMemo, useSyncExternalStore, type ReactNode } from 'react';
import type { Passing } from '../../domain/generated/records';
import { EventConfigurationUpdatedDocument } from '../generated/graphql';
import { useLivePassings } from './livePassings';
import { LOCAL_MESSAGES } from './localMessages';
import { followConfigurationChange } from './notifications/staleQueries';
import { realmChangeStore, type RealmChange } from './realmStore';
import { notifySimulatedPassings } from './simulatedPassings';
import { useSyncActivity, type SyncActivity } from './sync-activity/useSyncActivity';
import { useCatchUp } from './useCatchUp';
import { useLocalReaders, type LocalDeviceUpdate } from './useLocalReaders';
import { useSyncStatus, type SyncState } from './useSyncStatus';

interface LiveState extends SyncState {
  localDeviceUpdated: LocalDeviceUpdate | null;
  /** How much of the event the desktop application has uploaded. Set only in the web build. */
  syncActivityStatus: SyncActivity | null;
}

const SubscriptionContext = createContext<LiveState | null>(null);

export function useSubscription(): LiveState {
  const state = useContext(SubscriptionContext);
  if (!state) throw new Error('useSubscription must be used within a SubscriptionProvider');
  return state;
}

/** Also works outside the provider. */
export function useRealmChange(): RealmChange {
  return useSyncExternalStore(realmChangeStore.subscribe, realmChangeStore.getSnapshot);
}

export function SubscriptionProvider({
  event_token,
  onPassings,
  children,
}: {
  event_token: string;
  /** Called before the stores are updated. */
  onPassings?: (passings: readonly Passing[]) => void;
  children: ReactNode;
}) {
  useLivePassings({
    event_token,
    name: 'Main',
    onBatch: (passings) => {
      onPassings?.(passings);
      notifySimulatedPassings(passings);
    },
  });
  useConfigurationChanges(event_token);
  useCatchUp(event_token);

  const { realmSyncStatus, initialSyncCompletion } = useSyncStatus(event_token);
  const localDeviceUpdated = useLocalReaders();
  const syncActivityStatus = useSyncActivity(event_token);
  const state = useMemo(
    () => ({ realmSyncStatus, initialSyncCompletion, localDeviceUpdated, syncActivityStatus }),
    [realmSyncStatus, initialSyncCompletion, localDeviceUpdated, syncActivityStatus],
  );
  return <SubscriptionContext value={state}>{children}</SubscriptionContext>;
}

function useConfigurationChanges(event_token: string): void {
  useGraphqlSubscription(
    EventConfigurationUpdatedDocument,
    event_token
      ? {
          ...LOCAL_MESSAGES,
          variables: { event_token },
          onData: ({ client, data }) => {
            const change = data.data?.eventConfigurationUpdated;
            if (change) followConfigurationChange(client, event_token, change);
          },
        }
      : skipToken,
  );
}
