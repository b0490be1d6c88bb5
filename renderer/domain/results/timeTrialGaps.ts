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

/** Laps that somebody has begun, and those of them that he has completed. */
export interface LapCounts {
  progressLaps: number;
  completedLaps: number;
}

export function lapCountsOf(row: TimeTrialFields): LapCounts {
  return { progressLaps: progressLapsOf(row), completedLaps: completedLapsOf(row) };
}

/** Who is a lap down may have begun the same lap: then the completed ones tell it. */
export function lapsBehind(own: LapCounts, ahead: LapCounts): number {
  return Math.max(ahead.progressLaps - own.progressLaps, ahead.completedLaps - own.completedLaps);
}

/** How far the open lap has come: its highest timed sector, 0 without one. */
export function openLapSectorOf(row: TimeTrialFields): number {
  const lap = row.laps?.at(-1);
  if (!lap || lap.lap_completed) return 0;
  const timed = (lap.sectors ?? []).filter((sector) => sector.sector_time_millis != null);
  return timed.reduce((furthest, sector) => Math.max(furthest, Number(sector.sector_seq) || 0), 0);
}

/**
 * Milliseconds between two time-trial rows. Totals of rows at different sectors measure different distances,
 * so those rows are compared at their last completed lap, null unless both completed equally many. Undefined
 * when a total is missing.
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

/**
 * Gaps to the leading row and intervals to the row before. The rows are ordered by laps and total time;
 * with `keepOrder` the given order, that of a podium for instance, stands.
 */
export function computeTimeTrialGaps<Row extends TimeTrialFields>(
  rows: readonly Row[],
  { keepOrder = false } = {},
): Map<Row, TimeTrialGaps> {
  const ordered = keepOrder ? rows : [...rows].sort(compareLapsAndTotal);
  const leader = ordered[0];
  const gaps = new Map<Row, TimeTrialGaps>();
  ordered.forEach((row, index) => {
    const before = ordered[index - 1];
    gaps.set(row, leader && before ? gapsBehind(row, leader, before) : { ...NO_GAPS });
  });
  return gaps;
}

const NO_GAPS: TimeTrialGaps = { gapMillis: null, gapLaps: null, intervalMillis: null, intervalLaps: null };

function compareLapsAndTotal(a: TimeTrialFields, b: TimeTrialFields): number {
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

/** A value that could not be worked out (undefined) takes the row's own. */
function notNegative(value: number | null | undefined, ownValue: unknown): number | null {
  const result = value === undefined ? Number(ownValue) : value;
  return result !== null && Number.isFinite(result) && result >= 0 ? result : null;
}
