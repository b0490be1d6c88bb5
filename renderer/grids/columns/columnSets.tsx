import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import type { Segment } from '../../domain/generated/records';
import type { PodiumRow } from '../../domain/results/podiumPlaces';
import { FlagIcon } from './cellIcons';
import {
  headerTextClass,
  passingStatusColor,
  statusTextColor,
  trimmedText,
  widthOfHeader,
} from './cellParts';
import type { ColumnFactoryOptions, GridColumn } from './columnModel';
import type { ParticipantFields, SegmentTimesFields } from './columnRows';
import * as laps from './lapsRaceColumns';
import * as participant from './participantColumns';
import { paceColumn, podiumRankColumn, raceTimeColumn } from './resultColumns';

export function identityColumns(options: ColumnFactoryOptions) {
  return [
    participant.bibColumn(options),
    participant.chipColumn(options),
    participant.fullNameColumn(options),
    participant.genderColumn(options),
    participant.ageGroupColumn(options),
    participant.groupIdColumn(options),
  ];
}

export function inSegmentOrder(segments: readonly Segment[]): Segment[] {
  return segments.toSorted((a, b) => (a.order ?? 0) - (b.order ?? 0));
}

export function segmentEntry(row: SegmentTimesFields, name: string | null | undefined) {
  return row.segments?.find((entry) => entry.name === name);
}

export function segmentTimesGridColumns(
  options: ColumnFactoryOptions,
  raceSegments: readonly Segment[],
): GridColumn<ParticipantFields & SegmentTimesFields>[] {
  return [
    ...identityColumns(options),
    ...inSegmentOrder(raceSegments).map((segment) => segmentColumn(options, segment)),
  ];
}

function segmentColumn(
  { theme, timekeeping }: ColumnFactoryOptions,
  { name, race_order_segment }: Segment,
): GridColumn<SegmentTimesFields> {
  return {
    field: `segment_${name}`,
    headerName: name ?? '',
    type: 'string',
    width: Math.min(180, widthOfHeader(name ?? '')),
    minWidth: 95,
    maxWidth: 180,
    align: 'center',
    headerAlign: 'center',
    hideable: false,
    groupable: false,
    renderHeader: () => (
      <span className="tvk-line">
        {race_order_segment && <FlagIcon size={14} style={{ color: theme.palette.custom.accent }} />}
        <span className={headerTextClass(name ?? '')}>{name}</span>
      </span>
    ),
    valueGetter: (_, row) => segmentEntry(row, name)?.segment_time_millis || '',
    renderCell: ({ row }) => {
      const millis = segmentEntry(row, name)?.segment_time_millis ?? null;
      const color =
        millis !== null && millis >= 0
          ? statusTextColor(row.participant_status, theme)
          : passingStatusColor('TIME_INVALID', theme);
      return <strong style={{ color }}>{millis === null ? '-' : formatRaceTime(timekeeping, millis)}</strong>;
    },
  };
}

const PODIUM_DETAILS = [
  ['age_group', participant.ageGroupColumn],
  ['group_id', participant.groupIdColumn],
  ['team', participant.teamColumn],
  ['club', participant.clubColumn],
  ['city', participant.cityColumn],
  ['country', participant.countryColumn],
] as const;

export function podiumDetailsOf(rows: readonly ParticipantFields[]): string[] {
  return PODIUM_DETAILS.map(([field]) => field).filter((field) =>
    rows.some((row) => trimmedText(row[field])),
  );
}

/** Podiums cannot be sorted, filtered or grouped. */
export function podiumGridColumns(
  options: ColumnFactoryOptions,
  { isTimeTrial, details }: { isTimeTrial: boolean; details: readonly string[] },
): GridColumn<PodiumRow>[] {
  const time = { ...raceTimeColumn(options), minWidth: 110, maxWidth: 160 };
  const gapText: GridColumn<PodiumRow> = {
    field: 'gap_display',
    headerName: options.t('Gap'),
    width: 100,
    renderCell: ({ row }) => <strong>{row.gap_display}</strong>,
  };
  const figures: GridColumn<PodiumRow>[] = isTimeTrial
    ? [
        laps.lapsProgressColumn(options),
        time,
        laps.gapColumn(options),
        laps.intervalColumn(options),
        laps.ttAveragePaceColumn(options),
        laps.fastestLapColumn(options),
      ]
    : [time, gapText, { ...paceColumn(options), minWidth: 90 }];
  const columns: GridColumn<PodiumRow>[] = [
    podiumRankColumn(options),
    { ...participant.fullNameColumn({ ...options, showParticipantStatus: false }), minWidth: 180 },
    { ...participant.bibColumn(options), width: 90 },
    ...figures,
    ...PODIUM_DETAILS.filter(([field]) => details.includes(field)).map(([, column]) => column(options)),
  ];
  return columns.map((column) => ({
    hideable: false,
    ...column,
    sortable: false,
    filterable: false,
    groupable: false,
  }));
}
