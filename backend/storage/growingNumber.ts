/** So many steps are made before the disk is told again. */
const AHEAD = 1000;

/**
 * A number that only grows, over restarts too. The disk holds a mark that it has not passed yet and from which it goes
 * on after a restart; so most steps write nothing for it.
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

  /** The mark to write with the next step; null while the one on the disk is far enough ahead. */
  get missingMark(): number | null {
    return this.#value >= this.#mark ? this.#value + AHEAD : null;
  }

  /** Call it when a mark has reached the disk. */
  wasMarked(mark: number): void {
    this.#mark = mark;
  }
}
