/** For one address: a long answer takes memory until it has been read. */
const MOST = 8;

/** Lets a guest have a few answers made at the same time, and his others wait. */
export class AnswersAtOnce {
  readonly #guests = new Map<string, { made: number; waiting: (() => void)[] }>();

  /** Resolves when one more may be made. Call what it answers when that has been read. */
  async begin(address: string): Promise<() => void> {
    const guest = this.#guests.get(address) ?? { made: 0, waiting: [] };
    this.#guests.set(address, guest);
    if (guest.made < MOST) guest.made += 1;
    else await new Promise<void>((resolve) => guest.waiting.push(resolve));
    return () => {
      const next = guest.waiting.shift();
      if (next) return next();
      guest.made -= 1;
      if (guest.made === 0) this.#guests.delete(address);
    };
  }
}
