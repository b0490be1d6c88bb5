import type { TFunction } from 'i18next';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import type { LapsRaceFields } from './columnRows';

const aboveZero = (...values: (number | null | undefined)[]) =>
  values.find((value) => (value ?? 0) > 0) ?? null;
const zeroOrMore = (...values: (number | null | undefined)[]) =>
  values.find((value) => (value ?? -1) >= 0) ?? null;

export function lapsProgressOf(row: LapsRaceFields) {
  const completed = zeroOrMore(row.completed_laps_count);
  const current = aboveZero(row.current_lap);
  return {
    completed,
    target: aboveZero(row.target_laps),
    current: current !== null && current > (completed ?? 0) ? current : null,
  };
}

/** For example "3 / 10 (current lap: 4)". */
export function lapsProgressText(row: LapsRaceFields, t: TFunction): string {
  const { completed, target, current } = lapsProgressOf(row);
  const laps = target === null ? String(completed ?? '') : `${completed ?? 0} / ${target}`;
  return current === null ? laps : `${laps} (${t('current lap: {{lap}}', { lap: current })})`.trim();
}

export interface BestLap {
  millis: number;
  lap: number | null;
}

export function bestLapOf(row: LapsRaceFields): BestLap | null {
  const { fastestLap } = row;
  const millis = aboveZero(
    row.fastest_lap_millis,
    row.fastestLapMillis,
    row.fastestLapTimeMillis,
    fastestLap?.lap_time_millis,
    row.fastestLapTime,
  );
  if (millis === null) return null;
  return { millis, lap: aboveZero(row.fastest_lap_no, row.fastestLapNo, fastestLap?.lap_no) };
}

/** For example "1:01 (Lap 5)". */
export function bestLapText(best: BestLap | null, t: TFunction, timekeeping?: string | null): string {
  if (!best) return '';
  const time = formatRaceTime(timekeeping, best.millis);
  return best.lap === null ? time : `${time} (${t('Lap {{lap}}', { lap: best.lap })})`;
}

export interface RaceGap {
  millis: number | null;
  laps: number | null;
}

export const gapOf = (row: LapsRaceFields): RaceGap => ({
  millis: zeroOrMore(row.lapGapMillis, row.gap_millis, row.tt_gap_millis),
  laps: aboveZero(row.lapGapLaps, row.gap_laps, row.tt_gap_laps),
});

/** The gap to the participant directly ahead. */
export const intervalOf = (row: LapsRaceFields): RaceGap => ({
  millis: zeroOrMore(row.lapIntervalMillis, row.interval_millis, row.tt_interval_millis),
  laps: aboveZero(row.lapIntervalLaps, row.interval_laps, row.lap_interval_laps, row.tt_interval_laps),
});

export const isKnownGap = ({ millis, laps }: RaceGap): boolean => millis !== null || laps !== null;
