type Release = () => void;

/**
 * A limited number of slots for all remote clients. If no slot is free, the client with the most slots loses its oldest
 * one. No client can therefore block the others.
 */
export class FairSlotPool {
  readonly #held = new Map<string, Set<() => void>>();
  #count = 0;

  constructor(private readonly limit: number) {}

  /**
   * Returns a function that releases the slot. `lose` is called if the slot is given to another client. Pass a new
   * function each time, because it identifies the slot.
   */
  acquire(holder: string, lose: () => void): Release {
    if (this.#count === this.limit) this.#revokeOne();
    const own = this.#held.get(holder) ?? new Set();
    this.#held.set(holder, own.add(lose));
    this.#count += 1;
    return () => this.#release(holder, lose);
  }

  #release(holder: string, lose: () => void) {
    const own = this.#held.get(holder);
    if (!own?.delete(lose)) return;
    this.#count -= 1;
    if (own.size === 0) this.#held.delete(holder);
  }

  #revokeOne() {
    const [holder, own] = [...this.#held].reduce((most, each) => (each[1].size > most[1].size ? each : most));
    const [lose] = own as Set<() => void>;
    this.#release(holder, lose!);
    lose!();
  }
}
