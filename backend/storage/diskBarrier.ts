interface Disk {
  /** Grows with everything that is written. */
  written(): number;
  /** Brings what was written until now onto the disk. */
  sync(): Promise<void>;
}

/**
 * A disk confirms some hundred times a second, and readings come faster. So nothing waits for the disk when it is
 * written: whatever leaves the process waits here, all of it for the same confirmation.
 */
export class DiskBarrier {
  readonly #disk: Disk;
  #safe: number;
  #running: Promise<void> | null = null;

  constructor(disk: Disk) {
    this.#disk = disk;
    this.#safe = disk.written();
  }

  /** Resolves when all that is written by now survives a power cut. */
  async passed(): Promise<void> {
    const goal = this.#disk.written();
    while (this.#safe < goal) await (this.#running ??= this.#sync());
  }

  async #sync() {
    const covered = this.#disk.written();
    try {
      await this.#disk.sync();
      this.#safe = covered;
    } finally {
      this.#running = null;
    }
  }
}
