import type { Race } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { eventOf } from '../server/backendContext';

/** Stands for the whole event in menus of races. */
const ALL_RACES: Race = { race_token: 'all', name: 'All', checkpoints: [], process_passings: false };

export const raceResolvers: Resolvers = {
  Query: {
    getRacesList: (_root, { event_token, include_all }, context) => {
      const races = [...eventOf(context, event_token).races.values()];
      return include_all ? [ALL_RACES, ...races] : races;
    },
    getRaceInfo: (_root, { event_token, race_token }, context) =>
      eventOf(context, event_token).races.get(race_token) ?? null,
  },
};
