const PAUSE_MS = 5000;
/** The maximum delay between storing a reading and showing it in the results. */
const SETTLED_MS = 4000;

/** Sends changed data to the cloud. Only one request runs at a time, and a pause follows each request. */
export class Delivery {
  /** Null once the cloud has the latest data. */
  #changedAt: number | null = performance.now();
  #pausedUntil = 0;
  #running: Promise<void> | null = null;

  constructor(
    /** May return the minimum pause before the next request, in milliseconds. */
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

  async ended(): Promise<void> {
    await this.#running;
  }
}
