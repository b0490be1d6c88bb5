import type { Passing } from '../../renderer/domain/generated/records';
import { PASSING_TYPE } from '../../renderer/domain/rules/domainConstants';
import type { EventStore } from '../storage/eventStore';
import type { StoredPassing } from '../storage/records';
import { raceTimeOf } from './raceTime';

type EventData = Pick<EventStore, 'token' | 'participants' | 'races' | 'checkpoints' | 'groups'>;

/**
 * Returns a passing as it is sent to clients. Lists can contain hundreds of thousands of passings. Every field is
 * therefore written out, which is faster than copying records.
 */
export function passingRecord(store: EventData, passing: StoredPassing): Passing {
  const participant = store.participants.get(passing.participant_token ?? '');
  const race = store.races.get(passing.race_token ?? '');
  const checkpoint = store.checkpoints.get(passing.checkpoint_token ?? '');
  const groupOffsetSeconds = store.groups.get(participant?.group_id ?? '')?.time_difference;
  return {
    event_token: store.token,
    passing_token: passing.passing_token,
    participant_token: passing.participant_token,
    race_token: passing.race_token,
    checkpoint_token: passing.checkpoint_token,
    timestamp: passing.timestamp,
    race_time_millis: raceTimeOf({ passing, race, participant, checkpoint, groupOffsetSeconds }),
    status: passing.status,
    type: passing.type,

    bib: participant ? participant.bib : passing.bib,
    chip: participant ? participant.chip : passing.chip,
    name: participant?.name,
    lastname: participant?.lastname,
    gender: participant?.gender,
    age_group: participant?.age_group,
    group_id: participant?.group_id,
    group_ids: participant?.group_ids,
    custom_fields: participant?.custom_fields,
    individual_start_time: participant?.individual_start_time,
    participant_status: participant?.status,

    race_name: race?.name,
    race_timing_format: race?.timing_format,
    checkpoint_name: checkpoint?.name,
    credited_checkpoint_token: passing.type === PASSING_TYPE.FLOATING ? passing.checkpoint_token : null,
    lap_id: passing.lap_id,
    lap_no: passing.lap_no,
    virtual_lap: passing.virtual_lap,
    closes_lap: passing.closes_lap,
    tt_initial_section: passing.tt_initial_section,
    sector_seq: passing.sector_seq,

    device_token: passing.device_token,
    device_name: passing.device_name,
    device_interface: passing.device_interface,
    device_metadata: passing.device_metadata,
    reception_group: passing.reception_group,
    latitude: passing.latitude,
    longitude: passing.longitude,
    epc: passing.epc,
    input_chip: passing.chip,
    input_epc: passing.epc,
    resolved_via_chip_bib_reference: passing.resolved_via_chip_bib_reference,
    reference_chip_code: passing.reference_chip_code,
  };
}
