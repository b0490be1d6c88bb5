import type { NewParticipantInfoInput } from '../../renderer/domain/generated/records';
import { PARTICIPANT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { withFields } from '../storage/recordChanges';
import type { StoredParticipant } from '../storage/records';
import { newToken } from '../storage/timingDatabase';

/** What a participant starts with. */
export function newParticipant(event_token: string): StoredParticipant {
  return {
    event_token,
    participant_token: newToken(),
    status: PARTICIPANT_STATUS.NOT_STARTED,
    participant_status: PARTICIPANT_STATUS.NOT_STARTED,
  };
}

/** Bibs and chips are looked up as they are written, so blanks around them go; an empty chip is none. */
export function withSentFields(old: StoredParticipant, sent: NewParticipantInfoInput): StoredParticipant {
  const next = withFields(old, sent);
  return {
    ...next,
    bib: next.bib?.trim() || null,
    chip: next.chip?.trim() || null,
    yob: next.yob || null,
    race_id: next.race_token,
  };
}
