import { useSyncExternalStore } from 'react';
import { settings } from '../settings';
import { getConnectivity, subscribeConnectivity } from './connectivity';

const PROBE_LIMIT_MS = 4000;
const PAUSE_WHILE_THERE_MS = 15_000;
const PAUSE_WHILE_AWAY_MS = 3000;

const listeners = new Set<() => void>();
let standInAnswers = true;
let isWatching = false;

/**
 * "Online" for whatever needs only the cloud. The stand-in runs on this computer, so it needs no internet: it counts
 * while it answers.
 */
function isCloudOnline(): boolean {
  return settings.usesStandIn ? standInAnswers : getConnectivity().online;
}

export function useCloudOnline(): boolean {
  return useSyncExternalStore(subscribeCloudOnline, isCloudOnline);
}

function subscribeCloudOnline(listener: () => void): () => void {
  if (!settings.usesStandIn) return subscribeConnectivity(listener);
  listeners.add(listener);
  if (!isWatching) void watchStandIn();
  return () => listeners.delete(listener);
}

async function watchStandIn(): Promise<void> {
  isWatching = true;
  while (listeners.size > 0) {
    const signal = AbortSignal.timeout(PROBE_LIMIT_MS);
    const answer = await fetch(`${settings.cloudUrl}/alive`, { cache: 'no-store', signal }).catch(() => null);
    standInAnswers = answer?.ok === true;
    for (const listener of listeners) listener();
    await new Promise((done) =>
      setTimeout(done, standInAnswers ? PAUSE_WHILE_THERE_MS : PAUSE_WHILE_AWAY_MS),
    );
  }
  isWatching = false;
}
