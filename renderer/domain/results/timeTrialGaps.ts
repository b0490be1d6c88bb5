import { byBib, progressLapsOf } from './resultRows';

export interface TimeTrialFields {
  bib?: unknown;
  completed_laps_count?: unknown;
  progress_lap?: unknown;
  total_elapsed_time_millis?: unknown;
  tt_gap_millis?: unknown;
  tt_gap_laps?: unknown;
  tt_interval_millis?: unknown;
  tt_interval_laps?: unknown;
  laps?: readonly TimeTrialLapFields[] | null;
}

interface TimeTrialLapFields {
  lap_no?: unknown;
  lap_completed?: unknown;
  accumulated_time_millis?: unknown;
  sectors?: readonly { sector_seq?: unknown; sector_time_millis?: unknown }[] | null;
}

export interface TimeTrialGaps {
  gapMillis: number | null;
  gapLaps: number | null;
  intervalMillis: number | null;
  intervalLaps: number | null;
}

function totalTimeOf(row: TimeTrialFields): number | null {
  const total = row.total_elapsed_time_millis;
  return total != null && Number.isFinite(Number(total)) ? Number(total) : null;
}

function completedLapsOf(row: TimeTrialFields): number {
  const laps = Number(row.completed_laps_count);
  return Number.isFinite(laps) ? laps : 0;
}

export interface LapCounts {
  progressLaps: number;
  completedLaps: number;
}

export function lapCountsOf(row: TimeTrialFields): LapCounts {
  return { progressLaps: progressLapsOf(row), completedLaps: completedLapsOf(row) };
}

/**
 * Compares begun laps and completed laps. A participant who has completed lap 5 is a lap ahead of one who is still on
 * lap 5.
 */
export function lapsBehind(own: LapCounts, ahead: LapCounts): number {
  return Math.max(ahead.progressLaps - own.progressLaps, ahead.completedLaps - own.completedLaps);
}

/** Returns the highest sector of the open lap that has a time, or 0. */
export function openLapSectorOf(row: TimeTrialFields): number {
  const lap = row.laps?.at(-1);
  if (!lap || lap.lap_completed) return 0;
  const timed = (lap.sectors ?? []).filter((sector) => sector.sector_time_millis != null);
  return timed.reduce((furthest, sector) => Math.max(furthest, Number(sector.sector_seq) || 0), 0);
}

/**
 * Total times at different sectors cannot be compared, because they are times over different distances. In this case,
 * the times at the end of the last completed lap are compared. If the rows have different numbers of completed laps,
 * the result is null.
 */
export function timeTrialMillisBetween(
  row: TimeTrialFields,
  ahead: TimeTrialFields,
): number | null | undefined {
  if (openLapSectorOf(row) !== openLapSectorOf(ahead)) {
    const [own, other] = [lastCompletedLapOf(row), lastCompletedLapOf(ahead)];
    if (!own || !other || completedLapsOf(row) !== completedLapsOf(ahead)) return null;
    return Number(own.accumulated_time_millis) - Number(other.accumulated_time_millis);
  }
  const [own, other] = [totalTimeOf(row), totalTimeOf(ahead)];
  return own === null || other === null ? undefined : own - other;
}

function lastCompletedLapOf(row: TimeTrialFields): TimeTrialLapFields | undefined {
  return row.laps?.findLast((lap) => lap.lap_completed && lap.accumulated_time_millis != null);
}

/** Sorts the rows by laps and total time, unless `keepOrder` is set, for example for a podium. */
export function computeTimeTrialGaps<Row extends TimeTrialFields>(
  rows: readonly Row[],
  { keepOrder = false } = {},
): Map<Row, TimeTrialGaps> {
  const ordered = keepOrder ? rows : [...rows].sort(compareTimeTrialRows);
  const leader = ordered[0];
  const gaps = new Map<Row, TimeTrialGaps>();
  ordered.forEach((row, index) => {
    const before = ordered[index - 1];
    gaps.set(row, leader && before ? gapsBehind(row, leader, before) : { ...NO_GAPS });
  });
  return gaps;
}

const NO_GAPS: TimeTrialGaps = { gapMillis: null, gapLaps: null, intervalMillis: null, intervalLaps: null };

function compareTimeTrialRows(a: TimeTrialFields, b: TimeTrialFields): number {
  const laps = completedLapsOf(b) - completedLapsOf(a);
  if (laps !== 0) return laps;
  const [totalA, totalB] = [totalTimeOf(a), totalTimeOf(b)];
  if (totalA !== null && totalB !== null && totalA !== totalB) return totalA - totalB;
  return byBib(a, b);
}

function gapsBehind(row: TimeTrialFields, leader: TimeTrialFields, before: TimeTrialFields): TimeTrialGaps {
  const laps = lapCountsOf(row);
  const interval = timeTrialMillisBetween(row, before);
  const intervalLaps = lapsBehind(laps, lapCountsOf(before));
  return {
    gapMillis: notNegative(timeTrialMillisBetween(row, leader), row.tt_gap_millis),
    gapLaps: notNegative(lapsBehind(laps, lapCountsOf(leader)), row.tt_gap_laps),
    intervalMillis: notNegative(
      interval != null && interval < 0 ? undefined : interval,
      row.tt_interval_millis,
    ),
    intervalLaps: intervalLaps > 0 ? intervalLaps : null,
  };
}

/** Uses the row's own value if the calculated value is undefined. Returns null if the result is negative. */
function notNegative(value: number | null | undefined, ownValue: unknown): number | null {
  const result = value === undefined ? Number(ownValue) : value;
  return result !== null && Number.isFinite(result) && result >= 0 ? result : null;
}
