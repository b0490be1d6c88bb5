interface Disk {
  written(): number;
  sync(): Promise<void>;
}

/**
 * A disk confirms only a few hundred writes per second, but readings arrive faster. Therefore saving does not wait for
 * the disk. Instead, responses and messages wait here and share one confirmation.
 */
export class DiskBarrier {
  readonly #disk: Disk;
  #flushed: number;
  #running: Promise<void> | null = null;

  constructor(disk: Disk) {
    this.#disk = disk;
    this.#flushed = disk.written();
  }

  /** Resolves when everything written so far would survive a power cut. */
  async passed(): Promise<void> {
    const goal = this.#disk.written();
    while (this.#flushed < goal) await (this.#running ??= this.#sync());
  }

  async #sync() {
    const covered = this.#disk.written();
    try {
      await this.#disk.sync();
      this.#flushed = covered;
    } finally {
      this.#running = null;
    }
  }
}
