import { setTimeout as rest } from 'node:timers/promises';
import { letReadingsIn } from '../turns';

/** After so much work for guests the thread is the timing's alone, for as long again. */
const LONGEST_STRETCH_MS = 5;

interface Account {
  /** Of this thread's time. */
  spentMs: number;
  /** What waits to be done. */
  steps: (() => void)[];
}

/**
 * Lets the work for guests be done one step at a time, with the readings let in between. Who has taken the least time
 * comes next: many computers that ask without a pause hold each other up, and hardly the display that asks now and then.
 */
export class GuestTurns {
  readonly #accounts = new Map<string, Account>();
  /** What the guest served last had spent. Whoever was away begins there: time cannot be saved up. */
  #levelMs = 0;
  #isServing = false;

  take(address: string): Promise<void> {
    return new Promise((resolve) => {
      const account = this.#accounts.get(address) ?? { spentMs: 0, steps: [] };
      this.#accounts.set(address, account);
      if (account.steps.length === 0) account.spentMs = Math.max(account.spentMs, this.#levelMs);
      account.steps.push(resolve);
      if (!this.#isServing) void this.#serve();
    });
  }

  async #serve(): Promise<void> {
    this.#isServing = true;
    await letReadingsIn();
    let stretchMs = 0;
    for (let next = this.#next(); next; next = this.#next()) {
      const begun = performance.now();
      this.#levelMs = next.spentMs;
      next.steps.shift()?.();
      await stepDone();
      const spentMs = performance.now() - begun;
      next.spentMs += spentMs;
      stretchMs += spentMs;
      if (stretchMs < LONGEST_STRETCH_MS) await letReadingsIn();
      else {
        await rest(stretchMs);
        stretchMs = 0;
      }
    }
    this.#isServing = false;
  }

  #next(): Account | undefined {
    let next: Account | undefined;
    for (const [address, account] of this.#accounts) {
      const isWaiting = account.steps.length > 0;
      if (isWaiting && account.spentMs < (next?.spentMs ?? Infinity)) next = account;
      if (!isWaiting && account.spentMs <= this.#levelMs) this.#accounts.delete(address);
    }
    return next;
  }
}

/** Ticks come after every promise that can go on has done so, and before anybody else's input is read. */
const stepDone = () => new Promise<void>((resolve) => process.nextTick(resolve));
