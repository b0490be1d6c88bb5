import { ApolloLink, HttpLink } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { OperationTypeNode } from 'graphql';
import { from, mergeMap } from 'rxjs';
import { backendGraphqlUrl, backendSocketUrl } from '../backendConnection';
import { desktopBridge } from '../desktopBridge';
import { getIdToken } from '../session/authSession';
import { createRenewalLink } from './renewalLink';
import { createSocketLink } from './socketLink';

export function createDesktopLink(): ApolloLink {
  const identity = new SetContextLink(async ({ headers }) => ({
    headers: { ...(headers as object), ...identityHeaders(await getIdToken()) },
  }));
  const subscriptions = createSocketLink(backendSocketUrl, async () => ({
    Authorization: await getIdToken(),
  }));
  // The socket may have been opened before the sign-in, so each subscription carries its own token.
  const currentToken = new ApolloLink((operation, forward) =>
    from(getIdToken()).pipe(
      mergeMap((Authorization) => {
        operation.extensions.Authorization = Authorization;
        return forward(operation);
      }),
    ),
  );
  return ApolloLink.split(
    ({ operationType }) => operationType === OperationTypeNode.SUBSCRIPTION,
    currentToken.concat(subscriptions),
    ApolloLink.from([createRenewalLink(), identity, new HttpLink({ uri: backendGraphqlUrl })]),
  );
}

function identityHeaders(idToken: string): Record<string, string> {
  const isRepeated = idToken !== '' && desktopBridge?.qaIdentityUploadEnabled;
  return { Authorization: idToken, ...(isRepeated && { 'X-TVK-QA-Identity': idToken }) };
}
