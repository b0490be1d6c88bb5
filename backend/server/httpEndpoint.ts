import type { execute, ExecutionResult, GraphQLError } from 'graphql';
import { createHandler } from 'graphql-http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import type { Writable } from 'node:stream';
import { constants, createGzip } from 'node:zlib';
import type { BackendContext } from '../resolvers/backendContext';
import { piecesOfLongResponse } from '../resolvers/longLists';
import { yieldToReadings } from '../yieldToReadings';
import { REMOTE_LIMITS } from './remoteLimits';
import type { Documents } from './documents';
import type { BackendSchema } from './schema';

const MEGABYTE = 1024 * 1024;
/** An import sends all participants or passings in one request. */
const MAX_BODY_BYTES = 256 * MEGABYTE;

interface HttpEndpointOptions {
  schema: BackendSchema;
  documents: Documents;
  remoteClientDocuments: Documents;
  contextOf(request: IncomingMessage): Promise<BackendContext>;
  formatError(error: Readonly<GraphQLError | Error>): GraphQLError | Error;
  /** Resolves when everything stored is on the disk. */
  flushed(): Promise<void>;
}

interface RequestContext {
  backendContext: BackendContext;
  pieces?: Iterable<string>;
}

const LONG_RESPONSE = {
  status: 200,
  statusText: 'OK',
  headers: { 'content-type': 'application/json; charset=utf-8' },
};

export type HttpEndpoint = (request: IncomingMessage, response: ServerResponse) => Promise<void>;

export function createHttpEndpoint(options: HttpEndpointOptions): HttpEndpoint {
  const { schema, contextOf, formatError, flushed } = options;
  const handlerOf = (documents: Documents) =>
    createHandler<IncomingMessage, RequestContext>({
      schema: schema.schema,
      execute: schema.execute as typeof execute,
      parse: documents.parse,
      validate: documents.validate,
      context: (request) => request.context.backendContext as never,
      formatError,
      onOperation: ({ context }, _args, result) => {
        context.pieces = piecesOfLongResponse(result as ExecutionResult);
        return context.pieces && [null, LONG_RESPONSE];
      },
    });
  const handleAccountRequest = handlerOf(options.documents);
  const handleRemoteRequest = handlerOf(options.remoteClientDocuments);
  const lastResponses = new WeakMap<Socket, ServerResponse>();

  async function respond(response: ServerResponse, backendContext: BackendContext, body: string) {
    const { remoteClient } = backendContext;
    const context: RequestContext = { backendContext };
    if (remoteClient) {
      const release = await remoteClient.beginResponse();
      if (response.destroyed) return release();
      response.once('close', release);
      abortWhenLate(response);
      await remoteClient.turn();
      if (response.destroyed) return;
    }
    const [text, init] = await (remoteClient ? handleRemoteRequest : handleAccountRequest)({
      method: 'POST',
      url: '/graphql',
      // Because of the `application/json` media type, errors are also sent with status 200.
      headers: { 'content-type': 'application/json', accept: 'application/json' },
      body,
      raw: response.req,
      context,
    });
    await flushed();
    // Displays and kiosks share a weak wireless network, but the operator's page is on this computer.
    const output = remoteClient && context.pieces ? compressedStream(response) : response;
    response.writeHead(init.status, init.headers);
    await remoteClient?.turn();
    for (const piece of context.pieces ?? []) {
      await flushed();
      if (!output.write(piece)) await waitForDrain(output, response);
      if (response.req.socket.destroyed) return;
      await (remoteClient ? remoteClient.turn() : yieldToReadings());
    }
    output.end(text);
  }

  return async (request, response) => {
    if (request.method === 'OPTIONS') return reply(response, 204);
    if (request.method !== 'POST') return reply(response, 405, 'Send a POST request.');
    if (!/^application\/json\s*(;|$)/i.test(request.headers['content-type'] ?? '')) {
      return reply(response, 415, 'Send application/json.');
    }
    const context = await contextOf(request);
    if (context.remoteClient) {
      // A browser waits for each response before it sends the next request over the same connection. Any other client
      // could fill the memory with responses.
      if (lastResponses.get(request.socket)?.writableEnded === false) return void request.socket.destroy();
      lastResponses.set(request.socket, response);
    }
    const body = await readBody(request, context.remoteClient ? REMOTE_LIMITS.bytes : MAX_BODY_BYTES);
    if (body === null) return reply(response, 413, 'The request is too large.');
    return respond(response, context, body);
  };
}

/** The data of a response stays in memory until it is read. */
function abortWhenLate(response: ServerResponse): void {
  const end = setTimeout(() => response.destroy(), REMOTE_LIMITS.responseMs);
  response.once('close', () => clearTimeout(end));
}

/** Compresses as well as the defaults, with an eighth of the memory. Hundreds of responses may be sent at once. */
const GZIP = { level: constants.Z_BEST_SPEED, windowBits: 12, memLevel: 5 };

/** The compression runs in another thread. */
function compressedStream(response: ServerResponse): Writable {
  if (!/\bgzip\s*(,|$)/.test(response.req.headers['accept-encoding'] ?? '')) return response;
  const gzip = createGzip(GZIP);
  response.setHeader('Content-Encoding', 'gzip');
  response.on('close', () => gzip.destroy());
  gzip.on('error', () => response.destroy()).pipe(response);
  return gzip;
}

/** Also resolves when the client has disconnected. */
function waitForDrain(output: Writable, response: ServerResponse): Promise<void> {
  const { socket } = response.req;
  if (socket.destroyed) return Promise.resolve();
  return new Promise((resolve) => {
    const finish = () => {
      output.off('drain', finish);
      socket.off('close', finish);
      resolve();
    };
    output.on('drain', finish);
    socket.on('close', finish);
  });
}

/** Responds with a GraphQL error, which the page can show. */
export function reply(response: ServerResponse, status: number, message?: string): void {
  if (message) response.setHeader('Content-Type', 'application/json; charset=utf-8');
  if (status === 413) response.setHeader('Connection', 'close');
  response.writeHead(status);
  response.end(message && JSON.stringify({ errors: [{ message }] }));
}

/** Returns null if the body is larger than allowed. */
async function readBody(request: IncomingMessage, limit: number): Promise<string | null> {
  if (Number(request.headers['content-length']) > limit) return null;
  const chunks: Buffer[] = [];
  let size = 0;
  // The connection must stay open, so that the client receives the reason for a refusal.
  const parts = request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>;
  for await (const chunk of parts) {
    size += chunk.length;
    if (size > limit) return null;
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString('utf8');
}
