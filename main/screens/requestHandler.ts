/*
 * Answers HTTP requests from a folder of built files. Requests on one connection go through a
 * queue kept per socket, so each waits until the response before it has closed. A request then
 * passes its checks in order: method, decoded path, position inside the folder, existence. The
 * index page is read whole and passed through htmlWithSettings, while other files are streamed.
 */
import { createReadStream } from 'node:fs';
import { readFile, stat } from 'node:fs/promises';
import type { IncomingMessage, RequestListener, ServerResponse } from 'node:http';
import type { Socket } from 'node:net';
import { extname, isAbsolute, join, relative, sep } from 'node:path';
import { htmlWithSettings } from '../../settings/pageSettings';
import type { SettingsSource } from '../../settings/settings';

const SCREENS_CONTENT_TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'application/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.map': 'application/json; charset=utf-8',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.jpeg': 'image/jpeg',
  '.gif': 'image/gif',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.ttf': 'font/ttf',
  '.otf': 'font/otf',
};

/**
 * Waiting requests per connection. Browsers never reach this limit, because they wait for each response before they
 * send the next request.
 */
const MAX_WAITING = 20;

interface RequestQueue {
  waiting: number;
  last: Promise<void>;
}

/** Serves the files of a folder, and its index page for every path without a file extension. */
export function createScreensRequestHandler(rootDir: string, env: SettingsSource): RequestListener {
  const connections = new WeakMap<Socket, RequestQueue>();

  /**
   * Opens a file only when the previous response has been sent. A client that never reads then holds one file open, not
   * thousands.
   */
  async function respondInOrder(queue: RequestQueue, request: IncomingMessage, response: ServerResponse) {
    await queue.last;
    queue.waiting -= 1;
    if (request.socket.destroyed) return;
    // Listens before respond starts, because a short response could close earlier than a later
    // listener, and the queue would then wait forever.
    const closed = new Promise((resolve) => response.once('close', resolve));
    // Handles the failure here, because a rejected queue.last would make all later requests on
    // this connection fail too.
    await respond(rootDir, env, request, response).catch(() => end(response, 500));
    await closed;
  }

  return (request, response) => {
    const { socket } = request;
    const queue = connections.get(socket) ?? { waiting: 0, last: Promise.resolve() };
    connections.set(socket, queue);
    // The request being answered no longer counts as waiting. With 20 others in the queue, the
    // next one ends the whole connection.
    if (queue.waiting === MAX_WAITING) return void socket.destroy();
    queue.waiting += 1;
    queue.last = respondInOrder(queue, request, response);
  };
}

async function respond(
  rootDir: string,
  env: SettingsSource,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const { method = 'GET' } = request;
  if (method !== 'GET' && method !== 'HEAD') return end(response, 405);

  const path = requestedPath(request.url ?? '/');
  if (path === null) return end(response, 400);
  const wanted = join(rootDir, path.replace(/^\/+/, ''));
  // Must follow decoding: '/..%2fsecret.txt' turns into '../secret.txt' only then, and gets 403.
  if (isOutside(rootDir, wanted)) return end(response, 403);

  const file = await fileToSend(rootDir, wanted);
  if (!file) return end(response, 404);
  response.setHeader(
    'Content-Type',
    SCREENS_CONTENT_TYPES[extname(file).toLowerCase()] ?? 'application/octet-stream',
  );
  response.setHeader('Cache-Control', 'no-cache');
  if (method === 'HEAD') return end(response, 200);
  if (file === indexOf(rootDir)) response.end(htmlWithSettings(await readFile(file, 'utf8'), env));
  else sendFile(file, response);
}

function requestedPath(target: string): string | null {
  try {
    const path = decodeURIComponent(new URL(target, 'http://localhost').pathname);
    return path.includes('\0') ? null : path;
  } catch {
    return null;
  }
}

function isOutside(rootDir: string, path: string): boolean {
  const fromRoot = relative(rootDir, path);
  // Compares '..' as a whole path part, so a file named '..notes' inside the folder stays
  // reachable. On Windows, a path on another drive comes out absolute.
  return fromRoot === '..' || fromRoot.startsWith(`..${sep}`) || isAbsolute(fromRoot);
}

const indexOf = (rootDir: string) => join(rootDir, 'index.html');

async function fileToSend(rootDir: string, path: string): Promise<string | null> {
  const index = indexOf(rootDir);
  // A route such as '/a/screen/b' has no extension and leads to the index. The comparison with
  // rootDir matters if the folder's own name contains a dot.
  const isRoute = extname(path) === '' || path === rootDir;
  const found = await stat(isRoute ? index : path).catch(() => null);
  if (!found) return null;
  return isRoute || found.isDirectory() ? index : path;
}

function sendFile(file: string, response: ServerResponse): void {
  const stream = createReadStream(file);
  // Waits for the open, so that a file that cannot be opened still gets status 500.
  stream.on('open', () => response.writeHead(200));
  stream.on('error', () => end(response, 500));
  // pipe does not close the file when the client leaves early.
  response.on('close', () => stream.destroy());
  stream.pipe(response);
}

function end(response: ServerResponse, status: number): void {
  // The status can no longer change, so a broken connection tells the client that the body is
  // incomplete.
  if (response.headersSent) {
    response.destroy();
    return;
  }
  response.statusCode = status;
  response.end();
}
