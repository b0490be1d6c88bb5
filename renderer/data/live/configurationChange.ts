import { parseJsonText } from '../../domain/formats/parseJsonText';
import type { OperationName } from '../PageClient';

export interface EventConfigurationChange {
  eventToken: string;
  /** Paths such as "races.R1.start_timestamp". The first part is the area of the configuration. */
  changedFields: string[];
  raceTokens: string[];
  checkpointTokens: string[];
  segmentTokens: string[];
  deviceTokens: string[];
  /** Devices were added to the event or removed from it. */
  deviceMembershipChanged: boolean;
  /** The change affects how results are built. */
  structural: boolean;
}

type Message = Record<string, unknown>;

const TOKEN_LISTS = {
  raceTokens: 'race_tokens',
  checkpointTokens: 'checkpoint_tokens',
  segmentTokens: 'segment_tokens',
  deviceTokens: 'device_tokens',
} as const;

export function normalizeEventConfigurationChange(
  message: object | null | undefined,
): EventConfigurationChange {
  const source = (message ?? {}) as Message;
  const affected = source.affected as Message | null | undefined;
  const tokens = (list: keyof typeof TOKEN_LISTS) => {
    const name = TOKEN_LISTS[list];
    return uniqueTrimmedList(affected?.[name] ?? source[`affected_${name}`]);
  };
  const changedFields = uniqueTrimmedList(source.changed_fields);
  const semantics = source.change_semantics as Message | null | undefined;

  return {
    eventToken: String(source.event_token ?? '').trim(),
    changedFields,
    raceTokens: tokens('raceTokens'),
    checkpointTokens: tokens('checkpointTokens'),
    segmentTokens: tokens('segmentTokens'),
    deviceTokens: tokens('deviceTokens'),
    deviceMembershipChanged:
      source.device_membership_changed === true ||
      changedFields.some((field) => /^devices\.[^.]*$/.test(field)) ||
      deviceDeltas(source).some(({ operation }) => operation === 'add' || operation === 'remove'),
    structural:
      source.structural === true ||
      semantics?.structural_event_wide === true ||
      uniqueTrimmedList(semantics?.structural_race_tokens).length > 0,
  };
}

function deviceDeltas(source: Message): { operation?: string }[] {
  const timing = parseJsonText(source.timing_deltas) as { devices?: unknown } | null | undefined;
  const lists = [parseJsonText(source.device_deltas), timing?.devices];
  return lists.find((list): list is object[] => Array.isArray(list)) ?? [];
}

export function mergeChanges(
  earlier: EventConfigurationChange | undefined,
  later: EventConfigurationChange,
): EventConfigurationChange {
  if (!earlier) return later;
  const union = (list: 'changedFields' | keyof typeof TOKEN_LISTS) =>
    uniqueTrimmedList([...earlier[list], ...later[list]]);
  return {
    eventToken: later.eventToken,
    changedFields: union('changedFields'),
    raceTokens: union('raceTokens'),
    checkpointTokens: union('checkpointTokens'),
    segmentTokens: union('segmentTokens'),
    deviceTokens: union('deviceTokens'),
    deviceMembershipChanged: earlier.deviceMembershipChanged || later.deviceMembershipChanged,
    structural: earlier.structural || later.structural,
  };
}

const operationsOfField: Record<string, OperationName[]> = {
  races: ['GetRacesList', 'GetRaceInfo', 'GetCheckpointsRacesAssignationDetailed'],
  checkpoints: ['GetCheckpointsList', 'GetCheckpointsRacesAssignationDetailed'],
  segments: ['GetSegmentsList', 'GetSegmentsByRaceList'],
  age_groups: ['GetAgeGroupsList'],
  custom_fields: ['GetCustomFieldsList'],
  devices: ['GetEventDevicesList'],
  groups: ['GetGroupsList'],
  participants: [
    'GetParticipantsRegistrationSummary',
    'GetParticipantsPage',
    'GetParticipantInfo',
    'GetPassingsByParticipant',
    'GetParticipantRaceDetailState',
  ],
  screens: ['GetEventScreens', 'GetScreensSnapshot', 'GetScreensSnapshotMeta'],
  team_cups: ['GetTeamCups', 'GetTeamCupState', 'GetTeamCupsSummary'],
};

const DASHBOARDS: OperationName[] = [
  'GetEventDashboardCompactState',
  'GetRaceDashboardCompactState',
  'GetEventDashboardData',
  'GetRaceDashboardData',
  'GetClassicalRaceProgress',
  'GetClassicalRaceLiveMapProgress',
];

const RESULTS: OperationName[] = [
  ...DASHBOARDS,
  'GetResultsMenuSummary',
  'GetResultsPanelState',
  'GetResultsByRaceV2',
  'GetResultsByRacePage',
  'GetTimeVisualizationByRacePage',
  'GetPassingsByRaceSegmentPage',
];

const LIVE_FIELD = /\.(process_passings|start_timestamp)$/;
const RESULT_FIELD = /\.(course|checkpoints|segments|ranking|rankings|ranking_definitions|results_views)$/;

/** Returns the operations whose data may be outdated after the change. */
export function configurationRefetchGroups(change: EventConfigurationChange): Set<OperationName> {
  const parts = new Set(change.changedFields.map((field) => field.split('.', 1)[0]!));
  if (change.raceTokens.length > 0) parts.add('races');
  if (change.checkpointTokens.length > 0) parts.add('checkpoints');
  if (change.segmentTokens.length > 0) parts.add('segments');

  const operations = new Set<OperationName>(['GetEventConfiguration']);
  const add = (names: OperationName[]) => names.forEach((name) => operations.add(name));
  for (const [part, names] of Object.entries(operationsOfField)) if (parts.has(part)) add(names);

  if (change.deviceMembershipChanged) add(['GetCompanyCloudDevicesList']);
  if (change.changedFields.some((field) => LIVE_FIELD.test(field))) add(DASHBOARDS);

  const changesResults =
    change.structural ||
    ['segments', 'groups', 'gender_mapping', 'timekeeping'].some((part) => parts.has(part)) ||
    change.changedFields.some((field) => RESULT_FIELD.test(field));
  if (changesResults) add(RESULTS);
  return operations;
}

function uniqueTrimmedList(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  return [...new Set(value.map((entry) => String(entry || '').trim()))].filter(Boolean);
}
