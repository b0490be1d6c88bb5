/*
 * Turns one participant's passings into laps and sectors with their times. Laps are handled in
 * ascending order, because the reading that closes a lap becomes the start of the next one. The
 * clock does the arithmetic for pauses and corrections, while the code here decides which two
 * points to measure between. A shared "latest" point moves forward as readings are timed and gives
 * the total at the end. Rank, interval and gap fields stay null here, because they need the other
 * participants' laps too.
 */
import { wallClockMillis } from '../formats/wallClock';
import type { Checkpoint, Participant, Passing, Race } from '../generated/records';
import { createTimeTrialClock, type TimeTrialClock } from '../rules/raceTimeCalculation';
import type { InitialSection } from './builderPrimitives';
import { formatPaceForRaceType } from './pace';

/** A passing from any source. Some sources store the ID in other fields. */
export type TimeTrialPassing = Passing &
  Partial<Record<'source_reading_id' | 'source_passing_id' | 'id' | '_id', string | null>>;

export interface TimeTrialSector {
  checkpoint_token: string | null;
  checkpoint_name: string | null;
  sector_seq: number | null;
  closes_lap: boolean;
  timestamp: string | null;
  sector_time_millis: number | null;
  /** Set if the clock was paused in this sector. The sector time cannot be a best time then. */
  had_pause?: true;
}

export interface TimeTrialLap {
  lap_no: number;
  /**
   * Null if no reading closes the lap or if the clock gives no duration for it.
   */
  lap_time_millis: number | null;
  lap_completed: boolean;
  close_timestamp: string | null;
  close_checkpoint_token: string | null;
  close_checkpoint_name: string | null;
  sectors: TimeTrialSector[];
  /** Race time at the end of the lap. Null while the lap is open. */
  accumulated_time_millis: number | null;
  lap_pace: string | null;
  lap_rank: number | null;
  interval_millis: number | null;
  gap_millis: number | null;
  /** Places gained or lost on this lap: "=", "+n" or "-n". */
  position_change: string | null;
}

type RowWithLaps = { laps?: readonly ({ lap_no?: number | null } | null)[] | null };

/**
 * Merges the lap numbers of the rows: laps 1, 2 and laps 1, 3 give [1, 2, 3]. The sort needs a
 * numeric comparison, because the default one would put 10 before 2.
 */
export function lapNumbersOf(rows: readonly RowWithLaps[]): number[] {
  const numbers = new Set<number>();
  for (const { laps } of rows)
    for (const lap of laps ?? []) if (lap?.lap_no != null) numbers.add(Number(lap.lap_no));
  return [...numbers].sort((a, b) => a - b);
}

export interface TimeTrialLaps {
  initialSection: InitialSection | null;
  laps: TimeTrialLap[];
  completedLapsCount: number;
  lastLapTimeMillis: number | null;
  fastestLapNo: number | null;
  fastestLapMillis: number | null;
  totalElapsedMs: number | null;
  /** How many milliseconds into a pause the last reading was. 0 if it was not during a pause. */
  pausedMillis: number;
}

type CheckpointConfig = Pick<Checkpoint, 'time_correction_seconds'> | null;

export interface TimeTrialLapInputs {
  race: Race;
  participant: Participant;
  groupOffsetSec: number;
  /**
   * Key 0 stands for the initial section if the race has `initial_finish_crossing`.
   */
  passingsByLap: ReadonlyMap<number, readonly TimeTrialPassing[]>;
  describeCheckpoint(passing: Passing): string | null;
  resolveSectorSeq(passing: Passing): number | null;
  checkpointConfig(passing: Passing): CheckpointConfig;
}

interface TimedPoint {
  instant: number | null;
  config: CheckpointConfig;
  /** Whether this is the participant's start time instead of a reading. */
  isStart?: boolean;
}

interface LapReading extends TimedPoint {
  passing: TimeTrialPassing;
  sectorSeq: number | null;
}

export function buildTimeTrialLaps(inputs: TimeTrialLapInputs): TimeTrialLaps | null {
  const { race, participant, groupOffsetSec, passingsByLap } = inputs;
  const clock = createTimeTrialClock({ race, participant, groupOffsetSec });
  if (clock.startMs === null) return null;

  const result: TimeTrialLaps = {
    initialSection: null,
    laps: [],
    completedLapsCount: 0,
    lastLapTimeMillis: null,
    fastestLapNo: null,
    fastestLapMillis: null,
    totalElapsedMs: null,
    pausedMillis: 0,
  };
  // The start is not a checkpoint, so it has no correction config. `isStart` reaches the clock as
  // `fromGun`.
  let lapStart: TimedPoint = { instant: clock.startMs, config: null, isStart: true };
  let latest: TimedPoint = lapStart;
  const updateLatest = (point: TimedPoint) => {
    // At equal instants the point handled last wins, and its checkpoint config is then used for
    // the total.
    if (point.instant !== null && point.instant >= latest.instant!) latest = point;
  };

  for (const lapNo of [...passingsByLap.keys()].sort((a, b) => a - b)) {
    const readings = readingsInOrder(inputs, passingsByLap.get(lapNo)!);
    if (lapNo === 0 && race.initial_finish_crossing) {
      const crossing = readings.find((reading) => reading.passing.tt_initial_section === true);
      // Without a timed crossing, `lapStart` stays at the race start, so lap 1 then includes the
      // initial section.
      if (!crossing || crossing.instant === null) continue;
      result.initialSection = {
        timestamp: crossing.passing.timestamp ?? null,
        time_millis: durationBetween(clock, lapStart, crossing),
        distance_meters: race.initial_section_distance_meters ?? null,
      };
      if (result.completedLapsCount === 0) lapStart = crossing;
      updateLatest(crossing);
      continue;
    }

    // If several readings close the lap, the last one counts: closings at 100 s and 103 s end it
    // at 103 s.
    const closing = readings.findLast((reading) => closesLap(reading.passing));
    const lap = timeLap(inputs, clock, lapNo, lapStart, readings, closing, updateLatest);
    result.laps.push(lap);
    // `lapStart` does not move here, so the next closed lap is measured from the same point and
    // also covers this lap's time.
    if (!closing || lap.lap_time_millis === null) continue;

    result.completedLapsCount += 1;
    result.lastLapTimeMillis = lap.lap_time_millis;
    // The strict comparison keeps the earlier of two equally fast laps. A lap with a pause still
    // counts as completed, but cannot become the fastest.
    const isFastest = lap.lap_time_millis > 0 && lap.lap_time_millis < (result.fastestLapMillis ?? Infinity);
    if (isFastest && !hasPauseBetween(clock, lapStart, closing)) {
      result.fastestLapNo = lapNo;
      result.fastestLapMillis = lap.lap_time_millis;
    }
    lapStart = closing;
    updateLatest(closing);
  }

  // If `latest` is still the start, no reading could be timed and there is no total.
  const total = latest.isStart ? null : clock.elapsedAt(latest.instant, latest.config);
  result.totalElapsedMs = total !== null && total > 0 ? total : null;
  result.pausedMillis = pausedMillisAt(clock, latest.instant);
  return result;
}

function timeLap(
  { race, describeCheckpoint }: TimeTrialLapInputs,
  clock: TimeTrialClock,
  lap_no: number,
  lapStart: TimedPoint,
  readings: readonly LapReading[],
  closing: LapReading | undefined,
  updateLatest: (point: TimedPoint) => void,
): TimeTrialLap {
  const lapTime = closing ? durationBetween(clock, lapStart, closing) : null;
  let previous = lapStart;
  const sectors: TimeTrialSector[] = [];
  for (const reading of readings) {
    // Readings after the closing one are left out. In an open lap the limit is Infinity, so every
    // reading with a time is kept.
    if (reading.instant === null || reading.instant > (closing?.instant ?? Infinity)) continue;
    const sectorTime = durationBetween(clock, previous, reading);
    sectors.push({
      checkpoint_token: reading.passing.checkpoint_token ?? null,
      checkpoint_name: describeCheckpoint(reading.passing),
      sector_seq: reading.sectorSeq,
      closes_lap: closesLap(reading.passing),
      timestamp: reading.passing.timestamp ?? null,
      sector_time_millis: sectorTime,
      ...(sectorTime !== null && hasPauseBetween(clock, previous, reading) && { had_pause: true }),
    });
    // A reading without a sector time does not become the start of the next sector, which
    // therefore reaches back to the last timed reading.
    if (sectorTime === null) continue;
    previous = reading;
    updateLatest(reading);
  }

  return {
    lap_no,
    lap_time_millis: lapTime,
    lap_completed: lapTime !== null,
    close_timestamp: closing?.passing.timestamp ?? null,
    close_checkpoint_token: closing?.passing.checkpoint_token ?? null,
    close_checkpoint_name: closing ? describeCheckpoint(closing.passing) : null,
    sectors,
    accumulated_time_millis: closing ? clock.elapsedAt(closing.instant, closing.config) : null,
    lap_pace: formatPaceForRaceType(race.type, race.lap_length_meters, lapTime),
    lap_rank: null,
    interval_millis: null,
    gap_millis: null,
    position_change: null,
  };
}

/**
 * After a pause, the time between two points is too short for a best time, because participants may have kept moving.
 */
function hasPauseBetween(clock: TimeTrialClock, from: TimedPoint, to: TimedPoint): boolean {
  // With a pause from 120 s to 150 s, the points 100 s and 200 s are 100 s apart, but only 70 s
  // were raced, so there was a pause.
  const raced = clock.activeAt(to.instant)! - clock.activeAt(from.instant)!;
  return raced < to.instant! - from.instant!;
}

/**
 * During a pause the active time stands still, and converting it back gives the moment the pause
 * began. For a pause from 130 s to 600 s, a reading at 135 s gives 5,000 and one at 602 s gives 0.
 */
export function pausedMillisAt(clock: TimeTrialClock, moment: number | null): number {
  const active = clock.activeAt(moment);
  return active === null ? 0 : moment! - clock.momentOf(active)!;
}

function durationBetween(clock: TimeTrialClock, from: TimedPoint, to: TimedPoint): number | null {
  return clock.durationBetween(from.instant, to.instant, from.config, to.config, { fromGun: from.isStart });
}

function readingsInOrder(inputs: TimeTrialLapInputs, passings: readonly TimeTrialPassing[]): LapReading[] {
  const readings = passings.map((passing) => ({
    passing,
    instant: wallClockMillis(passing.timestamp),
    config: inputs.checkpointConfig(passing),
    sectorSeq: inputs.resolveSectorSeq(passing),
  }));
  // Readings without a time sort first. Sector number and then identifier settle equal times, so
  // the result does not depend on the order in which passings arrive.
  return readings.sort(
    (a, b) =>
      (a.instant ?? 0) - (b.instant ?? 0) ||
      (a.sectorSeq ?? 0) - (b.sectorSeq ?? 0) ||
      compareCodes(identifierOf(a.passing), identifierOf(b.passing)),
  );
}

function identifierOf(passing: TimeTrialPassing): string {
  const { source_reading_id, source_passing_id, id, _id, passing_token } = passing;
  // `||` also skips empty identifiers, so the first field with content is used.
  return String(source_reading_id || source_passing_id || id || _id || passing_token || '');
}

function compareCodes(a: string, b: string): number {
  // Compares code units instead of using a locale, so the order is the same on every machine.
  if (a === b) return 0;
  return a < b ? -1 : 1;
}

/** Imported passings store this flag as a number or string. */
export function closesLap(passing: Passing): boolean {
  const flag: unknown = passing.closes_lap;
  return flag === true || flag === 1 || flag === '1' || flag === 'true';
}
