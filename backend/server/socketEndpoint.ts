import type { GraphQLError } from 'graphql';
import { useServer } from 'graphql-ws/use/ws';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import type { BackendContext } from '../resolvers/backendContext';
import type { Documents } from './documents';
import type { BackendSchema } from './schema';

/** Clients send short documents only. */
const LARGEST_MESSAGE = 1024 * 1024;
const GOODBYE_MS = 1000;

interface SocketEndpointOptions {
  schema: BackendSchema;
  documents: Documents;
  contextOf(request: IncomingMessage, idToken: string, socket: WebSocket): Promise<BackendContext>;
  formatError(error: GraphQLError): GraphQLError;
  /** Resolves when what was stored is on the disk. */
  flushed(): Promise<void>;
}

export interface SocketEndpoint {
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void;
  close(): Promise<void>;
}

export function createSocketEndpoint(options: SocketEndpointOptions): SocketEndpoint {
  const { schema, documents, contextOf, formatError, flushed } = options;
  const sockets = new WebSocketServer({ noServer: true, maxPayload: LARGEST_MESSAGE });
  const server = useServer(
    {
      ...schema,
      parse: documents.parse,
      validate: documents.validate,
      // The page opens its socket before anyone signs in and keeps it: a missing or old token refuses nothing here.
      context: ({ connectionParams, extra }) =>
        contextOf(extra.request, textOf(connectionParams?.Authorization), extra.socket),
      onError: (_context, _id, _payload, errors) => errors.map((error) => formatError(error).toJSON()),
      onNext: async (_context, _id, _payload, _args, result) => {
        await flushed();
        if (!result.errors) return undefined;
        return { ...result, errors: result.errors.map((error) => formatError(error).toJSON()) };
      },
    },
    sockets,
  );
  return {
    upgrade: (request, socket, head) =>
      sockets.handleUpgrade(request, socket, head, (client) => sockets.emit('connection', client, request)),
    close: async () => {
      const clients = [...sockets.clients];
      // A page that hangs does not say goodbye.
      const force = setTimeout(() => clients.forEach((client) => client.terminate()), GOODBYE_MS);
      await server.dispose();
      clearTimeout(force);
    },
  };
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
