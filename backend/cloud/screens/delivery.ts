const PAUSE_MS = 5000;
/** A reading may appear in the results up to this long after it was stored. */
const SETTLED_MS = 4000;

/** Sends data to the cloud when it has changed. Sends one request at a time, with a pause after each. */
export class Delivery {
  /** When the last change was made; null once the cloud has the final state. */
  #changedAt: number | null = performance.now();
  #pausedUntil = 0;
  #running: Promise<void> | null = null;

  constructor(
    /** May return a minimum pause in milliseconds. */
    private readonly send: () => Promise<number | void>,
    private readonly onFailure: (error: unknown) => void,
  ) {}

  get isRunning(): boolean {
    return this.#running !== null;
  }

  noteChange(): void {
    this.#changedAt = performance.now();
  }

  sendIfDue(): void {
    const now = performance.now();
    const changedAt = this.#changedAt;
    if (changedAt === null || this.#running || now < this.#pausedUntil) return;
    this.#pausedUntil = now + PAUSE_MS;
    this.#running = this.send()
      .then((pauseMs) => {
        this.#pausedUntil = now + Math.max(PAUSE_MS, pauseMs ?? 0);
        if (this.#changedAt === changedAt && now - changedAt > SETTLED_MS) this.#changedAt = null;
      })
      .catch(this.onFailure)
      .finally(() => (this.#running = null));
  }

  /** Resolves when nothing is being sent any more. */
  async ended(): Promise<void> {
    await this.#running;
  }
}
