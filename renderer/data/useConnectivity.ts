import { useSyncExternalStore } from 'react';
import { getConnectivity, subscribeConnectivity, type ConnectivityState } from './connectivity';

/** The caller only renders again when this field changes, not after each probe. */
export function useConnectivity<K extends keyof ConnectivityState>(key: K): ConnectivityState[K] {
  return useSyncExternalStore(subscribeConnectivity, () => getConnectivity()[key]);
}
