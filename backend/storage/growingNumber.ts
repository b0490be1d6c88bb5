/** How far a new mark on disk is ahead of the counter. */
const AHEAD = 1000;

/**
 * A counter that never decreases, even after a restart. It then continues from a mark on disk, which is always ahead of
 * the counter. Most steps therefore write nothing to disk.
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

  /** Null if the mark on disk is still far enough ahead. */
  get missingMark(): number | null {
    return this.#value >= this.#mark ? this.#value + AHEAD : null;
  }

  wasMarked(mark: number): void {
    this.#mark = mark;
  }
}
