/**
 * Items in the order in which they came. Each keeps a number by which it is replaced or removed at once, and the
 * whole list is copied in one go: this is what keeps a live batch as cheap in a long list as in a short one.
 */
export class ArrivalList<Item extends object> {
  #slots: (Item | null)[] = [];
  /** Slot of the oldest item; the ones before it are empty. */
  #start = 0;
  #size = 0;
  /** Number of the first slot. */
  #firstNumber = 0;

  get size(): number {
    return this.#size;
  }

  get oldest(): Item | null {
    return this.#slots[this.#start] ?? null;
  }

  get newest(): Item | null {
    return this.#slots.findLast((item) => item !== null) ?? null;
  }

  add(item: Item): number {
    this.#size += 1;
    return this.#firstNumber + this.#slots.push(item) - 1;
  }

  replace(number: number, item: Item): void {
    this.#slots[number - this.#firstNumber] = item;
  }

  remove(number: number): void {
    this.#size -= 1;
    this.#slots[number - this.#firstNumber] = null;
    while (this.#start < this.#slots.length && this.#slots[this.#start] === null) this.#start += 1;
    if (this.#start > this.#slots.length / 2) this.#dropEmptyStart();
  }

  newestFirst(): Item[] {
    const items = this.#slots.slice(this.#start).reverse();
    return (items.length === this.#size ? items : items.filter((item) => item !== null)) as Item[];
  }

  #dropEmptyStart(): void {
    this.#slots = this.#slots.slice(this.#start);
    this.#firstNumber += this.#start;
    this.#start = 0;
  }
}
