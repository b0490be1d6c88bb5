import type { Resolvers } from '../generated/resolvers';
import { Refusal } from '../refusals';
import { companyOf, type BackendContext } from './backendContext';

const REGISTER_LOGIN = `mutation RegisterLoginMetadata($email: AWSEmail!, $metadata: UserLoginMetadataInput!) {
  registerLoginMetadata(email: $email, metadata: $metadata)
}`;

function ownAccount({ caller }: BackendContext, email: string) {
  if (!caller.account || caller.account.email !== email.trim().toLowerCase()) {
    throw new Refusal('NotAuthorized');
  }
  return caller.account;
}

const NEWS = `query getPublishedTvkNews($limit: Int) {
  getPublishedTvkNews(limit: $limit) { id title meta summary kind timestamp cover_image cover_thumbnail external_link }
}`;

export const accountResolvers: Resolvers = {
  Query: {
    getUserInfoByEmail: (_root, { email }, context) =>
      context.backend.accounts.load(ownAccount(context, email), context.caller.idToken),

    getLocalUserInfo: (_root, _args, context) => {
      companyOf(context, null);
      return context.backend.accounts.stored;
    },

    // Fails if the cloud is unavailable, because an empty list would erase the news that the page has cached.
    getPublishedTvkNews: (_root, args, { backend, caller }) => backend.cloud.request(NEWS, args, caller),
  },
  Mutation: {
    registerLoginMetadata: async (_root, args, context) => {
      ownAccount(context, args.email);
      // Errors are ignored, because signing in must also work without the cloud.
      await context.backend.cloud.request(REGISTER_LOGIN, args, context.caller).catch(() => null);
      return 'SUCCESS';
    },

    signOut: async (_root, _args, { backend, caller }) => {
      await backend.accounts.signOut(caller.idToken);
      return 'SUCCESS';
    },
  },
};
