/*
 * Sends commands to the browser and matches its answers to them by number. DevToolsPipe cuts the
 * incoming bytes into messages, settles the promise of the command that an answer belongs to, and
 * emits other messages as events on a session. A DevToolsSession adds its id to what it sends, and
 * the one without an id speaks for the browser as a whole.
 */
import { EventEmitter } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import type { CDPSession } from 'playwright-core';

type Command = Parameters<CDPSession['send']>[0];

interface Answer {
  id?: number;
  sessionId?: string;
  method?: string;
  params?: unknown;
  result?: unknown;
  error?: { message: string };
}

interface PendingCommand {
  method: string;
  resolve: (result: never) => void;
  reject: (error: Error) => void;
}

/**
 * The browser's debugging protocol: JSON messages, each followed by a NUL byte. Closing the pipes ends the browser, so
 * no browser outlives this process.
 */
export class DevToolsPipe {
  private lastId = 0;
  /**
   * The start of a message whose closing NUL byte has not arrived yet.
   */
  private unread: Buffer[] = [];
  private readonly pending = new Map<number, PendingCommand>();
  private readonly sessions = new Map<string, DevToolsSession>();
  readonly browser = new DevToolsSession(this);

  constructor(
    private readonly toBrowser: Writable,
    fromBrowser: Readable,
  ) {
    fromBrowser.on('data', (chunk: Buffer) => this.read(chunk));
    fromBrowser.on('close', () => this.close());
    fromBrowser.on('error', () => this.close());
    toBrowser.on('error', () => this.close());
    this.browser.onEvent('Target.detachedFromTarget', ({ sessionId }) => this.sessions.delete(sessionId));
  }

  /**
   * Returns the same object for the same id until the target detaches, so listeners stay on the
   * object that receives the events. Events for an id that was not requested here are dropped.
   */
  session(id: string): DevToolsSession {
    const session = this.sessions.get(id) ?? new DevToolsSession(this, id);
    this.sessions.set(id, session);
    return session;
  }

  send(method: string, params: unknown, sessionId?: string): Promise<never> {
    const id = ++this.lastId;
    return new Promise((resolve, reject) => {
      // No answer could arrive any more, so the promise would stay pending forever.
      if (!this.toBrowser.writable) return reject(new Error('The browser has exited.'));
      this.pending.set(id, { method, resolve, reject });
      this.toBrowser.write(`${JSON.stringify({ id, method, params, sessionId })}\0`);
    });
  }

  /**
   * For example, the chunks `{"id":1}␀{"id"` and `:2}␀` give two messages: the first is cut at
   * byte 8, and the remaining `{"id"` waits in `unread` for the second chunk. Bytes are joined
   * before decoding, so a character split between chunks stays whole.
   */
  private read(chunk: Buffer): void {
    let start = 0;
    for (let end = chunk.indexOf(0); end !== -1; end = chunk.indexOf(0, start)) {
      const text = Buffer.concat([...this.unread, chunk.subarray(start, end)]).toString('utf8');
      this.unread = [];
      start = end + 1;
      this.receive(JSON.parse(text) as Answer);
    }
    if (start < chunk.length) this.unread.push(chunk.subarray(start));
  }

  private receive(answer: Answer): void {
    if (answer.id === undefined) {
      const session = answer.sessionId ? this.sessions.get(answer.sessionId) : this.browser;
      if (answer.method) session?.emit(answer.method, answer.params);
      return;
    }
    const command = this.pending.get(answer.id);
    this.pending.delete(answer.id);
    if (answer.error) command?.reject(new Error(`${command.method}: ${answer.error.message}`));
    else command?.resolve(answer.result as never);
  }

  /**
   * Several stream events can lead here. After the first call, no commands are left to reject.
   */
  private close(): void {
    for (const { method, reject } of this.pending.values())
      reject(new Error(`${method}: the browser has exited.`));
    this.pending.clear();
    this.toBrowser.destroy();
  }
}

export class DevToolsSession extends EventEmitter {
  constructor(
    private readonly pipe: DevToolsPipe,
    readonly id?: string,
  ) {
    super();
  }

  /** `on`, with the types of the protocol's events. */
  readonly onEvent = this.on.bind(this) as unknown as CDPSession['on'];

  readonly send = ((method: Command, params?: unknown) =>
    this.pipe.send(method, params ?? {}, this.id)) as CDPSession['send'];
}
