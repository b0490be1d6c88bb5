import { WebSocketServer, type WebSocket } from 'ws';
import type { Accounts } from '../graphql/accounts';
import { refuseSocket, type SocketRoute } from '../server/router';

/** A page that leaves so many bytes unread has stopped; it comes back by itself. */
const MOST_UNREAD = 16 * 1024 * 1024;

/** Tells the open pages of an event what the cloud has finished. A message is never repeated. */
export class Notifications {
  /** Pages only listen. */
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 1024 });
  readonly #pages = new Map<WebSocket, { company: string; eventToken: string }>();

  constructor(private readonly accounts: Accounts) {}

  /** The address holds the company's key: it must reach no log. */
  readonly route: SocketRoute = ({ request, socket, head, url }) => {
    const company = url.searchParams.get('user_api_token') ?? '';
    const eventToken = url.searchParams.get('event_token');
    if (!eventToken || !this.accounts.hasCompany(company)) return refuseSocket(socket);
    this.#server.handleUpgrade(request, socket, head, (page) => {
      this.#pages.set(page, { company, eventToken });
      page.on('error', () => page.terminate());
      page.on('close', () => this.#pages.delete(page));
    });
  };

  send<Message extends { notification: string }>(
    company: string,
    eventToken: string,
    message: Message,
  ): void {
    const text = JSON.stringify({ event_token: eventToken, ...message });
    for (const [page, wanted] of this.#pages) {
      if (wanted.company !== company || wanted.eventToken !== eventToken) continue;
      if (page.bufferedAmount > MOST_UNREAD) page.terminate();
      else page.send(text);
    }
  }
}
