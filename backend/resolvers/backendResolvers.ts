import type { Resolvers } from '../generated/resolvers';
import { eventResolvers } from './events';
import { raceResolvers } from './races';
import { subscriptionResolvers } from './subscriptions';

/** Every file's operations; one that stands in none of them answers that it isn't available yet. */
export const backendResolvers: Resolvers[] = [eventResolvers, raceResolvers, subscriptionResolvers];
