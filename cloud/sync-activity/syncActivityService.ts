import { GraphQLError } from 'graphql';
import type { CloudService } from '../cloudService';

/** Takes a desktop's report of its uploads. No page reads it back, so it is not kept. */
export const syncActivityService: CloudService = {
  resolvers: {
    Mutation: {
      reportSyncActivity(_root, report: object, { hasPublicKey }) {
        if (!hasPublicKey) throw new GraphQLError('NotAuthorized');
        return { ...report, updated_at: new Date().toISOString() };
      },
    },
  },
};
