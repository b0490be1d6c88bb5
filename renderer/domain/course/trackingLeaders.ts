import { parseTolerantDate } from '../formats/parseTolerantDate';
import type { Race } from '../generated/records';
import { isOutOfRaceStatus } from '../results/resultRows';
import { clamp } from '../rules/clamp';
import { normalizeRacePauses } from '../rules/raceClock';
import { effectiveStartUTC_V2 } from '../rules/raceTimeCalculation';
import { normalizeEnumToken, toFiniteNumberOrNull, trimToNull } from '../rules/recordValues';
import { isRacingOrFinished } from '../rules/statuses';
import { pointAtCourseDistance, type RoutePoint } from './route';
import type { LiveTrackingCheckpoint, MeasuredRoute } from './trackingCheckpoints';

export const MISSING_TEXT = '—';

interface Split {
  checkpoint_time_millis?: number | null;
  timestamp?: string | null;
}

export interface TrackingRow {
  participant_token?: string | null;
  participant_status?: string | null;
  status?: string | null;
  bib?: string | null;
  name?: string | null;
  lastname?: string | null;
  gender?: string | null;
  age_group?: string | null;
  position?: number | null;
  gap_millis?: number | null;
  current_race_time_millis?: number | null;
  individual_start_time?: string | null;
  /** One split per checkpoint of the race, in the order in which participants cross the checkpoints. */
  checkpoints?: readonly (Split | null)[] | null;
}

export interface LiveTrackingLeader {
  participantToken: string;
  bib: string;
  name: string;
  gender: string | null;
  ageGroup: string | null;
  position: number | null;
  participantStatus: string;
  point: RoutePoint;
  courseDistanceMeters: number;
  gapMillis: number | null;
  currentRaceTimeMillis: number | null;
  lastCheckpointName: string;
  lastCheckpointPoint: RoutePoint;
  nextCheckpointName: string | null;
  nextCheckpointPoint: RoutePoint | null;
  /** The same number is also the pace in milliseconds per metre. */
  estimatedPaceSecondsPerKm: number | null;
  /** Whether the position is estimated, because the participant has moved on since their last checkpoint. */
  isProjected: boolean;
}

export interface TrackedCourse extends MeasuredRoute {
  routeDistanceMeters: number;
  orderedCheckpoints: readonly LiveTrackingCheckpoint[];
  hasMappedStartCheckpoint: boolean;
}

export interface LeaderSources {
  race: Partial<Race> | null | undefined;
  classicalProgress?: readonly TrackingRow[];
  topLeaderCount?: number;
  includeExcludedParticipants?: boolean;
  elapsedRaceTimeMillisOverride?: number | null;
  /** The current time. If neither this nor a simulated clock is set, participants stay at their last checkpoint. */
  now?: number;
}

interface Crossing {
  /** The checkpoint's index among the checkpoints that are on the route. */
  place: number;
  meters: number;
  millis: number;
}

const statusOf = (row: TrackingRow) => normalizeEnumToken(row.participant_status ?? row.status);

/** When the clock ticks, only the leaders are recalculated, not the whole model. */
export function trackLeaders(course: TrackedCourse, sources: LeaderSources): LiveTrackingLeader[] {
  const { elapsedRaceTimeMillisOverride: override, now } = sources;
  const race = sources.race ?? {};
  const clock = override == null ? computeElapsedRaceTime(race, now) : Math.max(0, override);
  return selectTrackingLeaders(sources).flatMap((row) => {
    const ownClock = clock === null ? null : Math.max(0, clock - startDelayOf(race, row));
    return projectTrackingLeader(row, course, ownClock) ?? [];
  });
}

function computeElapsedRaceTime(race: Partial<Race>, now: number | undefined): number | null {
  const start = parseTolerantDate(race.start_timestamp)?.getTime();
  if (start === undefined || now === undefined) return null;
  const paused = normalizeRacePauses(race.pauses).reduce(
    (sum, { startMs, endMs }) => sum + Math.max(0, Math.min(endMs ?? now, now) - Math.max(startMs, start)),
    0,
  );
  return Math.max(0, now - start - paused);
}

/** Returns the time from the gun to the participant's start. */
function startDelayOf(race: Partial<Race>, participant: TrackingRow): number {
  const gun = parseTolerantDate(race.start_timestamp);
  const ownStart = participant.individual_start_time
    ? effectiveStartUTC_V2({ race, participant })?.getTime()
    : waveStartOf(participant);
  return gun && ownStart !== undefined ? ownStart - gun.getTime() : 0;
}

/** Calculates the start of the participant's wave: the timestamp of their latest reading minus the split time. */
function waveStartOf({ checkpoints }: TrackingRow): number | undefined {
  const split = checkpoints?.findLast((each) => each?.timestamp && each.checkpoint_time_millis != null);
  const readAt = parseTolerantDate(split?.timestamp)?.getTime();
  return readAt === undefined ? undefined : readAt - split!.checkpoint_time_millis!;
}

function selectTrackingLeaders(sources: LeaderSources): TrackingRow[] {
  const { classicalProgress = [], topLeaderCount = 3, includeExcludedParticipants } = sources;
  const isShown = (status: string) =>
    isRacingOrFinished(status) || (includeExcludedParticipants && isOutOfRaceStatus(status));
  return classicalProgress
    .filter((row) => isShown(statusOf(row)))
    .sort(
      (a, b) =>
        missingLast(a.position) - missingLast(b.position) ||
        missingLast(a.current_race_time_millis) - missingLast(b.current_race_time_millis),
    )
    .slice(0, topLeaderCount);
}

export const missingLast = (value: unknown) => toFiniteNumberOrNull(value) ?? Number.MAX_SAFE_INTEGER;

function projectTrackingLeader(
  row: TrackingRow,
  course: TrackedCourse,
  clock: number | null,
): LiveTrackingLeader | null {
  const { orderedCheckpoints: ordered } = course;
  const participantToken = trimToNull(row.participant_token);
  const crossings = crossingsOf(row, ordered);
  const last = crossings.at(-1);
  if (!participantToken || !last) return null;

  const participantStatus = statusOf(row);
  const isRacing = participantStatus === 'IN_RACE';
  const [crossed, next] = [ordered[last.place]!, ordered[last.place + 1]];
  let meters = participantStatus === 'FINISH' ? ordered.at(-1)!.courseDistanceMeters : last.meters;
  let pace: number | null = null;
  if (isRacing && next && clock !== null) {
    pace = lastPaceOf(crossings, course);
    if (pace)
      meters = clamp(last.meters + (clock - last.millis) / pace, last.meters, next.courseDistanceMeters);
  }

  const courseDistanceMeters = clamp(meters, 0, course.routeDistanceMeters);
  return {
    participantToken,
    bib: trimToNull(row.bib) ?? MISSING_TEXT,
    name: [row.name, row.lastname].map(trimToNull).filter(Boolean).join(' ') || MISSING_TEXT,
    gender: trimToNull(row.gender),
    ageGroup: trimToNull(row.age_group),
    position: toFiniteNumberOrNull(row.position),
    participantStatus,
    point:
      pointAtCourseDistance(course.routePoints, course.cumulativeDistances, courseDistanceMeters) ??
      crossed.point,
    courseDistanceMeters,
    gapMillis: toFiniteNumberOrNull(row.gap_millis),
    currentRaceTimeMillis: isRacing ? clock : toFiniteNumberOrNull(row.current_race_time_millis),
    lastCheckpointName: crossed.checkpointName,
    lastCheckpointPoint: crossed.point,
    nextCheckpointName: next?.checkpointName ?? null,
    nextCheckpointPoint: next?.point ?? null,
    estimatedPaceSecondsPerKm: pace,
    isProjected: isRacing && meters > last.meters,
  };
}

/** Rows also contain splits of checkpoints that are not on the map, so splits are found by `order`. */
function crossingsOf(row: TrackingRow, ordered: readonly LiveTrackingCheckpoint[]): Crossing[] {
  return ordered.flatMap(({ order, courseDistanceMeters: meters }, place) => {
    const millis = toFiniteNumberOrNull(row.checkpoints?.[order]?.checkpoint_time_millis);
    return millis !== null && millis >= 0 ? [{ place, meters, millis }] : [];
  });
}

function lastPaceOf(
  crossings: readonly Crossing[],
  { hasMappedStartCheckpoint }: TrackedCourse,
): number | null {
  const last = crossings.at(-1)!;
  const routeStart = hasMappedStartCheckpoint ? null : { place: -1, meters: 0, millis: 0 };
  const previous = crossings.at(-2) ?? routeStart;
  if (previous?.place !== last.place - 1) return null;

  const [meters, millis] = [last.meters - previous.meters, last.millis - previous.millis];
  return meters > 0 && millis > 0 ? millis / meters : null;
}
