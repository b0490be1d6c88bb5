import { MINUTE } from '../../renderer/domain/formats/calendar';
import { wallClockMillis } from '../../renderer/domain/formats/wallClock';
import type { PexlaAction } from '../../renderer/domain/generated/records';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { RefusalReason } from '../refusals';
import type { EventStore } from '../storage/eventStore';
import { rangeProblem } from '../storage/ranges';
import type { EventRecords, StoredParticipant } from '../storage/records';
import type { TypedPenalty } from '../storage/timingFacts';
import { wallClockNow } from '../storage/wallClockNow';
import { isOfficialStatus } from './classifyParticipant';
import { putWithStatus, setStatus, withStatusOfPassings } from './participantStatus';
import type { Timing } from './timing';
import { TimingDraft } from './timingDraft';

export type StoredAction = EventRecords['pexlaActions'];

export const ACTION_KINDS = {
  penalty_bonus: 'PENALTY_BONUS',
  status_change: 'STATUS_CHANGE',
  race_notification: 'RACE_NOTIFICATION',
  team_chat: 'TEAM_CHAT',
};

/**
 * If the operator typed a penalty no more than this long before a judge reported it, both are the same penalty. Judges
 * may call race control before they write the report, and the clock of their phone may be ahead.
 */
const REPORT_DELAY_MS = MINUTE;

export const keyword = (value: string | null | undefined) => (value ?? '').trim().toUpperCase();
export const hasFailed = (action: PexlaAction) =>
  Boolean(action.error) || /^(FAIL|ERROR)/.test(keyword(action.outcome));

/** An action that is already stored changes nothing. */
export function applyRaceAction(timing: Timing, store: EventStore, received: StoredAction): StoredAction {
  const known = store.pexlaActions.get(received.source_action_id);
  if (known) return known;

  const draft = new TimingDraft(store);
  const participant = draft.participant(received.participant_token) ?? draft.participantByBib(received.bib);
  const action = withPlaces(store, withParticipant(received, participant));
  const error = hasFailed(action) ? null : decide(draft, action, participant);
  const processed = { ...action, processed_at: wallClockNow() };
  const stored = error ? { ...processed, outcome: 'FAILED', error } : processed;
  timing.save(draft, { put: { pexlaActions: [stored] } });
  return stored;
}

/** Adds the participant's details, because judges only see the bib. */
function withParticipant(action: StoredAction, participant: StoredParticipant | undefined): StoredAction {
  if (!participant) return action;
  return {
    ...action,
    participant_token: participant.participant_token,
    participant_name: action.participant_name ?? participant.name,
    participant_lastname: action.participant_lastname ?? participant.lastname,
  };
}

function withPlaces(store: EventStore, action: StoredAction): StoredAction {
  const tokens = store.devices.get(action.device_token ?? '')?.checkpoints;
  if (!tokens || action.checkpoint_names?.length) return action;
  const checkpoint_names = tokens.flatMap((token) => store.checkpoints.get(token)?.name ?? []);
  return { ...action, checkpoint_tokens: tokens, checkpoint_names };
}

/** Returns the reason if the decision cannot be applied. */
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

function addPenalty(draft: TimingDraft, action: StoredAction, participant: StoredParticipant) {
  const { seconds, reason } = action;
  if (!seconds) return null;
  const typed_penalties = typedWithout(action, participant.typed_penalties);
  if (typed_penalties) {
    draft.putParticipant({ ...participant, typed_penalties });
    return 'This penalty or bonus was already entered by hand.' satisfies RefusalReason;
  }
  const penalty_or_reward_time_seconds = (participant.penalty_or_reward_time_seconds ?? 0) + seconds;
  const problem = rangeProblem({ penalty_or_reward_time_seconds });
  if (problem) return problem.message;
  const penalty_or_reward_reason = reason ?? participant.penalty_or_reward_reason;
  draft.putParticipant({ ...participant, penalty_or_reward_time_seconds, penalty_or_reward_reason });
  return null;
}

/**
 * Returns the penalties that the operator typed, without the penalty that the judge reports now. Returns null if the
 * operator had not typed that penalty. The operator may have typed it in several steps, such as 300 and then 30, and
 * may have typed other penalties since.
 */
function typedWithout(
  { seconds, timestamp }: StoredAction,
  typed: readonly TypedPenalty[] = [],
): TypedPenalty[] | null {
  const writtenAt = wallClockMillis(timestamp);
  if (writtenAt === null) return null;
  const typedBefore = typed.filter(({ at }) => (wallClockMillis(at) ?? 0) + REPORT_DELAY_MS < writtenAt);
  for (let from = typedBefore.length; from < typed.length; from += 1) {
    let sum = 0;
    for (let to = from; to < typed.length; to += 1) {
      sum += typed[to]!.seconds;
      if (sum === seconds) return [...typed.slice(0, from), ...typed.slice(to + 1)];
    }
  }
  return null;
}

function changeStatus(draft: TimingDraft, action: StoredAction, participant: StoredParticipant) {
  // Judges' apps send either the short or the long name of a status.
  const names: Record<string, string> = PARTICIPANT_STATUS;
  const next = names[keyword(action.status)] ?? keyword(action.status);
  if (!Object.values(names).includes(next)) return 'This status does not exist.' satisfies RefusalReason;
  if (isOverruled(draft.store, action, participant))
    return 'The status was changed after this report.' satisfies RefusalReason;
  // To undo a disqualification, a judge sends the status that the participant has without it.
  const isUndo = next === PARTICIPANT_STATUS.IN_RACE || next === PARTICIPANT_STATUS.FINISH;
  if (!isUndo) {
    putWithStatus(draft, participant, setStatus(draft.store, participant, next, action.reason));
    return null;
  }
  const restored = withStatusOfPassings(participant, action.reason);
  const status = statusAfter(draft.store, restored);
  // Participants who were disqualified on the course may have finished since then.
  const isBack = isOfficialStatus(participant.status) && status === PARTICIPANT_STATUS.FINISH;
  if (status !== next && !isBack)
    return 'The passings of this participant result in a different status.' satisfies RefusalReason;
  draft.putParticipant(restored);
  return null;
}

function statusAfter(store: EventStore, participant: StoredParticipant): string | null | undefined {
  const trial = new TimingDraft(store);
  trial.putParticipant(participant);
  trial.classify();
  return trial.participant(participant.participant_token)?.status;
}

/** Whether a newer decision overrules the judge's report. Reports may arrive late after a lost connection. */
function isOverruled(
  store: EventStore,
  { action_type, participant_token, timestamp }: StoredAction,
  { status_decided_at }: StoredParticipant,
): boolean {
  if (!timestamp) return false;
  if (status_decided_at && status_decided_at > timestamp) return true;
  return [...store.pexlaActions.values()].some(
    (other) =>
      other.action_type === action_type &&
      other.participant_token === participant_token &&
      !hasFailed(other) &&
      (other.timestamp ?? '') > timestamp,
  );
}
