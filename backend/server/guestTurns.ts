import { setTimeout as rest } from 'node:timers/promises';
import { letReadingsIn } from '../turns';

/** After so much work for guests the thread is the timing's alone, for as long again. */
const LONGEST_STRETCH_MS = 5;

/** Lets the work for guests be done one step at a time, guest after guest, with the readings let in between. */
export class GuestTurns {
  /** In the order in which the guests come next. */
  readonly #waiting = new Map<object, (() => void)[]>();
  #isServing = false;

  take(guest: object): Promise<void> {
    return new Promise((resolve) => {
      const steps = this.#waiting.get(guest) ?? [];
      steps.push(resolve);
      this.#waiting.set(guest, steps);
      if (!this.#isServing) void this.#serve();
    });
  }

  async #serve(): Promise<void> {
    this.#isServing = true;
    await letReadingsIn();
    let stretchMs = 0;
    for (const [guest, steps] of this.#waiting) {
      const begun = performance.now();
      steps.shift()?.();
      this.#waiting.delete(guest);
      if (steps.length > 0) this.#waiting.set(guest, steps);
      await stepDone();
      stretchMs += performance.now() - begun;
      if (stretchMs < LONGEST_STRETCH_MS) await letReadingsIn();
      else {
        await rest(stretchMs);
        stretchMs = 0;
      }
    }
    this.#isServing = false;
  }
}

/** Ticks come after every promise that can go on has done so, and before anybody else's input is read. */
const stepDone = () => new Promise<void>((resolve) => process.nextTick(resolve));
