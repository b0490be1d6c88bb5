import { perfNow } from './rendererPerformance';

export type RefetchTiming = {
  /** Time from the first event to the refetch. */
  debounceMs: number;
  /** Minimum time between the starts of two refetches while events keep arriving. */
  minIntervalMs: number;
  /** Time from the last event to a final refetch. 0 means that there is no final refetch. */
  settleMs: number;
  /** If false, a burst of events causes only one refetch, after the burst. */
  refreshDuringActivity: boolean;
  /** If a burst lasts longer than this, the view is refetched before the burst ends. */
  maxWaitMs?: number;
};

type View = { isActive: boolean; onRefetch?: () => unknown };
type Timer = ReturnType<typeof setTimeout>;

export class RefetchScheduler {
  #hasNewEvents = false;
  #isInFlight = false;
  #isStopped = false;
  #lastStart = -Infinity;
  #debounceTimer: Timer | undefined;
  #settleTimer: Timer | undefined;
  #maxWaitTimer: Timer | undefined;

  constructor(
    readonly timing: RefetchTiming,
    readonly getView: () => View,
  ) {}

  noteEvent(): void {
    const { debounceMs, settleMs, refreshDuringActivity } = this.timing;
    this.#hasNewEvents = true;
    if (refreshDuringActivity) this.#refetchAfter(debounceMs, false);
    else if (settleMs <= 0) this.#refetchAfter(debounceMs, true);
    this.#refetchOnceSettled();
    this.#refetchAfterMaxWait();
  }

  /** Refetches at once if events were missed. */
  resume(): void {
    if (this.#hasNewEvents && this.#debounceTimer === undefined) this.#start();
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#debounceTimer);
    clearTimeout(this.#settleTimer);
    clearTimeout(this.#maxWaitTimer);
  }

  /** Has no effect if the timer is already running. */
  #refetchAfter(delayMs: number, isForced: boolean): void {
    if (this.#isStopped || this.#debounceTimer !== undefined) return;
    this.#debounceTimer = setTimeout(
      () => {
        this.#debounceTimer = undefined;
        this.#refetch(isForced);
      },
      Math.max(0, delayMs),
    );
  }

  #refetchOnceSettled(): void {
    if (this.#isStopped || this.timing.settleMs <= 0) return;
    clearTimeout(this.#settleTimer);
    this.#settleTimer = setTimeout(() => this.#refetch(true), this.timing.settleMs);
  }

  #refetchAfterMaxWait(): void {
    const { maxWaitMs } = this.timing;
    if (this.#isStopped || !maxWaitMs || this.#maxWaitTimer !== undefined) return;
    this.#maxWaitTimer = setTimeout(() => {
      this.#maxWaitTimer = undefined;
      this.#refetch(false);
    }, maxWaitMs);
  }

  #refetch(isForced: boolean): void {
    const { debounceMs, minIntervalMs, settleMs, refreshDuringActivity } = this.timing;
    if (!this.getView().isActive || (!isForced && !this.#hasNewEvents)) return;

    if (this.#isInFlight) {
      if (!refreshDuringActivity && settleMs > 0) return this.#refetchOnceSettled();
      return this.#refetchAfter(isForced ? debounceMs : Math.max(debounceMs, minIntervalMs), isForced);
    }
    const remainingMs = this.#lastStart + minIntervalMs - perfNow();
    if (!isForced && remainingMs > 0) return this.#refetchAfter(remainingMs, false);
    this.#start();
  }

  #start(): void {
    const { onRefetch } = this.getView();
    if (!onRefetch) return;

    this.#hasNewEvents = false;
    this.#lastStart = perfNow();
    clearTimeout(this.#maxWaitTimer);
    this.#maxWaitTimer = undefined;
    const result = onRefetch();
    if (!(result instanceof Promise)) return;

    this.#isInFlight = true;
    result.then(
      () => this.#finish(),
      () => this.#finish(),
    );
  }

  #finish(): void {
    const { debounceMs, minIntervalMs, refreshDuringActivity } = this.timing;
    this.#isInFlight = false;
    if (!this.#hasNewEvents) return;
    if (refreshDuringActivity) this.#refetchAfter(Math.max(debounceMs, minIntervalMs), false);
    else this.#refetchOnceSettled();
  }
}
