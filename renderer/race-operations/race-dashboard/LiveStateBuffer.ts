/*
 * Merges incoming live states into one pending state and passes it to `show` from a single timer,
 * so a burst of messages leads to few renders.
 */
import { RACE_VIEW_BUFFER_MS } from '../../domain/stores/passingEvents';
import { pickNewerRaceSnapshot, type RaceDashboardState } from './raceDashboardModel';

/** Shows the first live state immediately, then the newest state at most twice a second. */
export class LiveStateBuffer {
  #latestState: RaceDashboardState | null = null;
  #pending: RaceDashboardState | null = null;
  #shownAt = 0;
  #timer: ReturnType<typeof setTimeout> | undefined;

  constructor(readonly show: (state: RaceDashboardState | null) => void) {}

  add(state: RaceDashboardState | null): void {
    if (!state) return;
    this.#pending = pickNewerRaceSnapshot(this.#pending, state);
    // With a 500 ms buffer, a state that arrives 120 ms after the last display waits 380 ms.
    // Further states join the timer that is already running.
    const waitMs = this.#latestState ? this.#shownAt + RACE_VIEW_BUFFER_MS - performance.now() : 0;
    if (waitMs <= 0) this.#showPending();
    else this.#timer ??= setTimeout(() => this.#showPending(), waitMs);
  }

  clear(): void {
    this.stop();
    // Without a latest state, the next one is shown immediately, even if its version is lower.
    this.#latestState = null;
    this.show(null);
  }

  stop(): void {
    clearTimeout(this.#timer);
    this.#timer = undefined;
    this.#pending = null;
  }

  #showPending(): void {
    this.#latestState = pickNewerRaceSnapshot(this.#latestState, this.#pending);
    this.#shownAt = performance.now();
    this.stop();
    this.show(this.#latestState);
  }
}
