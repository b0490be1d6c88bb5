import type { PassingStatus } from '../../renderer/domain/rules/statuses';
import type {
  AgeGroup,
  Checkpoint,
  ChipBibReference,
  Device,
  EventConfiguration,
  EventScreen,
  Group,
  Participant,
  Passing,
  PexlaAction,
  Race,
  Segment,
  TeamCup,
} from '../../renderer/domain/generated/records';
import type {
  ChipHistory,
  DeviceFacts,
  ParticipantFacts,
  PassingFacts,
  RaceFacts,
  SwitchFacts,
} from './timingFacts';

type WithKey<Fields, Key extends keyof Fields> = Fields & { [P in Key]-?: string };

/** The event's own settings, without its lists. */
export type StoredEvent = WithKey<
  Omit<EventConfiguration, 'races' | 'checkpoints' | 'groups'>,
  'event_token' | 'company_api_token'
>;
export type StoredRace = WithKey<Race, 'race_token'> & RaceFacts;
export type StoredCheckpoint = WithKey<Checkpoint, 'checkpoint_token'> & SwitchFacts;
export type StoredSegment = WithKey<Segment, 'segment_token' | 'race_token'>;
export type StoredGroup = WithKey<Group, 'label'>;
export type StoredAgeGroup = WithKey<AgeGroup, 'code'>;
export type StoredTeamCup = WithKey<TeamCup, 'id'>;
export type StoredParticipant = WithKey<Participant, 'participant_token'> & ParticipantFacts;
export type StoredDevice = WithKey<Device, 'device_token'> & DeviceFacts;

/** The readings of a detached reader still depend on these fields, even if the reader is attached again. */
export type FormerDevice = Pick<StoredDevice, 'device_token' | 'bounce_time' | 'checkpoints' | 'stood'>;

/**
 * A reading and how it was classified. Data of its participant, race and checkpoint is added when the passing is sent:
 * see `passingRecord`.
 */
export interface StoredPassing
  extends
    PassingFacts,
    Pick<
      Passing,
      | 'lap_id'
      | 'lap_no'
      | 'virtual_lap'
      | 'closes_lap'
      | 'tt_initial_section'
      | 'sector_seq'
      | 'device_name'
      | 'device_interface'
      | 'device_metadata'
      | 'input_chip'
      | 'input_epc'
      | 'epc'
      | 'resolved_via_chip_bib_reference'
      | 'reference_chip_code'
      | 'reception_group'
      | 'latitude'
      | 'longitude'
    > {
  passing_token: string;
  participant_token: string | null;
  race_token: string | null;
  checkpoint_token: string | null;
  device_token: string | null;
  /** As typed or read. Clients receive the participant's current bib and chip instead. */
  bib: string | null;
  chip: string | null;
  /** Local wall clock, "YYYY-MM-DDTHH:mm:ss.SSS". */
  timestamp: string;
  status: PassingStatus | '';
  type: string;
}

/** The records in the lists of an event. Each list is stored under its name here. */
export interface EventRecords {
  races: StoredRace;
  checkpoints: StoredCheckpoint;
  segments: StoredSegment;
  groups: StoredGroup;
  ageGroups: StoredAgeGroup;
  participants: StoredParticipant;
  devices: StoredDevice;
  formerDevices: FormerDevice;
  screens: WithKey<EventScreen, 'screen_token'>;
  teamCups: StoredTeamCup;
  chipReferences: WithKey<ChipBibReference, 'id'>;
  chipHistories: ChipHistory;
  pexlaActions: WithKey<PexlaAction, 'source_action_id'>;
  passings: StoredPassing;
}
export type RecordKind = keyof EventRecords;

export const RECORD_KEYS = {
  races: 'race_token',
  checkpoints: 'checkpoint_token',
  segments: 'segment_token',
  groups: 'label',
  ageGroups: 'code',
  participants: 'participant_token',
  devices: 'device_token',
  formerDevices: 'device_token',
  screens: 'screen_token',
  teamCups: 'id',
  chipReferences: 'id',
  chipHistories: 'chip',
  pexlaActions: 'source_action_id',
  passings: 'passing_token',
} as const satisfies { [Kind in RecordKind]: keyof EventRecords[Kind] };

export function keyOf<Kind extends RecordKind>(kind: Kind, record: EventRecords[Kind]): string {
  return (record as unknown as Record<string, string>)[RECORD_KEYS[kind]] as string;
}

/** Stored together or not at all. */
export interface EventChanges {
  event?: Partial<StoredEvent>;
  put?: {
    [Kind in RecordKind]?: readonly EventRecords[Kind][];
  };
  remove?: {
    [Kind in RecordKind]?: readonly string[];
  };
  /** Small values to keep with the event, such as counters. */
  values?: Record<string, unknown>;
  /** Whether the results may show this change half a second later, because nobody is waiting for it. */
  mayWait?: boolean;
}

export type EventLists = {
  [Kind in RecordKind]: Map<string, EventRecords[Kind]>;
};

export const emptyLists = (): EventLists =>
  Object.fromEntries(Object.keys(RECORD_KEYS).map((kind) => [kind, new Map()])) as unknown as EventLists;
