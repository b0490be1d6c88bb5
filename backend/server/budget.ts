import type { Socket } from 'node:net';
import type { Duplex } from 'node:stream';
import { FairShares } from '../../renderer/domain/rules/fairShares';
import type { Guest } from '../messages/publisher';
import { isLoopbackAddress } from './addresses';
import { AnswersAtOnce } from './answersAtOnce';
import { GuestConnection } from './guestConnection';
import { GuestTurns } from './guestTurns';

/**
 * What guests, the callers without a token, may take all together. Every phone at the finish can reach this port, and
 * none of them may hold a reading up or fill the memory. Hundreds of displays fit in.
 */
export const BUDGET = {
  /** Of a request or a socket's message. */
  bytes: 16 * 1024,
  /** Of a document, with its fragments counted out. */
  fields: 400,
  rootFields: 3,
  connections: 1500,
  subscriptions: { ofSocket: 16, ofAll: 1000 },
  /** Of one subscription, in messages. */
  unread: 2000,
  /** For reading an answer. */
  answerMs: 60_000,
  /** A connection that neither sends nor reads for so long is closed. */
  idleMs: 15_000,
};

/** Keeps the accounts of the guests, each by its address. */
export class Budget {
  readonly #turns = new GuestTurns();
  readonly #answers = new AnswersAtOnce();
  readonly #connections = new FairShares(BUDGET.connections);
  readonly #subscriptions = new FairShares(BUDGET.subscriptions.ofAll);

  /** What to serve in place of a new connection. Those of this computer are served as they are. */
  admit(connection: Socket): Duplex {
    const address = connection.remoteAddress ?? '';
    if (isLoopbackAddress(address)) return connection;
    const close = () => connection.destroy();
    connection.setTimeout(BUDGET.idleMs, close);
    connection.once('close', this.#connections.take(address, close));
    return new GuestConnection(connection, () => this.#turns.take(address));
  }

  guestAt(address = ''): Guest {
    return {
      turn: () => this.#turns.take(address),
      beginAnswer: () => this.#answers.begin(address),
      takeSubscription: (lose) => this.#subscriptions.take(address, lose),
      mostUnread: BUDGET.unread,
    };
  }
}
