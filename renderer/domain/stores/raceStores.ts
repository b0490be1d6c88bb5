type Token = string | null;

/** The stores of all races that the page has shown. They are cleared, never removed. */
export class RaceStores<Store extends { clear(): void }> {
  readonly #stores = new Map<string, Store>();

  constructor(readonly create: (eventToken: Token, raceToken: Token) => Store) {}

  get(eventToken: Token, raceToken: Token): Store {
    const key = keyOf(eventToken, raceToken);
    const store = this.#stores.get(key) ?? this.create(eventToken, raceToken);
    this.#stores.set(key, store);
    return store;
  }

  /** Without a race, clears those of the whole event. */
  clear(eventToken: Token, raceToken: Token): void {
    if (raceToken !== null) return this.#stores.get(keyOf(eventToken, raceToken))?.clear();
    const eventKey = keyOf(eventToken, '');
    for (const [key, store] of this.#stores) if (key.startsWith(eventKey)) store.clear();
  }
}

function keyOf(eventToken: Token, raceToken: Token): string {
  return `${eventToken ?? '__NO_EVENT__'}::${raceToken ?? '__NO_RACE__'}`;
}
