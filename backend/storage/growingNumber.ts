/** The number of steps between two marks on disk. */
const AHEAD = 1000;

/**
 * A counter that never decreases, even after a restart. The disk contains a mark that is ahead of the counter, and a
 * restart continues from this mark. Therefore most steps write nothing.
 */
export class GrowingNumber {
  #value: number;
  #mark: number;

  constructor(mark: number) {
    this.#value = mark;
    this.#mark = mark;
  }

  get value(): number {
    return this.#value;
  }

  next(): number {
    this.#value += 1;
    return this.#value;
  }

  skip(count: number): void {
    this.#value += count;
  }

  /** The mark to write with the next step; null if the one on disk is far enough ahead. */
  get missingMark(): number | null {
    return this.#value >= this.#mark ? this.#value + AHEAD : null;
  }

  /** Call this when a mark has been written. */
  wasMarked(mark: number): void {
    this.#mark = mark;
  }
}
