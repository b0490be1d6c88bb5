import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { toFiniteNumberOrNull } from '../../domain/rules/recordValues';
import { FlagIcon } from './cellIcons';
import { CellChip, chipBackground, MissingValue, rankChip, trimmedText, widthOfTime } from './cellParts';
import type { ColumnFactoryOptions, FieldColumn } from './columnModel';
import type { SegmentFields } from './columnRows';

export function segmentNameColumn({ t, theme }: ColumnFactoryOptions): FieldColumn<SegmentFields, 'name'> {
  return {
    field: 'name',
    headerName: t('Name'),
    minWidth: 96,
    flex: 1,
    renderCell: ({ row }) => {
      const index = row.display_order || row.order;
      const name =
        trimmedText(row.name) || (Number(index) > 0 ? t('Segment {{index}}', { index }) : t('Segment'));
      const tooltip = row.group_race_order_override_tooltip || t('Race order segment');
      return (
        <strong className="tvk-line">
          <span className="tvk-ellipsis">{name}</span>
          {row.race_order_segment === true && (
            <span className="tvk-help" data-tooltip={tooltip} style={{ color: theme.palette.custom.accent }}>
              <FlagIcon size={14} />
            </span>
          )}
        </strong>
      );
    },
  };
}

export function startTimestampColumn(
  options: ColumnFactoryOptions,
): FieldColumn<SegmentFields, 'start_timestamp'> {
  return clockColumn(options, 'start_timestamp', 'start_clock', options.t('Start time'));
}

export function endTimestampColumn(
  options: ColumnFactoryOptions,
): FieldColumn<SegmentFields, 'end_timestamp'> {
  return clockColumn(options, 'end_timestamp', 'end_clock', options.t('End time'));
}

function clockColumn<Field extends keyof SegmentFields>(
  { theme }: ColumnFactoryOptions,
  field: Field,
  clockField: keyof SegmentFields,
  headerName: string,
): FieldColumn<SegmentFields, Field> {
  return {
    field,
    headerName,
    minWidth: 82,
    flex: 0.75,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ row }) => {
      const clock = trimmedText(row[clockField]);
      return clock === '' ? (
        <MissingValue theme={theme} />
      ) : (
        <strong data-tooltip={trimmedText(row[field]) || undefined}>{clock}</strong>
      );
    },
  };
}

export function participantSegmentTimeColumn({
  t,
  theme,
  timekeeping,
}: ColumnFactoryOptions): FieldColumn<SegmentFields, 'segment_time_millis'> {
  return {
    field: 'segment_time_millis',
    headerName: t('Segment time'),
    // Limits the width of this column, because the name column needs the space more.
    minWidth: Math.min(105, 12 + widthOfTime(timekeeping)),
    flex: 0.6,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ value }) => {
      const millis = toFiniteNumberOrNull(value);
      if (millis === null || millis <= 0) return <MissingValue theme={theme} />;
      return <CellChip color={chipBackground(theme, 15)}>{formatRaceTime(timekeeping, millis)}</CellChip>;
    },
  };
}

export function segmentPaceColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<SegmentFields, 'segment_pace'> {
  return {
    field: 'segment_pace',
    headerName: t('Pace'),
    minWidth: 104,
    flex: 0.6,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ value }) => {
      const pace = trimmedText(value);
      return pace === '' ? <MissingValue theme={theme} /> : <strong>{pace}</strong>;
    },
  };
}

export function segmentRankColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<SegmentFields, 'segment_rank'> {
  return {
    field: 'segment_rank',
    headerName: t('Segment Rank'),
    minWidth: 95,
    flex: 0.6,
    align: 'center',
    headerAlign: 'center',
    renderCell: ({ value }) => rankChip(value, theme) ?? <MissingValue theme={theme} />,
  };
}
