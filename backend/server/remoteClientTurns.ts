import { setTimeout as rest } from 'node:timers/promises';
import { yieldToReadings } from '../yieldToReadings';

/** After this much work for remote clients, the thread pauses for the same time, so that timing can continue. */
const MAX_WORK_MS = 5;

interface Client {
  spentMs: number;
  steps: (() => void)[];
}

/**
 * Processes the work for remote clients in steps, with readings in between. The client that has used the least time
 * comes next, so a busy client hardly delays a display that sends a request now and then.
 */
export class RemoteClientTurns {
  readonly #clients = new Map<string, Client>();
  /**
   * The time used by the client that was served last. A client that was idle continues from this value, so it cannot
   * save up time.
   */
  #levelMs = 0;
  #isServing = false;

  take(address: string): Promise<void> {
    return new Promise((resolve) => {
      const client = this.#clients.get(address) ?? { spentMs: 0, steps: [] };
      this.#clients.set(address, client);
      if (client.steps.length === 0) client.spentMs = Math.max(client.spentMs, this.#levelMs);
      client.steps.push(resolve);
      if (!this.#isServing) void this.#serve();
    });
  }

  async #serve(): Promise<void> {
    this.#isServing = true;
    await yieldToReadings();
    let workedMs = 0;
    for (let next = this.#next(); next; next = this.#next()) {
      const startedAt = performance.now();
      this.#levelMs = next.spentMs;
      next.steps.shift()?.();
      await stepFinished();
      const spentMs = performance.now() - startedAt;
      next.spentMs += spentMs;
      workedMs += spentMs;
      if (workedMs < MAX_WORK_MS) await yieldToReadings();
      else {
        await rest(workedMs);
        workedMs = 0;
      }
    }
    this.#isServing = false;
  }

  #next(): Client | undefined {
    let next: Client | undefined;
    for (const [address, client] of this.#clients) {
      const isWaiting = client.steps.length > 0;
      if (isWaiting && client.spentMs < (next?.spentMs ?? Infinity)) next = client;
      if (!isWaiting && client.spentMs <= this.#levelMs) this.#clients.delete(address);
    }
    return next;
  }
}

/** Tick callbacks run after all promises that can continue, and before any other input is read. */
const stepFinished = () => new Promise<void>((resolve) => process.nextTick(resolve));
