import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant } from '../storage/records';
import { namedWinner, NO_FLAG } from './checkeredFlag';
import { isSetToNotStarted, isOfficialStatus } from './classifyParticipant';
import type { TimingDraft } from './timingDraft';

/** A participant has two fields for the status and two for its reason. Both pairs are always set together. */
const withStatus = (status: string, reason: string | null | undefined) => ({
  status,
  participant_status: status,
  status_reason: reason,
  participant_status_reason: reason,
});

/** Resets the participant's status, which then follows from their passings again. */
export const withStatusOfPassings = (
  participant: StoredParticipant,
  reason: string | null | undefined = null,
): StoredParticipant => ({
  ...participant,
  ...withStatus(PARTICIPANT_STATUS.NOT_STARTED, reason),
  not_started_since: undefined,
});

/**
 * The statuses IN_RACE and FINISH always follow from the passings. If the operator sets one of these two, only the
 * reason changes.
 */
export function setStatus(
  store: EventStore,
  participant: StoredParticipant,
  status: string,
  reason: string | null | undefined,
): StoredParticipant {
  const present = participant.status ?? PARTICIPANT_STATUS.NOT_STARTED;
  if (isOfficialStatus(status)) return { ...participant, ...withStatus(status, reason) };
  const isReset = status === PARTICIPANT_STATUS.NOT_STARTED && present !== status;
  if (!isReset) return { ...participant, ...withStatus(present, reason) };
  const [newest] = store.newestPassings();
  return { ...participant, ...withStatus(status, reason), not_started_since: newest?.passing_token };
}

/** A named winner who is set to "not started" is no longer the winner. */
export function putWithStatus(draft: TimingDraft, old: StoredParticipant, next: StoredParticipant): void {
  draft.putParticipant(next);
  const race = draft.race(next.race_token);
  const isSetBack = isSetToNotStarted(next) && old.status !== next.status;
  if (race && isSetBack && namedWinner(race)?.participant_token === next.participant_token)
    draft.putFlag({ ...race, ...NO_FLAG, winner_word: null });
}
