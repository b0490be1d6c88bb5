import { valuesNamed } from './valuesNamed';

export * from './ageGroupRules';
export * from './participantGroupRules';

export const EVENT_STATUS = valuesNamed('DRAFT', 'PUBLISHED');

export const CHECKPOINT_TYPE = valuesNamed('START', 'INTERMEDIATE', 'FINISH', 'SECTOR', 'LAP_GATE');

/** The gun start is treated as a checkpoint, but has no passings. */
export const CHECKPOINT_TOKEN = valuesNamed('GUNSHOT');

export const DEVICE_TOKEN = valuesNamed('MANUAL', 'IMPORT', 'CLOUD', 'LOCAL', 'SYSTEM');

export const PASSING_TYPE = valuesNamed(
  'MANUAL',
  'AUTOMATIC',
  'BACKUP_FILE',
  'SYSTEM',
  'FLOATING',
  'CLOUD',
  'LOCAL',
  'REPROCESS',
);

export const PASSING_STATUS = valuesNamed(
  'ORPHAN',
  'ASSIGNED',
  'RE_PROCESSED',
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
  'VALIDATED_BY_USER',
  'VALIDATED_BY_POLICY',
  'INVALIDATED_BY_POLICY',
  'INVALIDATED_BY_USER',
  'SYNTHETIC_START_CREATED',
  'BLOCKED_MISSING_START',
);

/** Records store the values, for example "DNS", and not the names. */
export const PARTICIPANT_STATUS = Object.freeze({
  FINISH: 'FINISH',
  IN_RACE: 'IN_RACE',
  NOT_STARTED: 'NOT_STARTED',
  DID_NOT_START: 'DNS',
  DID_NOT_FINISH: 'DNF',
  DISQUALIFIED: 'DSQ',
  DOES_NOT_QUALIFY: 'DNQ',
} as const);

export const RACE_TIMING_FORMAT = valuesNamed('CLASSICAL', 'TIME_TRIAL');

export const RACE_FLAG = valuesNamed('GREEN', 'YELLOW', 'RED');

export const SEGMENT_DISCIPLINE = valuesNamed(
  'RUNNING',
  'CYCLING',
  'SWIMMING',
  'WALKING',
  'WHEELCHAIR',
  'MOTOR_SPORT',
);

export const ALL_PARTICIPANT_STATUSES = Object.freeze(Object.values(PARTICIPANT_STATUS));

export const CFG = Object.freeze({
  LAP_START: 0,
  LAP_FINISH: 9999,
} as const);

/**
 * The cloud does not notify pages of some actions by judges. When such actions arrive, the backend adds this name to
 * the event's changed fields, so that the pages refetch them.
 */
export const RACE_ACTIONS_FIELD = 'race_actions';
