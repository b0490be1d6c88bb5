import type { Socket } from 'node:net';
import { Duplex } from 'node:stream';

const BYTES_PER_TURN = 4 * 1024;

/**
 * A connection from the network. Its input is only read when it is the client's turn and the client has read its
 * responses. Until then, the data waits in the network.
 */
export class RemoteClientConnection extends Duplex {
  readonly remoteAddress: string | undefined;
  #received: Buffer = Buffer.alloc(0);

  constructor(
    private readonly socket: Socket,
    private readonly turn: () => Promise<void>,
  ) {
    super();
    this.remoteAddress = socket.remoteAddress;
    socket
      .on('data', (received: Buffer) => {
        socket.pause();
        this.#received = received;
        void this.#passOn();
      })
      .on('end', () => this.#received.length === 0 && this.push(null))
      .on('error', (error) => this.destroy(error))
      .on('close', () => this.destroy())
      .pause();
  }

  async #passOn() {
    if (this.writableNeedDrain) await new Promise<void>((resolve) => this.once('drain', resolve));
    await this.turn();
    const part = this.#received.subarray(0, BYTES_PER_TURN);
    this.#received = this.#received.subarray(BYTES_PER_TURN);
    this.push(part);
  }

  override _read() {
    if (this.#received.length > 0) void this.#passOn();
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
