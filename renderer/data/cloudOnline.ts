import { useSyncExternalStore } from 'react';
import { ValueStore } from '../domain/stores/storeProtocol';
import { ofLaunch } from '../../settings/launch';
import { settings } from '../settings';
import { getConnectivity, subscribeConnectivity } from './connectivity';

const STAND_IN_PROBE = ofLaunch(`${settings.cloudUrl}/alive`, settings.launch);
const PROBE_LIMIT_MS = 4000;
const PAUSE_WHILE_THERE_MS = 15_000;
const PAUSE_WHILE_AWAY_MS = 3000;

const standIn = new ValueStore('StandIn', { answers: true });
let watchers = 0;
let isWatching = false;

/**
 * Whether the cloud is reachable. The stand-in runs on this computer and needs no internet, so only its own responses
 * count.
 */
function isCloudOnline(): boolean {
  return settings.usesStandIn ? standIn.getSnapshot().answers : getConnectivity().online;
}

export function useCloudOnline(): boolean {
  return useSyncExternalStore(subscribeCloudOnline, isCloudOnline);
}

function subscribeCloudOnline(listener: () => void): () => void {
  if (!settings.usesStandIn) return subscribeConnectivity(listener);
  const unsubscribe = standIn.subscribe(listener);
  watchers += 1;
  if (!isWatching) void watchStandIn();
  return () => {
    watchers -= 1;
    unsubscribe();
  };
}

async function watchStandIn(): Promise<void> {
  isWatching = true;
  while (watchers > 0) {
    const signal = AbortSignal.timeout(PROBE_LIMIT_MS);
    const answer = await fetch(STAND_IN_PROBE, { cache: 'no-store', signal }).catch(() => null);
    const answers = answer?.ok === true;
    standIn.setSnapshot({ answers });
    await new Promise((done) => setTimeout(done, answers ? PAUSE_WHILE_THERE_MS : PAUSE_WHILE_AWAY_MS));
  }
  isWatching = false;
}
