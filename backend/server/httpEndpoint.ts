import type { execute, ExecutionResult, GraphQLError } from 'graphql';
import { createHandler } from 'graphql-http';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { BackendContext } from '../resolvers/backendContext';
import { piecesOfLongAnswer } from '../resolvers/longLists';
import { letReadingsIn } from '../turns';
import type { Documents } from './documents';
import type { BackendSchema } from './schema';

const MEGABYTE = 1024 * 1024;
/** Imports of participants and passings come in one request. */
const LARGEST_BODY = 256 * MEGABYTE;
/** Without an account there is nothing to send but short queries. */
const LARGEST_FOREIGN_BODY = MEGABYTE;

interface HttpEndpointOptions {
  schema: BackendSchema;
  documents: Documents;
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
  const { schema, documents, contextOf, formatError, flushed } = options;
  const answer = createHandler<IncomingMessage, AnswerContext>({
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

  return async (request, response) => {
    if (request.method === 'OPTIONS') return reply(response, 204);
    if (request.method !== 'POST') return reply(response, 405, 'Send a POST request.');
    if (!/^application\/json\s*(;|$)/i.test(request.headers['content-type'] ?? '')) {
      return reply(response, 415, 'Send application/json.');
    }
    const context: AnswerContext = { backendContext: await contextOf(request) };
    const isForeign = context.backendContext.caller.account === null;
    const body = await readBody(request, isForeign ? LARGEST_FOREIGN_BODY : LARGEST_BODY);
    if (body === null) return reply(response, 413, 'The request is too large.');

    const [text, init] = await answer({
      method: 'POST',
      url: '/graphql',
      // Always the plain media type: then errors too are answered with status 200.
      headers: { 'content-type': 'application/json', accept: 'application/json' },
      body,
      raw: request,
      context,
    });
    await flushed();
    response.writeHead(init.status, init.headers);
    for (const piece of context.pieces ?? []) {
      await flushed();
      if (!response.write(piece)) await canWriteMore(response);
      if (response.destroyed) return;
      await letReadingsIn();
    }
    response.end(text);
  };
}

/** Resolves too when the client is gone. */
const canWriteMore = (response: ServerResponse) =>
  new Promise<void>((resolve) => {
    const go = () => {
      response.off('drain', go).off('close', go);
      resolve();
    };
    response.on('drain', go).on('close', go);
  });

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
