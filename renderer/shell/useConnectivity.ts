import { useSyncExternalStore } from 'react';
import { getConnectivity, subscribeConnectivity, type ConnectivityState } from '../data/connectivity';

/** Whether the internet can be reached; the caller renders again after each change. */
export function useConnectivity(): ConnectivityState {
  return useSyncExternalStore(subscribeConnectivity, getConnectivity);
}
