import { useSyncExternalStore } from 'react';
import { ValueStore } from '../domain/stores/storeProtocol';
import { withLaunch } from '../../settings/launch';
import { settings } from '../settings';
import { getConnectivity, subscribeConnectivity } from './connectivity';

const STAND_IN_PROBE = withLaunch(`${settings.cloudUrl}/alive`, settings.launch);
const PROBE_TIMEOUT_MS = 4000;
const PAUSE_WHILE_ONLINE_MS = 15_000;
const PAUSE_WHILE_OFFLINE_MS = 3000;

const standIn = new ValueStore('StandIn', { isReachable: true });
let watchers = 0;
let isWatching = false;

/** If a stand-in replaces the cloud, only its own responses count, because it needs no internet. */
function isCloudOnline(): boolean {
  return settings.usesStandIn ? standIn.getSnapshot().isReachable : getConnectivity().online;
}

export function useCloudOnline(): boolean {
  return useSyncExternalStore(subscribeCloudOnline, isCloudOnline);
}

function subscribeCloudOnline(listener: () => void): () => void {
  if (!settings.usesStandIn) return subscribeConnectivity(listener);
  const unsubscribe = standIn.subscribe(listener);
  watchers += 1;
  // The flag allows one loop at a time, however many components subscribe.
  if (!isWatching) void watchStandIn();
  return () => {
    watchers -= 1;
    unsubscribe();
  };
}

async function watchStandIn(): Promise<void> {
  isWatching = true;
  // The count is checked again only after the pause. A component that subscribes during the pause
  // therefore keeps the running loop alive instead of starting another.
  while (watchers > 0) {
    const signal = AbortSignal.timeout(PROBE_TIMEOUT_MS);
    const response = await fetch(STAND_IN_PROBE, { cache: 'no-store', signal }).catch(() => null);
    // An HTTP error counts as unreachable, just like a timeout or a refused connection.
    const isReachable = response?.ok === true;
    standIn.setSnapshot({ isReachable });
    await new Promise((done) =>
      setTimeout(done, isReachable ? PAUSE_WHILE_ONLINE_MS : PAUSE_WHILE_OFFLINE_MS),
    );
  }
  isWatching = false;
}
