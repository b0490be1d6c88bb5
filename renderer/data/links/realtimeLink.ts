import { ApolloLink, Observable } from '@apollo/client';
import { print, type ExecutionResult } from 'graphql';
import { onWake, reportMissedMessages } from './missedMessages';

type AuthorizationHeaders = Record<string, string>;

interface ServiceMessage {
  type: string;
  payload?: ExecutionResult & { errors?: { message: string }[] };
}

const RECONNECT_DELAY = 2000;

export function realtimeUrl(graphqlUrl: string): string {
  const url = new URL(graphqlUrl);
  const isOwnDomain = !url.hostname.includes('.appsync-api.');
  url.protocol = url.protocol === 'https:' ? 'wss:' : 'ws:';
  url.hostname = url.hostname.replace('.appsync-api.', '.appsync-realtime-api.');
  if (isOwnDomain) url.pathname += '/realtime';
  return url.href;
}

/** Each subscription has its own socket, which requests a new authorisation for every connection. */
export function createRealtimeLink(
  graphqlUrl: string,
  authorize: (operationName: string | undefined) => Promise<AuthorizationHeaders>,
): ApolloLink {
  const { host } = new URL(graphqlUrl);

  return new ApolloLink(
    (operation) =>
      new Observable((observer) => {
        let socket: WebSocket | null = null;
        let timer: ReturnType<typeof setTimeout> | undefined;
        let isOver = false;
        let isLost = false;
        const { query, variables, operationName } = operation;
        const data = JSON.stringify({ query: print(query), variables });

        const connect = async () => {
          const authorization = { host, ...(await authorize(operationName)) };
          if (isOver) return;
          const address = new URL(realtimeUrl(graphqlUrl));
          address.searchParams.set('header', btoa(JSON.stringify(authorization)));
          address.searchParams.set('payload', btoa('{}'));
          const opened = new WebSocket(address, 'graphql-ws');
          socket = opened;
          const send = (message: object) => opened.send(JSON.stringify(message));

          opened.onopen = () => send({ type: 'connection_init' });
          opened.onclose = reconnect;
          opened.onmessage = ({ data: text }: MessageEvent<string>) => {
            const { type, payload } = JSON.parse(text) as ServiceMessage;
            if (type === 'connection_ack') {
              send({ id: '1', type: 'start', payload: { data, extensions: { authorization } } });
              if (isLost) reportMissedMessages();
              isLost = false;
            } else if (type === 'data' && payload) {
              observer.next(payload);
            } else if (type === 'error') {
              observer.error(new Error(payload?.errors?.[0]?.message ?? 'The subscription was refused.'));
            } else if (type === 'complete') {
              observer.complete();
            }
          };
        };
        const fail = (error: unknown) => observer.error(error);
        const reconnect = () => {
          if (isOver) return;
          isLost = true;
          timer = setTimeout(() => void connect().catch(fail), RECONNECT_DELAY);
        };
        const stopWatching = onWake(() => socket?.close());

        void connect().catch(fail);
        return () => {
          isOver = true;
          stopWatching();
          clearTimeout(timer);
          socket?.close();
        };
      }),
  );
}
