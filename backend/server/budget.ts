import type { Socket } from 'node:net';
import type { Guest } from '../messages/publisher';
import { isLoopbackAddress } from './addresses';
import { GuestTurns } from './guestTurns';

/**
 * What guests, the callers without a token, may take. Every phone at the finish can reach this port, and none of them
 * may hold a reading up or fill the memory. Fifty displays fit in, also behind one address.
 */
export const BUDGET = {
  /** Of a request or a socket's message. */
  bytes: 16 * 1024,
  /** Of a document, with its fragments counted out. */
  fields: 400,
  rootFields: 3,
  connections: { ofAddress: 400, ofAll: 1500 },
  /** Requests and socket messages of one address. */
  messagesPerSecond: 1000,
  /** Queries of one address that are being answered, and those that wait for it. */
  queries: { answered: 8, waiting: 400 },
  subscriptions: { ofSocket: 16, ofAddress: 400, ofAll: 1000 },
  /** Of one subscription, and of one socket whose client sends on without reading. */
  unread: { messages: 2000, bytes: 4 * 1024 * 1024 },
  /** A connection that neither sends nor reads for so long is closed. */
  idleMs: 15_000,
};

/** What one address has taken. */
interface Use {
  connections: number;
  subscriptions: number;
  queries: number;
  waitingQueries: (() => void)[];
  second: number;
  messagesInSecond: number;
}

/** Gives back what was taken. */
type Release = () => void;

/** Keeps the accounts of the guests, each by its address. */
export class Budget {
  readonly #uses = new Map<string, Use>();
  readonly #useOfConnection = new WeakMap<Socket, Use>();
  readonly #turns = new GuestTurns();
  #foreignConnections = 0;
  #subscriptions = 0;

  /** For every new connection. This computer always gets one. */
  takeConnection(connection: Socket): void {
    const address = connection.remoteAddress ?? '';
    const use = this.#uses.get(address) ?? unused();
    const foreign = isLoopbackAddress(address) ? 0 : 1;
    const { ofAddress, ofAll } = BUDGET.connections;
    if (foreign && (use.connections >= ofAddress || this.#foreignConnections >= ofAll)) {
      return void connection.destroy();
    }
    if (foreign) connection.setTimeout(BUDGET.idleMs);
    this.#uses.set(address, use);
    this.#useOfConnection.set(connection, use);
    use.connections += 1;
    this.#foreignConnections += foreign;
    connection.once('close', () => {
      use.connections -= 1;
      this.#foreignConnections -= foreign;
      if (use.connections === 0) this.#uses.delete(address);
    });
  }

  /** False: a foreign address sends too fast or without reading, and this connection of it was ended. */
  takeMessage(connection: Socket, unreadBytes = 0): boolean {
    if (connection.destroyed) return false;
    if (isLoopbackAddress(connection.remoteAddress)) return true;
    const use = this.#useOf(connection);
    const second = Math.floor(performance.now() / 1000);
    use.messagesInSecond = second === use.second ? use.messagesInSecond + 1 : 1;
    use.second = second;
    if (use.messagesInSecond > BUDGET.messagesPerSecond || unreadBytes > BUDGET.unread.bytes)
      connection.destroy();
    return !connection.destroyed;
  }

  /** Waits until the address may be answered once more. Null: too many wait already. */
  async takeQuery(connection: Socket): Promise<Release | null> {
    const use = this.#useOf(connection);
    if (use.queries < BUDGET.queries.answered) use.queries += 1;
    else if (use.waitingQueries.length >= BUDGET.queries.waiting) return null;
    else await new Promise<void>((resolve) => use.waitingQueries.push(resolve));
    return () => {
      const next = use.waitingQueries.shift();
      if (next) next();
      else use.queries -= 1;
    };
  }

  /** The share of whoever calls on this connection. */
  guestOn(connection: Socket): Guest {
    const use = this.#useOf(connection);
    return {
      turn: () => this.#turns.take(use),
      takeSubscription: () => this.#takeSubscription(use),
      mostUnread: BUDGET.unread.messages,
    };
  }

  #takeSubscription(use: Use): Release | null {
    const { ofAddress, ofAll } = BUDGET.subscriptions;
    if (use.subscriptions >= ofAddress || this.#subscriptions >= ofAll) return null;
    use.subscriptions += 1;
    this.#subscriptions += 1;
    return () => {
      use.subscriptions -= 1;
      this.#subscriptions -= 1;
    };
  }

  #useOf(connection: Socket): Use {
    return this.#useOfConnection.get(connection) ?? unused();
  }
}

const unused = (): Use => ({
  connections: 0,
  subscriptions: 0,
  queries: 0,
  waitingQueries: [],
  second: 0,
  messagesInSecond: 0,
});
