import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { ReactNode } from 'react';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatGroupOverrideNote, getRaceOrderOverride } from '../../domain/results/competitionRanking';
import { getGroupRankEntries } from '../../domain/rules/participantGroupRules';
import { isRacingOrFinished } from '../../domain/rules/statuses';
import { DownIcon, FlagIcon, RaceIcon, RankIcon, UnchangedIcon, UpIcon } from './cellIcons';
import {
  CellChip,
  chipBackground,
  isExcludedParticipant,
  MissingValue,
  participantStatusColor,
  passingStatusColor,
  positionChangeDisplay,
  rankChip,
  statusTextColor,
  widthOfHeader,
  widthOfTime,
} from './cellParts';
import { CHECKPOINT_TYPE_ICONS } from './checkpointTypeIcons';
import { rankColor } from './colors';
import type { ColumnFactoryOptions, ComputedColumn, FieldColumn } from './columnModel';
import type { ResultFields } from './columnRows';
import { formatGroupRanks } from './groupTexts';

const StartIcon = CHECKPOINT_TYPE_ICONS.START!;
const FinishIcon = CHECKPOINT_TYPE_ICONS.FINISH!;

export function raceTimeColumn({
  t,
  theme,
  timekeeping,
}: ColumnFactoryOptions): FieldColumn<ResultFields, 'race_time_millis'> {
  return {
    field: 'race_time_millis',
    headerName: t('Racetime'),
    type: 'string',
    flex: 1,
    minWidth: widthOfTime(timekeeping),
    maxWidth: 120,
    align: 'center',
    headerAlign: 'center',
    hideable: false,
    groupable: false,
    renderCell: ({ row }) => timeInStatusColor(row, row.race_time_millis, theme, timekeeping),
  };
}

export function segmentTimeColumn({
  t,
  theme,
  timekeeping,
}: ColumnFactoryOptions): FieldColumn<ResultFields, 'segment_time_millis'> {
  return {
    field: 'segment_time_millis',
    headerName: t('Segment time'),
    type: 'string',
    flex: 1,
    minWidth: 95,
    maxWidth: 180,
    align: 'center',
    hideable: false,
    groupable: false,
    renderCell: ({ row }) => timeInStatusColor(row, row.segment_time_millis, theme, timekeeping),
  };
}

function timeInStatusColor(
  row: ResultFields,
  millis: unknown,
  theme: Theme,
  timekeeping: string | null | undefined,
): ReactNode {
  const color =
    Number(millis) < 0
      ? passingStatusColor('TIME_INVALID', theme)
      : statusTextColor(row.participant_status, theme);
  return <strong style={{ color }}>{formatRaceTime(timekeeping, millis ?? 0)}</strong>;
}

interface RankColumn {
  field: string;
  header: string;
  headerName?: string;
  exportName?: string;
  rankOf: (row: ResultFields) => unknown;
}

function rankColumn(
  { theme }: ColumnFactoryOptions,
  { field, header, headerName, exportName, rankOf }: RankColumn,
): ComputedColumn<ResultFields> {
  return {
    field,
    headerName,
    exportName,
    type: 'string',
    width: Math.max(80, widthOfHeader(header)),
    align: 'right',
    groupable: false,
    renderHeader: () => headerWithIcon(<RankIcon />, header),
    valueGetter: (_, row) => rankNumber(rankOf(row)),
    renderCell: ({ value }) => rankChip(value, theme),
  };
}

function rankNumber(rank: unknown): number | null {
  return rank == null ? null : Number(rank);
}

function headerWithIcon(icon: ReactNode, text: string): ReactNode {
  return (
    <span className="tvk-line">
      {icon}
      <span className="tvk-ellipsis">{text}</span>
    </span>
  );
}

export function raceSegmentRankColumn(options: ColumnFactoryOptions): ComputedColumn<ResultFields> {
  return rankColumn(options, { field: 'rank', header: options.t('Segment_Rank'), rankOf: (row) => row.rank });
}

export function globalRankColumn(options: ColumnFactoryOptions): ComputedColumn<ResultFields> {
  const header = options.t('Global');
  return rankColumn(options, {
    field: 'global_rank',
    header,
    headerName: header,
    rankOf: (row) => row.rankings?.global_rank,
  });
}

export function ageGroupRankColumn(options: ColumnFactoryOptions): ComputedColumn<ResultFields> {
  return rankColumn(options, {
    field: 'age_group_rank',
    header: options.t('Age group'),
    exportName: options.t('Age group rank'),
    rankOf: (row) => row.rankings?.age_group_rank,
  });
}

export function genderRankColumn(options: ColumnFactoryOptions): ComputedColumn<ResultFields> {
  return rankColumn(options, {
    field: 'gender_rank',
    header: options.t('Gender'),
    exportName: options.t('Gender rank'),
    rankOf: (row) => row.rankings?.gender_rank,
  });
}

export function groupRankColumn(options: ColumnFactoryOptions): ComputedColumn<ResultFields> {
  const { t, theme } = options;
  return {
    ...rankColumn(options, {
      field: 'group_rank',
      header: t('Group'),
      exportName: t('Group rank'),
      rankOf: (row) => row.rankings?.group_rank ?? getGroupRankEntries(row)[0]?.rank,
    }),
    width: 220,
    valueFormatter: (_, row) => formatGroupRanks(row),
    renderCell: ({ row, value }) => {
      const groupRanks = row.rankings?.group_ranks;
      if (!Array.isArray(groupRanks)) {
        const chip = rankChip(value, theme);
        return (
          chip && (
            <span className="tvk-line">
              {chip}
              <OverrideFlag row={row} t={t} theme={theme} />
            </span>
          )
        );
      }
      return (
        <span className="tvk-scroll-line">
          {groupRanks.map(({ group_id, rank }) => (
            <CellChip key={group_id} className="tvk-group-chip">{`${group_id} #${rank}`}</CellChip>
          ))}
        </span>
      );
    },
  };
}

interface OverrideFlagProps {
  row: ResultFields;
  t: TFunction;
  theme: Theme;
}

/** Marks participants whose group is ranked by a different segment than the race. */
function OverrideFlag({ row, t, theme }: OverrideFlagProps) {
  const tooltip = formatGroupOverrideNote(row, t);
  if (tooltip === '') return null;
  return (
    <span data-tooltip={tooltip} style={{ color: theme.palette.custom.accent }}>
      <FlagIcon />
    </span>
  );
}

export function groupOrderTimeColumn({
  t,
  theme,
  timekeeping,
}: ColumnFactoryOptions): ComputedColumn<ResultFields> {
  return {
    field: 'group_order_time_millis',
    headerName: t('Group ranking time'),
    type: 'string',
    minWidth: 130,
    maxWidth: 170,
    align: 'center',
    groupable: false,
    valueGetter: (_, row) => {
      const { applied, groupRaceTimeMillis } = getRaceOrderOverride(row);
      return applied ? groupRaceTimeMillis : null;
    },
    renderCell: ({ row, value }) =>
      value != null && (
        <strong className="tvk-line" style={{ color: statusTextColor(row.participant_status, theme) }}>
          <OverrideFlag row={row} t={t} theme={theme} />
          {formatRaceTime(timekeeping, value)}
        </strong>
      ),
  };
}

export function groupRaceOrderSegmentNameColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<ResultFields, 'group_race_order_segment_name'> {
  return {
    field: 'group_race_order_segment_name',
    headerName: t('Group ranking segment'),
    type: 'string',
    minWidth: 170,
    maxWidth: 240,
    groupable: false,
    valueGetter: (_, row) => {
      const { applied, segmentName } = getRaceOrderOverride(row);
      return applied ? segmentName : '';
    },
    renderCell: ({ row, value }) =>
      value ? (
        <CellChip outlined color={theme.palette.custom.accent} tooltip={formatGroupOverrideNote(row, t)}>
          <FlagIcon size={14} />
          <span className="tvk-ellipsis">{String(value)}</span>
        </CellChip>
      ) : null,
  };
}

export function officialTimeColumn(
  options: ColumnFactoryOptions,
): FieldColumn<ResultFields, 'official_time_millis'> {
  const { t, theme, timekeeping, officialTimeLabel } = options;
  const header = officialTimeLabel || t('Official time');
  return {
    field: 'official_time_millis',
    headerName: header,
    minWidth: 140,
    maxWidth: 200,
    align: 'center',
    headerAlign: 'center',
    renderHeader: () => headerWithIcon(<FinishIcon sx={{ fontSize: 14, color: 'custom.accent' }} />, header),
    renderCell: ({ row }) =>
      Number(row.official_time_millis) > 0 ? (
        <CellChip
          color={chipBackground(theme, 16)}
          textColor={
            row.participant_status
              ? statusTextColor(row.participant_status, theme)
              : theme.palette.ttRaceColors.totalTimeDefault
          }
        >
          {formatRaceTime(timekeeping, row.official_time_millis)}
        </CellChip>
      ) : (
        <MissingValue theme={theme} />
      ),
  };
}

/** The cells show the time, followed by the rank in brackets. */
export function checkpointColumns(options: ColumnFactoryOptions): ComputedColumn<ResultFields>[] {
  const { t, theme, timekeeping, checkpointDefinitions = [] } = options;
  return checkpointDefinitions.map(({ field, label, isStart, isFinish }) => {
    const header = label || t('Checkpoint');
    return {
      field,
      headerName: header,
      minWidth: 130,
      maxWidth: 180,
      align: 'center',
      headerAlign: 'center',
      valueGetter: (_, row) => row.checkpointStats?.[field]?.timeMillis,
      renderHeader: () => {
        const icon = isStart ? <StartIcon sx={{ fontSize: 16 }} /> : isFinish ? <RaceIcon /> : null;
        return headerWithIcon(icon, header);
      },
      renderCell: ({ row }) => {
        const { timeMillis, rank, timestamp } = row.checkpointStats?.[field] ?? {};
        const hasTime = Number(timeMillis) > 0;
        const hasRank = Number(rank) > 0;
        const { primary, disabled } = theme.palette.text;
        return (
          <span
            className="tvk-line"
            data-tooltip={timestamp ? `${t('Timestamp')}: ${timestamp}` : undefined}
            style={{ color: hasTime || hasRank ? primary : disabled }}
          >
            {hasTime ? formatRaceTime(timekeeping, timeMillis) : '—'}
            {hasRank && (
              <strong
                style={{
                  fontSize: '0.75rem',
                  color: Number(rank) > 5 ? theme.palette.text.secondary : rankColor(rank, theme),
                }}
              >
                ({rank})
              </strong>
            )}
          </span>
        );
      },
    };
  });
}

export function positionColumn({ t, theme }: ColumnFactoryOptions): FieldColumn<ResultFields, 'position'> {
  const { rankColors, text } = theme.palette;
  const podiumColors = [rankColors.first, rankColors.second, rankColors.third];
  return {
    field: 'position',
    headerName: t('#'),
    minWidth: 50,
    maxWidth: 75,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ row }) => {
      const { participant_status: status, position } = row;
      if (status && !isRacingOrFinished(status)) {
        return <CellChip color={participantStatusColor(status, theme)}>{t(String(status))}</CellChip>;
      }
      if (!(Number(position) > 0)) return <MissingValue theme={theme} />;
      const color = podiumColors[Number(position) - 1] ?? text.primary;
      return <strong style={{ color, fontSize: '1.3rem' }}>{Number(position)}</strong>;
    },
  };
}

export function positionChangeColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<ResultFields, 'position_change'> {
  return {
    field: 'position_change',
    headerName: t('Pos. Δ'),
    minWidth: 50,
    maxWidth: 90,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ row, value }) => (isExcludedParticipant(row) ? null : positionChange(value, theme)),
  };
}

export function positionChange(value: unknown, { palette }: Theme): ReactNode {
  const { delta, display, available } = positionChangeDisplay(value);
  if (!available) return <span style={{ color: palette.text.disabled }}>{display}</span>;
  const [Icon, color] =
    delta > 0
      ? [UpIcon, palette.success.main]
      : delta < 0
        ? [DownIcon, palette.error.main]
        : [UnchangedIcon, palette.text.secondary];
  return (
    <strong className="tvk-line" style={{ color }}>
      <Icon size={20} />
      {display}
    </strong>
  );
}

export function podiumRankColumn({ theme }: ColumnFactoryOptions): FieldColumn<ResultFields, 'rank'> {
  const { first, second, third } = theme.palette.rankColors;
  return {
    field: 'rank',
    headerName: '#',
    width: 50,
    align: 'right',
    sortable: false,
    filterable: false,
    hideable: false,
    groupable: false,
    renderCell: ({ value }) => {
      const color = [first, second, third][Number(value) - 1];
      return (
        <strong className="tvk-line">
          {color && <RankIcon style={{ color }} />}
          {value as number}
        </strong>
      );
    },
  };
}

export function paceColumn({ t }: ColumnFactoryOptions): FieldColumn<ResultFields, 'pace'> {
  return { field: 'pace', headerName: t('Pace'), type: 'string', minWidth: 80, groupable: false };
}

export function lapsRacePaceColumn(options: ColumnFactoryOptions): FieldColumn<ResultFields, 'pace'> {
  return { ...paceColumn(options), headerName: options.t('Lap Pace') };
}
