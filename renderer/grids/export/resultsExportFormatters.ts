/*
 * Builds a lookup from result field names to functions that turn a row's value into export text.
 * Times, ranks and gaps each pass through one helper, and each of these helpers returns an empty
 * string when there is nothing to show, so a missing value leaves an empty cell. The overall rank
 * relies on this: its empty text lets the status code take its place. Time trials add their own
 * entries for gaps, lap progress and the fastest lap.
 */
import type { TFunction } from 'i18next';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatSignedHms } from '../../domain/formats/formatSignedHms';
import { formatTimeTrialGap } from '../../domain/formats/gaps';
import { normalizeStatusKey } from '../../domain/results/resultRows';
import { isExcludedParticipant } from '../columns/cellParts';
import type { LapsRaceFields, Optional, ResultFields } from '../columns/columnRows';
import {
  bestLapOf,
  bestLapText,
  gapOf,
  intervalOf,
  isKnownGap,
  lapsProgressText,
  type RaceGap,
} from '../columns/lapsRaceTexts';
import { isEmptyValue } from '../rows/columnValue';
import type { FieldFormatters } from './gridExportData';

/**
 * These names serve twice: as keys of `row.rankings` and as fields of the row itself. A key that
 * exists in `rankings` wins even if its value is null, so the field of the row is then not used
 * and the rank stays empty.
 */
type RankField = 'global_rank' | 'gender_rank' | 'age_group_rank';

type ExportedResult = ResultFields & LapsRaceFields & Optional<Record<RankField, unknown>>;

interface ResultsExportOptions {
  t: TFunction;
  timekeeping?: string | null;
  isTimeTrial?: boolean;
}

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
    // A positive rank comes first. With rank 0 or null, `rankText` gives '', which is falsy, so
    // the cell shows the status code, or stays empty for a participant who is not excluded.
    global_rank: (value, cell) => rankOf('global_rank')(value, cell) || outOfRaceCode(cell.row),
    gender_rank: rankOf('gender_rank'),
    age_group_rank: rankOf('age_group_rank'),
    // The check is against null and not for truthiness, so a group time of 0 still gets a text.
    group_order_time_millis: (_, { row }) =>
      row.race_order_override_applied && row.group_race_time_millis != null
        ? time(row.group_race_time_millis)
        : '',
    group_race_order_segment_name: (_, { row }) =>
      row.race_order_override_applied ? row.group_race_order_segment_name : '',
    ...(options.isTimeTrial ? timeTrialFormatters(options) : {}),
  };
}

/** Returns a status such as "DNF", which exports show instead of the rank. */
export function outOfRaceCode(row: ResultFields): string {
  // `participant_status` takes precedence, and `status` counts only if the former is null or
  // undefined.
  return isExcludedParticipant(row) ? (normalizeStatusKey(row.participant_status ?? row.status) ?? '') : '';
}

/** Zero and negative times are written with digits, although the grid shows them as dashes. */
export function timeText(value: unknown, timekeeping: string | null | undefined): string {
  // Empty values become NaN first, because `Number(null)` and `Number('')` are 0 and would be
  // exported as a time of zero.
  const millis = isEmptyValue(value) ? NaN : Number(value);
  if (!Number.isFinite(millis)) return '';
  const text = formatRaceTime(timekeeping, millis);
  // Dashes in the formatted text mark a time that the usual format does not write out, so the
  // signed format replaces it.
  return text.includes('--') ? formatSignedHms(millis) : text;
}

/**
 * Numeric strings count too: "3" gives "3", while null, 0, -1, "abc" and Infinity give ''.
 */
export function rankText(rank: unknown): string {
  return Number(rank) > 0 && Number.isFinite(Number(rank)) ? String(Number(rank)) : '';
}

function timeTrialFormatters({ t, timekeeping }: ResultsExportOptions): FieldFormatters<ExportedResult> {
  // Excluded participants get no gap even if one could be calculated.
  const gapText = (row: ExportedResult, gap: RaceGap) =>
    isKnownGap(gap) && !isExcludedParticipant(row)
      ? formatTimeTrialGap(gap.millis, gap.laps, timekeeping)
      : '';
  return {
    laps_progress: (_, { row }) => lapsProgressText(row, t),
    gap: (_, { row }) => gapText(row, gapOf(row)),
    interval: (_, { row }) => gapText(row, intervalOf(row)),
    fastest_lap_millis: (_, { row }) =>
      isExcludedParticipant(row) ? '' : bestLapText(bestLapOf(row), t, timekeeping),
  };
}
