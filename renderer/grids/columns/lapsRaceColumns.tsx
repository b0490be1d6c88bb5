import type { Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatTimeTrialGap } from '../../domain/formats/gaps';
import { SpeedIcon } from './cellIcons';
import {
  CellChip,
  chipBackground,
  isExcludedParticipant,
  MissingValue,
  NO_VALUE,
  statusTextColor,
  trimmedText,
} from './cellParts';
import type { ColumnFactoryOptions, ComputedColumn, FieldColumn } from './columnModel';
import type { LapsRaceFields } from './columnRows';
import {
  bestLapOf,
  bestLapText,
  gapOf,
  intervalOf,
  isKnownGap,
  lapsProgressOf,
  lapsProgressText,
  type RaceGap,
} from './lapsRaceTexts';

type Column = ComputedColumn<LapsRaceFields>;

const CENTERED = { align: 'center', headerAlign: 'center' } as const;

/** Compares the first numbers, then the second numbers, and so on. Rows without numbers come last. */
function byNumbers(numbersOf: (row: LapsRaceFields) => number[] | null): Column['sortComparator'] {
  return (a, b) => {
    const [first, second] = [numbersOf(a), numbersOf(b)];
    if (!first || !second) return Number(!first) - Number(!second);
    return first.map((number, index) => number - second[index]!).find((difference) => difference !== 0) ?? 0;
  };
}

function smallNote(text: string, { palette }: Theme): ReactNode {
  return <span style={{ fontSize: '0.75rem', color: palette.text.secondary }}>{text}</span>;
}

export function lapsProgressColumn({ t, theme }: ColumnFactoryOptions): Column {
  return {
    ...CENTERED,
    field: 'laps_progress',
    headerName: t('Laps'),
    type: 'string',
    minWidth: 80,
    maxWidth: 100,
    hideable: false,
    groupable: false,
    valueGetter: (_, row) => lapsProgressText(row, t),
    sortComparator: byNumbers((row) => {
      const { completed, target, current } = lapsProgressOf(row);
      return (completed ?? target ?? current) === null ? null : [completed ?? 0, current ?? 0];
    }),
    renderCell: ({ row }) => {
      const { completed, target, current } = lapsProgressOf(row);
      return (
        <span className="tvk-stack">
          <span>
            <strong style={{ fontSize: '1.3rem' }}>{completed ?? '-'}</strong>
            {target !== null && smallNote(` / ${target}`, theme)}
          </span>
          {current !== null && (
            <span style={{ fontSize: '0.7rem', color: theme.palette.warning.main }}>
              {t('current lap: {{lap}}', { lap: current })}
            </span>
          )}
        </span>
      );
    },
  };
}

export function lastLapTimeColumn({ t, theme, timekeeping }: ColumnFactoryOptions): Column {
  return {
    ...CENTERED,
    field: 'last_lap_time',
    headerName: t('Lap time'),
    minWidth: 120,
    maxWidth: 160,
    valueGetter: () => '',
    renderCell: ({ row }) => {
      const millis =
        row.displayLapTimeMillis ??
        row.lastLapTimeMillis ??
        row.last_lap_time_millis ??
        row.latestLap?.lap_time_millis;
      if (!(Number(millis) > 0)) return <MissingValue theme={theme} />;
      const isFastest = row.isFastestDisplayLap ?? row.isFastestLap;
      const color = isFastest ? theme.palette.ttRaceColors.fastestLap : theme.palette.text.primary;
      return <strong style={{ color }}>{formatRaceTime(timekeeping, millis)}</strong>;
    },
  };
}

export function totalElapsedTimeColumn({
  t,
  theme,
  timekeeping,
}: ColumnFactoryOptions): FieldColumn<LapsRaceFields, 'total_elapsed_time_millis'> {
  return {
    ...CENTERED,
    field: 'total_elapsed_time_millis',
    headerName: t('Total time'),
    type: 'string',
    minWidth: 110,
    maxWidth: 180,
    hideable: false,
    groupable: false,
    renderCell: ({ row: { total_elapsed_time_millis: millis, participant_status: status } }) => {
      if (!(Number(millis) > 0)) return <MissingValue theme={theme} />;
      const color = status ? statusTextColor(status, theme) : theme.palette.ttRaceColors.totalTimeDefault;
      return (
        <CellChip color={chipBackground(theme, 20)} textColor={color}>
          {formatRaceTime(timekeeping, millis)}
        </CellChip>
      );
    },
  };
}

const countedBestLap = (row: LapsRaceFields) => (isExcludedParticipant(row) ? null : bestLapOf(row));

/** Cached, because every cell of the column needs the fastest lap time. */
const fastestOfRows = new WeakMap<readonly LapsRaceFields[], number>();

function fastestOf(rows: readonly LapsRaceFields[]): number {
  const fastest =
    fastestOfRows.get(rows) ??
    rows.reduce((least, row) => Math.min(least, countedBestLap(row)?.millis ?? Infinity), Infinity);
  fastestOfRows.set(rows, fastest);
  return fastest;
}

export function fastestLapColumn({
  t,
  theme,
  timekeeping,
}: ColumnFactoryOptions): FieldColumn<LapsRaceFields, 'fastest_lap_millis'> {
  const color = theme.palette.ttRaceColors.fastestLap;
  return {
    ...CENTERED,
    field: 'fastest_lap_millis',
    headerName: t('Best lap'),
    minWidth: 142,
    maxWidth: 180,
    renderHeader: () => (
      <strong className="tvk-line">
        <SpeedIcon />
        {t('Best lap')}
      </strong>
    ),
    valueGetter: (_, row) => bestLapText(countedBestLap(row), t, timekeeping),
    sortComparator: byNumbers((row) => {
      const best = countedBestLap(row);
      return best && [best.millis];
    }),
    renderCell: ({ row, allRows }) => {
      const best = countedBestLap(row);
      if (!best) return <MissingValue theme={theme} />;
      const time = formatRaceTime(timekeeping, best.millis);
      return (
        <span className="tvk-line" style={{ color }}>
          {best.millis === fastestOf(allRows()) ? (
            <CellChip color={chipBackground(theme, 15)} textColor={color}>
              <SpeedIcon size={14} />
              {time}
            </CellChip>
          ) : (
            time
          )}
          {best.lap !== null && smallNote(`(${best.lap})`, theme)}
        </span>
      );
    },
  };
}

export function ttAveragePaceColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<LapsRaceFields, 'tt_average_pace'> {
  return {
    ...CENTERED,
    field: 'tt_average_pace',
    headerName: t('Average pace'),
    minWidth: 130,
    maxWidth: 180,
    valueGetter: (_, row) => {
      const pace = trimmedText(row.tt_average_pace ?? row.pace);
      return pace === NO_VALUE ? '' : pace;
    },
    renderCell: ({ row }) => row.tt_average_pace || <MissingValue theme={theme} />,
  };
}

export function gapColumn(options: ColumnFactoryOptions): Column {
  const { t, theme } = options;
  const cells = gapCells(options, gapOf, theme.palette.text.primary);
  return { ...cells, field: 'gap', headerName: t('Gap'), minWidth: 60, maxWidth: 100 };
}

export function intervalColumn(options: ColumnFactoryOptions): Column {
  const { t, theme } = options;
  const cells = gapCells(options, intervalOf, theme.palette.info.main);
  return { ...cells, field: 'interval', headerName: t('Interval'), minWidth: 90, maxWidth: 120 };
}

function gapCells(
  { theme, timekeeping }: ColumnFactoryOptions,
  readGap: (row: LapsRaceFields) => RaceGap,
  color: string,
) {
  return {
    ...CENTERED,
    valueGetter: (_, row) => {
      const { millis, laps } = readGap(row);
      return isExcludedParticipant(row) ? '' : formatTimeTrialGap(millis, laps, timekeeping);
    },
    sortComparator: byNumbers((row) => {
      const gap = readGap(row);
      if (isExcludedParticipant(row) || !isKnownGap(gap)) return null;
      return [gap.laps ?? 0, gap.millis ?? 0];
    }),
    renderCell: ({ value }) =>
      value === NO_VALUE ? <MissingValue theme={theme} /> : <span style={{ color }}>{String(value)}</span>,
  } satisfies Partial<Column>;
}

/** Cells are empty until the participant has completed the sector in their current lap. */
export function sectorColumns(options: ColumnFactoryOptions): Column[] {
  const { t, theme, timekeeping, sectorDefinitions = [], bestSectorTimes = {} } = options;
  const { ttRaceColors, text } = theme.palette;
  return sectorDefinitions.map(({ field, label, shortLabel, tooltip }) => ({
    ...CENTERED,
    field,
    headerName: label || shortLabel || t('Sector {{sector}}', { sector: field }),
    minWidth: 90,
    maxWidth: 120,
    valueGetter: () => '',
    renderCell: ({ row }) => {
      const { timeMillis, lapNo } = row.sectorTimes?.[field] ?? {};
      if (!(Number(timeMillis) > 0) || (lapNo != null && lapNo !== row.latestLap?.lap_no)) return null;
      const color = timeMillis === bestSectorTimes[field] ? ttRaceColors.fastestLap : text.primary;
      return (
        <CellChip color={chipBackground(theme, 15)} textColor={color} tooltip={tooltip}>
          {formatRaceTime(timekeeping, timeMillis)}
        </CellChip>
      );
    },
  }));
}
