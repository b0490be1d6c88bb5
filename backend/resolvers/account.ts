import { GraphQLError } from 'graphql';
import type { Resolvers } from '../generated/resolvers';
import { companyOf, type BackendContext } from './backendContext';

/** The signed-in account, if the e-mail is its own. */
function ownAccount({ caller }: BackendContext, email: string) {
  if (!caller.account || caller.account.email !== email.trim().toLowerCase()) {
    throw new GraphQLError('NotAuthorized');
  }
  return caller.account;
}

export const accountResolvers: Resolvers = {
  Query: {
    getUserInfoByEmail: (_root, { email }, context) =>
      context.backend.accounts.load(ownAccount(context, email), context.caller.idToken),

    getLocalUserInfo: (_root, _args, context) => {
      companyOf(context, null);
      return context.backend.accounts.stored;
    },

    // The news come from the cloud.
    getPublishedTvkNews: () => [],
  },
  Mutation: {
    registerLoginMetadata: (_root, { email }, context) => {
      ownAccount(context, email);
      return 'SUCCESS';
    },
  },
};
