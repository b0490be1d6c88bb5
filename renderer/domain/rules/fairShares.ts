/** Gives back what was taken. */
type Release = () => void;

/**
 * What all strangers together may hold of something. When everything is taken, whoever holds most loses what he took
 * first: nobody can shut the others out.
 */
export class FairShares {
  readonly #held = new Map<string, Set<() => void>>();
  #count = 0;

  constructor(private readonly most: number) {}

  /** `lose` takes it away from whoever holds it; another one each time. */
  take(holder: string, lose: () => void): Release {
    if (this.#count === this.most) this.#takeOne();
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

  #takeOne() {
    const [holder, own] = [...this.#held].reduce((most, each) => (each[1].size > most[1].size ? each : most));
    const [lose] = own as Set<() => void>;
    this.#release(holder, lose!);
    lose!();
  }
}
