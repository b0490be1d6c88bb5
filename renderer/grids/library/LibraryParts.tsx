import { useSyncExternalStore, type ReactNode, type ReactPortal } from 'react';
import { createPortal } from 'react-dom';

/** The React content of the elements that the library makes: drawn cells, headers, group heads, editors. */
export class PartStore {
  private readonly parts = new Map<HTMLElement, ReactPortal>();
  private readonly listeners = new Set<() => void>();
  private snapshot: readonly ReactPortal[] = [];
  private nextKey = 0;
  private changed = false;

  readonly show = (element: HTMLElement, content: ReactNode) => {
    const key = this.parts.get(element)?.key ?? String(this.nextKey++);
    this.parts.set(element, createPortal(content, element, key));
    this.announce();
  };

  readonly has = (element: HTMLElement) => this.parts.has(element);

  readonly remove = (element: HTMLElement) => {
    if (this.parts.delete(element)) this.announce();
  };

  readonly subscribe = (listener: () => void) => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  readonly current = () => this.snapshot;

  /** Once for all parts that the library makes in a row, and still before the page is painted. */
  private announce() {
    if (this.changed) return;
    this.changed = true;
    queueMicrotask(() => {
      this.changed = false;
      this.snapshot = [...this.parts.values()];
      for (const listener of this.listeners) listener();
    });
  }
}

export function LibraryParts({ store }: { store: PartStore }) {
  return useSyncExternalStore(store.subscribe, store.current);
}
