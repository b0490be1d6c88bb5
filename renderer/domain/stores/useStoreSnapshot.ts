import { useSyncExternalStore } from 'react';
import { useIsDockDragging } from './dockInteraction';
import type { ObservableStore } from './storeProtocol';
import { useDeferredSnapshot } from './useDeferredSnapshot';

const subscribeToNothing = () => () => undefined;

/** How every reader reads a client store: it holds still while a dock is dragged. */
export function useStoreSnapshot<Snapshot extends object>(
  store: ObservableStore<Snapshot> | null,
  initialSnapshot: Snapshot,
): Snapshot {
  const snapshot = useSyncExternalStore(
    store?.subscribe ?? subscribeToNothing,
    store?.getSnapshot ?? (() => initialSnapshot),
  );
  return useDeferredSnapshot(snapshot, 0, { pause: useIsDockDragging() });
}
