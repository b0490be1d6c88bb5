import { connect, createServer, type Server, type Socket } from 'node:net';
import type { ReaderStatus } from '../../renderer/domain/formats/readingLine';
import type { ReaderProtocol, TrafficUnit } from './readerProtocol';

const LISTENING_ADDRESS = '0.0.0.0';
const RETRY_MS = 1000;
const CONNECT_MS = 4000;
/** A reader repeats its status every two seconds. A pulled cable ends no connection: only the silence tells. */
const SILENCE_MS = 6000;
/** After a busy moment of this computer, what has come meanwhile is read first. */
const LAST_LOOK_MS = 200;
/** Who has not told a status yet. */
const MOST_STRANGERS = 8;
/** After so long without a call, another address is no longer told. */
const RIVAL_MS = 60_000;
/** So many lines of one reader are taken until the others get their turn. */
const LINES_IN_A_TURN = 500;

const LOST = 'The line to the reader was lost.';
const NO_ANSWER = 'Nothing answers at the address of the reader.';
const NO_STATUS = 'The device is connected, but does not tell its status.';
const FOREIGN = 'The device does not speak the reader protocol of TVK.';
const NO_PORT = 'The port cannot be opened. Another program may be using it.';
const twoCallers = (reader: string, rival: string) =>
  `Two addresses call as this reader: "${reader}, ${rival}". Only the first is let in. If the second is the reader, choose Connect.`;
const otherCaller = (rival: string) =>
  `Another address calls as this reader: "${rival}". If the reader has a new address, choose Connect.`;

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
  /** The address that alone may call, until `release`; null: whoever tells a status first. */
  owner: string | null;
  /** A new connection has told its first status. */
  onReader(status: ReaderStatus, address: string): void;
  /** While another address has the line. */
  onTurnedAway(address: string): void;
  /** The next lines are not read before this has ended. */
  onTraffic(units: TrafficUnit[]): Promise<void>;
  /** The state may have changed. */
  onChange(): void;
}

function* inTurns(units: Iterable<TrafficUnit>): Generator<TrafficUnit[]> {
  let turn: TrafficUnit[] = [];
  for (const unit of units) {
    if (turn.push(unit) < LINES_IN_A_TURN) continue;
    yield turn;
    turn = [];
  }
  if (turn.length > 0) yield turn;
}

/** The line to one reader, tried again until it is closed. At the address 0.0.0.0 the reader calls this computer. */
export class ReaderLine {
  readonly #sockets = new Set<Socket>();
  #reader: { socket: Socket; status: ReaderStatus; hasNewCommand: boolean } | null = null;
  #withoutReader: Omit<LineState, 'status'> = { device_status: 'CONNECTING', error: null };
  #owner: string | null;
  #rival: string | null = null;
  #rivalGone: NodeJS.Timeout | undefined;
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
      const { device_status, error } = this.#withoutReader;
      return { device_status, error: this.#rival ? otherCaller(this.#rival) : error, status: null };
    }
    const { status } = this.#reader;
    const error = this.#rival ? twoCallers(this.#owner!, this.#rival) : null;
    return { device_status: status.reading ? 'READING' : 'CONNECTED', error, status };
  }

  /** The address that calls in vain. */
  get rival(): string | null {
    return this.#rival;
  }

  send(bytes: Buffer): void {
    if (!this.#reader) return;
    this.#reader.hasNewCommand = true;
    this.#reader.socket.write(bytes);
  }

  /** The rival may call, and takes the line over when he tells a status. Nobody else gets in while there is a reader. */
  release(): void {
    if (!this.#rival) return;
    this.#owner = this.#rival;
    this.#forgetRival();
  }

  close(): void {
    this.#isClosed = true;
    clearTimeout(this.#rivalGone);
    clearTimeout(this.#retry);
    this.#opening?.destroy();
    this.#server?.close();
    for (const socket of this.#sockets) this.#hangUp(socket);
  }

  #open() {
    if (this.options.host === LISTENING_ADDRESS) this.#listen();
    else void this.#call();
  }

  #openLater() {
    if (!this.#isClosed) this.#retry = setTimeout(() => this.#open(), RETRY_MS);
  }

  /** That the line was lost stays told until there is a reader again. */
  #explain(device_status: string, error: string | null) {
    if (this.#isClosed || this.#withoutReader.error === LOST) return;
    this.#withoutReader = { device_status, error };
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
    else this.#explain('DISCONNECTED', NO_ANSWER);
    this.#openLater();
  }

  #listen() {
    const server = createServer((socket) => {
      socket.on('error', () => socket.destroy());
      if (this.#mayCall(socket)) void this.#serve(socket);
      else socket.destroy();
    });
    this.#server = server;
    server.on('error', () => {
      server.close();
      this.#explain('READER_ERROR', NO_PORT);
      this.#openLater();
    });
    server.listen(this.options.port, LISTENING_ADDRESS, () => {
      if (this.#isClosed) server.close();
      else this.#explain('LISTENING', null);
    });
  }

  #mayCall({ remoteAddress }: Socket): boolean {
    if (this.#owner !== null && remoteAddress !== this.#owner) {
      if (remoteAddress) this.#turnAway(remoteAddress);
      return false;
    }
    const strangers = [...this.#sockets].filter((socket) => socket !== this.#reader?.socket);
    if (strangers.length >= MOST_STRANGERS) this.#hangUp(strangers[0]!);
    return true;
  }

  #turnAway(address: string) {
    this.options.onTurnedAway(address);
    // The first one stays told while it calls: several would take turns.
    this.#rival ??= address;
    if (this.#rival !== address) return;
    clearTimeout(this.#rivalGone);
    this.#rivalGone = setTimeout(() => this.#forgetRival(), RIVAL_MS);
    this.options.onChange();
  }

  #forgetRival() {
    clearTimeout(this.#rivalGone);
    this.#rival = null;
    this.options.onChange();
  }

  #hangUp(socket: Socket) {
    this.#sockets.delete(socket);
    // A command that the system has not delivered yet must not arrive once the cable is back: a reset drops it.
    if (this.#reader?.socket === socket && this.#reader.hasNewCommand) socket.resetAndDestroy();
    else socket.destroy();
  }

  /** Until the connection ends and all that came over it is taken. */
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
        const isUnderstood = await this.#take(socket, decoder.take(packet));
        if (isUnderstood) deadline = performance.now() + SILENCE_MS;
        // Garbage without a pause leaves no moment for the last look.
        else if (performance.now() > deadline + SILENCE_MS) hangUp();
        if (!this.#sockets.has(socket)) break;
        waitUntil(deadline);
      }
    } catch {
      // It was cut.
    }
    clearTimeout(silence);
    await this.#take(socket, decoder.end());
    this.#sockets.delete(socket);
    this.#end(socket);
  }

  #end(socket: Socket) {
    if (this.#reader?.socket === socket) {
      this.#reader = null;
      this.#explain('DISCONNECTED', LOST);
    } else if (!this.#server && this.#withoutReader.error !== FOREIGN) {
      this.#explain('READER_ERROR', NO_STATUS);
    }
  }

  /** Whether any of it was understood. */
  async #take(socket: Socket, units: Iterable<TrafficUnit>): Promise<boolean> {
    let isUnderstood = false;
    for (const turn of inTurns(units)) {
      if (!this.#sockets.has(socket)) return false;
      if (!this.#isWelcome(socket, turn)) {
        if (!this.#reader) this.#explain('LISTENING', FOREIGN);
        this.#hangUp(socket);
        return false;
      }
      const status = turn.findLast((unit) => unit.status)?.status;
      if (status) this.#hear(socket, status);
      isUnderstood ||= turn.some((unit) => unit.status || unit.reading);
      if (!isUnderstood && !this.#reader) this.#explain('READER_ERROR', FOREIGN);
      await this.options.onTraffic(turn);
    }
    return isUnderstood;
  }

  /** Anybody in the network can call an open port: he is a reader once he has told a status, and nothing before it. */
  #isWelcome(socket: Socket, [first]: TrafficUnit[]): boolean {
    return !this.#server || this.#reader?.socket === socket || Boolean(first?.status);
  }

  #hear(socket: Socket, status: ReaderStatus) {
    const isNew = this.#reader?.socket !== socket;
    for (const other of this.#sockets) if (other !== socket) this.#hangUp(other);
    this.#reader = { socket, status, hasNewCommand: false };
    if (isNew) {
      this.#withoutReader = { device_status: 'DISCONNECTED', error: null };
      const address = socket.remoteAddress ?? this.#owner ?? '';
      this.#owner = address;
      this.options.onReader(status, address);
    }
    this.options.onChange();
  }
}
