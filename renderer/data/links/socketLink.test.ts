import { ApolloClient, gql, InMemoryCache } from '@apollo/client';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { isBackendReachableVar } from '../backendConnection';
import { onMissedMessages } from './missedMessages';
import { createSocketLink } from './socketLink';

const SUBSCRIPTION = gql`
  subscription SystemNotification {
    systemNotification {
      message
    }
  }
`;

let backend: WebSocketServer;
let answers: ((socket: WebSocket, id: string) => void)[];
let isHanging: boolean;
let greet: (socket: WebSocket) => void;
let client: ApolloClient;

beforeEach(async () => {
  vi.stubGlobal('WebSocket', WebSocket);
  answers = [];
  isHanging = false;
  greet = (socket) => socket.send('{"type":"connection_ack"}');
  backend = new WebSocketServer({ port: 0, handleProtocols: () => 'graphql-transport-ws' });
  backend.on('connection', (socket) =>
    socket.on('message', (text: Buffer) => {
      const { type, id } = JSON.parse(text.toString()) as { type: string; id: string };
      if (type === 'connection_init') greet(socket);
      if (type === 'ping' && !isHanging) socket.send('{"type":"pong"}');
      if (type === 'subscribe') answers.shift()?.(socket, id);
    }),
  );
  await new Promise((done) => backend.on('listening', done));
  const link = createSocketLink(`ws://localhost:${(backend.address() as AddressInfo).port}`);
  client = new ApolloClient({ link, cache: new InMemoryCache() });
});
afterEach(() => {
  vi.useRealTimers();
  client.stop();
  for (const socket of backend.clients) socket.terminate();
  backend.close();
  vi.unstubAllGlobals();
});

const send = (socket: WebSocket, id: string, type: string, payload: object) =>
  socket.send(JSON.stringify({ id, type, payload }));

it('restores subscriptions after any kind of disconnect', async () => {
  const missed = vi.fn();
  const stop = onMissedMessages(missed);
  answers = [
    (socket) => socket.terminate(),
    (socket) => socket.close(4500, 'Internal server error'),
    (socket, id) => send(socket, id, 'next', { data: { systemNotification: { message: 'here' } } }),
  ];
  const received: unknown[] = [];
  const subscription = client.subscribe({ query: SUBSCRIPTION }).subscribe(({ data }) => received.push(data));
  await vi.waitFor(() => expect(received).toEqual([{ systemNotification: { message: 'here' } }]), {
    timeout: 5000,
  });
  expect(missed).toHaveBeenCalledTimes(2);
  subscription.unsubscribe();
  stop();
});

/** Returns the backend's end of the socket. Uses fake timers. */
async function connectOnce() {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const subscribed = new Promise<WebSocket>((resolve) => (answers = [resolve]));
  const subscription = client.subscribe({ query: SUBSCRIPTION }).subscribe({});
  const socket = await subscribed;
  const missed = vi.fn();
  const stopListening = onMissedMessages(missed);
  onTestFinished(() => {
    subscription.unsubscribe();
    stopListening();
  });
  return { socket, missed };
}

it('reports missed messages even after a long disconnect', async () => {
  const { socket: first, missed } = await connectOnce();
  const again = new Promise<WebSocket>((resolve) => (greet = resolve));
  isHanging = true;
  first.terminate();
  await vi.waitFor(() => expect(isBackendReachableVar()).toBe(false));

  await vi.advanceTimersByTimeAsync(1000);
  const socket = await again;
  await vi.advanceTimersByTimeAsync(9000);
  expect(missed).not.toHaveBeenCalled();
  socket.send('{"type":"connection_ack"}');
  await vi.waitFor(() => expect(missed).toHaveBeenCalledOnce());
});

it('does not retry a subscription that the backend refuses', async () => {
  answers = [
    (socket, id) =>
      socket.send(JSON.stringify({ id, type: 'error', payload: [{ message: 'NotAuthorized' }] })),
  ];
  const answer = await new Promise((resolve) => {
    client.subscribe({ query: SUBSCRIPTION }).subscribe({ next: resolve, error: resolve });
  });
  expect(answer).toMatchObject({ error: { message: 'NotAuthorized' } });
});

it('detects a backend that hangs while its socket is open', async () => {
  const { socket, missed } = await connectOnce();
  isHanging = true;
  await vi.advanceTimersByTimeAsync(7000);
  expect(isBackendReachableVar()).toBe(true);
  await vi.advanceTimersByTimeAsync(3000);
  expect(isBackendReachableVar()).toBe(false);

  socket.send('{"type":"pong"}');
  await vi.waitFor(() => expect(isBackendReachableVar()).toBe(true));
  expect(missed).not.toHaveBeenCalled();
});
