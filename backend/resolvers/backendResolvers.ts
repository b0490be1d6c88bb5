import type { Resolvers } from '../generated/resolvers';
import { accountResolvers } from './account';
import { ageGroupResolvers } from './ageGroups';
import { checkpointResolvers } from './checkpoints';
import { cloudDeviceResolvers } from './cloudDevices';
import { cloudSyncResolvers } from './cloudSync';
import { dashboardResolvers } from './dashboards';
import { deviceResolvers } from './devices';
import { eventFileResolvers } from './eventFiles';
import { eventResolvers } from './events';
import { groupResolvers } from './groups';
import { localReaderResolvers } from './localReaders';
import { participantChangeResolvers } from './participantChanges';
import { participantResolvers } from './participants';
import { participantTimingResolvers } from './participantTiming';
import { passingResolvers } from './passings';
import { pexlaActionResolvers } from './pexlaActions';
import { publicationResolvers } from './publication';
import { raceControlResolvers } from './raceControl';
import { raceResolvers } from './races';
import { referenceTableResolvers } from './referenceTable';
import { resetResolvers } from './resets';
import { resultResolvers } from './results';
import { screenResolvers } from './screens';
import { segmentResolvers } from './segments';
import { simulationResolvers } from './simulation';
import { subscriptionResolvers } from './subscriptions';
import { teamCupResolvers } from './teamCups';
import { webEventResolvers } from './webEvents';

/** The backend refuses to start if a field of the schema has no resolver here. */
export const backendResolvers: Resolvers[] = [
  accountResolvers,
  ageGroupResolvers,
  checkpointResolvers,
  cloudDeviceResolvers,
  cloudSyncResolvers,
  dashboardResolvers,
  deviceResolvers,
  eventFileResolvers,
  eventResolvers,
  groupResolvers,
  localReaderResolvers,
  participantChangeResolvers,
  participantResolvers,
  participantTimingResolvers,
  passingResolvers,
  pexlaActionResolvers,
  publicationResolvers,
  raceControlResolvers,
  raceResolvers,
  referenceTableResolvers,
  resetResolvers,
  resultResolvers,
  screenResolvers,
  segmentResolvers,
  simulationResolvers,
  subscriptionResolvers,
  teamCupResolvers,
  webEventResolvers,
];
