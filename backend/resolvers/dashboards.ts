import type { Resolvers } from '../generated/resolvers';
import { askForRecords, askReadModels } from './readModels';

export const dashboardResolvers: Resolvers = {
  Query: {
    getRaceDashboardCompactState: askReadModels('raceState'),
    getRaceDashboardData: askReadModels('raceState'),
    getEventDashboardData: askReadModels('eventDashboard'),
    getEventDashboardCompactState: askReadModels('eventCompactState'),
    getEventDashboardPassingsPage: askForRecords('passingsPage'),
    getEventDashboardCheckpointLookupPage: askReadModels('checkpointLookup'),
    getCheckpointDashboardData: askReadModels('checkpointDashboard'),
    getClassicalRaceLiveMapProgress: askReadModels('liveMap'),
    getClassicalRaceProgress: askForRecords('classicalProgressPage'),
  },
};
