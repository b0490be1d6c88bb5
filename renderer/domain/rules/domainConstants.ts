import { valuesNamed } from './valuesNamed';

export * from './ageGroupRules';
export * from './participantGroupRules';

export const EVENT_STATUS = valuesNamed('DRAFT', 'PUBLISHED');

export const CHECKPOINT_TYPE = valuesNamed('START', 'INTERMEDIATE', 'FINISH', 'SECTOR', 'LAP_GATE');

/** The gun start is treated as a checkpoint, but has no passings. */
export const CHECKPOINT_TOKEN = valuesNamed('GUNSHOT');

export const DEVICE_TOKEN = valuesNamed('MANUAL', 'IMPORT', 'CLOUD', 'LOCAL', 'SYSTEM');

/** @public */
export const DEVICE_TYPE = valuesNamed('CLOUD', 'LOCAL');

/** @public */
export const DEVICE_INTERFACE = valuesNamed('WEBSOCKET', 'CLOUD');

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

export const SEGMENT_UNITS = valuesNamed('KILOMETERS');

export const SEGMENT_DISCIPLINE = valuesNamed(
  'RUNNING',
  'CYCLING',
  'SWIMMING',
  'WALKING',
  'WHEELCHAIR',
  'MOTOR_SPORT',
);

export const NOTIFICATION = Object.freeze({
  NEW_CLOUD_PASSING_PROCESSED: 'cloud_passing_processed',
  NEW_CLOUD_RACE_ACTION_PROCESSED: 'cloud_race_action_processed',
  ADD_PASSINGS_FROM_LIST_FINISHED: 'add_passings_from_list_finished',
  NEW_PARTICIPANTS_FROM_LIST_FINISHED: 'new_participants_from_list_finished',
  APPLY_AGE_GROUPS_FINISHED: 'apply_age_groups_finished',
  PUBLISH_ATHLETES_FINISHED: 'publish_athletes_finished',
  PUBLISH_RESULTS_FINISHED: 'publish_results_finished',
  PUBLISH_PROGRESS_FINISHED: 'publish_progress_finished',
  IOT_DEVICE_EVENT: 'iot_device_event',
  IOT_DEVICE_STATUS: 'iot_device_status',
} as const);

/** @public */
export const JOB = Object.freeze({
  ADD_PASSINGS_FROM_LIST: 'add_passings_from_list',
  ADD_PARTICIPANTS_FROM_LIST: 'add_participants_from_list',
  PROCESS_CLOUD_PASSINGS: 'process_cloud_passings',
  PROCESS_MANUAL_PASSINGS: 'process_manual_passings',
  PROCESS_IMPORT_PASSINGS: 'process_import_passings',
  PROCESS_REWIND_PASSINGS: 'process_rewind_passings',
  PROCESS_LOCAL_PASSINGS: 'process_local_passings',
  PROCESS_FLOATING_PASSINGS: 'process_floating_passings',
  REPROCESS_PASSINGS: 'reprocess_passings',
  APPLY_AGE_GROUPS: 'apply_age_groups',
  PUBLISH_ATHLETES: 'publish_athletes',
  PUBLISH_RESULTS: 'publish_results',
  PUBLISH_RESULTS_V2: 'publish_results_v2',
} as const);

export const ALL_PASSING_STATUSES = Object.freeze(Object.values(PASSING_STATUS));

export const ALL_PARTICIPANT_STATUSES = Object.freeze(Object.values(PARTICIPANT_STATUS));

export const ALL_DISCIPLINES = Object.freeze(Object.values(SEGMENT_DISCIPLINE));

/** One flat table of the values above. It is kept complete, although the page does not use all of them. */
export const CFG = Object.freeze({
  ...prefixed('EVENT_STATUS', EVENT_STATUS),
  ...prefixed('CHECKPOINT_TOKEN', CHECKPOINT_TOKEN),
  CHECKPOINT_TYPE_START: CHECKPOINT_TYPE.START,
  CHECKPOINT_TYPE_INTERMEDIATE: CHECKPOINT_TYPE.INTERMEDIATE,
  CHECKPOINT_TYPE_FINISH: CHECKPOINT_TYPE.FINISH,
  ...prefixed('RACE_TIMING_FORMAT', RACE_TIMING_FORMAT),
  ...prefixed('DEVICE_TOKEN', DEVICE_TOKEN),
  ...prefixed('DEVICE_TYPE', DEVICE_TYPE),
  ...prefixed('DEVICE_INTERFACE', DEVICE_INTERFACE),
  ...prefixed('PASSING_TYPE', PASSING_TYPE),
  ...prefixed('PASSING_STATUS', PASSING_STATUS),
  ...prefixed('PARTICIPANT_STATUS', PARTICIPANT_STATUS),
  ...prefixed('SEGMENT_UNITS', SEGMENT_UNITS),
  ...prefixed('SEGMENT_DISCIPLINE', SEGMENT_DISCIPLINE),
  NOTIFICATION_NEW_CLOUD_PASSING_PROCESSED: NOTIFICATION.NEW_CLOUD_PASSING_PROCESSED,
  NOTIFICATION_NEW_CLOUD_RACE_ACTION_PROCESSED: NOTIFICATION.NEW_CLOUD_RACE_ACTION_PROCESSED,
  ...prefixed('JOB', JOB),
  LAP_START: 0,
  LAP_FINISH: 9999,
} as const);

type Prefixed<Prefix extends string, Values> = {
  readonly [Key in keyof Values as `${Prefix}_${Key & string}`]: Values[Key];
};

function prefixed<const Prefix extends string, Values extends object>(prefix: Prefix, values: Values) {
  const entries = Object.entries(values).map(([key, value]: [string, unknown]) => [
    `${prefix}_${key}`,
    value,
  ]);
  return Object.fromEntries(entries) as Prefixed<Prefix, Values>;
}

/**
 * The cloud does not notify pages of some actions by judges. When such actions arrive, the backend adds this name to
 * the event's changed fields, so that the pages refetch them.
 */
export const RACE_ACTIONS_FIELD = 'race_actions';
