import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { EventStore } from '../storage/eventStore';
import type { StoredParticipant } from '../storage/records';
import { namedWinner, NO_FLAG } from './checkeredFlag';
import { isHeldBack, isOfficialStatus } from './classifyParticipant';
import type { TimingDraft } from './timingDraft';

/** Participants carry their status under two names. */
const withStatus = (status: string, reason: string | null | undefined) => ({
  status,
  participant_status: status,
  status_reason: reason,
  participant_status_reason: reason,
});

/** Lifts what officials have set: from now on the passings tell the status. */
export const withStatusOfPassings = (
  participant: StoredParticipant,
  reason: string | null | undefined = null,
): StoredParticipant => ({
  ...participant,
  ...withStatus(PARTICIPANT_STATUS.NOT_STARTED, reason),
  not_started_since: undefined,
});

/** The status as the operator sets it; the ones that follow from passings only change their note. */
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

/** Puts somebody whose status was set or lifted. Who has not started has not won, whatever the operator said before. */
export function putWithStatus(draft: TimingDraft, old: StoredParticipant, next: StoredParticipant): void {
  draft.putParticipant(next);
  const race = draft.race(next.race_token);
  const isSetBack = isHeldBack(next) && old.status !== next.status;
  if (race && isSetBack && namedWinner(race)?.participant_token === next.participant_token)
    draft.putFlag({ ...race, ...NO_FLAG, winner_word: null });
}
