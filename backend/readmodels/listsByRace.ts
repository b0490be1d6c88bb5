interface RaceRecord {
  race_token?: string | null;
}

/**
 * Groups an event's records by race. A new record is appended to its list. After any other change, the list is rebuilt
 * when it is next used.
 */
export class ListsByRace<Item extends RaceRecord> {
  readonly #lists = new Map<string, Item[]>();

  constructor(
    private readonly all: ReadonlyMap<string, Item>,
    private readonly belongs: (item: Item) => boolean = () => true,
  ) {}

  of(raceToken: string): readonly Item[] {
    const known = this.#lists.get(raceToken);
    if (known) return known;
    const list: Item[] = [];
    for (const item of this.all.values())
      if (item.race_token === raceToken && this.belongs(item)) list.push(item);
    this.#lists.set(raceToken, list);
    return list;
  }

  /** Returns the races whose lists have changed. */
  update(old: Item | undefined, next: Item | undefined): string[] {
    const before = old && this.belongs(old) ? old.race_token : null;
    const after = next && this.belongs(next) ? next.race_token : null;
    if (!old && next && after) {
      this.#lists.get(after)?.push(next);
      return [after];
    }
    const changed = [before, after].filter((token) => token != null);
    for (const token of changed) this.#lists.delete(token);
    return changed;
  }
}
