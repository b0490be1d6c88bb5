type Listener = () => void;

/**
 * What every client store is: one snapshot record, never changed in place, and listeners that hear of each new
 * one. Readers tell "changed" by identity, and each slice's version counter tells which part it was.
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

  /** Replaces fields of the snapshot, then tells every listener. */
  protected write(changes: Partial<Snapshot>): void {
    this.replace({ ...this.#snapshot, ...changes });
  }

  /** Takes another snapshot, then tells every listener. */
  protected replace(snapshot: Snapshot): void {
    this.#snapshot = snapshot;
    this.emit();
  }

  /** Returns whether every listener ran without failure; one that fails does not stop the others. */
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

/** A store without rules of its own: whoever holds it sets its snapshot. */
export class ValueStore<Snapshot extends object> extends ObservableStore<Snapshot> {
  readonly setSnapshot = (snapshot: Snapshot): void => this.replace(snapshot);
}
