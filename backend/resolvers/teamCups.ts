/*
 * Answers the queries and mutations for an event's team cups. Reads go to the stored records or to
 * the read models, while writes go through the event's store and are then announced as a
 * configuration change. A call that names an existing cup first passes one shared check that the
 * event has it, so an unknown id is refused before anything is calculated or written.
 */
import { raceTokensOf } from '../../renderer/domain/rules/teamCup';
import type { Resolvers } from '../generated/resolvers';
import { announceConfiguration } from '../messages/announcements';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import type { StoredTeamCup } from '../storage/records';
import { newToken } from '../storage/timingDatabase';
import { eventOf, type BackendContext } from './backendContext';
import { queryRecords, queryReadModels } from './readModels';

/** In characters of JSON. Enough for thousands of excluded teams and places with points. */
const MAX_CUP_LENGTH = 500_000;

/**
 * Also used by the save mutation, so that its answer has the same form as the list.
 */
const listCups = queryRecords<StoredTeamCup[], 'teamCups'>('teamCups');

export function eventWithCup(context: BackendContext, eventToken: string, cupId: string): EventStore {
  const store = eventOf(context, eventToken);
  if (!store.teamCups.has(cupId)) throw new Refusal('The team cup was not found.');
  return store;
}

export const teamCupResolvers: Resolvers = {
  Query: {
    getTeamCups: listCups,
    getTeamCupsSummary: queryReadModels('teamCupsSummary'),
    getTeamCupState: (_root, { event_token, team_cup_id }, context) =>
      context.backend.readModels.query(eventWithCup(context, event_token, team_cup_id), 'teamCupState', {
        team_cup_id,
      }),
  },
  Mutation: {
    // Creates or replaces a cup. The checks come before the store is touched, so a refused cup
    // changes nothing. A given id must already exist in this event: a caller cannot choose the id
    // of a new cup.
    saveTeamCup: async (root, { event_token, team_cup }, context) => {
      const store = team_cup.id
        ? eventWithCup(context, event_token, team_cup.id)
        : eventOf(context, event_token);
      if (!team_cup.name?.trim()) throw new Refusal('Team cup name is required');
      if (raceTokensOf(team_cup).length === 0) throw new Refusal('Select at least one race for this cup');
      if (JSON.stringify(team_cup).length > MAX_CUP_LENGTH) {
        throw new Refusal('The value of "{{name}}" is out of range.', 'team_cup');
      }
      const cup = { ...team_cup, id: team_cup.id || newToken() };
      store.save({ put: { teamCups: [cup] } });
      announceConfiguration(context.backend, store, { fields: ['team_cups'] });
      // Reads the cup back through the list query, and falls back to the saved object if the list
      // does not contain it.
      return (await listCups(root, { event_token }, context)).find(({ id }) => id === cup.id) ?? cup;
    },

    deleteTeamCup: (_root, { event_token, team_cup_id }, context) => {
      const store = eventWithCup(context, event_token, team_cup_id);
      store.save({ remove: { teamCups: [team_cup_id] } });
      announceConfiguration(context.backend, store, { fields: ['team_cups'] });
      return 'SUCCESS';
    },
  },
};
