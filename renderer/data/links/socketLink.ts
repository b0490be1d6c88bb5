import type { ApolloLink } from '@apollo/client';
import { CombinedGraphQLErrors } from '@apollo/client/errors';
import { RetryLink } from '@apollo/client/link/retry';
import { GraphQLWsLink } from '@apollo/client/link/subscriptions';
import { createClient, type ClientOptions } from 'graphql-ws';
import { isBackendThereVar } from '../backendConnection';
import { onWake, reportMissedMessages } from './missedMessages';

/** The backend is on this computer or near it, and on race day every second counts. */
const RETRY_MS = 1000;
const CLOSED_BY_PAGE = 1000;
const PING_MS = 3000;
/** Longer than the backend is ever busy with one thing. */
const LONGEST_SILENCE_MS = 5000;

/** The subscriptions of a timing backend, over one socket that always comes back. */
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
        if ((event as CloseEvent).code !== CLOSED_BY_PAGE) isBackendThereVar(false);
      },
      connected: () => {
        // Asked first: the end of a long silence while connecting would tell that the backend was there.
        const wasAway = !isBackendThereVar();
        silence.end();
        isBackendThereVar(true);
        if (wasAway) reportMissedMessages();
      },
    },
  });
  onWake(() => socket.terminate());

  // After some ways of closing the socket's client gives up; only a refusal by the backend is final.
  const retries = new RetryLink({
    delay: { initial: RETRY_MS, max: RETRY_MS, jitter: false },
    attempts: (_count, _operation, error) => !CombinedGraphQLErrors.is(error),
  });
  return retries.concat(new GraphQLWsLink(socket));
}

/** A backend that hangs keeps its socket open. When it goes on, it sends what waited: nothing was missed. */
function watchSilence() {
  let timer: ReturnType<typeof setTimeout> | undefined;
  let isTooLong = false;

  function end(): void {
    clearTimeout(timer);
    if (isTooLong) isBackendThereVar(true);
    isTooLong = false;
  }

  function begin(): void {
    clearTimeout(timer);
    timer = setTimeout(() => {
      isTooLong = true;
      isBackendThereVar(false);
    }, LONGEST_SILENCE_MS);
  }

  return { begin, end };
}
