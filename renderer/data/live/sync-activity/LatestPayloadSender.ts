interface SenderOptions<Payload> {
  send(payload: Payload, signal: AbortSignal): Promise<unknown>;
  onError?(error: unknown): void;
  /** Minimum time between the starts of two requests. */
  minIntervalMs?: number;
  timeoutMs?: number;
  maxBackoffMs?: number;
}

/** Sends only the latest state, one request at a time, and waits longer after failures. */
export class LatestPayloadSender<Payload extends object> {
  readonly #options: Required<SenderOptions<Payload>>;
  #payload: Payload | null = null;
  #inFlight: AbortController | null = null;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** Monotonic time, so that changes to the computer's clock have no effect. */
  #lastStart = -Infinity;
  #backoff = 0;
  #isOnline = true;
  #isDisposed = false;

  constructor(options: SenderOptions<Payload>) {
    const { minIntervalMs = 5000, timeoutMs = 10_000, maxBackoffMs = 30_000, onError = () => {} } = options;
    this.#options = {
      send: options.send,
      onError,
      minIntervalMs: Math.max(0, minIntervalMs),
      timeoutMs: Math.max(1000, timeoutMs),
      maxBackoffMs: Math.max(minIntervalMs, maxBackoffMs),
    };
  }

  update(payload: Payload): void {
    this.#payload = payload;
    this.#schedule();
  }

  setOnline(isOnline: boolean): void {
    if (isOnline === this.#isOnline) return;
    this.#isOnline = isOnline;
    this.#backoff = 0;
    this.#clearTimer();
    this.#schedule();
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#clearTimer();
    this.#inFlight?.abort();
  }

  #clearTimer(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
  }

  #schedule(): void {
    if (this.#isDisposed || !this.#isOnline || this.#inFlight || !this.#payload) return;
    const pause = this.#options.minIntervalMs - (performance.now() - this.#lastStart);
    this.#timer ??= setTimeout(() => void this.#flush(), Math.max(0, pause, this.#backoff));
  }

  async #flush(): Promise<void> {
    const { send, onError, minIntervalMs, timeoutMs, maxBackoffMs } = this.#options;
    const payload = this.#payload!;
    const controller = new AbortController();
    const timeout = setTimeout(() => controller.abort(), timeoutMs);
    this.#timer = undefined;
    this.#payload = null;
    this.#inFlight = controller;
    this.#lastStart = performance.now();
    try {
      await send(payload, controller.signal);
      this.#backoff = 0;
    } catch (error) {
      if (this.#isDisposed) return;
      this.#payload ??= payload;
      this.#backoff = this.#backoff
        ? Math.min(this.#backoff * 2, maxBackoffMs)
        : Math.max(1000, minIntervalMs);
      onError(error);
    } finally {
      clearTimeout(timeout);
      this.#inFlight = null;
      this.#schedule();
    }
  }
}
