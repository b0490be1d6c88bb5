import { connect, createServer, type Server, type Socket } from 'node:net';
import type { ReaderStatus } from '../../renderer/domain/formats/readingLine';
import type { ReaderProtocol, TrafficUnit } from './readerProtocol';

const LISTENING_ADDRESS = '0.0.0.0';
const RETRY_MS = 1000;
const CONNECT_MS = 4000;
const SILENCE_MS = 5000;
/** A pulled cable ends no connection: the system has to ask. */
const KEEP_ALIVE_MS = 3000;
const MOST_CALLERS = 8;

export interface LineState {
  device_status: string;
  error: string | null;
  /** Only while a reader is connected and understood. */
  status: ReaderStatus | null;
}

interface LineOptions {
  host: string;
  port: number;
  protocol: ReaderProtocol;
  /** The units of one packet. The next is not read before this has ended. */
  onTraffic(units: TrafficUnit[]): Promise<void>;
  /** The state may have changed. */
  onChange(): void;
}

interface Peer {
  status: ReaderStatus | null;
  problem: string | null;
}

/** The line to one reader, tried again until it is closed. At the address 0.0.0.0 the reader calls this computer. */
export class ReaderLine {
  readonly #peers = new Map<Socket, Peer>();
  #withoutPeer: Omit<LineState, 'status'> = { device_status: 'CONNECTING', error: null };
  #opening: Socket | null = null;
  #server: Server | null = null;
  #retry: NodeJS.Timeout | undefined;
  #isClosed = false;

  constructor(private readonly options: LineOptions) {
    this.#open();
  }

  get state(): LineState {
    const peers = [...this.#peers.values()];
    const status = peers.findLast((peer) => peer.status)?.status;
    if (status) return { device_status: status.reading ? 'READING' : 'CONNECTED', error: null, status };
    const error = peers.findLast((peer) => peer.problem)?.problem;
    return { ...(error ? { device_status: 'READER_ERROR', error } : this.#withoutPeer), status: null };
  }

  send(bytes: Buffer): void {
    for (const [socket, { status }] of this.#peers) if (status) socket.write(bytes);
  }

  close(): void {
    this.#isClosed = true;
    clearTimeout(this.#retry);
    this.#opening?.destroy();
    this.#server?.close();
    for (const socket of this.#peers.keys()) socket.destroy();
  }

  #open() {
    if (this.options.host === LISTENING_ADDRESS) this.#listen();
    else this.#call();
  }

  #fail(device_status: string, error: string) {
    if (this.#isClosed) return;
    this.#withoutPeer = { device_status, error };
    this.options.onChange();
    clearTimeout(this.#retry);
    this.#retry = setTimeout(() => this.#open(), RETRY_MS);
  }

  #call() {
    const { host, port } = this.options;
    const socket = connect({ host, port, timeout: CONNECT_MS });
    this.#opening = socket;
    let reason = this.#withoutPeer.error ?? 'Nothing answers at the address of the reader.';
    socket.on('error', () => socket.destroy());
    socket.on('timeout', () => socket.destroy());
    socket.on('close', () => this.#fail('DISCONNECTED', reason));
    socket.on('connect', () => {
      socket.setTimeout(0);
      reason = 'The line to the reader was lost.';
      this.#serve(socket);
    });
  }

  #listen() {
    const server = createServer((socket) => {
      socket.on('error', () => socket.destroy());
      if (this.#hasRoom()) this.#serve(socket);
      else socket.destroy();
    });
    this.#server = server;
    server.on('error', () => {
      server.close();
      this.#fail('READER_ERROR', 'The port cannot be opened. Another program may be using it.');
    });
    server.listen(this.options.port, LISTENING_ADDRESS, () => {
      if (this.#isClosed) return void server.close();
      this.#withoutPeer = { device_status: 'LISTENING', error: null };
      this.options.onChange();
    });
  }

  /** Callers that are no readers give way. */
  #hasRoom(): boolean {
    if (this.#peers.size < MOST_CALLERS) return true;
    const [stranger] = [...this.#peers].find(([, peer]) => !peer.status) ?? [];
    stranger?.destroy();
    return stranger !== undefined && this.#peers.delete(stranger);
  }

  #serve(socket: Socket) {
    const { protocol, onTraffic, onChange } = this.options;
    const peer: Peer = { status: null, problem: null };
    const decoder = protocol.createDecoder();
    this.#peers.set(socket, peer);
    socket.setKeepAlive(true, KEEP_ALIVE_MS).setNoDelay();
    const silence = setTimeout(() => {
      peer.problem ??= 'The device is connected, but does not tell its status.';
      onChange();
    }, SILENCE_MS);

    socket.on('data', (packet: Buffer) => {
      const units = decoder.take(packet);
      for (const { status, reading } of units) {
        if (status) peer.status = status;
        else if (!reading) peer.problem = 'The device does not speak the reader protocol of TVK.';
      }
      socket.pause();
      void onTraffic(units).finally(() => socket.resume());
      onChange();
    });
    socket.prependListener('close', () => {
      clearTimeout(silence);
      this.#peers.delete(socket);
      if (this.#isClosed) return;
      void onTraffic(decoder.end());
      if (this.#server) onChange();
    });
  }
}
