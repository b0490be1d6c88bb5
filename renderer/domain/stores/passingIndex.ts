import type { Passing } from '../generated/records';
import { ArrivalList } from './arrivalList';
import { normalizePassingToken } from './passingTokens';

/** The list is null if the passing is not in the index. */
export type IndexPlace = { list: TokenList | null; number: number };

class TokenList extends ArrivalList<Passing> {
  constructor(readonly token: string) {
    super();
  }
}

/** Lists that become empty are removed. */
export class PassingIndex {
  readonly #lists = new Map<string, TokenList>();

  constructor(readonly field: 'race_token' | 'checkpoint_token') {}

  get(token: string): ArrivalList<Passing> | undefined {
    return this.#lists.get(token);
  }

  /** A passing that is already in the list keeps its position. Any other passing becomes the newest one. */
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
