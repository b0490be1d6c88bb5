import type { PexlaAction } from '../../renderer/domain/generated/records';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { RefusalReason } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { rangeProblem } from '../storage/ranges';
import type { EventRecords, StoredParticipant } from '../storage/records';
import { isOfficialStatus } from './classifyParticipant';
import { setStatus, withStatusOfPassings } from './participantStatus';
import type { Timing } from './timing';
import { TimingDraft } from './timingDraft';

export type StoredAction = EventRecords['pexlaActions'];

export const ACTION_KINDS = {
  penalty_bonus: 'PENALTY_BONUS',
  status_change: 'STATUS_CHANGE',
  race_notification: 'RACE_NOTIFICATION',
  team_chat: 'TEAM_CHAT',
};

export const word = (value: string | null | undefined) => (value ?? '').trim().toUpperCase();
export const hasFailed = (action: PexlaAction) =>
  Boolean(action.error) || /^(FAIL|ERROR)/.test(word(action.outcome));

/** Stores a judge's action and brings it to its participant; one that came before changes nothing. */
export function takeRaceAction(timing: Timing, store: EventStore, received: StoredAction): StoredAction {
  const known = store.pexlaActions.get(received.source_action_id);
  if (known) return known;

  const draft = new TimingDraft(store);
  const participant = draft.participant(received.participant_token) ?? draft.participantByBib(received.bib);
  const action = withPlaces(store, withParticipant(received, participant));
  const error = hasFailed(action) ? null : decide(draft, action, participant);
  const stored = error ? { ...action, outcome: 'FAILED', error } : action;
  timing.save(draft, { put: { pexlaActions: [stored] } });
  return stored;
}

/** A judge sees only the bib. */
function withParticipant(action: StoredAction, participant: StoredParticipant | undefined): StoredAction {
  if (!participant) return action;
  return {
    ...action,
    participant_token: participant.participant_token,
    participant_name: action.participant_name ?? participant.name,
    participant_lastname: action.participant_lastname ?? participant.lastname,
  };
}

/** A judge stands where the operator has put his app. */
function withPlaces(store: EventStore, action: StoredAction): StoredAction {
  const tokens = store.devices.get(action.device_token ?? '')?.checkpoints;
  if (!tokens || action.checkpoint_names?.length) return action;
  const checkpoint_names = tokens.flatMap((token) => store.checkpoints.get(token)?.name ?? []);
  return { ...action, checkpoint_tokens: tokens, checkpoint_names };
}

/** Answers why what the judge decided cannot be done; null when it is done. */
function decide(
  draft: TimingDraft,
  action: StoredAction,
  participant: StoredParticipant | undefined,
): string | null {
  const isPenalty = action.action_type === ACTION_KINDS.penalty_bonus;
  if (!isPenalty && action.action_type !== ACTION_KINDS.status_change) return null;
  if (!participant) return 'No participant has this bib.' satisfies RefusalReason;
  return isPenalty ? addPenalty(draft, action, participant) : changeStatus(draft, action, participant);
}

function addPenalty(draft: TimingDraft, { seconds, reason }: StoredAction, participant: StoredParticipant) {
  if (!seconds) return null;
  const penalty_or_reward_time_seconds = (participant.penalty_or_reward_time_seconds ?? 0) + seconds;
  const problem = rangeProblem({ penalty_or_reward_time_seconds });
  if (problem) return problem.message;
  const penalty_or_reward_reason = reason ?? participant.penalty_or_reward_reason;
  draft.putParticipant({ ...participant, penalty_or_reward_time_seconds, penalty_or_reward_reason });
  return null;
}

function changeStatus(draft: TimingDraft, action: StoredAction, participant: StoredParticipant) {
  // Judges' apps also send the long names.
  const names: Record<string, string> = PARTICIPANT_STATUS;
  const next = names[word(action.status)] ?? word(action.status);
  if (!Object.values(names).includes(next)) return 'There is no such status.' satisfies RefusalReason;
  if (isOverruled(draft.store, action)) return null;
  // A judge who takes a disqualification back sends where the participant is now.
  const isTakenBack = next === PARTICIPANT_STATUS.IN_RACE || next === PARTICIPANT_STATUS.FINISH;
  if (!isTakenBack) {
    draft.putParticipant(setStatus(draft.store, participant, next, action.reason));
    return null;
  }
  const restored = withStatusOfPassings(participant, action.reason);
  const status = statusAfter(draft.store, restored);
  // Who was disqualified on the course may have finished meanwhile.
  const isBack = isOfficialStatus(participant.status) && status === PARTICIPANT_STATUS.FINISH;
  if (status !== next && !isBack)
    return 'The passings of the participant give another status.' satisfies RefusalReason;
  draft.putParticipant(restored);
  return null;
}

function statusAfter(store: EventStore, participant: StoredParticipant): string | null | undefined {
  const trial = new TimingDraft(store);
  trial.putParticipant(participant);
  trial.decide();
  return trial.participant(participant.participant_token)?.status;
}

/** One that the socket missed comes after those that were decided later. */
function isOverruled(
  store: EventStore,
  { action_type, participant_token, timestamp }: StoredAction,
): boolean {
  if (!timestamp) return false;
  return [...store.pexlaActions.values()].some(
    (other) =>
      other.action_type === action_type &&
      other.participant_token === participant_token &&
      !hasFailed(other) &&
      (other.timestamp ?? '') > timestamp,
  );
}
