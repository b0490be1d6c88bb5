/** How far the number on disk is ahead of the counter when it is written. */
const AHEAD = 1000;

/**
 * A counter that never decreases, even after a restart. The number on disk is always ahead of the counter, and the
 * counter continues from it after a restart. Most steps therefore write nothing to disk.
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

  /** The number to write to disk. Null if the number on disk is still far enough ahead. */
  get missingMark(): number | null {
    return this.#value >= this.#mark ? this.#value + AHEAD : null;
  }

  wasMarked(mark: number): void {
    this.#mark = mark;
  }
}
