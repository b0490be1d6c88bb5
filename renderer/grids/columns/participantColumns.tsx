import type { Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { formatDateValue } from '../../domain/formats/dates';
import { parseJsonText } from '../../domain/formats/parseJsonText';
import type { CustomFieldValue } from '../../domain/generated/records';
import { toSnakeKey } from '../../domain/rules/toSnakeKey';
import { ALL_PARTICIPANT_STATUSES } from '../../domain/rules/domainConstants';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { FemaleIcon, FlagIcon, LapsRaceIcon, MaleIcon, RaceIcon, TrophyIcon } from './cellIcons';
import {
  CellChip,
  participantStatusColor,
  penaltyOrRewardChip,
  statusReasonIcon,
  translatedCode,
  trimmedText,
} from './cellParts';
import { getParticipantGenderColor } from './colors';
import type { ColumnFactoryOptions, ColumnSettings, ComputedColumn, FieldColumn } from './columnModel';
import type { ParticipantFields } from './columnRows';
import { COUNTRY_FLAG_IMAGES } from './countryFlags';
import { formatParticipantGroups } from './groupTexts';

export function participantTokenColumn({
  t,
}: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'participant_token'> {
  return { field: 'participant_token', headerName: t('participantToken'), hideable: false };
}

export function raceTokenColumn({ t }: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'race_token'> {
  return { field: 'race_token', headerName: t('raceToken'), hideable: false };
}

export function bibColumn({
  t,
  theme,
  genderMapping,
}: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'bib'> {
  return {
    field: 'bib',
    headerName: t('BIB'),
    type: 'string',
    width: 80,
    align: 'right',
    hideable: false,
    groupable: false,
    valueGetter: (bib) => numeralOrText(bib),
    // The bib is sorted as a number, but shown with its leading zeros, as in "007".
    valueFormatter: (_, row) => String(row.bib ?? ''),
    renderCell: ({ row }) => {
      if (row.bib == null || row.bib === '') return null;
      const color = getParticipantGenderColor(genderMapping, row, theme, theme.palette.genderColors.male);
      return (
        <CellChip
          className="tvk-bib"
          color={`color-mix(in srgb, ${color} 70%, transparent)`}
          textColor={theme.palette.common.black}
        >
          {row.bib}
        </CellChip>
      );
    },
  };
}

function numeralOrText(value: unknown): unknown {
  const text = String(value ?? '').trim();
  if (text === '') return null;
  return /^\d+$/.test(text) ? Number(text) : text;
}

export function chipColumn({ t }: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'chip'> {
  return { field: 'chip', headerName: t('Chip'), type: 'string', width: 90, groupable: false };
}

export function fullNameColumn(options: ColumnFactoryOptions): ComputedColumn<ParticipantFields> {
  const { t, theme, genderMapping, showParticipantStatus = true } = options;
  return {
    field: 'full_name',
    headerName: t('Name'),
    type: 'string',
    isTypedText: true,
    flex: 1,
    minWidth: 200,
    hideable: false,
    groupable: false,
    valueGetter: (_, row) => fullName(row),
    renderCell: ({ row }) => (
      <NameLine row={row} color={getParticipantGenderColor(genderMapping, row, theme)}>
        {statusReasonIcon(row, theme)}
        {penaltyOrRewardChip(row, theme, t)}
        {showParticipantStatus && statusMarker(row, options)}
      </NameLine>
    ),
  };
}

export function lapsRaceFullNameColumn({
  t,
  theme,
}: ColumnFactoryOptions): ComputedColumn<ParticipantFields> {
  return {
    field: 'full_name',
    headerName: t('Name'),
    type: 'string',
    isTypedText: true,
    flex: 1,
    minWidth: 220,
    hideable: false,
    groupable: false,
    valueGetter: (_, row) => fullName(row),
    renderCell: ({ row }) => {
      const finished = trimmedText(row.participant_status).toUpperCase() === 'FINISH';
      return (
        <NameLine row={row} color={theme.palette.text.primary}>
          {statusReasonIcon(row, theme)}
          {penaltyOrRewardChip(row, theme, t)}
          {finished && <FlagIcon />}
          {finished && isWinner(row) && <TrophyIcon style={{ color: theme.palette.rankColors.first }} />}
        </NameLine>
      );
    },
  };
}

function fullName(row: ParticipantFields): string {
  return `${row.name ?? ''} ${row.lastname ?? ''}`.trim();
}

interface NameLineProps {
  row: ParticipantFields;
  color: string;
  children: ReactNode;
}

/** An asterisk after the name marks an individual start time. */
function NameLine({ row, color, children }: NameLineProps) {
  return (
    <span className="tvk-name" style={{ color }}>
      <span className="tvk-ellipsis">
        {fullName(row)}
        {row.individual_start_time ? ' *' : ''}
      </span>
      {children}
    </span>
  );
}

/** A flag for finishers, and a coloured dot for other statuses. The dot expands when it is hovered or focused. */
function statusMarker(row: ParticipantFields, { t, theme }: ColumnFactoryOptions): ReactNode {
  const status: unknown = row.participant_status ?? row.status;
  const code = trimmedText(status).toUpperCase();
  if (!ALL_PARTICIPANT_STATUSES.some((known) => known === code)) return null;
  const { participantStatusColors } = theme.palette;
  if (code === 'FINISH') return <FlagIcon style={{ color: participantStatusColors.default }} />;

  const color = participantStatusColors[String(status)] ?? participantStatusColors[code] ?? '#757575';
  return (
    <span
      className="tvk-status-dot"
      tabIndex={0}
      style={{ backgroundColor: color, color: theme.palette.getContrastText(color) }}
    >
      <span>{t(String(status))}</span>
    </span>
  );
}

function isWinner(row: ParticipantFields): boolean {
  const records = [row, row.race, row.race_info, row.raceDetails];
  const winner = records.map((record) => record?.checkered_by).find((token) => token != null && token !== '');
  return winner !== undefined && String(winner) === String(row.participant_token ?? row.participantToken);
}

export function penaltyOrRewardTimeColumn({
  t,
}: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'penalty_or_reward_time_seconds'> {
  return {
    field: 'penalty_or_reward_time_seconds',
    headerName: t('participants.adjustment.column'),
    type: 'number',
    width: 150,
    hideable: false,
    groupable: false,
    valueFormatter: (value) => {
      const adjustment = Number(value);
      if (!Number.isFinite(adjustment) || adjustment === 0) return '';
      const seconds = Math.trunc(Math.abs(adjustment));
      const key = adjustment > 0 ? 'penaltyValue' : 'bonusValue';
      return t(`participants.adjustment.${key}`, { seconds });
    },
  };
}

export function penaltyOrRewardReasonColumn({
  t,
}: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'penalty_or_reward_reason'> {
  return {
    field: 'penalty_or_reward_reason',
    headerName: t('Reason'),
    type: 'string',
    flex: 0.75,
    minWidth: 180,
    hideable: false,
    groupable: false,
  };
}

export function genderColumn({
  t,
  theme,
  genderMapping,
}: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'gender'> {
  return {
    field: 'gender',
    isStoredText: true,
    headerName: t('Gender'),
    type: 'string',
    width: 80,
    align: 'center',
    renderCell: ({ row }) => {
      const { isFemale, isMale } = mapGenderValue(genderMapping, row.gender);
      const color = getParticipantGenderColor(genderMapping, row, theme, theme.palette.genderColors.male);
      return (
        <span style={{ color }} title={row.gender ?? undefined}>
          {isFemale ? <FemaleIcon size={18} /> : isMale ? <MaleIcon size={18} /> : row.gender}
        </span>
      );
    },
  };
}

export function ageGroupColumn({ t }: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'age_group'> {
  return {
    field: 'age_group',
    isStoredText: true,
    headerName: t('Age_group'),
    type: 'string',
    flex: 1,
    minWidth: 80,
    maxWidth: 140,
  };
}

export function dobColumn({ t }: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'dob'> {
  return {
    field: 'dob',
    headerName: t('DOB'),
    type: 'string',
    minWidth: 80,
    groupable: false,
    renderCell: ({ row }) => (row.dob ? formatDateValue(row.dob, 'DD.MM.YYYY') : null),
  };
}

export function yobColumn({ t }: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'yob'> {
  return {
    field: 'yob',
    headerName: t('YOB'),
    type: 'number',
    minWidth: 80,
    valueGetter: (yob) => (yob ? Number(yob) : null),
  };
}

export function groupIdColumn({ t }: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'group_id'> {
  const primaryLabel = t('Primary timing group');
  return {
    field: 'group_id',
    isStoredText: true,
    headerName: t('Group'),
    type: 'string',
    flex: 0.3,
    minWidth: 70,
    maxWidth: 160,
    valueFormatter: (_, row) => formatParticipantGroups(row, primaryLabel),
    renderCell: ({ row }) => {
      const { group_ids: groupIds } = row;
      const primary = row.primary_group_id ?? row.group_id;
      const hasChips = Array.isArray(groupIds) && groupIds.length > 0;
      return (
        <span data-tooltip={formatParticipantGroups(row, primaryLabel) || undefined}>
          {hasChips
            ? groupIds.map((id) => (
                <CellChip key={id} className="tvk-group-chip">
                  {id === primary ? `★ ${id}` : id}
                </CellChip>
              ))
            : row.group_id}
        </span>
      );
    },
  };
}

export function countryColumn({ t }: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'country'> {
  return {
    field: 'country',
    isStoredText: true,
    headerName: t('Country'),
    type: 'string',
    minWidth: 60,
    align: 'center',
    isTypedText: true,
    // The flag images have lower-case names. Using lower case also groups "ES" and "es" together.
    valueGetter: (country) => (country ? String(country).toLowerCase() : null),
    valueFormatter: (_, row) => row.country ?? '',
    renderCell: ({ row, value }) => {
      const flag = COUNTRY_FLAG_IMAGES[String(value)];
      return flag ? <img className="tvk-flag" src={flag} alt={String(value)} width={22} /> : row.country;
    },
  };
}

/** Names of clubs and teams can be long, so these columns grow if the grid has space left. */
const nameOfGroup = { flex: 0.5, minWidth: 80, maxWidth: 260 };

function plainColumn<Field extends keyof ParticipantFields>(
  field: Field,
  headerName: string,
  more: Pick<ColumnSettings<ParticipantFields>, 'groupable' | 'flex' | 'minWidth' | 'maxWidth'> = {},
): FieldColumn<ParticipantFields, Field> {
  return { field, headerName, type: 'string', isStoredText: true, isTypedText: true, minWidth: 80, ...more };
}

export const cityColumn = ({ t }: ColumnFactoryOptions) => plainColumn('city', t('City'));
export const clubColumn = ({ t }: ColumnFactoryOptions) => plainColumn('club', t('Club'), nameOfGroup);
export const teamColumn = ({ t }: ColumnFactoryOptions) => plainColumn('team', t('Team'), nameOfGroup);
export const emailColumn = ({ t }: ColumnFactoryOptions) =>
  plainColumn('email', t('Email'), { groupable: false });
export const telephoneColumn = ({ t }: ColumnFactoryOptions) =>
  plainColumn('telephone', t('Telephone'), { groupable: false });

export function raceDisplayNameColumn({
  t,
  theme,
  races = [],
}: ColumnFactoryOptions): ComputedColumn<ParticipantFields> {
  const raceByToken = new Map(races.map((race) => [race.race_token, race]));
  return {
    field: 'race_display_name',
    headerName: t('Race'),
    type: 'string',
    minWidth: 80,
    align: 'center',
    valueGetter: (_, row) => raceByToken.get(row.race_token)?.name ?? '',
    renderCell: ({ row }) => {
      const race = raceByToken.get(row.race_token);
      return raceLabel(race?.name, race?.timing_format === 'CLASSICAL', theme, t('NO_RACE'));
    },
  };
}

/** If the participant has no race, shows only an icon in the warning colour. */
export function raceLabel(
  name: string | null | undefined,
  isClassical: boolean,
  { palette }: Theme,
  noRace: string,
): ReactNode {
  const Icon = isClassical ? RaceIcon : LapsRaceIcon;
  if (!name) {
    return (
      <span data-tooltip={noRace} style={{ color: palette.passingStatusColors.NO_RACE }}>
        <Icon />
      </span>
    );
  }
  return (
    <span className="tvk-line" data-tooltip={name}>
      <Icon />
      <span className="tvk-ellipsis">{name}</span>
    </span>
  );
}

export function participantStatusColumn({
  t,
  theme,
}: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'participant_status'> {
  return {
    field: 'participant_status',
    isStoredText: true,
    headerName: t('Race Status'),
    type: 'string',
    minWidth: 120,
    valueGetter: (_, row) => row.participant_status ?? row.status,
    ...translatedCode(t, (row: ParticipantFields) => row.participant_status ?? row.status),
    renderCell: ({ value }) =>
      value ? <CellChip color={participantStatusColor(value, theme)}>{t(String(value))}</CellChip> : null,
  };
}

export function individualStartTimeColumn({
  t,
}: ColumnFactoryOptions): FieldColumn<ParticipantFields, 'individual_start_time'> {
  return {
    field: 'individual_start_time',
    headerName: t('Start time'),
    type: 'string',
    flex: 1,
    minWidth: 95,
    maxWidth: 180,
    align: 'center',
    groupable: false,
  };
}

export function customFieldColumns({
  customFields,
}: ColumnFactoryOptions): ComputedColumn<ParticipantFields>[] {
  if (!Array.isArray(customFields)) return [];
  const names = customFields.filter((name): name is string => trimmedText(name) !== '');
  return names.map((name) => {
    const field = toSnakeKey(name);
    return {
      field,
      headerName: name,
      type: 'string',
      isStoredText: true,
      isCustomField: true,
      isTypedText: true,
      flex: 0.3,
      minWidth: 80,
      valueGetter: (_, row) => customFieldValue(row.custom_fields, field),
    };
  });
}

function customFieldValue(customFields: unknown, field: string): unknown {
  const list = parseJsonText(customFields);
  if (!Array.isArray(list)) return '';
  const entry = (list as (CustomFieldValue | null)[]).find((candidate) => candidate?.field_name === field);
  const value: unknown = entry?.value;
  const isShown =
    typeof value === 'string' || typeof value === 'boolean' || (typeof value === 'number' && isFinite(value));
  return isShown ? value : '';
}
