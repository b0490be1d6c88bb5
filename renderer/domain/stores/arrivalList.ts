/**
 * `add` returns a number with which the item can be replaced or removed without a search. The whole list can be copied
 * in one operation. Live updates therefore stay fast in a long list.
 */
export class ArrivalList<Item extends object> {
  /** Filled from the end to the start, so that a plain copy begins with the newest item. */
  #slots: (Item | null)[] = [];
  #newest = 0;
  /** The index after the oldest item. */
  #end = 0;
  #size = 0;
  /** The number of the item in the first slot. The numbers decrease from slot to slot. */
  #firstNumber = 0;

  get size(): number {
    return this.#size;
  }

  get oldest(): Item | null {
    return this.#slots[this.#end - 1] ?? null;
  }

  get newest(): Item | null {
    return this.#slots[this.#newest] ?? null;
  }

  add(item: Item): number {
    if (this.#newest === 0) this.#makeRoom();
    this.#newest -= 1;
    this.#size += 1;
    this.#slots[this.#newest] = item;
    return this.#firstNumber - this.#newest;
  }

  replace(number: number, item: Item): void {
    this.#slots[this.#firstNumber - number] = item;
  }

  remove(number: number): void {
    this.#size -= 1;
    this.#slots[this.#firstNumber - number] = null;
    while (this.#end > this.#newest && this.#slots[this.#end - 1] === null) this.#end -= 1;
    while (this.#newest < this.#end && this.#slots[this.#newest] === null) this.#newest += 1;
  }

  newestFirst(): Item[] {
    const items = this.#slots.slice(this.#newest, this.#end);
    return (items.length === this.#size ? items : items.filter((item) => item !== null)) as Item[];
  }

  #makeRoom(): void {
    const used = this.#slots.slice(0, this.#end);
    const room = Math.max(16, used.length);
    this.#slots = new Array<Item | null>(room).fill(null).concat(used);
    this.#newest = room;
    this.#end = room + used.length;
    this.#firstNumber += room;
  }
}
