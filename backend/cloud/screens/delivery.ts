const PAUSE_MS = 5000;
/** The results may show a reading so much later than it was stored. */
const SETTLED_MS = 4000;

/** Something that the cloud gets after each change: one at a time, with a pause after each. */
export class Delivery {
  /** Null while the cloud has it as it was stored. */
  #changedAt: number | null = performance.now();
  #restsUntil = 0;
  #running: Promise<void> | null = null;

  constructor(
    /** May answer how long to pause at least. */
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
    if (changedAt === null || this.#running || now < this.#restsUntil) return;
    this.#restsUntil = now + PAUSE_MS;
    this.#running = this.send()
      .then((pauseMs) => {
        this.#restsUntil = now + Math.max(PAUSE_MS, pauseMs ?? 0);
        if (this.#changedAt === changedAt && now - changedAt > SETTLED_MS) this.#changedAt = null;
      })
      .catch(this.onFailure)
      .finally(() => (this.#running = null));
  }

  /** Resolves when nothing is on its way any more. */
  async ended(): Promise<void> {
    await this.#running;
  }
}
