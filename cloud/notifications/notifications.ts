import { WebSocketServer, type WebSocket } from 'ws';
import type { Accounts } from '../accounts/accounts';
import { sendToPage } from '../server/pageSockets';
import { refuseSocket, type SocketRoute } from '../server/router';

/**
 * The notification that each build of the page does not get. A desktop page would return changed settings to the
 * backend in an endless loop. A web page gets device readings from the backend, after the backend has evaluated them.
 */
const NOT_FOR = { desktop: 'event_configuration_updated', web: 'cloud_passing_processed' };

/** Notifies the open pages of an event. Messages are never repeated. */
export class Notifications {
  /** Pages only listen, so the limit is small. */
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 1024 });
  readonly #pages = new Map<
    WebSocket,
    { company: string; eventToken: string; build: keyof typeof NOT_FOR }
  >();

  constructor(private readonly accounts: Accounts) {}

  /** The URL contains the company's token, so it must not be logged. */
  readonly route: SocketRoute = ({ request, socket, head, url }) => {
    const company = url.searchParams.get('user_api_token') ?? '';
    const eventToken = url.searchParams.get('event_token');
    if (!eventToken || !this.accounts.hasCompany(company)) return refuseSocket(socket);
    this.#server.handleUpgrade(request, socket, head, (page) => {
      this.#pages.set(page, { company, eventToken, build: url.pathname.endsWith('/') ? 'web' : 'desktop' });
      page.on('error', () => page.terminate());
      page.on('close', () => this.#pages.delete(page));
    });
  };

  send<Message extends { notification: string }>(
    company: string,
    eventToken: string,
    message: Message,
  ): void {
    for (const [page, wanted] of this.#pages) {
      if (wanted.company !== company || wanted.eventToken !== eventToken) continue;
      if (NOT_FOR[wanted.build] !== message.notification)
        sendToPage(page, { event_token: eventToken, ...message });
    }
  }
}
