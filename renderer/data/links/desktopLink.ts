import { ApolloLink, HttpLink } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { OperationTypeNode } from 'graphql';
import { settings } from '../../settings';
import { desktopBridge } from '../desktopBridge';
import { getIdToken } from '../session/authSession';
import { createSocketLink } from './socketLink';

const backend = `localhost:${settings.backendPort}`;

export const backendGraphqlUrl = `http://${backend}/graphql`;

/** Sends operations to the local timing backend, each with the ID token of that moment. */
export function createDesktopLink(): ApolloLink {
  const identity = new SetContextLink(async ({ headers }) => ({
    headers: { ...(headers as object), ...identityHeaders(await getIdToken()) },
  }));
  const subscriptions = createSocketLink(`ws://${backend}/subscriptions`, async () => ({
    Authorization: await getIdToken(),
  }));
  return ApolloLink.split(
    ({ operationType }) => operationType === OperationTypeNode.SUBSCRIPTION,
    subscriptions,
    identity.concat(new HttpLink({ uri: backendGraphqlUrl })),
  );
}

function identityHeaders(idToken: string): Record<string, string> {
  const isRepeated = idToken !== '' && desktopBridge?.qaIdentityUploadEnabled;
  return { Authorization: idToken, ...(isRepeated && { 'X-TVK-QA-Identity': idToken }) };
}
