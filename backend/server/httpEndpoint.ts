import type { execute, ExecutionResult, GraphQLError } from 'graphql';
import { createHandler } from 'graphql-http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import type { Writable } from 'node:stream';
import { constants, createGzip } from 'node:zlib';
import type { BackendContext } from '../resolvers/backendContext';
import { piecesOfLongAnswer } from '../resolvers/longLists';
import { letReadingsIn } from '../turns';
import { BUDGET } from './budget';
import type { Documents } from './documents';
import type { BackendSchema } from './schema';

const MEGABYTE = 1024 * 1024;
/** Imports of participants and passings come in one request. */
const LARGEST_BODY = 256 * MEGABYTE;

interface HttpEndpointOptions {
  schema: BackendSchema;
  documents: Documents;
  guestDocuments: Documents;
  contextOf(request: IncomingMessage): Promise<BackendContext>;
  formatError(error: Readonly<GraphQLError | Error>): GraphQLError | Error;
  /** Resolves when what was stored is on the disk. */
  flushed(): Promise<void>;
}

/** What a request has with it on its way through the handler. */
interface AnswerContext {
  backendContext: BackendContext;
  /** The text of an answer that is too long for one piece. */
  pieces?: Iterable<string>;
}

const LONG_ANSWER = {
  status: 200,
  statusText: 'OK',
  headers: { 'content-type': 'application/json; charset=utf-8' },
};

export type HttpEndpoint = (request: IncomingMessage, response: ServerResponse) => Promise<void>;

export function createHttpEndpoint(options: HttpEndpointOptions): HttpEndpoint {
  const { schema, contextOf, formatError, flushed } = options;
  const handlerOf = (documents: Documents) =>
    createHandler<IncomingMessage, AnswerContext>({
      schema: schema.schema,
      execute: schema.execute as typeof execute,
      parse: documents.parse,
      validate: documents.validate,
      context: (request) => request.context.backendContext as never,
      formatError,
      onOperation: ({ context }, _args, result) => {
        context.pieces = piecesOfLongAnswer(result as ExecutionResult);
        return context.pieces && [null, LONG_ANSWER];
      },
    });
  const answerAccount = handlerOf(options.documents);
  const answerGuest = handlerOf(options.guestDocuments);
  /** To guests, by their connections. */
  const lastAnswers = new WeakMap<Socket, ServerResponse>();

  async function answer(response: ServerResponse, backendContext: BackendContext, body: string) {
    const { guest } = backendContext;
    const context: AnswerContext = { backendContext };
    if (guest) {
      const end = await guest.beginAnswer();
      if (response.destroyed) return end();
      response.once('close', end);
      endWhenLate(response);
      await guest.turn();
      if (response.destroyed) return;
    }
    const [text, init] = await (guest ? answerGuest : answerAccount)({
      method: 'POST',
      url: '/graphql',
      // Always the plain media type: then errors too are answered with status 200.
      headers: { 'content-type': 'application/json', accept: 'application/json' },
      body,
      raw: response.req,
      context,
    });
    await flushed();
    // Displays and kiosks share a weak wireless network; the operator's page is on this computer.
    const output = guest && context.pieces ? compressed(response) : response;
    response.writeHead(init.status, init.headers);
    await guest?.turn();
    for (const piece of context.pieces ?? []) {
      await flushed();
      if (!output.write(piece)) await drained(output, response);
      if (response.req.socket.destroyed) return;
      await (guest ? guest.turn() : letReadingsIn());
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
    if (context.guest) {
      // A browser sends nothing more before it has its answer. Whoever does would have many of them made at once.
      if (lastAnswers.get(request.socket)?.writableEnded === false) return void request.socket.destroy();
      lastAnswers.set(request.socket, response);
    }
    const body = await readBody(request, context.guest ? BUDGET.bytes : LARGEST_BODY);
    if (body === null) return reply(response, 413, 'The request is too large.');
    return answer(response, context, body);
  };
}

/** Each answer that is still being read holds a view as it was then. */
function endWhenLate(response: ServerResponse): void {
  const end = setTimeout(() => response.destroy(), BUDGET.answerMs);
  response.once('close', () => clearTimeout(end));
}

/** As small as the usual ones for such answers, with an eighth of their memory: hundreds may be read at once. */
const GZIP = { level: constants.Z_BEST_SPEED, windowBits: 12, memLevel: 5 };

/** Where to write an answer so that it leaves compressed, if the client can read that. It takes no time of this thread. */
function compressed(response: ServerResponse): Writable {
  if (!/\bgzip\s*(,|$)/.test(response.req.headers['accept-encoding'] ?? '')) return response;
  const gzip = createGzip(GZIP);
  response.setHeader('Content-Encoding', 'gzip');
  response.on('close', () => gzip.destroy());
  gzip.on('error', () => response.destroy()).pipe(response);
  return gzip;
}

/** Waits until the answer, or what leads into it, takes more; resolves too when the client is gone. */
function drained(output: Writable, response: ServerResponse): Promise<void> {
  const { socket } = response.req;
  if (socket.destroyed) return Promise.resolve();
  return new Promise((resolve) => {
    const go = () => {
      output.off('drain', go);
      socket.off('close', go);
      resolve();
    };
    output.on('drain', go);
    socket.on('close', go);
  });
}

/** Answers in the form of a GraphQL error, which the page can show. */
export function reply(response: ServerResponse, status: number, message?: string): void {
  if (message) response.setHeader('Content-Type', 'application/json; charset=utf-8');
  if (status === 413) response.setHeader('Connection', 'close');
  response.writeHead(status);
  response.end(message && JSON.stringify({ errors: [{ message }] }));
}

/** Null when it is larger than allowed; the rest is then thrown away unread. */
async function readBody(request: IncomingMessage, limit: number): Promise<string | null> {
  if (Number(request.headers['content-length']) > limit) return null;
  const chunks: Buffer[] = [];
  let size = 0;
  // Stopping half-way must not cut the connection, or the client never sees why.
  const parts = request.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>;
  for await (const chunk of parts) {
    size += chunk.length;
    if (size > limit) return null;
    chunks.push(chunk);
  }
  return Buffer.concat(chunks).toString('utf8');
}
