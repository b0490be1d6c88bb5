import { GraphQLError, type FormattedExecutionResult } from 'graphql';
import { createClient, type Sink } from 'graphql-ws';
import type { ServerResponse } from 'node:http';
import { pipeline } from 'node:stream/promises';
import { WebSocket } from 'ws';
import { withLaunch } from '../../settings/launch';
import { PROXY_HEADER, type Settings } from '../../settings/settings';
import { companyOf, type CloudContext } from '../accounts/cloudContext';
import { sendJson } from '../server/http';

const BACKEND_UNAVAILABLE =
  'The timing backend is not responding. What you see may be out of date, and nothing can be saved.';
const PROXY_HEADERS = { [PROXY_HEADER]: 'web' };

const OWN_EVENT = `query GetEventMaintenanceStatus($event_token: ID!) {
  getEventMaintenanceStatus(event_token: $event_token)
}`;

export interface Operation {
  query: string;
  operationName?: string | null;
  variables?: Record<string, unknown> | null;
}

class ProxySocket extends WebSocket {
  constructor(url: string, protocol: string) {
    super(url, protocol, { headers: PROXY_HEADERS });
  }
}

/**
 * Forwards requests of the web app to the timing backend on this computer. Each request carries the user's own token.
 */
export class BackendProxy {
  constructor(private readonly settings: Settings) {}

  /** Streams the backend's response, so that the list of a large event is never held in memory here. */
  async passOn(operation: Operation, context: CloudContext, response: ServerResponse): Promise<void> {
    const answer = await this.#post(operation, context);
    if (!answer?.body) return sendJson(response, 200, { errors: [{ message: BACKEND_UNAVAILABLE }] });
    response.writeHead(answer.status, { 'Content-Type': 'application/json; charset=utf-8' });
    await pipeline(answer.body, response).catch(() => response.destroy());
  }

  /** Returns the value of the document's only root field. Rejects with the backend's refusal. */
  async ask<Value>(query: string, variables: object, context: CloudContext): Promise<Value> {
    const answer = await this.#post({ query, variables: { ...variables } }, context);
    if (!answer) throw new GraphQLError(BACKEND_UNAVAILABLE);
    const { data, errors } = (await answer.json()) as FormattedExecutionResult<Record<string, Value>>;
    if (errors?.[0]) throw new GraphQLError(errors[0].message);
    return Object.values(data ?? {})[0] as Value;
  }

  /** Rejects unless the event belongs to the caller's company. */
  async requireOwnEvent(event_token: string, context: CloudContext): Promise<void> {
    await this.ask(OWN_EVENT, { event_token }, context);
  }

  /**
   * Returns the caller's company if it may store data about the event. If no company has stored such data yet, the
   * backend must confirm that the event belongs to the caller.
   */
  async ownerOf(event_token: string, known: string | undefined, context: CloudContext): Promise<string> {
    if (!known) await this.requireOwnEvent(event_token, context);
    return companyOf(context, known);
  }

  /**
   * Returns a function that ends the subscription. `sink.error` gets a list if the backend refuses the subscription,
   * and anything else if the connection is lost.
   */
  subscribe(operation: Operation, { idToken }: CloudContext, sink: Sink<object>): () => void {
    const client = createClient({
      url: this.#address('ws', '/subscriptions'),
      webSocketImpl: ProxySocket,
      connectionParams: { Authorization: idToken },
      retryAttempts: 0,
    });
    return client.subscribe(operation, sink);
  }

  #address(protocol: 'http' | 'ws', path: string): string {
    const { backendPort, launch } = this.settings;
    return withLaunch(`${protocol}://127.0.0.1:${backendPort}${path}`, launch);
  }

  #post(operation: Operation, context: CloudContext): Promise<Response | null> {
    companyOf(context);
    return fetch(this.#address('http', '/graphql'), {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: context.idToken, ...PROXY_HEADERS },
      body: JSON.stringify(operation),
    }).catch(() => null);
  }
}
