import type { TFunction } from 'i18next';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatSignedHms } from '../../domain/formats/formatSignedHms';
import { formatTimeTrialGap } from '../../domain/formats/gaps';
import type { LapsRaceFields, Optional, ResultFields } from '../columns/columnRows';
import {
  bestLapOf,
  bestLapText,
  gapOf,
  intervalOf,
  isKnownDistance,
  lapsProgressText,
  type Distance,
} from '../columns/lapsRaceTexts';
import { isEmptyValue } from '../rows/columnValue';
import type { FieldFormatters } from './gridExportData';

type RankField = 'global_rank' | 'gender_rank' | 'age_group_rank' | 'group_rank';

type ExportedResult = ResultFields & LapsRaceFields & Optional<Record<RankField, unknown>>;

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

/** Zero and negative times are written out, never as dashes. Who has no time gets none. */
export function timeText(value: unknown, timekeeping: string | null | undefined): string {
  const millis = isEmptyValue(value) ? NaN : Number(value);
  if (!Number.isFinite(millis)) return '';
  const text = formatRaceTime(timekeeping, millis);
  return text.includes('--') ? formatSignedHms(millis) : text;
}

function rankText(rank: unknown): string {
  return Number(rank) > 0 && Number.isFinite(Number(rank)) ? String(Number(rank)) : '';
}

function timeTrialFormatters({ t, timekeeping }: ResultsExportOptions): FieldFormatters<ExportedResult> {
  const distanceText = (distance: Distance) =>
    isKnownDistance(distance) ? formatTimeTrialGap(distance.millis, distance.laps, timekeeping) : '';
  return {
    laps_progress: (_, { row }) => lapsProgressText(row, t),
    gap: (_, { row }) => distanceText(gapOf(row)),
    interval: (_, { row }) => distanceText(intervalOf(row)),
    fastest_lap_millis: (_, { row }) => bestLapText(bestLapOf(row), t, timekeeping),
  };
}
