type Listener = () => void;

/**
 * Each change replaces the snapshot and notifies the listeners, so components can detect changes by identity. Version
 * counters in the snapshot show which part has changed.
 */
export class ObservableStore<Snapshot extends object> {
  readonly #listeners = new Set<Listener>();
  #snapshot: Snapshot;

  constructor(
    readonly storeName: string,
    initialSnapshot: Snapshot,
  ) {
    this.#snapshot = initialSnapshot;
  }

  readonly subscribe = (listener: Listener): (() => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };

  readonly getSnapshot = (): Snapshot => this.#snapshot;

  protected get listenerCount(): number {
    return this.#listeners.size;
  }

  protected write(changes: Partial<Snapshot>): void {
    this.replace({ ...this.#snapshot, ...changes });
  }

  protected replace(snapshot: Snapshot): void {
    this.#snapshot = snapshot;
    this.emit();
  }

  /** Returns whether all listeners succeeded. A listener that fails does not stop the others. */
  protected emit(): boolean {
    let succeeded = true;
    for (const listener of this.#listeners) {
      try {
        listener();
      } catch (error) {
        succeeded = false;
        console.error(`[${this.storeName}] listener error`, error);
      }
    }
    return succeeded;
  }
}

/** A store without its own logic. Its owner sets the snapshot. */
export class ValueStore<Snapshot extends object> extends ObservableStore<Snapshot> {
  readonly setSnapshot = (snapshot: Snapshot): void => this.replace(snapshot);
}
