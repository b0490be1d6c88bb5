import { createContext, useContext, useSyncExternalStore, type ReactNode } from 'react';
import { ObservableStore } from './storeProtocol';

type DockInteraction = { isDragging: boolean; activeDockIds: readonly string[] };

/** While a dock is dragged, screens keep their current data, so that dragging stays smooth. */
class DockInteractionStore extends ObservableStore<DockInteraction> {
  constructor() {
    super('DockInteractionStore', { isDragging: false, activeDockIds: [] });
  }

  setDragging(dockId: string, isDragging: boolean): void {
    const { activeDockIds } = this.getSnapshot();
    if (activeDockIds.includes(dockId) === isDragging) return;

    const ids = isDragging ? [...activeDockIds, dockId] : activeDockIds.filter((id) => id !== dockId);
    this.write({ isDragging: ids.length > 0, activeDockIds: ids });
  }
}

const store = new DockInteractionStore();

/** Docks call this when a drag starts or ends. A dock that is removed also ends its drag with this function. */
export function setDockDragging(dockId: string | null | undefined, isDragging: boolean): void {
  const id = typeof dockId === 'string' ? dockId.trim() : '';
  if (id) store.setDragging(id, isDragging === true);
}

export function useDockInteraction(): DockInteraction {
  return useSyncExternalStore(store.subscribe, store.getSnapshot);
}

const DockDraggingContext = createContext(false);

/** Components inside this provider ignore changes of client stores while a dock is dragged. */
export function DockInteractionProvider({ children }: { children: ReactNode }) {
  const { isDragging } = useDockInteraction();
  return <DockDraggingContext.Provider value={isDragging}>{children}</DockDraggingContext.Provider>;
}

export function useIsDockDragging(): boolean {
  return useContext(DockDraggingContext);
}
