import { WebSocketServer, type WebSocket } from 'ws';
import type { Accounts } from '../accounts/accounts';
import { sendToPage } from '../server/pageSockets';
import { refuseSocket, type SocketRoute } from '../server/router';

/**
 * A desktop page would hand a change of the settings back to the backend without end. A web page gets a device's
 * reading from the backend, once that has judged it.
 */
const NOT_FOR = { desktop: 'event_configuration_updated', web: 'cloud_passing_processed' };

/** Tells the open pages of an event what the cloud has finished. A message is never repeated. */
export class Notifications {
  /** Pages only listen. */
  readonly #server = new WebSocketServer({ noServer: true, maxPayload: 1024 });
  readonly #pages = new Map<
    WebSocket,
    { company: string; eventToken: string; build: keyof typeof NOT_FOR }
  >();

  constructor(private readonly accounts: Accounts) {}

  /** The address holds the company's key: it must reach no log. */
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
