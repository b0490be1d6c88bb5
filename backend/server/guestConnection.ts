import type { Socket } from 'node:net';
import { Duplex } from 'node:stream';

/** So much of what a guest sends is read in one turn. */
const PART = 4 * 1024;

/**
 * A connection from the network. What comes on it is taken in only when it is the guest's turn, and not before the guest
 * has read his answers. Until then it stays in the network, where it holds up nobody but the guest.
 */
export class GuestConnection extends Duplex {
  readonly remoteAddress: string | undefined;
  /** What has arrived and was not taken in yet. */
  #arrived: Buffer = Buffer.alloc(0);

  constructor(
    private readonly socket: Socket,
    private readonly turn: () => Promise<void>,
  ) {
    super();
    this.remoteAddress = socket.remoteAddress;
    socket
      .on('data', (arrived: Buffer) => {
        socket.pause();
        this.#arrived = arrived;
        void this.#takeIn();
      })
      .on('end', () => this.#arrived.length === 0 && this.push(null))
      .on('error', (error) => this.destroy(error))
      .on('close', () => this.destroy())
      .pause();
  }

  async #takeIn() {
    if (this.writableNeedDrain) await new Promise<void>((resolve) => this.once('drain', resolve));
    await this.turn();
    const part = this.#arrived.subarray(0, PART);
    this.#arrived = this.#arrived.subarray(PART);
    this.push(part);
  }

  override _read() {
    if (this.#arrived.length > 0) void this.#takeIn();
    else if (this.socket.readableEnded) this.push(null);
    else this.socket.resume();
  }

  override _write(chunk: Buffer, _encoding: string, done: () => void) {
    this.socket.write(chunk, () => done());
  }

  override _final(done: () => void) {
    this.socket.end(done);
  }

  override _destroy(error: Error | null, done: (error: Error | null) => void) {
    this.socket.destroy();
    done(error);
  }
}
