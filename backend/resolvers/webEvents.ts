/*
 * Serves the web app's operations on whole events: maintenance status, share counts, packing,
 * cloning, deleting and fetching shared events. Most of the work is handed to parts of the
 * backend, such as the archives, and the resolvers mainly keep the order of the steps. Cloning and
 * deleting also announce that the event list has changed, so that has to follow the change itself.
 */
import { isCloudDevice } from '../../renderer/domain/rules/deviceRecord';
import { movedSeasonDate } from '../../renderer/domain/rules/ageGroupRules';
import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { fetchSharedEvents } from '../cloud/sharedEvents';
import { pendingReadersOf } from '../archives/eventCopies';
import type { Resolvers } from '../generated/resolvers';
import { announceEventList } from '../messages/announcements';
import { Refusal } from '../refusals';
import { companyOf, eventOf } from './backendContext';

/**
 * Without a stored account the role counts as an empty text, which is not in this list, so
 * deletion is refused.
 */
const ROLES_THAT_MAY_DELETE = ['ADMIN', 'OWNER'];

/** Operations that only the web app uses, through the cloud. */
export const webEventResolvers: Resolvers = {
  Query: {
    // The mutation only returns when the work is done, but the page still waits for this status.
    getEventMaintenanceStatus: (_root, { event_token }, context) => {
      // Called only for its check of the event; the store it returns is not needed.
      eventOf(context, event_token);
      const status = context.backend.timing.preparation.statusOf(event_token);
      const done = {
        status: 'ready',
        reason: 'action_recalculation',
        stage: 'action_ready',
        in_flight: false,
      };
      // A status without a reason means there is nothing to report, and the page is then told that
      // the work is ready.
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
      // The archive must contain the finished classification, so packing waits for it.
      await context.backend.timing.whenClassified(eventOf(context, event_token));
      return context.backend.archives.do('packShared', { event_token, name: event_name, options });
    },
  },
  Mutation: {
    cloneEvent: async (_root, { event_token, event: details, copy_participants }, context) => {
      const { backend } = context;
      const { event } = eventOf(context, event_token);
      const name = details.name?.trim();
      if (!name) throw new Refusal('Event name is required');
      // The defaults apply only to fields left out: the clone then has no edition and keeps the
      // start date of its source. The season date is derived from the source event and the new
      // start date.
      const { edition = null, start_date = event.start_date } = details;
      const settings = { edition, start_date, season_date: movedSeasonDate(event, start_date) };
      const clone = await backend.archives.add(
        'copy',
        { event_token, name, options: { include_participants: copy_participants }, settings },
        { company_api_token: event.company_api_token, status: EVENT_STATUS.DRAFT },
      );
      const clone_token = clone!.event.event_token;
      // The preparation can be told of the clone only now, because its token comes from the
      // finished copy.
      backend.timing.preparation.cloned(clone_token);
      announceEventList(backend, 'insert');
      return clone_token;
    },

    deleteEvent: async (_root, { event_token }, context) => {
      const { backend } = context;
      const store = eventOf(context, event_token);
      if (!ROLES_THAT_MAY_DELETE.includes(backend.accounts.stored?.user_type ?? ''))
        throw new Refusal('NotAuthorized');
      // The simulator, the readers and the device sync let go of the event before its data is
      // deleted, so that they do not go on working for an event that is gone.
      backend.simulator.cancel(event_token);
      backend.readers.leave(event_token);
      backend.cloudDeviceSync.leave(event_token);
      // The result is awaited only further down, so the publications are forgotten and the list is
      // announced without waiting for the deletion to finish.
      const isDeleted = backend.database.deleteEvent(store);
      backend.publications.forget(store);
      announceEventList(backend, 'delete');
      await isDeleted;
      // The cloud deletes its own data after this response.
      await backend.cloudScreens.forget(event_token);
      return 'SUCCESS';
    },

    fetchSharedEvents: async (_root, _args, context) => {
      await fetchSharedEvents(context.backend, companyOf(context, null), context.caller.idToken);
      return 'SUCCESS';
    },
  },
};
