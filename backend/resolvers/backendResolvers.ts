import type { Resolvers } from '../generated/resolvers';
import { accountResolvers } from './account';
import { cloudSyncResolvers } from './cloudSync';
import { eventResolvers } from './events';
import { publicationResolvers } from './publication';
import { participantTimingResolvers } from './participantTiming';
import { passingResolvers } from './passings';
import { raceControlResolvers } from './raceControl';
import { resetResolvers } from './resets';
import { raceResolvers } from './races';
import { subscriptionResolvers } from './subscriptions';

/** Every file's operations; one that stands in none of them answers that it isn't available yet. */
export const backendResolvers: Resolvers[] = [
  accountResolvers,
  cloudSyncResolvers,
  eventResolvers,
  publicationResolvers,
  raceResolvers,
  participantTimingResolvers,
  passingResolvers,
  raceControlResolvers,
  resetResolvers,
  subscriptionResolvers,
];
