import type { WebSocket } from 'ws';

/** A page with this many unread bytes has stopped reading. It reconnects automatically. */
const MAX_UNREAD_BYTES = 16 * 1024 * 1024;

export function sendToPage(page: WebSocket, message: object): void {
  if (page.bufferedAmount > MAX_UNREAD_BYTES) page.terminate();
  else page.send(JSON.stringify(message));
}
