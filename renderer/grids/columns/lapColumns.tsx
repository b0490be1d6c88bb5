import type { ReactNode } from 'react';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatGapCompact } from '../../domain/formats/gaps';
import { tooltipList } from '../frame/tooltipList';
import { SpeedIcon } from './cellIcons';
import {
  CellChip,
  chipBackground,
  headerTextClass,
  MissingValue,
  NO_VALUE,
  sectorName,
  statusTextColor,
  trimmedText,
} from './cellParts';
import type { ColumnFactoryOptions, FieldColumn } from './columnModel';
import type { LapFields } from './columnRows';
import { positionChange } from './resultColumns';

function lapColumn<Field extends keyof LapFields>(
  { t, timekeeping }: Pick<ColumnFactoryOptions, 't' | 'timekeeping'>,
  { cell, ...column }: FieldColumn<LapFields, Field> & { cell: (row: LapFields) => ReactNode },
): FieldColumn<LapFields, Field> {
  return {
    ...column,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ row }) => <span data-tooltip={sectorsText(row, { t, timekeeping })}>{cell(row)}</span>,
  };
}

function sectorsText(
  row: LapFields,
  { t, timekeeping }: Pick<ColumnFactoryOptions, 't' | 'timekeeping'>,
): string | undefined {
  const sectors = row.sectors?.filter((sector) => sector != null) ?? [];
  if (row.lap_no == null || sectors.length === 0) return undefined;
  return tooltipList(
    t('Sectors'),
    sectors.map((sector, index) => {
      const millis = sector.sector_time_millis ?? -1;
      return [sectorName(sector, index, t), millis >= 0 ? formatRaceTime(timekeeping, millis) : NO_VALUE];
    }),
  );
}

export function lapNoColumn(options: ColumnFactoryOptions): FieldColumn<LapFields, 'lap_no'> {
  return lapColumn(options, {
    field: 'lap_no',
    headerName: options.t('Lap'),
    minWidth: 70,
    maxWidth: 120,
    cell: (row) => {
      const target = [options.targetLaps, row.target_laps].find((laps) => Number(laps) > 0);
      return (
        <>
          <strong style={{ fontSize: '1.25rem' }}>{row.lap_no ?? NO_VALUE}</strong>
          {target && (
            <span style={{ fontSize: '0.75rem', color: options.theme.palette.text.secondary }}>
              {` / ${target}`}
            </span>
          )}
        </>
      );
    },
  });
}

export function lapTimeColumn(options: ColumnFactoryOptions): FieldColumn<LapFields, 'lap_time_millis'> {
  const { t, theme, timekeeping } = options;
  const header = t('grid.participantLaps.lapTime');
  return lapColumn(options, {
    field: 'lap_time_millis',
    headerName: header,
    minWidth: 110,
    flex: 1,
    renderHeader: () => (
      <strong className="tvk-line">
        <SpeedIcon />
        <span className={headerTextClass(header)}>{header}</span>
      </strong>
    ),
    cell: ({ lap_time_millis: millis, lap_no, fastest_lap_no }) => {
      if (typeof millis !== 'number' || millis < 0) return <MissingValue theme={theme} />;
      const time = formatRaceTime(timekeeping, millis);
      if (lap_no !== fastest_lap_no) return <strong>{time}</strong>;
      return (
        <CellChip color={chipBackground(theme, 18)} textColor={theme.palette.ttRaceColors.fastestLap}>
          <SpeedIcon size={14} />
          {time}
        </CellChip>
      );
    },
  });
}

export function accumulatedTimeColumn(
  options: ColumnFactoryOptions,
): FieldColumn<LapFields, 'accumulated_time_millis'> {
  const { t, theme, timekeeping } = options;
  return lapColumn(options, {
    field: 'accumulated_time_millis',
    headerName: t('grid.participantLaps.accumulated'),
    minWidth: 110,
    flex: 0.8,
    cell: ({ accumulated_time_millis: millis, participant_status }) =>
      typeof millis === 'number' && millis >= 0 ? (
        <CellChip color={chipBackground(theme, 20)} textColor={statusTextColor(participant_status, theme)}>
          {formatRaceTime(timekeeping, millis)}
        </CellChip>
      ) : (
        <MissingValue theme={theme} />
      ),
  });
}

export function lapGapColumn(options: ColumnFactoryOptions): FieldColumn<LapFields, 'gap_millis'> {
  return gapColumn(options, 'gap_millis', options.t('grid.participantLaps.gap'));
}

export function lapIntervalColumn(options: ColumnFactoryOptions): FieldColumn<LapFields, 'interval_millis'> {
  const color = options.theme.palette.info.main;
  return gapColumn(options, 'interval_millis', options.t('grid.participantLaps.interval'), color);
}

function gapColumn<Field extends 'gap_millis' | 'interval_millis'>(
  options: ColumnFactoryOptions,
  field: Field,
  headerName: string,
  color?: string,
): FieldColumn<LapFields, Field> {
  const { theme, timekeeping } = options;
  return lapColumn(options, {
    field,
    headerName,
    minWidth: 90,
    flex: 0.6,
    cell: ({ [field]: millis }) =>
      millis == null ? (
        <MissingValue theme={theme} />
      ) : (
        <span style={{ color }}>{formatGapCompact(millis, timekeeping)}</span>
      ),
  });
}

export function lapRankColumn({ t, theme }: ColumnFactoryOptions): FieldColumn<LapFields, 'lap_rank'> {
  const { first, second, third } = theme.palette.rankColors;
  return lapColumn(
    { t },
    {
      field: 'lap_rank',
      headerName: t('grid.participantLaps.rank'),
      minWidth: 80,
      maxWidth: 110,
      cell: ({ lap_rank: rank }) =>
        rank != null && rank > 0 ? (
          <strong style={{ fontSize: '1.2rem', color: [first, second, third][rank - 1] }}>{rank}</strong>
        ) : (
          <MissingValue theme={theme} />
        ),
    },
  );
}

export function lapPositionChangeColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<LapFields, 'position_change'> {
  return lapColumn(
    { t },
    {
      field: 'position_change',
      headerName: t('grid.participantLaps.posChange'),
      minWidth: 80,
      maxWidth: 130,
      cell: ({ position_change }) => positionChange(position_change, theme),
    },
  );
}

export function lapPaceColumn({ t, theme }: ColumnFactoryOptions): FieldColumn<LapFields, 'lap_pace'> {
  return lapColumn(
    { t },
    {
      field: 'lap_pace',
      headerName: t('grid.participantLaps.pace'),
      minWidth: 90,
      flex: 0.6,
      cell: ({ lap_pace }) => {
        const pace = trimmedText(lap_pace);
        return pace === '' ? <MissingValue theme={theme} /> : <strong>{pace}</strong>;
      },
    },
  );
}
