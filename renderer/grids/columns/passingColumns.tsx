import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import { Fragment, type ReactNode } from 'react';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { formatSignedHms } from '../../domain/formats/formatSignedHms';
import { pageLocale } from '../../domain/formats/pageLocale';
import { wallClockMillis } from '../../domain/formats/wallClock';
import { nameWithAddress } from '../../domain/rules/deviceRecord';
import { CFG } from '../../domain/rules/domainConstants';
import { plainText } from '../rows/columnValue';
import { ClockIcon, FlagIcon, InfoIcon, RaceIcon } from './cellIcons';
import {
  CellChip,
  deviceNameOf,
  NO_VALUE,
  passingStatusColor,
  translatedCode,
  trimmedText,
  widthOfTime,
} from './cellParts';
import type { ColumnFactoryOptions, ComputedColumn, FieldColumn, GridColumn } from './columnModel';
import type { PassingFields } from './columnRows';
import { raceLabel } from './participantColumns';
import { passingStatusExplanation } from './passingStatusExplanation';

/** The default format of some languages has a four-digit year, which is too wide for narrow grids. */
const SHORT_MOMENT = {
  day: '2-digit',
  month: '2-digit',
  year: '2-digit',
  hour: '2-digit',
  minute: '2-digit',
  second: '2-digit',
} as const;
/**
 * Passing times have no time zone, so they are formatted as UTC, which shows them unchanged. The local time zone would
 * change times in the hour that daylight saving skips.
 */
const AS_WRITTEN = { timeZone: 'UTC' } as const;

const ROOM_FOR_EXPLANATION = 24;

const NO_NUMBER = '-';

export function passingTokenColumn({ t }: ColumnFactoryOptions): FieldColumn<PassingFields, 'passing_token'> {
  return { field: 'passing_token', headerName: t('passingToken'), hideable: false };
}

export function passingRaceTimeColumn({
  t,
  theme,
  timekeeping,
}: ColumnFactoryOptions): FieldColumn<PassingFields, 'race_time_millis'> {
  return {
    field: 'race_time_millis',
    headerName: t('Racetime'),
    type: 'string',
    flex: 1,
    minWidth: widthOfTime(timekeeping) + ROOM_FOR_EXPLANATION,
    maxWidth: 180,
    align: 'center',
    hideable: false,
    groupable: false,
    renderCell: ({ row }) => {
      const millis = raceTimeMillis(row.race_time_millis);
      const valid = millis !== null && millis >= 0;
      const explained = !valid || row.status !== 'VALID';
      return (
        <strong
          className="tvk-line"
          style={{ color: passingStatusColor(valid ? row.status : 'TIME_INVALID', theme) }}
        >
          {raceTimeText(row, timekeeping) || NO_VALUE}
          {explained && (
            <span className="tvk-help" data-tooltip={passingStatusExplanation(row.status, millis, t)}>
              <InfoIcon size={15} />
            </span>
          )}
        </strong>
      );
    },
  };
}

/** The value is a number, or a string that may contain decimals. */
function raceTimeMillis(value: unknown): number | null {
  if (typeof value === 'number') return Number.isFinite(value) ? value : null;
  const digits = trimmedText(value).split('.')[0]!;
  const millis = Number(digits);
  return digits === '' || !Number.isFinite(millis) ? null : millis;
}

export function formatPassingTimeCell(value: unknown, timekeeping: string | null | undefined): string {
  const millis = raceTimeMillis(value);
  if (millis === null) return trimmedText(value);
  const text = formatRaceTime(timekeeping, millis);
  return text.includes('--') ? formatSignedHms(millis) : text;
}

/** Some rows carry their race time only as text. */
function raceTimeText(row: PassingFields, timekeeping: string | null | undefined): string {
  const texts = [row.race_time_display, row.race_time, row.race_time_formatted].map(trimmedText);
  const text = formatPassingTimeCell(row.race_time_millis, timekeeping) || texts.find(Boolean) || '';
  return /^[+-]?\d+(\.\d+)?$/.test(text) ? `${text}''` : text;
}

export function timestampColumn({
  t,
  hidesDay,
}: ColumnFactoryOptions): FieldColumn<PassingFields, 'timestamp'> {
  const dateAndTime = new Intl.DateTimeFormat(pageLocale(), { ...SHORT_MOMENT, ...AS_WRITTEN });
  const timeOnly = new Intl.DateTimeFormat(pageLocale(), { timeStyle: 'medium', ...AS_WRITTEN });
  return {
    field: 'timestamp',
    headerName: t('Time of the day'),
    type: 'string',
    flex: 1,
    minWidth: 200,
    groupable: false,
    renderCell: ({ row }) => {
      const moment = wallClockMillis(row.timestamp);
      if (moment === null) return NO_NUMBER;
      if (hidesDay) return <span data-tooltip={dateAndTime.format(moment)}>{timeOnly.format(moment)}</span>;
      return (
        <span className="tvk-line" style={{ verticalAlign: 'middle' }}>
          <ClockIcon size={14} />
          <span className="tvk-two-lines">{dateAndTime.format(moment)}</span>
        </span>
      );
    },
  };
}

export function passingStatusColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<PassingFields, 'status'> {
  return {
    field: 'status',
    isStoredText: true,
    headerName: t('Status'),
    type: 'string',
    minWidth: 100,
    hideable: false,
    ...translatedCode(t, (row: PassingFields) => row.status),
    renderCell: ({ row }) => {
      if (!row.status) return null;
      const status = t(String(row.status));
      return (
        <CellChip color={passingStatusColor(row.status, theme)} className="tvk-passing-status">
          <span className="tvk-two-lines" title={status}>
            {status.split(/(?<=_)/).map((word) => (
              <Fragment key={word}>
                {word}
                <wbr />
              </Fragment>
            ))}
          </span>
        </CellChip>
      );
    },
  };
}

export function passingTypeColumn({ t }: ColumnFactoryOptions): FieldColumn<PassingFields, 'type'> {
  return {
    field: 'type',
    isStoredText: true,
    headerName: t('Type'),
    type: 'string',
    minWidth: 100,
    ...translatedCode(t, (row: PassingFields) => row.type),
  };
}

export function deviceNameColumn({
  t,
  readerAddresses = {},
}: ColumnFactoryOptions): FieldColumn<PassingFields, 'device_name'> {
  const fullName = (row: PassingFields) =>
    nameWithAddress(deviceNameOf(row), readerAddresses[row.device_token ?? '']);
  return {
    field: 'device_name',
    isStoredText: true,
    headerName: t('Device'),
    type: 'string',
    minWidth: Object.keys(readerAddresses).length > 0 ? 200 : 100,
    // Omits the reader's address, because the backend runs the filter and does not know the address.
    valueGetter: (_, row) => deviceNameOf(row),
    valueFormatter: (_, row) => fullName(row),
    renderCell: ({ row }) => fullName(row) || NO_VALUE,
  };
}

export function checkpointNameColumn(
  options: ColumnFactoryOptions,
): FieldColumn<PassingFields, 'checkpoint_name'> {
  const { t, showReferenceChipTrace = false, participantChip } = options;
  const ownChip = trimmedText(participantChip).toUpperCase();
  return {
    field: 'checkpoint_name',
    headerName: t('Checkpoint'),
    type: 'string',
    flex: 1,
    minWidth: 100,
    groupable: false,
    renderCell: ({ row }) => {
      const code = trimmedText(row.reference_chip_code);
      const isTraced =
        showReferenceChipTrace &&
        row.resolved_via_chip_bib_reference === true &&
        code !== '' &&
        code.toUpperCase() !== ownChip;
      if (!isTraced) return row.checkpoint_name;
      return (
        <span className="tvk-line tvk-traced" data-tooltip={`${row.checkpoint_name} · ${code}`}>
          <span className="tvk-ellipsis">{row.checkpoint_name}</span>
          <CellChip outlined>{code}</CellChip>
        </span>
      );
    },
  };
}

export function raceNameColumn({ t, theme }: ColumnFactoryOptions): FieldColumn<PassingFields, 'race_name'> {
  return {
    field: 'race_name',
    headerName: t('Race'),
    type: 'string',
    minWidth: 80,
    align: 'center',
    valueGetter: (name) => name ?? '',
    renderCell: ({ row }) =>
      raceLabel(row.race_name, row.race_timing_format !== 'TIME_TRIAL', theme, t('NO_RACE')),
  };
}

function lapNumberColumn<Field extends keyof PassingFields>(
  field: Field,
  headerName: string,
  renderCell: GridColumn<PassingFields>['renderCell'],
): FieldColumn<PassingFields, Field> {
  return { field, headerName, type: 'string', width: 80, align: 'center', groupable: false, renderCell };
}

export function lapIdColumn({ t }: ColumnFactoryOptions): FieldColumn<PassingFields, 'lap_id'> {
  return {
    ...lapNumberColumn('lap_id', t('grid.participantLaps.lap'), ({ row }) => lapId(row.lap_id, 17)),
    valueFormatter: lapText(t),
  };
}

/** For exports and searches. The cell shows a flag for the finish instead. */
const lapText = (t: TFunction) => (lap: unknown) =>
  Number(lap) === CFG.LAP_FINISH ? t('Finish') : plainText(lap);

export function passingLapNoColumn({
  t,
  theme,
  showClosesLap = true,
}: ColumnFactoryOptions): FieldColumn<PassingFields, 'lap_no'> {
  return lapNumberColumn('lap_no', t('Lap'), ({ row }) =>
    lapNo(row, showClosesLap ? t('Closes Lap') : null, theme),
  );
}

export function lapIdOrLapNoColumn({
  t,
  theme,
  showClosesLap = true,
}: ColumnFactoryOptions): ComputedColumn<PassingFields> {
  return {
    ...lapNumberColumn('lap_no', t('Lap'), ({ row }) => {
      if (row.lap_no != null) return lapNo(row, showClosesLap ? t('Closes Lap') : null, theme);
      const isSector = row.sector_seq != null && row.virtual_lap != null;
      return isSector ? NO_NUMBER : lapId(row.lap_id, 15);
    }),
    field: 'lap_id_or_lap_no',
    valueGetter: (_, row) => row.lap_no ?? row.lap_id,
    valueFormatter: lapText(t),
  };
}

export function sectorSeqColumn({ t }: ColumnFactoryOptions): FieldColumn<PassingFields, 'sector_seq'> {
  return lapNumberColumn('sector_seq', t('Sector'), ({ row }) =>
    Number(row.sector_seq) > 0 ? <strong>{row.sector_seq}</strong> : NO_NUMBER,
  );
}

export function virtualLapColumn({ t }: ColumnFactoryOptions): FieldColumn<PassingFields, 'virtual_lap'> {
  return lapNumberColumn('virtual_lap', t('Virtual Lap'), ({ row }) => {
    if (row.virtual_lap == null || Number(row.lap_no) > 0) return NO_NUMBER;
    return <strong style={{ fontSize: 18 }}>{row.virtual_lap}</strong>;
  });
}

function lapId(id: unknown, fontSize: number): ReactNode {
  if (id == null) return NO_NUMBER;
  return (
    <strong style={{ fontSize }}>
      {Number(id) === CFG.LAP_FINISH ? <FlagIcon size={18} /> : String(id)}
    </strong>
  );
}

function lapNo(row: PassingFields, closesLap: string | null, { palette }: Theme): ReactNode {
  if (row.lap_no == null) return NO_NUMBER;
  return (
    <strong className="tvk-line" style={{ fontSize: 18 }}>
      {row.lap_no}
      {closesLap !== null && row.closes_lap === true && (
        <span data-tooltip={closesLap} style={{ color: palette.success.main }}>
          <RaceIcon />
        </span>
      )}
    </strong>
  );
}
