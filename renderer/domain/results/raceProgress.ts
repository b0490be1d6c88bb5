import type { Checkpoint, GenderMapping, Race, RaceStatusCounts } from '../generated/records';
import { ALL_PARTICIPANT_STATUSES } from '../rules/domainConstants';
import { mapGenderValue } from '../rules/genderMapping';
import {
  indexCheckpointsByToken,
  normalizeEnumToken,
  timestampToMillis,
  toFiniteNumberOrNull,
  trimToNull,
} from '../rules/recordValues';
import {
  OUT_OF_RACE_STATUSES,
  RACE_STAGES,
  type OutOfRaceStatus,
  type ParticipantStatus,
  type RaceStage,
} from '../rules/statuses';
import type { CheckpointProgressRow } from './checkpointProgress';

/** How many of a race have each status. The schema has a field for every one. */
export type StatusCounts = {
  [Status in ParticipantStatus | 'total']: NonNullable<RaceStatusCounts[Status]>;
};

export interface RaceProgressCounts {
  stageCounts: Record<RaceStage, number>;
  totalEligible: number;
  excludedCounts: Record<OutOfRaceStatus, number>;
  excludedTotal: number;
  completedCount: number;
}

/** Places gained since the last checkpoint: "=" for none, null when nobody knows. */
export type PositionChange = number | '=' | null;

export interface RaceLeader {
  participantToken: string;
  bib: string;
  name: string;
  gender: string | null;
  status: string | null;
  checkpointLabel: string;
  checkpointTimestamp: string | null;
  raceTimeMillis: number | null;
  positionChange: PositionChange;
}

/** All that the card of one race shows. */
export interface RaceProgressRow extends RaceProgressCounts {
  raceToken: string;
  raceName: string;
  timingFormat: string | null;
  processPassings: boolean;
  startTimestamp: string | null;
  pauses: Race['pauses'];
  race: Race;
  femaleLeader: RaceLeader | null;
  maleLeader: RaceLeader | null;
}

/** What these rules read of a participant row of either kind of race; the rows come from JSON. */
export type ProgressParticipantRow = Partial<
  Record<
    | 'participant_token'
    | 'participant_status'
    | 'status'
    | 'participantStatus'
    | 'bib'
    | 'name'
    | 'lastname'
    | 'gender'
    | 'position_change'
    | 'laps'
    | 'checkpoints'
    | 'current_race_time_millis'
    | 'race_time_millis'
    | 'total_elapsed_time_millis'
    | 'official_time_millis',
    unknown
  >
>;

export type CheckpointCrossing = Partial<
  Record<
    | 'checkpoint_token'
    | 'checkpoint_name'
    | 'lap_id'
    | 'checkpoint_rank'
    | 'checkpoint_time_millis'
    | 'timestamp',
    unknown
  >
>;

type JsonRecord = Record<string, unknown>;

function isRecord(value: unknown): value is JsonRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** Counts by status as a read model gives them; null without any. */
export function parseStatusCounts(value: unknown): StatusCounts | null {
  if (!isRecord(value)) return null;
  const numbers = ALL_PARTICIPANT_STATUSES.map((status) => Number(value[status]));
  if (!numbers.some(Number.isFinite)) return null;

  const counts = ALL_PARTICIPANT_STATUSES.map(
    (status, index) => [status, Number.isFinite(numbers[index]) ? numbers[index]! : 0] as const,
  );
  const total = Number(value.total);
  const sum = counts.reduce((all, [, count]) => all + count, 0);
  return { ...Object.fromEntries(counts), total: Number.isFinite(total) ? total : sum } as StatusCounts;
}

export function normalizeLeader(payload: unknown): RaceLeader | null {
  if (!isRecord(payload) || !payload.participantToken) return null;
  const leader = payload as Partial<RaceLeader>;
  return {
    participantToken: String(payload.participantToken),
    bib: leader.bib ?? '—',
    name: leader.name ?? '—',
    gender: leader.gender ?? null,
    status: leader.status ?? null,
    checkpointLabel: leader.checkpointLabel ?? '—',
    checkpointTimestamp: leader.checkpointTimestamp ?? null,
    raceTimeMillis: toFiniteNumberOrNull(payload.raceTimeMillis),
    positionChange: leader.positionChange ?? null,
  };
}

const STATUS_SPELLINGS: Readonly<Record<Exclude<ParticipantStatus, 'NOT_STARTED'>, readonly string[]>> = {
  IN_RACE: ['IN_RACE', 'INRACE', 'RACING', 'IN_PROGRESS', 'ON_COURSE', 'ONCOURSE', 'STARTED'],
  FINISH: ['FINISH', 'FINISHED', 'FINISHER', 'COMPLETED'],
  DNS: ['DNS', 'DID_NOT_START', 'DIDNOTSTART'],
  DNF: ['DNF', 'DID_NOT_FINISH', 'DIDNOTFINISH'],
  DSQ: ['DSQ', 'DISQUALIFIED', 'DISQ'],
  DNQ: ['DNQ', 'DOES_NOT_QUALIFY', 'DOESNOTQUALIFY'],
};
const STATUS_BY_SPELLING = new Map(
  Object.entries(STATUS_SPELLINGS).flatMap(([status, spellings]) =>
    spellings.map((spelling) => [spelling, status as ParticipantStatus] as const),
  ),
);

export function normalizeProgressStatus(status: unknown): ParticipantStatus {
  return STATUS_BY_SPELLING.get(normalizeEnumToken(status)) ?? 'NOT_STARTED';
}

/** The counts of a race: those of the read model, and what they lack counted over the rows at hand. */
export function buildRaceProgressSummary(
  rows: readonly ProgressParticipantRow[] | null | undefined,
  statusCounts: Partial<StatusCounts> | null | undefined,
): RaceProgressCounts {
  const isComplete = ALL_PARTICIPANT_STATUSES.every((status) => Number.isFinite(statusCounts?.[status]));
  const tally = new Map<ParticipantStatus, number>();
  for (const row of isComplete ? [] : (rows ?? [])) {
    const status = normalizeProgressStatus(row.participant_status || row.status || row.participantStatus);
    tally.set(status, (tally.get(status) ?? 0) + 1);
  }

  const countOf = (status: ParticipantStatus) => {
    const known = statusCounts?.[status];
    return Number.isFinite(known) ? known! : (tally.get(status) ?? 0);
  };
  const countEach = <Status extends ParticipantStatus>(statuses: readonly Status[]) =>
    Object.fromEntries(statuses.map((status) => [status, countOf(status)])) as Record<Status, number>;
  const stageCounts = countEach(RACE_STAGES);
  const excludedCounts = countEach(OUT_OF_RACE_STATUSES);
  return {
    stageCounts,
    totalEligible: sumOfCounts(stageCounts),
    excludedCounts,
    excludedTotal: sumOfCounts(excludedCounts),
    completedCount: stageCounts.FINISH,
  };
}

export const sumOfCounts = (counts: Readonly<Record<string, number>>): number =>
  Object.values(counts).reduce((sum, count) => sum + count, 0);

/** The crossing with the highest race time; of equal ones the later, the higher ranked, the last in the list. */
export function findLatestCheckpointCrossing(row: ProgressParticipantRow): CheckpointCrossing | null {
  const crossings = (Array.isArray(row.checkpoints) ? row.checkpoints : []) as CheckpointCrossing[];
  const timed = crossings.flatMap((crossing, index) => {
    const time = toFiniteNumberOrNull(crossing?.checkpoint_time_millis);
    if (time === null || time < 0) return [];
    const rank = toFiniteNumberOrNull(crossing.checkpoint_rank) ?? index;
    return [{ crossing, order: [time, timestampToMillis(crossing.timestamp), rank, index] }];
  });
  return timed.sort((a, b) => compareLists(a.order, b.order)).at(-1)?.crossing ?? null;
}

/** By the first numbers that differ. */
function compareLists(a: readonly number[], b: readonly number[]): number {
  const index = a.findIndex((value, place) => value !== b[place]);
  return index === -1 ? 0 : a[index]! < b[index]! ? -1 : 1;
}

export function parsePositionChange(value: unknown): PositionChange {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  if (typeof value !== 'string') return null;
  const text = value.trim();
  if (text === '=' || text === '0') return '=';
  const number = /^[+-]?\d+/.exec(text);
  return number ? Number(number[0]) : null;
}

/** The row's own position change, else that of its last completed lap that tells one. */
export function positionChangeOfRow(row: ProgressParticipantRow): PositionChange {
  const laps = (Array.isArray(row.laps) ? row.laps : []) as ({
    lap_completed?: unknown;
    position_change?: unknown;
  } | null)[];
  const lapChanges = laps
    .filter((lap) => lap && lap.lap_completed !== false)
    .reverse()
    .map((lap) => parsePositionChange(lap!.position_change));
  return [parsePositionChange(row.position_change), ...lapChanges].find((change) => change !== null) ?? null;
}

type LeaderGender = 'male' | 'female';

/** Null also for a text that the event counts as both. */
function leaderGenderOf(mapping: GenderMapping | null | undefined, gender: unknown): LeaderGender | null {
  const { isMale, isFemale } = mapGenderValue(mapping, trimToNull(gender));
  if (isMale || isFemale) return isMale && isFemale ? null : isMale ? 'male' : 'female';
  const code = normalizeEnumToken(gender);
  if (code === 'M' || code === 'MALE') return 'male';
  return code === 'F' || code === 'FEMALE' ? 'female' : null;
}

/** The first of a gender, in the order of the rows, who is in the race or has finished and crossed a checkpoint. */
export function buildGenderLeader(
  rows: readonly ProgressParticipantRow[] | null | undefined,
  genderMapping: GenderMapping | null | undefined,
  targetGender: LeaderGender,
  { excludeParticipantTokens = [] }: { excludeParticipantTokens?: readonly unknown[] } = {},
): RaceLeader | null {
  const excluded = new Set(excludeParticipantTokens.map(trimToNull));
  for (const row of rows ?? []) {
    const participantToken = trimToNull(row.participant_token);
    const status = normalizeEnumToken(row.participant_status || row.status);
    if (!participantToken || excluded.has(participantToken) || !['IN_RACE', 'FINISH'].includes(status))
      continue;
    if (leaderGenderOf(genderMapping, row.gender) !== targetGender) continue;
    const crossing = findLatestCheckpointCrossing(row);
    if (crossing) return leaderOfRow(row, participantToken, status, crossing);
  }
  return null;
}

function leaderOfRow(
  row: ProgressParticipantRow,
  participantToken: string,
  status: string,
  crossing: CheckpointCrossing,
): RaceLeader {
  const names = [trimToNull(row.name), trimToNull(row.lastname)].filter((name) => name !== null);
  const { current_race_time_millis, race_time_millis, total_elapsed_time_millis, official_time_millis } = row;
  const times = [official_time_millis, current_race_time_millis, race_time_millis, total_elapsed_time_millis];
  const raceTime = times.map(toFiniteNumberOrNull).find((time) => time !== null && time >= 0);
  return {
    participantToken,
    bib: trimToNull(row.bib) ?? '—',
    name: names.join(' ') || '—',
    gender: trimToNull(row.gender),
    status,
    checkpointLabel: trimToNull(crossing.checkpoint_name) ?? trimToNull(crossing.checkpoint_token) ?? '—',
    checkpointTimestamp: trimToNull(crossing.timestamp),
    raceTimeMillis: raceTime ?? toFiniteNumberOrNull(crossing.checkpoint_time_millis),
    positionChange: positionChangeOfRow(row),
  };
}

type LeaderPair = { male?: unknown; female?: unknown } | null | undefined;

/** The leaders that the backend names; one it does not name is looked up in the rows on screen. */
export function resolveGenderLeaders({
  pageIsCurrent,
  pageLeaders,
  stateLeaders,
  rows,
  genderMapping,
}: {
  /** The page is at least as new as the live state. */
  pageIsCurrent?: boolean;
  pageLeaders?: LeaderPair;
  stateLeaders?: { maleLeader?: unknown; femaleLeader?: unknown } | null;
  rows: readonly ProgressParticipantRow[] | null | undefined;
  genderMapping: GenderMapping | null | undefined;
}): { male: RaceLeader | null; female: RaceLeader | null } {
  const live = pageIsCurrent ? null : stateLeaders;
  const male =
    normalizeLeader(live?.maleLeader ?? pageLeaders?.male) ?? buildGenderLeader(rows, genderMapping, 'male');
  const female = normalizeLeader(live?.femaleLeader ?? pageLeaders?.female);
  if (female && female.participantToken !== male?.participantToken) return { male, female };
  const excludeParticipantTokens = [male?.participantToken];
  return { male, female: buildGenderLeader(rows, genderMapping, 'female', { excludeParticipantTokens }) };
}

export function selectStatusCounts({
  pageIsCurrent,
  pageCounts,
  stateCounts,
}: {
  pageIsCurrent?: boolean;
  pageCounts?: StatusCounts | null;
  stateCounts?: StatusCounts | null;
}): StatusCounts | null {
  return (pageIsCurrent ? (pageCounts ?? stateCounts) : (stateCounts ?? pageCounts)) ?? null;
}

type RefreshedFields = Pick<CheckpointProgressRow, 'checkpointToken' | 'checkpointName' | 'processPassings'>;

/** Names and processing flags as the event's checkpoints have them now; the same list when nothing differs. */
export function refreshCheckpointRowsFromEvent<Row extends RefreshedFields>(
  rows: Row[] | null | undefined,
  eventCheckpoints: readonly Checkpoint[] | null | undefined,
): Row[] {
  if (!Array.isArray(rows) || rows.length === 0) return [];
  const index = indexCheckpointsByToken(eventCheckpoints);
  if (index.size === 0) return rows;
  const refreshed = rows.map((row) => {
    const checkpoint = index.get(trimToNull(row.checkpointToken) ?? '');
    if (!checkpoint) return row;
    const processPassings = Boolean(checkpoint.process_passings);
    const checkpointName =
      trimToNull(checkpoint.name) ?? (row.checkpointName || trimToNull(row.checkpointToken)!);
    const isSame = row.processPassings === processPassings && row.checkpointName === checkpointName;
    return isSame ? row : { ...row, processPassings, checkpointName };
  });
  return refreshed.some((row, place) => row !== rows[place]) ? refreshed : rows;
}

export function refreshCheckpointGroupsFromEvent<
  Row extends RefreshedFields,
  Group extends Partial<RefreshedFields> & { rows?: Row[] | null },
>(groups: Group[] | null | undefined, eventCheckpoints: readonly Checkpoint[] | null | undefined): Group[] {
  if (!Array.isArray(groups) || groups.length === 0) return [];
  const index = indexCheckpointsByToken(eventCheckpoints);
  if (index.size === 0) return groups;
  const refreshed = groups.map((group) => {
    const token = trimToNull(group.checkpointToken);
    const checkpoint = index.get(token ?? '');
    const rows = refreshCheckpointRowsFromEvent(group.rows, eventCheckpoints);
    const processPassings = checkpoint ? Boolean(checkpoint.process_passings) : group.processPassings;
    const checkpointName = trimToNull(checkpoint?.name) ?? (group.checkpointName || token || 'Checkpoint');
    const isSame =
      rows === group.rows &&
      group.processPassings === processPassings &&
      group.checkpointName === checkpointName;
    return isSame ? group : { ...group, rows, processPassings, checkpointName };
  });
  return refreshed.some((group, place) => group !== groups[place]) ? refreshed : groups;
}

/** The freshest checkpoint rows at hand, with the names that the event's checkpoints have now. */
export function buildRaceCheckpointProgressRows({
  pageIsCurrent,
  pageRows,
  stateRows,
  eventCheckpoints,
}: {
  pageIsCurrent?: boolean;
  pageRows?: CheckpointProgressRow[] | null;
  stateRows?: CheckpointProgressRow[] | null;
  eventCheckpoints: readonly Checkpoint[] | null | undefined;
}): CheckpointProgressRow[] {
  const rows = pageIsCurrent || !stateRows?.length ? pageRows : stateRows;
  return refreshCheckpointRowsFromEvent(rows, eventCheckpoints);
}
