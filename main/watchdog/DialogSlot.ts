export interface DialogLease {
  /** Aborted when the dialog must close. */
  signal: AbortSignal;
  isActive(): boolean;
  release(): void;
}

interface SlotEntry {
  recoverable: boolean;
  controller: AbortController;
  released: Promise<void>;
}

/** Allows only one dialog about the page's health at a time. */
export class DialogSlot {
  private generation = 0;
  private current: SlotEntry | null = null;

  get busy(): boolean {
    return this.current !== null;
  }

  /** Closes the dialog if it only says that the page is not responding. */
  recover(): void {
    if (this.current?.recoverable) this.current.controller.abort();
  }

  /** Also rejects the dialogs that wait for the slot. */
  invalidate(): void {
    this.generation++;
    this.current?.controller.abort();
  }

  /** Returns null if another dialog keeps the slot. A permanent failure replaces a recoverable one. */
  async acquire(recoverable: boolean, generation = this.generation): Promise<DialogLease | null> {
    if (generation !== this.generation) return null;
    const { current } = this;
    if (!current) return this.take(recoverable);

    const keepsSlot = !current.recoverable && !current.controller.signal.aborted;
    if (recoverable || keepsSlot) return null;
    current.controller.abort();
    await current.released;
    return this.acquire(false, generation);
  }

  private take(recoverable: boolean): DialogLease {
    const controller = new AbortController();
    let markReleased = () => {};
    const released = new Promise<void>((resolve) => (markReleased = resolve));
    const entry: SlotEntry = { recoverable, controller, released };
    this.current = entry;
    return {
      signal: controller.signal,
      isActive: () => this.current === entry && !controller.signal.aborted,
      release: () => {
        if (this.current === entry) this.current = null;
        markReleased();
      },
    };
  }
}
