import type { PexlaAction } from '../../renderer/domain/generated/records';
import type { Resolvers } from '../generated/resolvers';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { ACTION_KINDS, hasFailed, applyRaceAction, keyword } from '../timing/raceActions';
import { eventOf } from './backendContext';

const SEND_CHAT_MESSAGE = `mutation SendPexlaTeamChatMessage($event_token: ID!, $message: String!, $sender_name: String!, $checkpoint_token: ID) {
  sendPexlaTeamChatMessage(event_token: $event_token, message: $message, sender_name: $sender_name, checkpoint_token: $checkpoint_token)
}`;

interface ActionFilter {
  checkpoint_token?: string | null;
  action_type?: string | null;
  outcome?: string | null;
  device_token?: string | null;
  judge_name?: string | null;
  bib?: string | null;
}

function actionsOf(store: EventStore, { checkpoint_token, ...filter }: ActionFilter): PexlaAction[] {
  const matchesFilter = (action: PexlaAction) =>
    Object.entries(filter).every(
      ([name, value]) => value == null || keyword(action[name as keyof typeof filter]) === keyword(value),
    );
  const isAtCheckpoint = (action: PexlaAction) =>
    !checkpoint_token ||
    action.checkpoint_token === checkpoint_token ||
    action.checkpoint_tokens?.includes(checkpoint_token);
  return [...store.pexlaActions.values()]
    .filter((action) => matchesFilter(action) && isAtCheckpoint(action))
    .reverse();
}

export const pexlaActionResolvers: Resolvers = {
  Query: {
    getPexlaActionsFeed: (_root, { event_token, cursor, before, limit, ...filter }, context) => {
      const actions = actionsOf(eventOf(context, event_token), filter);
      const indexOf = (id: string) => actions.findIndex(({ source_action_id }) => source_action_id === id);
      const from = before ? indexOf(before) + 1 : 0;
      const newest = cursor ? indexOf(cursor) : -1;
      const end = newest === -1 ? actions.length : newest;
      return actions.slice(from, end).slice(0, limit ?? undefined);
    },

    getPexlaActionsSummary: (_root, { event_token, ...filter }, context) => {
      const actions = actionsOf(eventOf(context, event_token), filter);
      const failed = actions.filter(hasFailed).length;
      const countOf = (kind: string) => actions.filter(({ action_type }) => action_type === kind).length;
      return {
        total: actions.length,
        success: actions.length - failed,
        failed,
        penalty_bonus: countOf(ACTION_KINDS.penalty_bonus),
        status_change: countOf(ACTION_KINDS.status_change),
        race_notification: countOf(ACTION_KINDS.race_notification),
        team_chat: countOf(ACTION_KINDS.team_chat),
      };
    },
  },

  Mutation: {
    addPexlaActionExt: (_root, { action }, context) => {
      const id = action?.source_action_id || action?.action_id;
      if (!action || !id) throw new Refusal('An action needs its identifier.');
      const store = eventOf(context, action.event_token);
      const { notification: _kind, action_id: _other, ...fields } = action;
      return applyRaceAction(context.backend.timing, store, { ...fields, source_action_id: id });
    },

    sendPexlaTeamChatMessage: async (_root, message, context) => {
      const { cloud, missedRaceActions } = context.backend;
      eventOf(context, message.event_token);
      await cloud.request(SEND_CHAT_MESSAGE, message, context.caller);
      await missedRaceActions.fetch();
      return 'SUCCESS';
    },
  },
};
