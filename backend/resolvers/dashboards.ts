import type { Resolvers } from '../generated/resolvers';
import { eventOf } from './backendContext';
import { passingsPage } from './passingsPage';
import { queryRecords, queryReadModels } from './readModels';

export const dashboardResolvers: Resolvers = {
  Query: {
    getRaceDashboardCompactState: queryReadModels('raceState'),
    getRaceDashboardData: queryReadModels('raceState'),
    getEventDashboardData: async (_root, { event_token }, context) => {
      const store = eventOf(context, event_token);
      const passings_page = await passingsPage(store, { limit: 100 });
      return context.backend.readModels.query(store, 'eventDashboard', { passings_page });
    },
    getEventDashboardCompactState: queryReadModels('eventCompactState'),
    getEventDashboardPassingsPage: (_root, { event_token, ...options }, context) =>
      passingsPage(eventOf(context, event_token), options),
    getEventDashboardCheckpointLookupPage: queryReadModels('checkpointLookup'),
    getCheckpointDashboardData: queryReadModels('checkpointDashboard'),
    getClassicalRaceLiveMapProgress: queryReadModels('liveMap'),
    getClassicalRaceProgress: queryRecords('classicalProgressPage'),
  },
};
