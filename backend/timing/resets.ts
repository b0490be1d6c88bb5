import { PARTICIPANT_STATUS, RACE_FLAG } from '../../renderer/domain/rules/domainConstants';
import type { StoredParticipant, StoredRace } from '../storage/records';
import { withoutSwitches } from '../storage/switches';
import type { RaceFacts } from '../storage/timingFacts';
import { NO_FLAG } from './checkeredFlag';
import { withStatusOfPassings } from './participantStatus';
import type { TimingDraft } from './timingDraft';

/** The state of a race before its start. It does not include whether the race is open. */
export const NOT_RUN: Partial<StoredRace> & Required<RaceFacts> = {
  ...NO_FLAG,
  start_timestamp: null,
  pauses: [],
  flag: RACE_FLAG.GREEN,
  red_flag_offset_seconds: 0,
  finished_at: null,
  winner_word: null,
  switches: [],
};

/** The participant before the start of their race. Penalties are kept. */
export const withoutRun = (participant: StoredParticipant): StoredParticipant => ({
  ...withStatusOfPassings(participant),
  tt_initial_section_missing: null,
});

export function resetRace(draft: TimingDraft, race: StoredRace): void {
  for (const passing of draft.store.passings.values()) {
    if (passing.race_token === race.race_token) draft.removePassing(passing.passing_token);
  }
  for (const participant of [...draft.participantsOf(race.race_token)]) resetParticipant(draft, participant);
  draft.putRace({ ...race, ...NOT_RUN });
}

export function resetEvent(draft: TimingDraft): void {
  for (const token of draft.store.passings.keys()) draft.removePassing(token);
  for (const participant of draft.store.participants.values()) resetParticipant(draft, participant);
  for (const race of draft.store.races.values()) draft.putRace({ ...race, ...NOT_RUN });
  for (const checkpoint of draft.store.checkpoints.values()) draft.putCheckpoint(withoutSwitches(checkpoint));
  for (const device of draft.store.devices.values()) draft.putDevice(withoutSwitches(device));
  for (const chip of draft.store.chipHistories.keys()) draft.putFormerWearers(chip, []);
}

function resetParticipant(draft: TimingDraft, participant: StoredParticipant) {
  const { status, status_reason, not_started_since, tt_initial_section_missing } = participant;
  const marks = [status_reason, not_started_since, tt_initial_section_missing];
  if (status === PARTICIPANT_STATUS.NOT_STARTED && !marks.some(Boolean)) return;
  draft.putParticipant(withoutRun(participant));
}
