/*
 * Runs GraphQL operations over WebSockets, for which the HTTP server hands over its upgrade
 * requests. Each operation first passes `prepareExecution`, which builds its context, applies the
 * limits for remote clients, and parses and validates the document. Results wait until everything
 * stored is on the disk, and errors are formatted before they are sent. Closing gives the clients
 * a limited time to leave.
 */
import { getOperationAST, GraphQLError, OperationTypeNode, type ExecutionArgs } from 'graphql';
import type { Context, SubscribePayload } from 'graphql-ws';
import { useServer, type Extra } from 'graphql-ws/use/ws';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { WebSocketServer, type WebSocket } from 'ws';
import { Refusal } from '../refusals';
import type { BackendContext } from '../resolvers/backendContext';
import { REMOTE_LIMITS } from './remoteLimits';
import type { Documents } from './documents';
import type { BackendSchema } from './schema';

const CLOSE_TIMEOUT_MS = 1000;

interface SocketEndpointOptions {
  schema: BackendSchema;
  documents: Documents;
  remoteClientDocuments: Documents;
  contextOf(request: IncomingMessage, idToken: string, socket: WebSocket): Promise<BackendContext>;
  formatError(error: GraphQLError): GraphQLError;
  /** Resolves when everything stored is on the disk. */
  flushed(): Promise<void>;
}

export interface SocketEndpoint {
  upgrade(request: IncomingMessage, socket: Duplex, head: Buffer): void;
  close(): Promise<void>;
}

type Client = Context<Record<string, unknown> | undefined, Extra>;

export function createSocketEndpoint(options: SocketEndpointOptions): SocketEndpoint {
  const { schema, contextOf, formatError, flushed } = options;
  const sockets = new WebSocketServer({ noServer: true, maxPayload: REMOTE_LIMITS.bytes });

  /** Returns the operation to execute, or the reason for a refusal. */
  async function prepareExecution(
    client: Client,
    payload: SubscribePayload,
  ): Promise<ExecutionArgs | GraphQLError[]> {
    const { request, socket } = client.extra;
    // The page opens its socket before anyone signs in. A missing or expired token is therefore accepted here, and each
    // operation can send the current token.
    const idToken =
      textOf(payload.extensions?.Authorization) || textOf(client.connectionParams?.Authorization);
    const context = await contextOf(request, idToken, socket);
    const { remoteClient, caller } = context;
    // The library registers an operation before it calls `onSubscribe`, so the new one is already
    // counted here. The limit itself is still allowed, and one more is refused.
    if (remoteClient && Object.keys(client.subscriptions).length > REMOTE_LIMITS.subscriptions.ofSocket) {
      return [new Refusal('NotAuthorized')];
    }
    // The wait comes before parsing and validation, so that this work is also held back for a
    // remote client.
    await remoteClient?.turn();

    const documents = remoteClient ? options.remoteClientDocuments : options.documents;
    const { query, operationName, variables: variableValues } = payload;
    const document = parseDocument(documents, query);
    if (document instanceof GraphQLError) return [document];
    // The executable schema would not do here: its root fields are scalars, so every selection
    // below them would be an error.
    const errors = documents.validate(schema.schema, document);
    if (errors.length > 0) return [...errors];
    // Over a socket, a response cannot be sent in pieces.
    const isSubscription =
      getOperationAST(document, operationName)?.operation === OperationTypeNode.SUBSCRIPTION;
    // Without an account, only subscriptions pass. The wrapped resolvers then check the permission
    // for their field.
    if (!caller.account && !isSubscription) return [new Refusal('NotAuthorized')];
    return { schema: schema.schema, document, operationName, variableValues, contextValue: context };
  }

  const server = useServer(
    {
      ...schema,
      // The library executes returned arguments without validating them again, so the validation
      // must happen in this function. A returned array is sent to the client as errors.
      onSubscribe: (client, _id, payload) => prepareExecution(client, payload),
      onError: (_context, _id, _payload, errors) => errors.map((error) => formatError(error).toJSON()),
      onNext: async (_context, _id, _payload, _args, result) => {
        await flushed();
        // Undefined tells the library to send the result as it is.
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
      // A page that hangs does not close its socket.
      const force = setTimeout(() => clients.forEach((client) => client.terminate()), CLOSE_TIMEOUT_MS);
      // This waits until the clients have disconnected. One that does not react is cut off by the
      // timer after 1000 ms, which lets the wait end.
      await server.dispose();
      clearTimeout(force);
    },
  };
}

function parseDocument(documents: Documents, query: string) {
  try {
    return documents.parse(query);
  } catch (error) {
    // A syntax error belongs to the client and is returned as its answer. Anything else is thrown
    // on.
    if (error instanceof GraphQLError) return error;
    throw error;
  }
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');
