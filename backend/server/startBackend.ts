import { GraphQLError } from 'graphql';
import { once } from 'node:events';
import { createServer, type IncomingMessage, type Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { isForOtherLaunch } from '../../settings/launch';
import { isPortTaken } from '../../settings/portTaken';
import { PROXY_HEADER } from '../../settings/settings';
import type { Log } from '../log';
import type { RefusalReason } from '../refusals';
import type { Backend, BackendContext } from '../resolvers/backendContext';
import { backendResolvers } from '../resolvers/backendResolvers';
import { syncStatus } from '../resolvers/cloudSync';
import { isAllowedOrigin, isLoopbackAddress, isOwnHost, isScreenOrigin } from './addresses';
import { createParts, type PartsOptions } from './backendParts';
import { RemoteLimits } from './remoteLimits';
import { Documents } from './documents';
import { validateForRemoteClient } from './remoteClientDocuments';
import { createHttpEndpoint, reply } from './httpEndpoint';
import { buildBackendSchema } from './schema';
import { createSocketEndpoint } from './socketEndpoint';

export interface BackendOptions extends PartsOptions {
  /** 0 selects any free port. */
  port: number;
  /** The first of the ports on which the live screens may be served. */
  screensPort: number;
  /** Called when another process has been using the port for some time, and again when the port is free. */
  onPortTaken?: (isTaken: boolean) => void;
  /** Identifies the launch of the application that this backend belongs to. */
  launch?: string;
  /** For example, a development server. */
  developmentOrigins?: readonly string[];
}

export interface RunningBackend extends Backend {
  port: number;
  isTimingActive(): boolean;
  /** Resolves when everything is written and the port is free. */
  close(): Promise<void>;
}

const STATUS_INTERVAL_MS = 2000;
const KEEP_ALIVE_MS = 120_000;

export async function startBackend(options: BackendOptions): Promise<RunningBackend> {
  const { screensPort, log, launch = '', developmentOrigins = [] } = options;
  const { backend, flushed, stop, closeStorage } = createParts(options);
  const { accounts, publisher, timing, readers, simulator } = backend;

  const remoteLimits = new RemoteLimits();
  const contextOf = async (
    request: IncomingMessage,
    idToken: string,
    disconnect: () => void,
  ): Promise<BackendContext> => {
    const isLoopback = isLoopbackAddress(request.socket.remoteAddress);
    const isScreen = isScreenOrigin(request.headers.origin, screensPort);
    const isWeb = request.headers.origin === undefined && PROXY_HEADER in request.headers;
    const account = isLoopback ? await accounts.accountOf(idToken, !isScreen && !isWeb) : null;
    const remoteClient = account ? null : remoteLimits.remoteClientAt(request.socket.remoteAddress);
    return {
      backend,
      caller: { isLoopback, isScreen, isWeb, account, idToken },
      remoteClient,
      connection: request.socket,
      disconnect,
    };
  };

  const formatError = (error: Readonly<GraphQLError | Error>): GraphQLError => {
    const cause = error instanceof GraphQLError ? (error.originalError ?? error) : error;
    if (cause instanceof GraphQLError) return error as GraphQLError;
    if (!(error instanceof GraphQLError)) return new GraphQLError(error.message);
    log.error(`${error.path?.[0] ?? 'request'} failed`, cause);
    return new GraphQLError(failureText(cause), { path: error.path });
  };

  const documents = new Documents();
  const remoteClientDocuments = new Documents(validateForRemoteClient);
  const schema = buildBackendSchema(backendResolvers);
  const http = createHttpEndpoint({
    schema,
    documents,
    remoteClientDocuments,
    formatError,
    flushed,
    contextOf: (request) => contextOf(request, request.headers.authorization ?? '', () => undefined),
  });
  const sockets = createSocketEndpoint({
    schema,
    documents,
    remoteClientDocuments,
    formatError,
    flushed,
    contextOf: async (request, idToken, socket) => {
      const context = await contextOf(request, idToken, () => socket.terminate());
      const { isLoopback, isScreen } = context.caller;
      const isOwnPage = isLoopback && !isScreen && request.headers.origin !== undefined;
      return isOwnPage ? { ...context, remoteClient: null } : context;
    },
  });

  let port = options.port;
  const isAllowed = (request: IncomingMessage) =>
    isOwnHost(request.headers.host, port) &&
    isAllowedOrigin(
      request.headers.origin,
      isLoopbackAddress(request.socket.remoteAddress),
      screensPort,
      developmentOrigins,
    );
  const pathOf = (request: IncomingMessage) => request.url?.split('?')[0];

  const server = createServer((request, response) => {
    if (isForOtherLaunch(request.url, launch)) return void request.socket.destroy();
    if (!isAllowed(request)) return reply(response, 403, 'NotAuthorized');
    const { origin } = request.headers;
    if (origin) {
      response.setHeader('Access-Control-Allow-Origin', origin);
      response.setHeader('Vary', 'Origin');
      response.setHeader('Access-Control-Allow-Methods', 'POST');
      response.setHeader('Access-Control-Allow-Headers', 'Content-Type, Authorization, X-TVK-QA-Identity');
      response.setHeader('Access-Control-Max-Age', '600');
    }
    if (pathOf(request) !== '/graphql') return reply(response, 404, 'There is nothing here.');
    http(request, response).catch((error: unknown) => {
      // A client that disconnects during a request must not fill the log.
      if (!request.complete) return;
      log.error('request failed', error);
      if (response.headersSent) response.destroy();
      else reply(response, 500, failureText(error));
    });
  });
  // A client may reuse its connection after a long pause. If the backend had closed it, the request would be lost.
  server.keepAliveTimeout = KEEP_ALIVE_MS;
  // Connections from the network must pass the limits before the server accepts them.
  const [serve] = server.listeners('connection') as [(connection: Duplex) => void];
  server.removeAllListeners('connection').on('connection', (connection) => {
    serve.call(server, remoteLimits.admit(connection));
  });
  server.on('upgrade', (request, socket, head) => {
    if (isForOtherLaunch(request.url, launch)) return void socket.destroy();
    if (isAllowed(request) && pathOf(request) === '/subscriptions') {
      return sockets.upgrade(request, socket, head);
    }
    socket.on('error', () => socket.destroy());
    socket.end('HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n', () => socket.destroy());
  });

  // The stand-in for the cloud may not be ready when a page first requests its account. Without internet, the page only
  // tries again when it receives this message.
  const statusTimer = setInterval(
    () => publisher.publish('realmUpdated', syncStatus(backend)),
    STATUS_INTERVAL_MS,
  );
  void accounts.owner.then(() => clearInterval(statusTimer));

  port = await listen(server, options, log);
  log.info(`listening on port ${port}`);

  const close = async () => {
    clearInterval(statusTimer);
    // If the disk fails, this must throw before anything is stopped, so that the backend can continue.
    await flushed();
    stop();
    await Promise.all([sockets.close(), closeServer(server)]);
    await closeStorage();
  };
  const isTimingActive = () => timing.isBusy || simulator.isRunning || readers.isAnyConnected;
  return Object.assign(backend, { port, isTimingActive, close });
}

/** A full disk has its own message, because only the operator can free space. */
function failureText(cause: unknown): RefusalReason {
  const code = (cause as NodeJS.ErrnoException | undefined)?.code ?? '';
  const isDiskFull = ['SQLITE_FULL', 'ENOSPC'].includes(code);
  return isDiskFull ? 'The disk is full.' : 'The timing backend could not do this.';
}

const CLOSE_TIMEOUT_MS = 2000;

/** Browsers keep connections open that they never use, so this does not wait for long. */
async function closeServer(server: Server): Promise<void> {
  const closed = new Promise((resolve) => server.close(resolve));
  server.closeIdleConnections();
  const force = setTimeout(() => server.closeAllConnections(), CLOSE_TIMEOUT_MS);
  await closed;
  clearTimeout(force);
}

const RETRY_MS = 500;
/** The previous process may still be closing. */
const TRIES_BEFORE_NOTICE = 20;

async function listen(server: Server, { port, onPortTaken }: BackendOptions, log: Log): Promise<number> {
  for (let tries = 1; ; tries++) {
    try {
      await once(server.listen(port), 'listening');
      if (tries > TRIES_BEFORE_NOTICE) onPortTaken?.(false);
      const address = server.address();
      return typeof address === 'object' && address ? address.port : port;
    } catch (error) {
      if (!isPortTaken(error)) throw error;
      if (tries === 1) log.info(`port ${port} is taken, trying again`);
      if (tries === TRIES_BEFORE_NOTICE) onPortTaken?.(true);
      await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
    }
  }
}
