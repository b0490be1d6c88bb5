import { TIMEKEEPING } from '../../renderer/domain/formats/formatRaceTime';
import type { EventConfiguration } from '../../renderer/domain/generated/records';
import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { fetchSharedEvents } from '../cloud/sharedEvents';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration, announceEventList } from '../messages/announcements';
import { participantsWithNewAgeGroup } from '../participants/ageGroupAssignment';
import { saveAgeGroups } from '../participants/participantRecord';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { changedFields, withFields } from '../storage/recordChanges';
import type { StoredEvent } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { companyOf, eventOf } from './backendContext';

/** All settings are set, because the page distinguishes "off" from "never set". */
export const NEW_EVENT = {
  status: EVENT_STATUS.DRAFT,
  timekeeping: TIMEKEEPING.SECONDS,
  multi_day: false,
  default_bounce_time: 60,
  hide_chip_column: false,
  chip_bib_reference_loaded: false,
  chip_bib_reference_count: 0,
  gender_mapping: { value_for_male: 'M,male,man', value_for_female: 'F,female,w,woman' },
  participant_data_style: {
    name: 'CAPITALIZE',
    lastname: 'CAPITALIZE',
    city: 'CAPITALIZE',
    team: 'CAPITALIZE',
    club: 'CAPITALIZE',
  },
  custom_fields: [],
  // Without these notices, readings of unknown bibs or in closed races would go unnoticed.
  notifications: {
    valid_passings: false,
    eotr_passings: true,
    orphan_passings: true,
    bounced_passings: false,
  },
  welcome_guide: { dismissed: false },
  publication_auto_update: { enabled: false, participants: true, results: true, progress: false },
} satisfies Partial<StoredEvent>;

const RESULT_SETTINGS = ['gender_mapping', 'timekeeping', 'season_date', 'start_date'];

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
    getCompanyEvents: (_root, { company_api_token }, context) => {
      const company = companyOf(context, company_api_token);
      // Pages are notified when a shared event has arrived.
      fetchSharedEvents(context.backend, company, context.caller.idToken).catch(() => {});
      return context.backend.database.eventsOf(company);
    },

    getEventConfiguration: (_root, { event_token }, context) => {
      const configuration = configurationOf(eventOf(context, event_token));
      return context.caller.account ? configuration : { ...configuration, company_api_token: null };
    },
  },
  Mutation: {
    newEvent: (_root, { event }, context) => {
      const company_api_token = companyOf(context, event?.company_api_token);
      if (!event?.name?.trim()) throw new Refusal('Event name is required');
      const event_token = newToken();
      const settings = withFields(NEW_EVENT as Partial<StoredEvent>, event);
      context.backend.database.createEvent({ ...settings, company_api_token, event_token });
      if (context.caller.isWeb) announceEventList(context.backend, 'insert');
      return event_token;
    },

    saveEventConfiguration: async (_root, { event_token, event_info }, context) => {
      const store = eventOf(context, event_token);
      const old = store.event;
      const event = withFields(old, event_info ?? {});
      if (!event.name?.trim()) throw new Refusal('Event name is required');
      // A form that was opened before the event was published still sends DRAFT.
      if (old.status === EVENT_STATUS.PUBLISHED) event.status = EVENT_STATUS.PUBLISHED;

      const fields = changedFields(old, event);
      if (fields.length === 0) return 'SUCCESS';
      // Only changed fields, because automatic publication publishes all lists again when a setting changes.
      const changed = Object.entries(event).filter(([name]) => fields.includes(name));
      store.save({ event: Object.fromEntries(changed) });
      const reassigned = await participantsWithNewAgeGroup(
        [...store.participants.values()],
        [...store.ageGroups.values()],
        old,
        event,
      );
      await saveAgeGroups(store, reassigned);
      if (reassigned.length > 0) fields.push('participants');
      const structural = fields.some((field) => RESULT_SETTINGS.includes(field));
      announceConfiguration(context.backend, store, { fields, structural });
      if (context.caller.isWeb) announceEventList(context.backend, 'update');
      return 'SUCCESS';
    },

    watchEvent: (_root, { event_token, metadata }, context) => {
      const store = eventOf(context, event_token);
      store.save({ event: { admin_metadata: { ...store.event.admin_metadata, last_access: metadata } } });
      return 'SUCCESS';
    },
  },
};
