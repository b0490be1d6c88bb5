import type { Passing } from '../generated/records';
import { ArrivalList } from './arrivalList';
import { normalizePassingToken } from './passingTokens';

/** Where a passing stands in an index; without list it is in none. */
export type IndexPlace = { list: TokenList | null; number: number };

class TokenList extends ArrivalList<Passing> {
  constructor(readonly token: string) {
    super();
  }
}

/** The passings of each race, or of each checkpoint. Lists without passings are absent. */
export class PassingIndex {
  readonly #lists = new Map<string, TokenList>();

  constructor(readonly field: 'race_token' | 'checkpoint_token') {}

  get(token: string): ArrivalList<Passing> | undefined {
    return this.#lists.get(token);
  }

  /** Puts a passing in the list of its token: in its place when it stood there, else as the newest. */
  put(passing: Passing, place: IndexPlace): void {
    const token = normalizePassingToken(passing[this.field]);
    if (place.list && place.list.token === token) return place.list.replace(place.number, passing);

    this.remove(place);
    if (token === null) return;
    place.list = this.#lists.get(token) ?? new TokenList(token);
    place.number = place.list.add(passing);
    if (place.list.size === 1) this.#lists.set(token, place.list);
  }

  remove(place: IndexPlace): void {
    if (!place.list) return;
    place.list.remove(place.number);
    if (place.list.size === 0) this.#lists.delete(place.list.token);
    place.list = null;
  }
}
