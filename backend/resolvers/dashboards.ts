import type { Resolvers } from '../generated/resolvers';
import { eventOf } from './backendContext';
import { passingsPage } from './passingsPage';
import { askForRecords, askReadModels } from './readModels';

export const dashboardResolvers: Resolvers = {
  Query: {
    getRaceDashboardCompactState: askReadModels('raceState'),
    getRaceDashboardData: askReadModels('raceState'),
    getEventDashboardData: async (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      const passings_page = await passingsPage(store, { limit: 100 });
      return context.backend.readModels.ask(store, 'eventDashboard', { passings_page });
    },
    getEventDashboardCompactState: askReadModels('eventCompactState'),
    getEventDashboardPassingsPage: (_root, { event_token, ...options }, context) =>
      passingsPage(eventOf(context, event_token), options),
    getEventDashboardCheckpointLookupPage: askReadModels('checkpointLookup'),
    getCheckpointDashboardData: askReadModels('checkpointDashboard'),
    getClassicalRaceLiveMapProgress: askReadModels('liveMap'),
    getClassicalRaceProgress: askForRecords('classicalProgressPage'),
  },
};
