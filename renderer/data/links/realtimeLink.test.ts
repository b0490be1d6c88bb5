import { ApolloClient, gql, InMemoryCache } from '@apollo/client';
import type { AddressInfo } from 'node:net';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebSocket, WebSocketServer } from 'ws';
import { createRealtimeLink, realtimeUrl } from './realtimeLink';

const SUBSCRIPTION = gql`
  subscription PassingAdded($event_token: ID!) {
    passingAdded(event_token: $event_token) {
      passing_token
    }
  }
`;

interface Start {
  type: string;
  payload: { data: string; extensions: { authorization: object } };
}

let service: WebSocketServer;
let sockets: WebSocket[];
let starts: Start[];

beforeEach(async () => {
  vi.stubGlobal('WebSocket', WebSocket);
  sockets = [];
  starts = [];
  service = new WebSocketServer({ port: 0, host: '127.0.0.1', path: '/graphql/realtime' });
  service.on('connection', (socket, { url }) => {
    sockets.push(socket);
    const header = new URL(url!, 'ws://x').searchParams.get('header')!;
    socket.on('message', (text: Buffer) => {
      const message = JSON.parse(text.toString()) as Start;
      if (message.type === 'connection_init') socket.send('{"type":"connection_ack"}');
      if (message.type !== 'start') return;
      expect(message.payload.extensions.authorization).toEqual(JSON.parse(atob(header)));
      starts.push(message);
    });
  });
  await new Promise((done) => service.on('listening', done));
});

afterEach(() => {
  service.close();
  vi.unstubAllGlobals();
});

it('derives the subscription address from the query address', () => {
  expect(realtimeUrl('https://abc.appsync-api.us-east-1.amazonaws.com/graphql')).toBe(
    'wss://abc.appsync-realtime-api.us-east-1.amazonaws.com/graphql',
  );
  expect(realtimeUrl('https://api.example.com/graphql')).toBe('wss://api.example.com/graphql/realtime');
});

it('reconnects with a new token after a disconnect', async () => {
  const { port } = service.address() as AddressInfo;
  let tokens = 0;
  const link = createRealtimeLink(`http://127.0.0.1:${port}/graphql`, async () => ({
    Authorization: `token ${++tokens}`,
  }));
  const client = new ApolloClient({ link, cache: new InMemoryCache() });
  const received: unknown[] = [];
  const subscription = client
    .subscribe({ query: SUBSCRIPTION, variables: { event_token: 'E' } })
    .subscribe(({ data }) => received.push(data));

  const send = (token: string) =>
    sockets.at(-1)!.send(
      JSON.stringify({
        type: 'data',
        id: '1',
        payload: { data: { passingAdded: { passing_token: token } } },
      }),
    );
  await vi.waitFor(() => expect(starts).toHaveLength(1));
  expect(JSON.parse(starts[0]!.payload.data)).toMatchObject({ variables: { event_token: 'E' } });
  send('1');
  await vi.waitFor(() => expect(received).toEqual([{ passingAdded: { passing_token: '1' } }]));

  sockets[0]!.terminate();
  await vi.waitFor(() => expect(starts).toHaveLength(2), { timeout: 4000 });
  expect(starts[1]!.payload.extensions.authorization).toMatchObject({ Authorization: 'token 2' });
  subscription.unsubscribe();
  await vi.waitFor(() => expect(sockets[1]!.readyState).toBe(WebSocket.CLOSED));
});
