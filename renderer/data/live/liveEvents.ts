import { useSyncExternalStore } from 'react';
import type { Passing } from '../../domain/generated/records';
import { ValueStore } from '../../domain/stores/storeProtocol';

/* For views that load their passings in pages. Only the workspace subscribes to the live messages. */

type PassingsListener = (passings: readonly Passing[]) => void;
const listeners = new Set<PassingsListener>();

export function subscribeLivePassings(listener: PassingsListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function notifyLivePassings(passings: readonly Passing[]): void {
  for (const listener of listeners) listener(passings);
}

const resets = new ValueStore<{ event_token: string; race_token: string | null }[]>('Resets', []);

/** If `race_token` is null, the whole event was reset. */
export function notifyReset(event_token: string, race_token: string | null): void {
  resets.setSnapshot([...resets.getSnapshot(), { event_token, race_token }]);
}

/** Counts the resets of the race, or all resets in the event. A hidden tab uses the count to detect outdated data. */
export function useResetCount(eventToken: string, raceToken?: string | null): number {
  return useSyncExternalStore(
    resets.subscribe,
    () =>
      resets
        .getSnapshot()
        .filter(
          ({ event_token, race_token }) =>
            event_token === eventToken && (!raceToken || !race_token || race_token === raceToken),
        ).length,
  );
}
