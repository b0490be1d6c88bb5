/*
 * Runs the connection wrapper over a real local socket pair, with turns that the test hands out
 * itself. Each request for a turn lands in a shared list as a resolver, so the list shows when the
 * wrapper wants to read, and calling an entry lets it go on.
 */
import { once } from 'node:events';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { afterEach, expect, test, vi } from 'vitest';
import { RemoteClientConnection } from './remoteClientConnection';

const server = createServer({ allowHalfOpen: true });
let client: Socket;
const turns: (() => void)[] = [];

async function open() {
  await once(server.listen(0, '127.0.0.1'), 'listening');
  client = connect((server.address() as AddressInfo).port, '127.0.0.1').on('error', () => {});
  const [socket] = (await once(server, 'connection')) as [Socket];
  const remote = new RemoteClientConnection(socket, () => new Promise((resolve) => turns.push(resolve)));
  return remote.on('error', () => {});
}
afterEach(() => {
  client.destroy();
  server.close();
  // The second test ends with a turn still pending, which would otherwise count in a later test.
  turns.length = 0;
});

test("waits for the client's turn before it reads more input", async () => {
  const remote = await open();
  const ended = once(remote, 'end');
  let received = '';
  remote.on('data', (part: Buffer) => (received += part.toString()));
  const text = Array.from({ length: 3000 }, (_, index) => `${index} `).join('');
  client.end(text);
  // The text has 13,890 characters and a turn passes on at most 4,096 bytes, so this takes at
  // least four rounds.
  for (let before = 0; before < text.length; before = received.length) {
    await vi.waitFor(() => expect(turns).toHaveLength(1));
    expect(received).toHaveLength(before);
    turns.shift()!();
    await vi.waitFor(() => expect(received.length).toBeGreaterThan(before));
    expect(received.length - before).toBeLessThan(text.length / 2);
  }
  await ended;
  expect(received).toBe(text);
});

test('stops reading from a client that does not read its responses', async () => {
  const remote = await open();
  remote.resume();
  client.pause();
  // Far more than the socket buffers hold, so the write stays unfinished and the wrapper waits for
  // the drain before it asks for a turn.
  const answer = Buffer.alloc(50_000_000);
  remote.write(answer);
  client.write('more');
  await new Promise((resolve) => setTimeout(resolve, 100));
  expect(turns).toHaveLength(0);

  let read = 0;
  client.on('data', (part: Buffer) => (read += part.length)).resume();
  await vi.waitFor(() => expect(turns).toHaveLength(1), 30_000);
  expect(read).toBeGreaterThan(0);
});
