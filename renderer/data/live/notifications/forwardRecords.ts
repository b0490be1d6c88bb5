/*
 * Turns the cloud's notification messages into the input records for the backend. Passings and
 * race actions each have a required set of tokens and a list of permitted fields, and a message
 * without the required ones becomes null, so callers must handle null. Both kinds go through pick,
 * which copies the listed fields and serializes the JSON ones.
 */
import type { NotifyPassingInput, NotifyPexlaActionInput } from '../../../domain/generated/records';
import type { CloudMessage } from './notificationSocket';

// The backend rejects records with other fields, and the cloud's messages contain more.
const cloudPassingForwardFields: (keyof NotifyPassingInput)[] = [
  'event_token',
  'checkpoint_token',
  'race_token',
  'passing_token',
  'participant_token',
  'bib',
  'chip',
  'epc',
  'device_metadata',
  'device_token',
  'device_interface',
  'name',
  'lastname',
  'gender',
  'age_group',
  'race_time_millis',
  'race_timing_format',
  'timestamp',
  'checkpoint_name',
  'lap_id',
  'lap_no',
  'virtual_lap',
  'credited_virtual_lap',
  'credited_lap_no',
  'credited_lap_id',
  'credited_checkpoint_token',
  'sector_id',
  'sector_seq',
  'closes_lap',
  'device_name',
  'race_name',
  'status',
  'type',
  'participant_status',
  'group_id',
  'individual_start_time',
];

const raceActionForwardFields: (keyof NotifyPexlaActionInput)[] = [
  'notification',
  'action_id',
  'source_action_id',
  'event_token',
  'company_api_token',
  'action_type',
  'outcome',
  'error',
  'bib',
  'judge_name',
  'device_token',
  'token_session',
  'participant_token',
  'participant_name',
  'participant_lastname',
  'status',
  'seconds',
  'reason',
  'notification_category',
  'notification_title',
  'notification_comment',
  'notification_template_key',
  'chat_direction',
  'chat_sender_role',
  'chat_sender_name',
  'chat_message',
  'chat_client_message_id',
  'checkpoint_token',
  'checkpoint_name',
  'checkpoint_tokens',
  'checkpoint_names',
  'timestamp',
  'processed_at',
  'raw_payload',
];

export function passingToForward(passing: CloudMessage): NotifyPassingInput | null {
  // An empty string or a zero timestamp counts as missing here, as null and undefined do.
  if (!passing.event_token || !passing.timestamp) return null;
  const record = pick<NotifyPassingInput>(passing, cloudPassingForwardFields);
  // The defaults come after the spread, so they also replace a null or empty type that the cloud
  // sent.
  return { ...record, type: record.type || 'CLOUD', device_interface: record.device_interface || 'CLOUD' };
}

export function actionToForward(action: CloudMessage): NotifyPexlaActionInput | null {
  // Either id is enough to identify the action.
  if (!action.event_token || !(action.action_id || action.source_action_id)) return null;
  return pick<NotifyPexlaActionInput>(action, raceActionForwardFields);
}

function pick<Input>(message: CloudMessage, fields: (keyof Input & string)[]): Input {
  // Drops only undefined fields. A null is copied, so the backend receives an explicit null for
  // it.
  const present = fields.filter((field) => message[field] !== undefined);
  return Object.fromEntries(present.map((field) => [field, serialized(field, message[field])])) as Input;
}

/**
 * Only these two fields are sent as JSON text. A value that is already a string stays as it is, so
 * it is not encoded twice, and null does not become the text "null".
 */
function serialized(field: string, value: unknown): unknown {
  const isJson = field === 'device_metadata' || field === 'raw_payload';
  return isJson && value !== null && typeof value === 'object' ? JSON.stringify(value) : value;
}
