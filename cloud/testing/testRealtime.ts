import { once } from 'node:events';
import { WebSocket } from 'ws';
import type { TestCloud } from './testCloud';

interface RealtimeMessage {
  type: string;
  payload?: { data?: Record<string, unknown>; errors?: { message: string }[] };
}

/** The returned list grows with each message. */
export async function subscribeInCloud(
  { settings }: TestCloud,
  query: string,
  authorization: Record<string, string>,
) {
  const socket = new WebSocket(
    `${settings.cloudApi.graphqlUrl.replace(/^http/, 'ws')}/realtime`,
    'graphql-ws',
  );
  await once(socket, 'open');
  socket.send(JSON.stringify({ type: 'connection_init' }));
  await once(socket, 'message');
  const messages: RealtimeMessage[] = [];
  socket.on('message', (text: Buffer) => messages.push(JSON.parse(String(text)) as RealtimeMessage));
  const payload = { data: JSON.stringify({ query }), extensions: { authorization } };
  socket.send(JSON.stringify({ id: '1', type: 'start', payload }));
  return { messages, socket };
}
