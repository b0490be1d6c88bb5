import { GraphQLError } from 'graphql';
import type { Cloud, CloudService } from '../cloudService';
import type { OfEvent } from '../accounts/cloudContext';
import { Topic } from '../graphql/topic';

/** Anyone with the public key can name events, so their number is limited. */
const MAX_EVENTS = 100;

/**
 * Passes the desktop's upload reports on to the event's web pages. Only the latest report is kept, and only in memory.
 */
export function createSyncActivityService({ backend }: Cloud): CloudService {
  const latest = new Map<string, OfEvent>();
  const reports = new Topic<OfEvent>();
  return {
    resolvers: {
      Query: {
        async getSyncActivity(_root, { event_token }: OfEvent, context) {
          await backend.requireOwnEvent(event_token, context);
          return latest.get(event_token);
        },
      },
      Mutation: {
        reportSyncActivity(_root, report: OfEvent, { hasPublicKey }) {
          if (!hasPublicKey) throw new GraphQLError('NotAuthorized');
          const activity = { ...report, updated_at: new Date().toISOString() };
          if (latest.size >= MAX_EVENTS) latest.clear();
          latest.set(report.event_token, activity);
          reports.publish(report.event_token, activity);
          return activity;
        },
      },
      Subscription: {
        async syncActivityUpdated(_root, { event_token }: OfEvent, context) {
          await backend.requireOwnEvent(event_token, context);
          return reports.subscribe(event_token);
        },
      },
    },
  };
}
