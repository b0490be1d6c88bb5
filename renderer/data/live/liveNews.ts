import { useSyncExternalStore } from 'react';
import type { Passing } from '../../domain/generated/records';
import { ValueStore } from '../../domain/stores/storeProtocol';

/* What the workspace's one set of subscriptions hands on to views that page through the backend's passings. */

type PassingsListener = (passings: readonly Passing[]) => void;
const listeners = new Set<PassingsListener>();

/** Hears of each batch of the open event's live passings. */
export function subscribeLivePassings(listener: PassingsListener): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export function tellLivePassings(passings: readonly Passing[]): void {
  for (const listener of listeners) listener(passings);
}

const resets = new ValueStore<{ event_token: string; race_token: string | null }[]>('Resets', []);

/** Without a race the whole event was reset. */
export function tellReset(event_token: string, race_token: string | null): void {
  resets.setSnapshot([...resets.getSnapshot(), { event_token, race_token }]);
}

/** How often a race, or else any race of the event, was reset. A tab that was hidden tells by it that it knows stale data. */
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
