/** For each address. A long response takes memory until the client has read it. */
const MAX_RESPONSES = 8;

export class ResponseLimiter {
  readonly #clients = new Map<string, { active: number; waiting: (() => void)[] }>();

  /** Call the returned function once the client has read the response. */
  async begin(address: string): Promise<() => void> {
    const client = this.#clients.get(address) ?? { active: 0, waiting: [] };
    this.#clients.set(address, client);
    if (client.active < MAX_RESPONSES) client.active += 1;
    else await new Promise<void>((resolve) => client.waiting.push(resolve));
    return () => {
      const next = client.waiting.shift();
      if (next) return next();
      client.active -= 1;
      if (client.active === 0) this.#clients.delete(address);
    };
  }
}
