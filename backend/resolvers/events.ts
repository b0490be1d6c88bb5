import { GraphQLError } from 'graphql';
import type { EventConfiguration } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { companyOf, eventOf } from '../server/backendContext';
import type { EventStore } from '../storage/eventStore';
import type { StoredEvent } from '../storage/records';
import { newToken } from '../storage/timingDatabase';

/** What a new event starts with; the page tells apart "off" and "never set". */
const NEW_EVENT = {
  status: 'DRAFT',
  timekeeping: 'NET',
  multi_day: false,
  hide_chip_column: false,
  chip_bib_reference_loaded: false,
  chip_bib_reference_count: 0,
  custom_fields: [],
  welcome_guide: { dismissed: false },
  publication_auto_update: { enabled: false, participants: true, results: true, progress: false },
} satisfies Partial<StoredEvent>;

function configurationOf(store: EventStore): EventConfiguration {
  return {
    _id: store.token,
    ...store.event,
    races: [...store.races.values()],
    checkpoints: [...store.checkpoints.values()],
    groups: [...store.groups.values()],
  };
}

export const eventResolvers: Resolvers = {
  Query: {
    getCompanyEvents: (_root, { company_api_token }, context) =>
      context.backend.database.eventsOf(companyOf(context, company_api_token)),

    getEventConfiguration: (_root, { event_token }, context) => {
      const configuration = configurationOf(eventOf(context, event_token));
      return context.caller.account ? configuration : { ...configuration, company_api_token: null };
    },
  },
  Mutation: {
    newEvent: (_root, { event }, context) => {
      const company_api_token = companyOf(context, event?.company_api_token);
      if (!event?.name?.trim()) throw new GraphQLError('An event needs a name.');
      const event_token = newToken();
      context.backend.database.createEvent({ ...NEW_EVENT, ...event, company_api_token, event_token });
      return event_token;
    },
  },
};
