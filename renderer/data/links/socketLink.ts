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

/** The subscriptions of a timing backend, over one socket that always comes back. */
export function createSocketLink(
  url: string,
  connectionParams?: ClientOptions['connectionParams'],
): ApolloLink {
  const socket = createClient({
    url,
    connectionParams,
    lazy: true,
    retryAttempts: Infinity,
    shouldRetry: () => true,
    retryWait: () => new Promise((resolve) => setTimeout(resolve, RETRY_MS)),
    on: {
      closed: (event) => {
        if ((event as CloseEvent).code !== CLOSED_BY_PAGE) isBackendThereVar(false);
      },
      connected: () => {
        const wasAway = !isBackendThereVar();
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
