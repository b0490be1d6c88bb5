import type { TFunction } from 'i18next';
import type { Segment } from '../../domain/generated/records';
import { NO_VALUE, penaltyOrRewardText, trimmedText } from '../../grids/columns/cellParts';
import { segmentEntry } from '../../grids/columns/columnSets';
import { lapsProgressOf } from '../../grids/columns/lapsRaceTexts';
import type { FieldFormatters } from '../../grids/export/gridExportData';
import { outOfRaceCode } from '../../grids/export/resultsExportFormatters';
import { formatSegmentTime } from '../shared/segmentTimeTexts';
import { lapOf, type TimeVisualizationRow } from './timeVisualizationModel';

type Formatters = FieldFormatters<TimeVisualizationRow>;
type Timekeeping = string | null | undefined;

/** The exported tables have no column for the status or the penalty. */
const nameWithStatus = (name: unknown, { row }: { row: TimeVisualizationRow }) => {
  const status = outOfRaceCode(row) || penaltyOrRewardText(row);
  return status ? `${String(name).trim()} (${status})` : name;
};

export function segmentTimesExportFormatters(
  segments: readonly Segment[],
  timekeeping: Timekeeping,
): Formatters {
  const formatters: Formatters = { full_name: nameWithStatus };
  for (const { name } of segments) {
    formatters[`segment_${name}`] = (_, { row }) => {
      const entry = segmentEntry(row, name);
      return formatSegmentTime(entry?.segment_time_millis, timekeeping) || trimmedText(entry?.display_time);
    };
  }
  return formatters;
}

export function lapReportExportFormatters(
  lapNumbers: readonly number[],
  t: TFunction,
  timekeeping: Timekeeping,
): Formatters {
  const time = (millis: unknown) => formatSegmentTime(millis, timekeeping) || NO_VALUE;
  const formatters: Formatters = {
    full_name: nameWithStatus,
    laps_progress: (_, { row }) => lapsText(row, t),
    total_elapsed_time_millis: (_, { row }) => time(row.total_elapsed_time_millis),
  };
  for (const lap of lapNumbers)
    formatters[`lap_${lap}`] = (_, { row }) => time(lapOf(row, lap)?.lap_time_millis);
  return formatters;
}

/** For example "3/10". The current lap is on a second line, which keeps the column narrow. */
function lapsText(row: TimeVisualizationRow, t: TFunction): string {
  const { completed, target, current } = lapsProgressOf(row);
  const laps = target === null ? String(completed ?? '') : `${completed ?? 0}/${target}`;
  return (
    [laps, current && t('current lap: {{lap}}', { lap: current })].filter(Boolean).join('\n') || NO_VALUE
  );
}
