import { connect, createServer, type Server, type Socket } from 'node:net';
import type { ReaderStatus } from '../../renderer/domain/formats/readingLine';
import type { ReaderProtocol, TrafficUnit } from './readerProtocol';

const LISTENING_ADDRESS = '0.0.0.0';
const RETRY_MS = 1000;
const CONNECT_MS = 4000;
/**
 * A silent connection is closed after this time. A reader repeats its status every two seconds, and a pulled cable does
 * not close the connection.
 */
const SILENCE_MS = 6000;
/** Before a silent connection is closed, data that arrived while this computer was busy is read for this long. */
const LAST_LOOK_MS = 200;
/** The maximum number of connections that have not sent a status yet. */
const MAX_STRANGERS = 8;
/** A rejected address is no longer reported if it has not tried to connect for this long. */
const RIVAL_MS = 60_000;
/** After this many lines from one reader, the other readers get their turn. */
const LINES_PER_TURN = 500;

const LOST = 'The connection to the reader was lost.';
const NO_ANSWER = 'No device responds at the address of the reader.';
const NO_STATUS = 'The device is connected, but does not report its status.';
const FOREIGN = 'The device does not speak the reader protocol of TVK.';
const NO_PORT = 'The port cannot be opened. Another program may be using it.';
const twoCallers = (reader: string, rival: string) =>
  `Two addresses connect as this reader: "${reader}, ${rival}". Only the first is accepted. If the second is the right one, choose Connect.`;
const otherCaller = (rival: string) =>
  `Another address connects as this reader: "${rival}". If the reader has a new address, choose Connect.`;

export interface LineState {
  device_status: string;
  error: string | null;
  /** Null unless a reader is connected and its data is understood. */
  status: ReaderStatus | null;
}

interface LineOptions {
  host: string;
  port: number;
  protocol: ReaderProtocol;
  /**
   * The only address that may connect, until `admitRival` is called. If null, the first reader that sends a status
   * becomes the owner.
   */
  owner: string | null;
  /** Called with the first status of each new connection. */
  onReader(status: ReaderStatus, address: string): void;
  /** Called when an address is rejected because another address owns this line. */
  onRejected(address: string): void;
  /** The next lines are read only after the returned promise has resolved. */
  onTraffic(units: TrafficUnit[]): Promise<void>;
  onChange(): void;
}

function* inTurns(units: Iterable<TrafficUnit>): Generator<TrafficUnit[]> {
  let turn: TrafficUnit[] = [];
  for (const unit of units) {
    if (turn.push(unit) < LINES_PER_TURN) continue;
    yield turn;
    turn = [];
  }
  if (turn.length > 0) yield turn;
}

/**
 * The connection to one reader, which is retried until it is closed. If the address is 0.0.0.0, the reader connects to
 * this computer.
 */
export class ReaderLine {
  readonly #sockets = new Set<Socket>();
  #reader: { socket: Socket; status: ReaderStatus; hasNewCommand: boolean } | null = null;
  #stateWithoutReader: Omit<LineState, 'status'> = { device_status: 'CONNECTING', error: null };
  #owner: string | null;
  #rival: string | null = null;
  #rivalTimeout: NodeJS.Timeout | undefined;
  #opening: Socket | null = null;
  #server: Server | null = null;
  #retry: NodeJS.Timeout | undefined;
  #isClosed = false;

  constructor(private readonly options: LineOptions) {
    this.#owner = options.owner;
    this.#open();
  }

  get state(): LineState {
    if (!this.#reader) {
      const { device_status, error } = this.#stateWithoutReader;
      return { device_status, error: this.#rival ? otherCaller(this.#rival) : error, status: null };
    }
    const { status } = this.#reader;
    const error = this.#rival ? twoCallers(this.#owner!, this.#rival) : null;
    return { device_status: status.reading ? 'READING' : 'CONNECTED', error, status };
  }

  /** The rejected address that keeps trying to connect. */
  get rival(): string | null {
    return this.#rival;
  }

  send(bytes: Buffer): void {
    if (!this.#reader) return;
    this.#reader.hasNewCommand = true;
    this.#reader.socket.write(bytes);
  }

  /** The rejected reader replaces the current reader once it has sent a status. */
  admitRival(): void {
    if (!this.#rival) return;
    this.#owner = this.#rival;
    this.#forgetRival();
  }

  close(): void {
    this.#isClosed = true;
    clearTimeout(this.#rivalTimeout);
    clearTimeout(this.#retry);
    this.#opening?.destroy();
    this.#server?.close();
    for (const socket of this.#sockets) this.#hangUp(socket);
  }

  #open() {
    if (this.options.host === LISTENING_ADDRESS) this.#listen();
    else void this.#call();
  }

  #retryLater() {
    if (!this.#isClosed) this.#retry = setTimeout(() => this.#open(), RETRY_MS);
  }

  /** After a connection is lost, the error remains until a reader is connected again. */
  #setProblem(device_status: string, error: string | null) {
    if (this.#isClosed || this.#stateWithoutReader.error === LOST) return;
    this.#stateWithoutReader = { device_status, error };
    this.options.onChange();
  }

  async #call() {
    const { host, port } = this.options;
    const socket = connect({ host, port, timeout: CONNECT_MS });
    this.#opening = socket;
    socket.on('error', () => socket.destroy()).on('timeout', () => socket.destroy());
    const isThere = await new Promise<boolean>((resolve) => {
      socket.on('connect', () => resolve(true)).on('close', () => resolve(false));
    });
    if (isThere) await this.#serve(socket.setTimeout(0));
    else this.#setProblem('DISCONNECTED', NO_ANSWER);
    this.#retryLater();
  }

  #listen() {
    const server = createServer((socket) => {
      socket.on('error', () => socket.destroy());
      if (this.#mayConnect(socket)) void this.#serve(socket);
      else socket.destroy();
    });
    this.#server = server;
    server.on('error', () => {
      server.close();
      this.#setProblem('READER_ERROR', NO_PORT);
      this.#retryLater();
    });
    server.listen(this.options.port, LISTENING_ADDRESS, () => {
      if (this.#isClosed) server.close();
      else this.#setProblem('LISTENING', null);
    });
  }

  #mayConnect({ remoteAddress }: Socket): boolean {
    if (this.#owner !== null && remoteAddress !== this.#owner) {
      if (remoteAddress) this.#reject(remoteAddress);
      return false;
    }
    const strangers = [...this.#sockets].filter((socket) => socket !== this.#reader?.socket);
    if (strangers.length >= MAX_STRANGERS) this.#hangUp(strangers[0]!);
    return true;
  }

  #reject(address: string) {
    this.options.onRejected(address);
    // Reports only the first rejected address. Otherwise the page would alternate between several addresses.
    this.#rival ??= address;
    if (this.#rival !== address) return;
    clearTimeout(this.#rivalTimeout);
    this.#rivalTimeout = setTimeout(() => this.#forgetRival(), RIVAL_MS);
    this.options.onChange();
  }

  #forgetRival() {
    clearTimeout(this.#rivalTimeout);
    this.#rival = null;
    this.options.onChange();
  }

  #hangUp(socket: Socket) {
    this.#sockets.delete(socket);
    // The last command may still be in the send buffer. Resetting the connection discards it, so that it does not reach
    // the reader when the cable is plugged in again.
    if (this.#reader?.socket === socket && this.#reader.hasNewCommand) socket.resetAndDestroy();
    else socket.destroy();
  }

  /** Resolves when the connection has ended and all its data has been handled. */
  async #serve(socket: Socket): Promise<void> {
    const decoder = this.options.protocol.createDecoder();
    this.#sockets.add(socket);
    socket.setNoDelay();
    const hangUp = () => this.#hangUp(socket);
    let silence: NodeJS.Timeout | undefined;
    const waitUntil = (deadline: number) => {
      silence = setTimeout(
        () => (silence = setTimeout(hangUp, LAST_LOOK_MS)),
        Math.max(0, deadline - performance.now()),
      );
    };

    let deadline = performance.now() + SILENCE_MS;
    waitUntil(deadline);
    try {
      for await (const packet of socket as AsyncIterable<Buffer>) {
        clearTimeout(silence);
        const isUnderstood = await this.#handleTraffic(socket, decoder.take(packet));
        if (isUnderstood) deadline = performance.now() + SILENCE_MS;
        // The silence timer never fires for a device that sends garbage without a pause.
        else if (performance.now() > deadline + SILENCE_MS) hangUp();
        if (!this.#sockets.has(socket)) break;
        waitUntil(deadline);
      }
    } catch {
      // The connection was interrupted.
    }
    clearTimeout(silence);
    await this.#handleTraffic(socket, decoder.end());
    this.#sockets.delete(socket);
    this.#end(socket);
  }

  #end(socket: Socket) {
    if (this.#reader?.socket === socket) {
      this.#reader = null;
      this.#setProblem('DISCONNECTED', LOST);
    } else if (!this.#server && this.#stateWithoutReader.error !== FOREIGN) {
      this.#setProblem('READER_ERROR', NO_STATUS);
    }
  }

  /** Returns whether at least part of the data was understood. */
  async #handleTraffic(socket: Socket, units: Iterable<TrafficUnit>): Promise<boolean> {
    let isUnderstood = false;
    for (const turn of inTurns(units)) {
      if (!this.#sockets.has(socket)) return false;
      if (!this.#isAccepted(socket, turn)) {
        if (!this.#reader) this.#setProblem('LISTENING', FOREIGN);
        this.#hangUp(socket);
        return false;
      }
      const status = turn.findLast((unit) => unit.status)?.status;
      if (status) this.#handleStatus(socket, status);
      isUnderstood ||= turn.some((unit) => unit.status || unit.reading);
      if (!isUnderstood && !this.#reader) this.#setProblem('READER_ERROR', FOREIGN);
      await this.options.onTraffic(turn);
    }
    return isUnderstood;
  }

  /**
   * Anyone on the network can connect to an open port, so a client counts as a reader only once it has sent a status.
   * Everything before that is ignored.
   */
  #isAccepted(socket: Socket, [first]: TrafficUnit[]): boolean {
    return !this.#server || this.#reader?.socket === socket || Boolean(first?.status);
  }

  #handleStatus(socket: Socket, status: ReaderStatus) {
    const isNew = this.#reader?.socket !== socket;
    for (const other of this.#sockets) if (other !== socket) this.#hangUp(other);
    this.#reader = { socket, status, hasNewCommand: false };
    if (isNew) {
      this.#stateWithoutReader = { device_status: 'DISCONNECTED', error: null };
      const address = socket.remoteAddress ?? this.#owner ?? '';
      this.#owner = address;
      this.options.onReader(status, address);
    }
    this.options.onChange();
  }
}
