import { useSyncExternalStore } from 'react';
import { useIsDockDragging } from './dockInteraction';
import type { ObservableStore } from './storeProtocol';
import { useDeferredSnapshot } from './useDeferredSnapshot';

/** The value stays the same while a dock is dragged. */
export function useStoreSnapshot<Snapshot extends object>(store: ObservableStore<Snapshot>): Snapshot {
  const snapshot = useSyncExternalStore(store.subscribe, store.getSnapshot);
  return useDeferredSnapshot(snapshot, 0, { pause: useIsDockDragging() });
}
