import { readerIcon } from './readerIcon';
import { valuesNamed } from './valuesNamed';

export const ParticipantBulkAction = Object.freeze({
  changeStatus: 'change-status',
  changeRace: 'change-race',
  resetStatus: 'reset-status',
  restoreStatus: 'restore-status',
  purgePassings: 'purge-passings',
  toggleMark: 'toggle-mark',
  delete: 'delete',
} as const);

export const DeviceBulkAction = Object.freeze({
  remove: 'remove',
  purgePassings: 'purge-passings',
} as const);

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

export type DeviceCatalogEntry = {
  device_token: string;
  device_name: string;
  device_model: string;
  device_icon_url: string;
  device_type: string;
  device_interface: string;
  /** Shown with a "Beta" mark. */
  device_beta: boolean;
  /** Announced, and not yet to be added. */
  device_soon: boolean;
  default_ip_address?: string;
  default_port?: number;
};

/** The local readers that can be added to an event. */
export const LOCAL_DEVICE_CATALOG: readonly DeviceCatalogEntry[] = Object.freeze([
  reader('2', 'Drelix', { device_model: 'Drelix ONE', device_icon_url: readerIcon('D1', '#1970ff') }),
  reader('1', 'Zentro 5', { device_icon_url: readerIcon('Z5', '#e61e78') }),
  reader('6', 'LLRP Reader', { device_icon_url: readerIcon('LL', '#00c853'), default_port: 5084 }),
  reader('3', 'RACE RESULT Decoder', { device_icon_url: readerIcon('RR', '#ff9800'), device_beta: true }),
  reader('8', 'MYLAPS Toolkit', {
    device_model: 'MYLAPS Toolkit TCP/IP Exporter',
    device_icon_url: readerIcon('ML', '#fdd835'),
    device_beta: true,
    default_ip_address: '0.0.0.0',
    default_port: 3097,
  }),
  reader('5', 'Feibot F800', {
    device_icon_url: readerIcon('F8', '#90caf9'),
    device_beta: true,
    default_port: 3333,
  }),
  reader('9', 'Ultra RFID', {
    device_model: 'Ultra RFID Timing',
    device_icon_url: readerIcon('UR', '#d261ff'),
    device_beta: true,
    default_port: 23,
  }),
  reader('7', 'Westhold IDEC', {
    device_icon_url: readerIcon('WI', '#26c6da'),
    device_beta: true,
    default_port: 10001,
  }),
]);

function reader(
  device_token: string,
  device_name: string,
  details: Partial<DeviceCatalogEntry> & Pick<DeviceCatalogEntry, 'device_icon_url'>,
): DeviceCatalogEntry {
  return Object.freeze({
    device_token,
    device_name,
    device_model: device_name,
    device_type: 'RFID Reader',
    device_interface: 'TCPSOCKET',
    device_beta: false,
    device_soon: false,
    ...details,
  });
}

/** The gun start, offered first among the checkpoints that a segment can start from. */
export const GUNSHOT_CHECKPOINT = Object.freeze({
  lap_id: 0,
  label: 'Gunshot',
  name: 'GUNSHOT',
  checkpoint_token: 'GUNSHOT',
  checkpoint_type: 'START',
  multiple_laps: 'ONE_TO_X_LAPS',
});

type Translate = (key: string) => string;
type Option = { label: string; value: string };

const RACE_TYPES = {
  RUN: 'Run',
  BIKE: 'Bike',
  OPEN_WATERS: 'Open waters',
  TRIATHLON: 'Triathlon',
  DUATHLON: 'Duathlon',
  SWIM_RUN: 'Swim run',
  SWIM_BIKE: 'Swim bike',
  MOUNTAIN_BIKE: 'Mountain bike',
  TRAIL_RUN: 'Trial run',
  ULTRA_RUN: 'Ultra run',
  MOTOR_SPORT: 'Motor sport',
  BIKE_RIDE: 'Bike ride',
  WALK_ONLY: 'Walk only',
  WHEELCHAIR_RACE: 'Wheelchair race',
  OBSTACLE_COURSE: 'Obstacle course',
  ADVENTURE_RACE: 'Adventure race',
  MUD_RACE: 'Mud race',
  VIRTUAL_RACE: 'Virtual race',
};

const SEGMENT_DISCIPLINES = {
  RUNNING: 'Running',
  CYCLING: 'Cycling',
  SWIMMING: 'Swimming',
  WALKING: 'Walking',
  WHEELCHAIR: 'Wheelchair',
  MOTOR_SPORT: 'Moto Sport',
  NONE: 'Transition / None',
};

export function getRaceTypeOptions(translate: Translate): Option[] {
  return translatedOptions(RACE_TYPES, translate);
}

export function getSegmentDisciplineOptions(translate: Translate): Option[] {
  return translatedOptions(SEGMENT_DISCIPLINES, translate);
}

function translatedOptions(labels: Record<string, string>, translate: Translate): Option[] {
  return Object.entries(labels).map(([value, label]) => ({ label: translate(label), value }));
}

export const IMPORT_DATE_FORMATS = patternOptions(
  'dd/MM/yyyy',
  'dd-MM-yyyy',
  'dd.MM.yyyy',
  'ddMMyyyy',
  'MM/dd/yyyy',
  'MM-dd-yyyy',
  'MM.dd.yyyy',
  'MMddyyyy',
  'yyyy/dd/MM',
  'yyyy-dd-MM',
  'yyyy.dd.MM',
  'yyyyddMM',
  'yyyy/MM/dd',
  'yyyy-MM-dd',
  'yyyy.MM.dd',
  'yyyyMMdd',
);

export const IMPORT_TIME_FORMATS = patternOptions(
  'HH:mm:ss',
  'HH mm ss',
  'HHmmss',
  'HH:mm:ss.SSS',
  'HH mm ss SSS',
  'HHmmssSSS',
);

function patternOptions(...patterns: string[]): readonly Option[] {
  return Object.freeze(patterns.map((pattern) => ({ label: pattern, value: pattern })));
}

const CASING_RULES = ['CAPITALIZE', 'LOWERCASE', 'UPPERCASE', 'NONE'] as const;
const STYLED_FIELDS = ['name', 'lastname', 'city', 'team', 'club'] as const;

export type CasingRule = (typeof CASING_RULES)[number];
/** How the texts of an event's participants are written. */
export type ParticipantDataStyle = Record<(typeof STYLED_FIELDS)[number], CasingRule>;

/** The event's style with a rule for every field; what the event leaves open is capitalised. */
export function normalizeParticipantDataStyle(value: unknown): ParticipantDataStyle {
  const rules = (typeof value === 'object' && value !== null ? value : {}) as Record<string, unknown>;
  const entries = STYLED_FIELDS.map((field) => [field, readCasingRule(rules[field])]);
  return Object.fromEntries(entries) as ParticipantDataStyle;
}

function readCasingRule(value: unknown): CasingRule {
  const name = typeof value === 'string' ? value.trim().toUpperCase() : '';
  return CASING_RULES.find((rule) => rule === name) ?? 'CAPITALIZE';
}
