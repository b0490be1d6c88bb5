/*
 * Serves GraphQL subscriptions over WebSockets, with one subscription for each socket. A page
 * sends connection_init, gets an acknowledgement and then sends start, whose payload carries the
 * credentials and the operation. Results reach the page through a sink, whether they come from the
 * backend or from the cloud's own topics, and closing the socket ends the source.
 */
import { subscribe, validate, type ExecutionArgs } from 'graphql';
import type { Sink } from 'graphql-ws';
import { WebSocketServer, type WebSocket } from 'ws';
import type { BackendProxy } from '../proxy/backendProxy';
import { sendToPage } from '../server/pageSockets';
import type { SocketRoute } from '../server/router';
import type { CloudApi } from './cloudApi';

const MAX_MESSAGE_BYTES = 64 * 1024;

interface PageMessage {
  id?: string;
  type?: string;
  payload?: { data?: string; extensions?: { authorization?: Record<string, unknown> } };
}

/** A page opens one socket for each subscription, and reopens it when it closes. */
export function createRealtimeRoute(api: CloudApi, backend: BackendProxy): SocketRoute {
  const server = new WebSocketServer({ noServer: true, maxPayload: MAX_MESSAGE_BYTES });

  async function start(page: WebSocket, { id, payload }: PageMessage): Promise<void> {
    // Repeats the id of the page's start message, so that the page can match each answer to its
    // subscription.
    const send = (type: string, content?: object) => sendToPage(page, { id, type, payload: content });
    const sink: Sink<object> = {
      next: (result) => send('data', result),
      // When the backend is gone, the page must reconnect and refetch what it has missed.
      error: (errors) => (Array.isArray(errors) ? send('error', { errors }) : page.close()),
      complete: () => send('complete'),
    };
    // Browsers cannot set their own headers on a WebSocket, so the credentials arrive inside the
    // message.
    const authorization = payload?.extensions?.authorization;
    const context = await api.contextOf(authorization?.Authorization, authorization?.['x-api-key']);
    const parsed = api.read(payload?.data ?? '', context);
    if (!parsed) return sink.error([{ message: 'The subscription cannot be read.' }]);
    // The page may have closed while its token was checked. Its close event would then be over,
    // and nothing would stop a subscription begun now.
    if (page.readyState !== page.OPEN) return;

    const { operation, document } = parsed;
    // The backend's subscribe returns the function that ends the subscription, and it runs when
    // the page closes.
    if (parsed.isForBackend) return void page.once('close', backend.subscribe(operation, context, sink));
    const { operationName, variables: variableValues } = operation;
    const args = { schema: api.schema, document, operationName, variableValues, contextValue: context };
    await runOwnSubscription(page, args, sink);
  }

  function serve(page: WebSocket): void {
    let hasStarted = false;
    async function receive(text: Buffer): Promise<void> {
      const message = JSON.parse(String(text)) as PageMessage;
      if (message.type === 'connection_init') return sendToPage(page, { type: 'connection_ack' });
      if (message.type !== 'start' || hasStarted) return page.close();
      // Set before the first await inside start, so a second start message that arrives meanwhile
      // closes the socket instead of opening another subscription.
      hasStarted = true;
      await start(page, message);
    }
    // An error event without a listener would be thrown and could end the whole process.
    page.on('error', () => page.terminate());
    page.on('message', (text: Buffer) => void receive(text).catch(() => page.terminate()));
  }

  return ({ request, socket, head }) => server.handleUpgrade(request, socket, head, serve);
}

async function runOwnSubscription(page: WebSocket, args: ExecutionArgs, sink: Sink<object>): Promise<void> {
  // subscribe does not validate the document by itself, so this must come first.
  const errors = validate(args.schema, args.document);
  const results = errors.length > 0 ? { errors } : await subscribe(args);
  // A failed subscribe returns a plain result with errors instead of an iterator.
  if (!(Symbol.asyncIterator in results)) return sink.error(results.errors);
  const stop = () => void results.return();
  // If the page closed while subscribe was running, its close event will not come again, so the
  // iterator is stopped directly.
  if (page.readyState === page.OPEN) page.once('close', stop);
  else stop();
  // Runs for as long as the subscription lasts; stop ends the iterator and with it this loop.
  for await (const result of results) sink.next(result);
}
