import type { Passing } from '../../renderer/domain/generated/records';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import { raceTimeOf } from '../timing/raceTime';
import type { EventStore } from './eventStore';
import type { StoredPassing } from './records';

type EventData = Pick<EventStore, 'token' | 'participants' | 'races' | 'checkpoints' | 'groups'>;

/** A passing as it is answered and published: with the present data of its participant, race and checkpoint. */
export function passingRecord(store: EventData, passing: StoredPassing): Passing {
  const participant = passing.participant_token
    ? store.participants.get(passing.participant_token)
    : undefined;
  const race = passing.race_token ? store.races.get(passing.race_token) : undefined;
  const checkpoint = passing.checkpoint_token ? store.checkpoints.get(passing.checkpoint_token) : undefined;
  const groupOffsetSeconds = store.groups.get(participant?.group_id ?? '')?.time_difference;
  return {
    ...passing,
    race_time_millis: raceTimeOf({ passing, race, participant, checkpoint, groupOffsetSeconds }),
    input_chip: passing.chip,
    input_epc: passing.epc,
    credited_checkpoint_token: passing.type === PASSING_TYPE.FLOATING ? passing.checkpoint_token : null,
    event_token: store.token,
    race_name: race?.name,
    race_timing_format: race?.timing_format,
    checkpoint_name: checkpoint?.name,
    ...(participant && {
      bib: participant.bib,
      chip: participant.chip,
      name: participant.name,
      lastname: participant.lastname,
      gender: participant.gender,
      age_group: participant.age_group,
      group_id: participant.group_id,
      group_ids: participant.group_ids,
      custom_fields: participant.custom_fields,
      individual_start_time: participant.individual_start_time,
      participant_status: participant.status,
    }),
  };
}
