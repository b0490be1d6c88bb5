import { ApolloLink, HttpLink } from '@apollo/client';
import { SetContextLink } from '@apollo/client/link/context';
import { OperationTypeNode } from 'graphql';
import { settings } from '../../settings';
import { getIdToken } from '../session/authSession';
import { createRealtimeLink } from './realtimeLink';
import { createRenewalLink } from './renewalLink';

const { graphqlUrl, apiKey, authenticationType } = settings.cloudApi;

const userPoolOperations = new Set(['RegisterUser', 'GetUserInfoByEmail']);

async function cloudAuthorization(operationName: string | undefined): Promise<Record<string, string>> {
  if (operationName && userPoolOperations.has(operationName)) {
    const idToken = await getIdToken();
    if (!idToken) throw new Error('VERIFIED_SIGN_IN_REQUIRED');
    return { Authorization: idToken };
  }
  const isPublic = operationName === 'getPublishedTvkNews' && apiKey !== '';
  if (!isPublic && authenticationType === 'AMAZON_COGNITO_USER_POOLS') {
    return { Authorization: await getIdToken() };
  }
  return { 'x-api-key': apiKey };
}

export function createWebLink(): ApolloLink {
  const authorization = new SetContextLink(async ({ headers }, { operationName }) => ({
    headers: { ...(headers as object), ...(await cloudAuthorization(operationName)) },
  }));
  return ApolloLink.split(
    ({ operationType }) => operationType === OperationTypeNode.SUBSCRIPTION,
    createRealtimeLink(graphqlUrl, cloudAuthorization),
    ApolloLink.from([createRenewalLink(), authorization, new HttpLink({ uri: graphqlUrl })]),
  );
}
