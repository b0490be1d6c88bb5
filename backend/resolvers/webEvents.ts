import { isCloudDevice } from '../../renderer/domain/rules/deviceRecord';
import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { fetchSharedEvents } from '../cloud/sharedEvents';
import type { Resolvers } from '../generated/resolvers';
import { announceEventList } from '../messages/announcements';
import { Refusal } from '../refusals';
import { addArchivedEvent, packEventArchive } from '../storage/eventArchive';
import { companyOf, eventOf } from './backendContext';
import { copyOf, pendingReadersOf } from './eventCopies';

const MAY_DELETE = ['ADMIN', 'OWNER'];

/** What only a web page can ask for, through the cloud. */
export const webEventResolvers: Resolvers = {
  Query: {
    // The work is done when its mutation answers, and the page waits until it hears so.
    getEventMaintenanceStatus: (_root, { event_token }, context) => {
      eventOf(context, event_token);
      const status = context.backend.timing.preparation.statusOf(event_token);
      const done = {
        status: 'ready',
        reason: 'action_recalculation',
        stage: 'action_ready',
        in_flight: false,
      };
      return JSON.stringify(status.reason ? status : { event_token, ...done });
    },

    getEventShareCounts: (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      return {
        participants: store.participants.size,
        passings: store.passings.size,
        chip_bib_references: store.chipReferences.size,
        pexla_actions: store.pexlaActions.size,
        local_devices: pendingReadersOf(store).length,
        cloud_devices: [...store.devices.values()].filter(isCloudDevice).length,
      };
    },

    packSharedEvent: async (_root, { event_token, event_name, options }, context) => {
      const store = eventOf(context, event_token);
      const { event, lists } = copyOf(store, event_name, options);
      const { content } = await packEventArchive({
        event,
        lists: { ...lists, devices: pendingReadersOf(store) },
      });
      return content.toString('base64');
    },
  },
  Mutation: {
    cloneEvent: (_root, { event_token, event: details, copy_participants }, context) => {
      const { backend } = context;
      const store = eventOf(context, event_token);
      const name = details.name?.trim();
      if (!name) throw new Refusal('Event name is required');
      const { event, lists } = copyOf(store, name, { include_participants: copy_participants });
      const { edition = null, start_date = event.start_date } = details;
      const clone = addArchivedEvent(
        backend.database,
        { event: { ...event, edition, start_date, season_date: null }, lists },
        { company_api_token: store.event.company_api_token, status: EVENT_STATUS.DRAFT },
      );
      backend.timing.preparation.cloned(clone.token);
      announceEventList(backend, 'insert');
      return clone.token;
    },

    deleteEvent: async (_root, { event_token }, context) => {
      const { backend } = context;
      const store = eventOf(context, event_token);
      if (!MAY_DELETE.includes(backend.accounts.stored?.user_type ?? '')) throw new Refusal('NotAuthorized');
      backend.simulator.cancel(event_token);
      backend.readers.leave(event_token);
      backend.cloudBoxes.leave(event_token);
      backend.database.deleteEvent(store);
      backend.publications.forget(store);
      announceEventList(backend, 'delete');
      // The cloud removes its own part next: nothing may arrive there afterwards.
      await backend.cloudScreens.forget(event_token);
      return 'SUCCESS';
    },

    fetchSharedEvents: async (_root, _args, context) => {
      await fetchSharedEvents(context.backend, companyOf(context, null), context.caller.idToken);
      return 'SUCCESS';
    },
  },
};
