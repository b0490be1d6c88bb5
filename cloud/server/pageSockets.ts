import type { WebSocket } from 'ws';

/** A page that leaves so many bytes unread has stopped; it comes back by itself. */
const MOST_UNREAD = 16 * 1024 * 1024;

export function sendToPage(page: WebSocket, message: object): void {
  if (page.bufferedAmount > MOST_UNREAD) page.terminate();
  else page.send(JSON.stringify(message));
}
