/*
 * Defines the data of checkpoint progress, and the rules for computing and displaying it.
 * Participants who are out of the race are filtered out first. Those who remain determine the
 * target laps, if the race sets none, and the expected number of crossings. Comparing actual
 * crossings with an expected number gives the status. The functions share no state and do not
 * change their arguments.
 */
import { formatWallClock, wallClockMillis } from '../formats/wallClock';
import type { Participant, Passing, Race, RaceCheckpoint } from '../generated/records';
import { CFG } from '../rules/domainConstants';
import {
  normalizeEnumToken,
  timestampToMillis,
  toBooleanFlag,
  toFiniteNumberOrNull,
  trimToNull,
} from '../rules/recordValues';
import { isOutOfRaceStatus } from './resultRows';

export { timestampToMillis, toFiniteNumberOrNull, trimToNull } from '../rules/recordValues';

/**
 * PARTIAL and COMPLETE occur only where more than one crossing is expected. Otherwise a single
 * crossing is enough for CROSSED.
 */
export type CheckpointCrossingStatus = 'NOT_CROSSED' | 'CROSSED' | 'PARTIAL' | 'COMPLETE';

export interface CheckpointProgressRow {
  id: string;
  /**
   * If this is null, grouping uses the race and the checkpoint's name instead.
   */
  checkpointToken: string | null;
  checkpointName: string;
  processPassings: boolean;
  timingFormat: string;
  /**
   * START, INTERMEDIATE or FINISH in a classical race. In a time trial LAP_GATE, SECTOR, CHECKPOINT or the checkpoint's
   * own type.
   */
  splitType: string;
  lapId: number | null;
  /**
   * May be 0, so compare it with null instead of testing whether it is truthy.
   */
  sectorSeq: number | null;
  /** Null if the number of crossings is not known in advance. */
  expectedCount: number | null;
  crossedCount: number;
  notCrossedCount: number | null;
  firstCrossingTimestamp: string | null;
  lastCrossingTimestamp: string | null;
  raceToken?: string;
  raceName?: string;
  entries?: CheckpointCrossingEntry[];
}

/**
 * One checkpoint, possibly with rows from several races. A group without a token holds rows of one
 * race only.
 */
export interface CheckpointProgressGroup {
  checkpointToken: string | null;
  checkpointName: string;
  processPassings?: boolean;
  rows: CheckpointProgressRow[];
}

export interface CheckpointCrossingEntry {
  id: string;
  rowId: string;
  raceToken: string;
  raceName: string;
  checkpointToken: string | null;
  checkpointName: string;
  timingFormat: string;
  splitType: string;
  lapId: number | null;
  sectorSeq: number | null;
  participantToken: string;
  participant: Participant;
  bib: string | null;
  chip: string | null;
  participantName: string;
  crossingCount: number;
  /**
   * Counts one participant's crossings, unlike the row's `expectedCount`. With two participants,
   * three laps and an initial section, this is 4 and the row has 8.
   */
  expectedCrossingCount: number | null;
  status: CheckpointCrossingStatus;
  firstCrossingTimestamp: string | null;
  lastCrossingTimestamp: string | null;
  lastPassing: Passing | null;
}

/** Uses the checkpoint's type if it has one. Otherwise, uses its lap, and then its position in the race. */
export function classifyClassicalSplitType(
  checkpoint: Pick<RaceCheckpoint, 'checkpoint_type' | 'lap_id'>,
  index: number,
  count: number,
): string {
  const type = normalizeEnumToken(checkpoint.checkpoint_type);
  if (['START', 'INTERMEDIATE', 'FINISH'].includes(type)) return type;
  const lapId = toFiniteNumberOrNull(checkpoint.lap_id);
  if (lapId === CFG.LAP_START) return 'START';
  if (lapId === CFG.LAP_FINISH) return 'FINISH';
  // The first position is tested before the last, so the only checkpoint of a race becomes START.
  if (index === 0) return 'START';
  return index === count - 1 ? 'FINISH' : 'INTERMEDIATE';
}

export function classifyTimeTrialSplitType(checkpoint: RaceCheckpoint): string {
  const type = normalizeEnumToken(checkpoint.checkpoint_type);
  // Closing a lap outweighs a sector number: a checkpoint with both is a lap gate.
  if (type === 'LAP_GATE' || toBooleanFlag(checkpoint.closes_lap)) return 'LAP_GATE';
  if (toFiniteNumberOrNull(checkpoint.sector_seq) !== null) return 'SECTOR';
  return type || 'CHECKPOINT';
}

/**
 * `participant_status` decides if it is filled in, and `status` is used otherwise. Totals of
 * expected crossings rely on this list, so a participant without a token must not be in it.
 */
export function filterEligibleParticipants(
  participants: readonly Participant[] | null | undefined,
): Participant[] {
  return (participants ?? []).filter((participant) => {
    // The optional chaining also rejects a null entry, so the next line can read the participant
    // directly.
    if (!trimToNull(participant?.participant_token)) return false;
    return !isOutOfRaceStatus(participant.participant_status || participant.status);
  });
}

function passingMatchesCheckpointToken(
  passing: Pick<Passing, 'checkpoint_token' | 'credited_checkpoint_token'>,
  checkpointToken: unknown,
): boolean {
  // The null check is needed because a passing that lacks one of its tokens puts null into the
  // list, and a missing wanted token would then match it. A passing that is credited to another
  // checkpoint matches both checkpoints.
  const token = trimToNull(checkpointToken);
  return (
    token !== null &&
    [trimToNull(passing.credited_checkpoint_token), trimToNull(passing.checkpoint_token)].includes(token)
  );
}

/** A passing without a lap matches every lap, and a checkpoint without a lap matches all its passings. */
export function passingMatchesCheckpointLap(
  passing: Passing,
  { checkpointToken, lapId }: { checkpointToken: unknown; lapId?: unknown },
): boolean {
  if (!passingMatchesCheckpointToken(passing, checkpointToken)) return false;
  const wantedLap = toFiniteNumberOrNull(lapId);
  if (wantedLap === null) return true;
  const { credited_lap_id, lap_id, lap_no, credited_lap_no, virtual_lap, credited_virtual_lap } = passing;
  // One equal lap among the six fields is enough. A passing with `lap_no` 3 and `lap_id` 1 matches
  // lap 3 as well as lap 1.
  const laps = [credited_lap_id, lap_id, lap_no, credited_lap_no, virtual_lap, credited_virtual_lap]
    .map(toFiniteNumberOrNull)
    .filter((lap) => lap !== null);
  return laps.length === 0 || laps.includes(wantedLap);
}

/**
 * A positive number of laps in the race wins. Otherwise the highest number among the participants
 * counts, so 3 and 5 give 5. Missing numbers count as 0, and null means that no positive number
 * was found.
 */
export function resolveTargetLaps(race: Race, eligibleParticipants: readonly Participant[]): number | null {
  const lapsOf = (record: object) =>
    toFiniteNumberOrNull((record as { target_laps?: unknown }).target_laps) ?? 0;
  const laps =
    lapsOf(race) > 0 ? lapsOf(race) : eligibleParticipants.map(lapsOf).reduce((a, b) => Math.max(a, b), 0);
  return laps > 0 ? laps : null;
}

export function computeExpectedCrossings({
  isTimeTrial,
  hasKnownTTSplitTotal,
  eligibleParticipants,
  targetLaps,
  initialFinishCrossing = false,
}: {
  isTimeTrial: boolean;
  hasKnownTTSplitTotal: boolean;
  eligibleParticipants: readonly Participant[];
  targetLaps: number | null;
  initialFinishCrossing?: boolean;
}): number | null {
  // In a classical race each lap of a checkpoint has its own row, so a participant is expected
  // once and the laps do not matter.
  if (!isTimeTrial) return eligibleParticipants.length;
  if (!hasKnownTTSplitTotal || targetLaps === null) return null;
  // The initial section adds one crossing per participant: 2 participants with 3 laps give 2 × (3
  // + 1) = 8.
  return eligibleParticipants.length * (targetLaps + Number(initialFinishCrossing));
}

/**
 * Expected 4: no crossing is NOT_CROSSED, 2 are PARTIAL, and 4 or more are COMPLETE. If the
 * expected number is unknown, 0 or 1, a crossing gives CROSSED.
 */
export function classifyCrossingStatus(crossings: number, expected: number | null): CheckpointCrossingStatus {
  if (crossings <= 0) return 'NOT_CROSSED';
  if (expected === null || expected <= 1) return 'CROSSED';
  return crossings >= expected ? 'COMPLETE' : 'PARTIAL';
}

export function participantDisplayName(participant: Pick<Participant, 'name' | 'lastname' | 'bib'>): string {
  const names = [trimToNull(participant.name), trimToNull(participant.lastname)].filter(
    (name) => name !== null,
  );
  // Joining no names gives an empty string, so `||` moves on to the bib and then to the dash.
  return names.join(' ') || trimToNull(participant.bib) || '—';
}

/**
 * The English text itself is the key, and parameters fill placeholders such as {{count}}.
 */
type Translate = (text: string, parameters?: Record<string, string | number>) => string;
type SplitFields = Pick<CheckpointProgressRow, 'timingFormat' | 'splitType' | 'lapId' | 'sectorSeq'>;

export function formatSplitLabel(
  t: Translate,
  { timingFormat, splitType, lapId, sectorSeq }: SplitFields,
): string {
  if (timingFormat === 'TIME_TRIAL') {
    if (splitType === 'LAP_GATE') return t('Lap gate');
    if (splitType !== 'SECTOR') return t('Checkpoint');
    return sectorSeq == null ? t('Sector') : `${t('Sector')} ${sectorSeq}`;
  }
  // The lap is checked as well as the type, so an INTERMEDIATE split on the start lap is still
  // labelled as the start.
  if (splitType === 'START' || lapId === CFG.LAP_START) return t('Start');
  if (splitType === 'FINISH' || lapId === CFG.LAP_FINISH) return t('Finish');
  // Only laps strictly between the start and finish values are shown as numbers. Others, such as a
  // negative lap, give the label without a number.
  const isLap = lapId != null && lapId > CFG.LAP_START && lapId < CFG.LAP_FINISH;
  return isLap ? `${t('Intermediate')} ${lapId}` : t('Intermediate');
}

export function formatRaceSplitLabel(t: Translate, row: SplitFields & { raceName?: string }): string {
  return `${row.raceName} • ${formatSplitLabel(t, row)}`;
}

export function formatCrossingTimeAgo(t: Translate, timestamp: unknown, now: Date | number): string {
  const millis = timestampToMillis(timestamp);
  // -Infinity stands for a missing or unreadable time. It must be handled before the subtraction,
  // which would otherwise give an infinite age.
  if (millis === -Infinity) return t('Not crossed yet');
  // A crossing later than `now` counts as 0 seconds ago, for example when two clocks differ
  // slightly.
  const seconds = Math.max(0, Math.floor((Number(now) - millis) / 1000));
  if (seconds < 60) return t('{{count}}s ago', { count: seconds });
  const minutes = Math.floor(seconds / 60);
  if (minutes < 60) return t('{{count}}m ago', { count: minutes });
  const hours = Math.floor(minutes / 60);
  if (minutes % 60 === 0) return t('{{count}}h ago', { count: hours });
  return t('{{hours}}h {{minutes}}m ago', { hours, minutes: minutes % 60 });
}

/** Returns a string such as 9:05-10:42. */
export function formatCrossingWindow(firstTimestamp: unknown, lastTimestamp: unknown): string {
  // An unreadable time adds nothing to the list, so the result may be a single time, or empty if
  // both are unreadable.
  const times = [firstTimestamp, lastTimestamp].flatMap((timestamp) => {
    const millis = wallClockMillis(timestamp);
    // Characters 11 to 15 are the hours and minutes. One leading zero is removed, so 09:05 becomes
    // 9:05 and 00:07 becomes 0:07.
    return millis === null ? [] : [formatWallClock(millis).slice(11, 16).replace(/^0/, '')];
  });
  return times.join('-');
}

export function formatCrossingCount(
  t: Translate,
  {
    crossingCount,
    expectedCrossingCount,
  }: Pick<CheckpointCrossingEntry, 'crossingCount' | 'expectedCrossingCount'>,
): string {
  // A fraction appears only if several crossings are expected. An unknown number, 0 or 1 gives a
  // word instead, so 1 of 1 reads "Crossed".
  if (expectedCrossingCount !== null && expectedCrossingCount > 1)
    return `${crossingCount}/${expectedCrossingCount}`;
  return t(crossingCount > 0 ? 'Crossed' : 'Pending');
}
