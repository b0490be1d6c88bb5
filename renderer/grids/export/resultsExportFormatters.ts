import type { TFunction } from 'i18next';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatTimeTrialGap } from '../../domain/formats/gaps';
import type { LapFields, Optional, ResultFields } from '../columns/columnRows';
import { formatDurationHms } from '../columns/durationTexts';
import type { FieldFormatters } from './gridExportData';

type RankField = 'global_rank' | 'gender_rank' | 'age_group_rank' | 'group_rank';

/** The figures of a time trial, under each name that its rows give them. */
type LapsFigure =
  | 'completed_laps_count'
  | 'target_laps'
  | 'current_lap'
  | `lap${'Gap' | 'Interval'}${'Millis' | 'Laps'}`
  | `tt_${'gap' | 'interval'}_${'millis' | 'laps'}`
  | `fastest_lap_${'millis' | 'no'}`
  | `fastestLap${'Millis' | 'TimeMillis' | 'Time' | 'No'}`;

type ExportedResult = ResultFields &
  Optional<Record<RankField | LapsFigure, unknown> & { fastestLap: LapFields }>;

interface ResultsExportOptions {
  t: TFunction;
  timekeeping?: string | null;
  isTimeTrial?: boolean;
}

/** How the columns of a results grid read in a file. */
export function resultsExportFormatters(options: ResultsExportOptions): FieldFormatters<ExportedResult> {
  const { timekeeping } = options;
  const time = (value: unknown) => timeText(value, timekeeping);
  const rankOf =
    (field: RankField) =>
    (_: unknown, { row }: { row: ExportedResult }) =>
      rankText(row.rankings && field in row.rankings ? row.rankings[field] : row[field]);

  return {
    race_time_millis: time,
    net_time_millis: time,
    gross_time_millis: time,
    chip_time_millis: time,
    lap_time_millis: time,
    split_time_millis: time,
    global_rank: rankOf('global_rank'),
    gender_rank: rankOf('gender_rank'),
    age_group_rank: rankOf('age_group_rank'),
    group_rank: rankOf('group_rank'),
    rank: (_, { row }) => rankText(row.rank),
    group_order_time_millis: (_, { row }) =>
      row.race_order_override_applied && row.group_race_time_millis != null
        ? time(row.group_race_time_millis)
        : '',
    group_race_order_segment_name: (_, { row }) =>
      row.race_order_override_applied ? row.group_race_order_segment_name : '',
    ...(options.isTimeTrial ? timeTrialFormatters(options) : {}),
  };
}

/** Zero and negative times are written out, never as dashes. */
function timeText(value: unknown, timekeeping: string | null | undefined): string {
  const millis = Number(value);
  if (!Number.isFinite(millis)) return '';
  const text = formatRaceTime(timekeeping, millis);
  return text.includes('--') ? formatDurationHms(millis) : text;
}

function rankText(rank: unknown): string {
  return Number(rank) > 0 && Number.isFinite(Number(rank)) ? String(Number(rank)) : '';
}

function timeTrialFormatters({ t, timekeeping }: ResultsExportOptions): FieldFormatters<ExportedResult> {
  const gapText = (millis: unknown[], laps: unknown[]) => {
    const gapMillis = millis.find((value) => value != null && Number(value) >= 0);
    const gapLaps = laps.find((value) => Number(value) > 0);
    if (gapMillis === undefined && gapLaps === undefined) return '';
    return formatTimeTrialGap(Number(gapMillis), Number(gapLaps), timekeeping);
  };
  return {
    laps_progress: (_, { row }) => lapsProgressText(row, t),
    gap: (_, { row }) => gapText([row.lapGapMillis, row.tt_gap_millis], [row.lapGapLaps, row.tt_gap_laps]),
    interval: (_, { row }) =>
      gapText([row.lapIntervalMillis, row.tt_interval_millis], [row.lapIntervalLaps, row.tt_interval_laps]),
    fastest_lap_millis: (_, { row }) => fastestLapText(row, t, timekeeping),
  };
}

/** "3 / 10 (current lap: 4)" */
function lapsProgressText(row: ExportedResult, t: TFunction): string {
  const completed = Number(row.completed_laps_count);
  const target = Number(row.target_laps);
  const current = Number(row.current_lap);
  const isCounted = completed >= 0;
  const isAhead = current > 0 && (!isCounted || current > completed);

  const progress = [
    ...(isCounted ? [completed] : target > 0 ? [0] : []),
    ...(target > 0 ? [target] : []),
  ].join(' / ');
  return [progress, isAhead ? `(${t('current lap: {{lap}}', { lap: current })})` : '']
    .filter(Boolean)
    .join(' ');
}

/** "1:01 (Lap 5)" */
function fastestLapText(row: ExportedResult, t: TFunction, timekeeping: string | null | undefined): string {
  const time = firstAboveZero([
    row.fastest_lap_millis,
    row.fastestLapMillis,
    row.fastestLapTimeMillis,
    row.fastestLap?.lap_time_millis,
    row.fastestLapTime,
  ]);
  if (time === undefined) return '';
  const lap = firstAboveZero([row.fastest_lap_no, row.fastestLapNo, row.fastestLap?.lap_no]);
  const text = formatRaceTime(timekeeping, time);
  return lap === undefined ? text : `${text} (${t('Lap {{lap}}', { lap })})`;
}

function firstAboveZero(values: unknown[]): number | undefined {
  return values.map(Number).find((value) => value > 0);
}
