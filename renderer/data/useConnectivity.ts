import { useSyncExternalStore } from 'react';
import { getConnectivity, subscribeConnectivity, type ConnectivityState } from './connectivity';

/** One thing that is known of the internet. The caller renders again when it changes, not after each probe. */
export function useConnectivity<K extends keyof ConnectivityState>(key: K): ConnectivityState[K] {
  return useSyncExternalStore(subscribeConnectivity, () => getConnectivity()[key]);
}
