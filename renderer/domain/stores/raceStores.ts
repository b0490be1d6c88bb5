/**
 * Keeps one store per pair of event and race token, created on first request. Each RaceStores adds
 * itself to a shared set, through which clearRaceResultsStores reaches the stores of every
 * instance.
 */
type Token = string | null;

const kinds = new Set<Pick<RaceStores<never>, 'clear'>>();

/** If no race is given, clears the stores of the whole event. */
export function clearRaceResultsStores(eventToken: Token, raceToken: Token = null): void {
  for (const kind of kinds) kind.clear(eventToken, raceToken);
}

/** Stores are cleared, but never removed. */
export class RaceStores<Store extends { clear(): void }> {
  readonly #stores = new Map<string, Store>();

  constructor(readonly create: (eventToken: Token, raceToken: Token) => Store) {
    kinds.add(this);
  }

  get(eventToken: Token, raceToken: Token): Store {
    const key = keyOf(eventToken, raceToken);
    const store = this.#stores.get(key) ?? this.create(eventToken, raceToken);
    this.#stores.set(key, store);
    return store;
  }

  clear(eventToken: Token, raceToken: Token): void {
    if (raceToken !== null) return this.#stores.get(keyOf(eventToken, raceToken))?.clear();
    const eventKey = keyOf(eventToken, '');
    for (const [key, store] of this.#stores) if (key.startsWith(eventKey)) store.clear();
  }
}

/**
 * A null token gets its own placeholder, so a missing race or event has a store too: keyOf('e1',
 * null) gives 'e1::__NO_RACE__'.
 */
function keyOf(eventToken: Token, raceToken: Token): string {
  return `${eventToken ?? '__NO_EVENT__'}::${raceToken ?? '__NO_RACE__'}`;
}
