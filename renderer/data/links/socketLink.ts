import type { ApolloLink } from '@apollo/client';
import { CombinedGraphQLErrors } from '@apollo/client/errors';
import { RetryLink } from '@apollo/client/link/retry';
import { GraphQLWsLink } from '@apollo/client/link/subscriptions';
import { createClient, type ClientOptions } from 'graphql-ws';
import { isBackendReachableVar } from '../backendConnection';
import { onWake, reportMissedMessages } from './missedMessages';

/** Short, because the backend is nearby and every second counts on race day. */
const RETRY_MS = 1000;
const CLOSED_BY_PAGE = 1000;
const PING_MS = 3000;
/** Longer than any single task that can keep the backend from responding. */
const MAX_SILENCE_MS = 5000;

/** Sends all subscriptions over one socket, which always reconnects. */
export function createSocketLink(
  url: string,
  connectionParams?: ClientOptions['connectionParams'],
): ApolloLink {
  const silence = watchSilence();
  const socket = createClient({
    url,
    connectionParams,
    lazy: true,
    retryAttempts: Infinity,
    shouldRetry: () => true,
    retryWait: () => new Promise((resolve) => setTimeout(resolve, RETRY_MS)),
    keepAlive: PING_MS,
    on: {
      connecting: silence.begin,
      ping: (isReceived) => {
        if (!isReceived) silence.begin();
      },
      pong: silence.end,
      closed: (event) => {
        silence.end();
        if ((event as CloseEvent).code !== CLOSED_BY_PAGE) isBackendReachableVar(false);
      },
      connected: () => {
        // Read before `silence.end()`, which may set the variable to true.
        const wasUnreachable = !isBackendReachableVar();
        silence.end();
        isBackendReachableVar(true);
        if (wasUnreachable) reportMissedMessages();
      },
    },
  });
  onWake(() => socket.terminate());

  // The socket's client gives up after some kinds of disconnect. This link retries after all of them, but not after an
  // error from the backend.
  const retries = new RetryLink({
    delay: { initial: RETRY_MS, max: RETRY_MS, jitter: false },
    attempts: (_count, _operation, error) => !CombinedGraphQLErrors.is(error),
  });
  return retries.concat(new GraphQLWsLink(socket));
}

/**
 * Detects a backend that hangs with its socket open. No messages are missed, because the backend sends them when it
 * recovers.
 */
function watchSilence() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isTooLong = false;

  function end(): void {
    clearTimeout(timer);
    if (isTooLong) isBackendReachableVar(true);
    isTooLong = false;
  }

  function begin(): void {
    clearTimeout(timer);
    timer = setTimeout(() => {
      isTooLong = true;
      isBackendReachableVar(false);
    }, MAX_SILENCE_MS);
  }

  return { begin, end };
}
