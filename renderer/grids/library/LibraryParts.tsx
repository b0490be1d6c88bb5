import { useSyncExternalStore, type ReactNode, type ReactPortal } from 'react';
import { createPortal } from 'react-dom';
import { ObservableStore } from '../../domain/stores/storeProtocol';

/** Renders React content into elements that the grid library creates: cells, headers, group headers and editors. */
export class PartStore extends ObservableStore<readonly ReactPortal[]> {
  private readonly parts = new Map<HTMLElement, ReactPortal>();
  private nextKey = 0;
  private changed = false;

  constructor() {
    super('PartStore', []);
  }

  readonly show = (element: HTMLElement, content: ReactNode) => {
    const key = this.parts.get(element)?.key ?? String(this.nextKey++);
    this.parts.set(element, createPortal(content, element, key));
    this.announce();
  };

  readonly has = (element: HTMLElement) => this.parts.has(element);

  readonly remove = (element: HTMLElement) => {
    if (this.parts.delete(element)) this.announce();
  };

  /** Publishes all changes of the current task together, before the browser paints the page. */
  private announce() {
    if (this.changed) return;
    this.changed = true;
    queueMicrotask(() => {
      this.changed = false;
      this.replace([...this.parts.values()]);
    });
  }
}

export function LibraryParts({ store }: { store: PartStore }) {
  return useSyncExternalStore(store.subscribe, store.getSnapshot);
}
