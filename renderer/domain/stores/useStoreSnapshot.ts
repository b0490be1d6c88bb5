import { useSyncExternalStore } from 'react';
import { useIsDockDragging } from './dockInteraction';
import type { ObservableStore } from './storeProtocol';
import { useDeferredSnapshot } from './useDeferredSnapshot';

/** How every reader reads a client store: it holds still while a dock is dragged. */
export function useStoreSnapshot<Snapshot extends object>(store: ObservableStore<Snapshot>): Snapshot {
  const snapshot = useSyncExternalStore(store.subscribe, store.getSnapshot);
  return useDeferredSnapshot(snapshot, 0, { pause: useIsDockDragging() });
}
