import type { PexlaAction } from '../../renderer/domain/generated/records';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { Resolvers } from '../generated/resolvers';
import { Refusal } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { rangeProblem } from '../storage/ranges';
import { setStatus, withStatusOfPassings } from '../timing/participantStatus';
import { TimingDraft } from '../timing/timingDraft';
import { eventOf } from './backendContext';

const KINDS = {
  penalty_bonus: 'PENALTY_BONUS',
  status_change: 'STATUS_CHANGE',
  race_notification: 'RACE_NOTIFICATION',
  team_chat: 'TEAM_CHAT',
};

interface ActionFilter {
  checkpoint_token?: string | null;
  action_type?: string | null;
  outcome?: string | null;
  device_token?: string | null;
  judge_name?: string | null;
  bib?: string | null;
}

const word = (value: string | null | undefined) => (value ?? '').trim().toUpperCase();
const hasFailed = (action: PexlaAction) =>
  Boolean(action.error) || /^(FAIL|ERROR)/.test(word(action.outcome));

/** Newest first. */
function actionsOf(store: EventStore, { checkpoint_token, ...wanted }: ActionFilter): PexlaAction[] {
  const isWanted = (action: PexlaAction) =>
    Object.entries(wanted).every(
      ([name, value]) => value == null || word(action[name as keyof typeof wanted]) === word(value),
    );
  const isThere = (action: PexlaAction) =>
    !checkpoint_token ||
    action.checkpoint_token === checkpoint_token ||
    action.checkpoint_tokens?.includes(checkpoint_token);
  const timeOf = (action: PexlaAction) => action.timestamp ?? '';
  return [...store.pexlaActions.values()]
    .filter((action) => isWanted(action) && isThere(action))
    .reverse()
    .sort((a, b) => (timeOf(a) < timeOf(b) ? 1 : timeOf(a) > timeOf(b) ? -1 : 0));
}

/** Brings what a judge decided to the participant. */
function applyToParticipant(draft: TimingDraft, action: PexlaAction): void {
  const participant = draft.participant(action.participant_token) ?? draft.participantByBib(action.bib);
  if (!participant || hasFailed(action)) return;
  const { action_type, seconds, status, reason } = action;
  if (action_type === KINDS.penalty_bonus && seconds) {
    const penalty_or_reward_time_seconds = (participant.penalty_or_reward_time_seconds ?? 0) + seconds;
    if (rangeProblem({ penalty_or_reward_time_seconds })) return;
    draft.putParticipant({
      ...participant,
      penalty_or_reward_time_seconds,
      penalty_or_reward_reason: reason ?? participant.penalty_or_reward_reason,
    });
  }
  if (action_type === KINDS.status_change && status) {
    // Judges' apps also send the long names.
    const names: Record<string, string> = PARTICIPANT_STATUS;
    const next = names[word(status)] ?? word(status);
    // A judge who takes a disqualification back sends where the participant is now.
    const isTakenBack = next === PARTICIPANT_STATUS.IN_RACE || next === PARTICIPANT_STATUS.FINISH;
    draft.putParticipant(
      isTakenBack
        ? withStatusOfPassings(participant, reason)
        : setStatus(draft.store, participant, next, reason),
    );
  }
}

export const pexlaActionResolvers: Resolvers = {
  Query: {
    getPexlaActionsFeed: (_root, { event_token, cursor, before, limit, ...filter }, context) => {
      const actions = actionsOf(eventOf(context, event_token), filter);
      const placeOf = (id: string) => actions.findIndex(({ source_action_id }) => source_action_id === id);
      const from = before ? placeOf(before) + 1 : 0;
      const newest = cursor ? placeOf(cursor) : -1;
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
        penalty_bonus: countOf(KINDS.penalty_bonus),
        status_change: countOf(KINDS.status_change),
        race_notification: countOf(KINDS.race_notification),
        team_chat: countOf(KINDS.team_chat),
      };
    },
  },

  Mutation: {
    addPexlaActionExt: (_root, { action }, context) => {
      const id = action?.source_action_id || action?.action_id;
      if (!action || !id) throw new Refusal('An action needs its identifier.');
      const store = eventOf(context, action.event_token);
      const known = store.pexlaActions.get(id);
      if (known) return known;

      const { notification: _kind, action_id: _other, ...fields } = action;
      const stored = { ...fields, source_action_id: id };
      const draft = new TimingDraft(store);
      applyToParticipant(draft, stored);
      context.backend.timing.save(draft, { put: { pexlaActions: [stored] } });
      return stored;
    },
  },
};
