import { ApolloLink, HttpLink } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { GraphQLWsLink } from '@apollo/client/link/subscriptions';
import { OperationTypeNode } from 'graphql';
import { createClient } from 'graphql-ws';
import { isBackendThereVar } from '../backendConnection';
import { desktopBridge } from '../desktopBridge';
import { getIdToken } from '../session/authSession';
import { settings } from '../settings';

const RETRY_MS = 1000;
const NORMAL_CLOSURE = 1000;

const backend = `localhost:${settings.backendPort}`;

export const backendGraphqlUrl = `http://${backend}/graphql`;

/** Sends operations to the local timing backend, each with the ID token of that moment. */
export function createDesktopLink(): ApolloLink {
  const identity = new SetContextLink(async ({ headers }) => ({
    headers: { ...headers, ...identityHeaders(await getIdToken()) },
  }));
  const socket = createClient({
    url: `ws://${backend}/subscriptions`,
    lazy: true,
    retryAttempts: Infinity,
    shouldRetry: () => true,
    // The client's own pace would leave the page without live news for minutes after a longer absence.
    retryWait: () => new Promise((resolve) => setTimeout(resolve, RETRY_MS)),
    on: {
      connected: () => void isBackendThereVar(true),
      closed: (event) => {
        const isOurs = (event as CloseEvent).code === NORMAL_CLOSURE;
        if (!isOurs) isBackendThereVar(false);
      },
    },
    connectionParams: async () => ({ Authorization: await getIdToken() }),
  });
  return ApolloLink.split(
    ({ operationType }) => operationType === OperationTypeNode.SUBSCRIPTION,
    new GraphQLWsLink(socket),
    identity.concat(new HttpLink({ uri: backendGraphqlUrl })),
  );
}

function identityHeaders(idToken: string): Record<string, string> {
  const isRepeated = idToken !== '' && desktopBridge?.qaIdentityUploadEnabled;
  return { Authorization: idToken, ...(isRepeated && { 'X-TVK-QA-Identity': idToken }) };
}
