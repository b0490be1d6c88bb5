import { valuesNamed } from './valuesNamed';

export const ParticipantStatus = valuesNamed('NOT_STARTED', 'IN_RACE', 'FINISH', 'DNS', 'DNF', 'DSQ', 'DNQ');

/** The statuses that take a participant out of the race. */

export const OUT_OF_RACE_STATUSES = Object.freeze([
  ParticipantStatus.DNS,
  ParticipantStatus.DNF,
  ParticipantStatus.DSQ,
  ParticipantStatus.DNQ,
]);
/** The passing statuses that screens know and send. */

export const PassingStatusValue = valuesNamed(
  'ORPHAN',
  'ASSIGNED',
  'NO_RACE',
  'WRONG_RACE',
  'DEVICE_CLOSED',
  'RACE_CLOSED',
  'CHECKPOINT_CLOSED',
  'TIME_VALID',
  'TIME_INVALID',
  'VALID',
  'EOTR',
  'BOUNCED_BY_CHECKPOINT',
  'BOUNCED_BY_DEVICE',
  'VALIDATED_BY_POLICY',
  'INVALIDATED_BY_POLICY',
  'VALIDATED_BY_USER',
  'INVALIDATED_BY_USER',
);
