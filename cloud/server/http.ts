/*
 * Small helpers around Node's request and response objects, and the types that routes share. The
 * readers build on each other: readForm uses readBody, which uses readBytes, where the size limit
 * is enforced.
 */
import type { IncomingMessage, ServerResponse } from 'node:http';

const SMALL_BODY = 256 * 1024;
/** Only for callers whose token or key is verified before their body is read. */
export const LARGE_BODY = 64 * 1024 * 1024;

export interface Exchange {
  request: IncomingMessage;
  response: ServerResponse;
  url: URL;
  /** The part of the path that "*" matches. It is not decoded. */
  rest: string;
}

export type Route = (exchange: Exchange) => Promise<void> | void;

/**
 * A class of its own, so that the router can answer 413 instead of 500.
 */
export class BodyTooLarge extends Error {}

export async function readBytes(request: IncomingMessage, limit = SMALL_BODY): Promise<Buffer> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    // Counts the bytes that actually arrive and does not rely on a Content-Length header. A body
    // of exactly the limit is accepted.
    size += chunk.length;
    if (size > limit) throw new BodyTooLarge();
    chunks.push(chunk);
  }
  return Buffer.concat(chunks);
}

export async function readBody(request: IncomingMessage, limit?: number): Promise<string> {
  // Decoded after all chunks are joined, because a multi-byte character may be split between two
  // chunks. An undefined limit selects the small default.
  return (await readBytes(request, limit)).toString('utf8');
}

export async function readForm(request: IncomingMessage): Promise<URLSearchParams> {
  return new URLSearchParams(await readBody(request));
}

export function sendJson(response: ServerResponse, status: number, body: unknown): void {
  response.writeHead(status, { 'Content-Type': 'application/json', 'Cache-Control': 'no-store' });
  response.end(JSON.stringify(body));
}

export function redirect(response: ServerResponse, address: URL | string): void {
  // Status 303 makes the browser follow with GET, so reloading the target does not send a form
  // again.
  response.writeHead(303, { Location: String(address), 'Cache-Control': 'no-store' });
  response.end();
}
