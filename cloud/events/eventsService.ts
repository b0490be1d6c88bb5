/*
 * Deletes and resets events and announces configuration changes to those who follow an event. The
 * backend's answer decides whether the rest of the cloud hears of a deletion or reset through
 * eventLifecycle.
 */
import type { Cloud, CloudService } from '../cloudService';
import { companyOf, type CloudContext, type OfEvent } from '../accounts/cloudContext';

const DELETE = 'mutation DeleteEvent($event_token: ID!) { deleteEvent(event_token: $event_token) }';
const RESET = 'mutation ResetEvent($event_token: ID!) { resetEvent(event_token: $event_token) }';

/** The backend runs each operation first, and then the cloud updates its own data. */
export function createEventsService({ backend, eventLifecycle, notifications }: Cloud): CloudService {
  const inBackendFirst =
    (mutation: string, change: 'deleted' | 'reset') =>
    async (_root: unknown, { event_token }: OfEvent, context: CloudContext) => {
      const answer = await backend.ask<string>(mutation, { event_token }, context);
      // Any other answer, or an error thrown by the backend, leaves the cloud's own data as it is,
      // since listeners act on this signal.
      if (answer === 'SUCCESS') eventLifecycle.emit(change, event_token, companyOf(context));
      return answer;
    };

  return {
    resolvers: {
      Mutation: {
        deleteEvent: inBackendFirst(DELETE, 'deleted'),
        resetEvent: inBackendFirst(RESET, 'reset'),
        announceConfiguration(_root, { event_token, notice }: OfEvent & { notice: string }, context) {
          const company = companyOf(context);
          const change = JSON.parse(notice) as object;
          // The fixed notification name comes after the spread, so a field of the same name in the
          // notice cannot replace it. Text that is not JSON throws before anything is sent.
          notifications.send(company, event_token, {
            ...change,
            notification: 'event_configuration_updated',
          });
          return 'SUCCESS';
        },
      },
    },
  };
}
