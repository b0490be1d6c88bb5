import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Duplex } from 'node:stream';
import { isForOtherLaunch } from '../../settings/launch';
import { sendHtmlPage } from './htmlPage';
import { BodyTooLarge, sendJson, type Route } from './http';

interface Upgrade {
  request: IncomingMessage;
  socket: Duplex;
  head: Buffer;
  url: URL;
}

export type SocketRoute = (upgrade: Upgrade) => Promise<void> | void;

const THIS_COMPUTER = '(([a-z0-9-]+\\.)?localhost|127\\.0\\.0\\.1|\\[::1\\])(:\\d+)?';
/** A website can point its own host name to this computer. Without this check, it could then read every response. */
const OWN_HOST = new RegExp(`^${THIS_COMPUTER}$`);
/**
 * The application's page is a file. Without this check, a script on any website could sign in with an account on this
 * computer.
 */
const OWN_PAGE = new RegExp(`^(file://|https?://${THIS_COMPUTER})$`);

/**
 * Routes have names such as "GET /help". A trailing "*" matches every path with that prefix. An exact match takes
 * precedence, then the longest matching prefix.
 */
export function routeRequests(routes: Map<string, Route>, launch: string) {
  async function serve(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const { method, headers } = request;
    const isOwnPage = OWN_PAGE.test(headers.origin ?? '');
    // A website cannot read the response to a form that it sends here, but the form would still take effect.
    const isForeignForm = method === 'POST' && headers.origin !== undefined && !isOwnPage;
    if (!OWN_HOST.test(headers.host ?? '') || isForeignForm) {
      response.writeHead(403).end();
      return;
    }
    if (isOwnPage) response.setHeader('Access-Control-Allow-Origin', headers.origin!);
    if (method === 'OPTIONS') {
      response.writeHead(204, {
        'Access-Control-Allow-Methods': 'GET, POST, PUT',
        'Access-Control-Allow-Headers': headers['access-control-request-headers'] ?? '',
        'Access-Control-Max-Age': '86400',
      });
      response.end();
      return;
    }
    const url = addressOf(request);
    const found = url && findRoute(routes, `${method} ${url.pathname}`);
    if (found) return found.route({ request, response, url, rest: found.rest });
    sendHtmlPage(response, 'Not here', '<p>The stand-in for the cloud has no such page.</p>', 404);
  }

  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    if (isForOtherLaunch(request.url, launch)) return void request.socket.destroy();
    await serve(request, response).catch((error: unknown) => {
      // The client disconnected before it had sent its whole request.
      if (error === request.errored) return;
      if (error instanceof BodyTooLarge) {
        return sendJson(response, 413, { message: 'The request is too large.' });
      }
      console.error('The stand-in for the cloud failed to handle a request:', error);
      if (!response.headersSent) response.writeHead(500);
      response.end();
    });
  };
}

/** Routes are named by their path alone. */
export function routeSockets(routes: Map<string, SocketRoute>, launch: string) {
  async function serve(request: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> {
    const { host = '', origin } = request.headers;
    // Browsers let any website open a socket. The application's page is a file, and may send the origin "null" here.
    const isWelcome = OWN_HOST.test(host) && (!origin || origin === 'null' || OWN_PAGE.test(origin));
    const url = isWelcome ? addressOf(request) : null;
    const found = url && findRoute(routes, url.pathname);
    return found ? found.route({ request, socket, head, url }) : refuseSocket(socket);
  }

  return async (request: IncomingMessage, socket: Duplex, head: Buffer): Promise<void> => {
    if (isForOtherLaunch(request.url, launch)) return void socket.destroy();
    socket.on('error', () => socket.destroy());
    await serve(request, socket, head).catch((error: unknown) => {
      console.error('The stand-in for the cloud failed to handle a request:', error);
      socket.destroy();
    });
  };
}

export function refuseSocket(socket: Duplex): void {
  socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n');
}

export function below(path: string, routes: Record<string, Route>): Record<string, Route> {
  return Object.fromEntries(
    Object.entries(routes).map(([name, route]) => [name.replace(' /', ` ${path}/`), route]),
  );
}

function addressOf({ headers, url }: IncomingMessage): URL | null {
  const address = `http://${headers.host}${url}`;
  return URL.canParse(address) ? new URL(address) : null;
}

function findRoute<Found>(routes: Map<string, Found>, name: string): { route: Found; rest: string } | null {
  const exact = name.endsWith('*') ? undefined : routes.get(name);
  if (exact) return { route: exact, rest: '' };
  const [beginning] = [...routes.keys()]
    .filter((key) => key.endsWith('*') && name.startsWith(key.slice(0, -1)))
    .sort((a, b) => b.length - a.length);
  return beginning ? { route: routes.get(beginning)!, rest: name.slice(beginning.length - 1) } : null;
}
