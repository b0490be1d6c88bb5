export interface DialogLease {
  /** Aborting it closes the dialog. */
  signal: AbortSignal;
  isActive(): boolean;
  release(): void;
}

interface SlotEntry {
  recoverable: boolean;
  controller: AbortController;
  released: Promise<void>;
}

/** Lets at most one dialog about the page's health be on screen. */
export class DialogSlot {
  private generation = 0;
  private current: SlotEntry | null = null;

  get busy(): boolean {
    return this.current !== null;
  }

  /** Closes the dialog if it only told that the page does not respond. */
  recover(): void {
    if (this.current?.recoverable) this.current.controller.abort();
  }

  /** Closes the dialog, whatever it tells, and refuses those still waiting for the slot. */
  invalidate(): void {
    this.generation++;
    this.current?.controller.abort();
  }

  /** Null when another dialog keeps the slot. A lasting failure displaces a recoverable one. */
  async acquire(recoverable: boolean, generation = this.generation): Promise<DialogLease | null> {
    if (generation !== this.generation) return null;
    const { current } = this;
    if (!current) return this.take(recoverable);

    const holdsTheSlot = !current.recoverable && !current.controller.signal.aborted;
    if (recoverable || holdsTheSlot) return null;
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
