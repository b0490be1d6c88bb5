import type { Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { FairSlotPool } from '../../renderer/domain/rules/fairSlotPool';
import type { RemoteClient } from '../messages/publisher';
import { isLoopbackAddress } from './addresses';
import { ResponseLimiter } from './responseLimiter';
import { RemoteClientConnection } from './remoteClientConnection';
import { RemoteClientTurns } from './remoteClientTurns';

/**
 * Limits for callers without a token. Every phone at the finish can reach this port, but none may delay a reading or
 * fill the memory. Hundreds of displays fit into these limits.
 */
export const REMOTE_LIMITS = {
  /** Size of a request, or of a message over a socket. */
  bytes: 16 * 1024,
  /** Number of fields in a document with all its fragments expanded. */
  fields: 400,
  rootFields: 3,
  connections: 1500,
  subscriptions: { ofSocket: 16, ofAll: 1000 },
  /** Number of unread messages in one subscription. */
  unread: 2000,
  responseMs: 60_000,
  idleMs: 15_000,
};

export class RemoteLimits {
  readonly #turns = new RemoteClientTurns();
  readonly #answers = new ResponseLimiter();
  readonly #connections = new FairSlotPool(REMOTE_LIMITS.connections);
  readonly #subscriptions = new FairSlotPool(REMOTE_LIMITS.subscriptions.ofAll);

  /** Returns the connection that the server should use instead. Connections from this computer are not limited. */
  admit(connection: Socket): Duplex {
    const address = connection.remoteAddress ?? '';
    if (isLoopbackAddress(address)) return connection;
    const close = () => connection.destroy();
    connection.setTimeout(REMOTE_LIMITS.idleMs, close);
    connection.once('close', this.#connections.acquire(address, close));
    return new RemoteClientConnection(connection, () => this.#turns.take(address));
  }

  remoteClientAt(address = ''): RemoteClient {
    return {
      turn: () => this.#turns.take(address),
      beginResponse: () => this.#answers.begin(address),
      reserveSubscription: (lose) => this.#subscriptions.acquire(address, lose),
      maxUnread: REMOTE_LIMITS.unread,
    };
  }
}
