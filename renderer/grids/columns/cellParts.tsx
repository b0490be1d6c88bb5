import type { Theme } from '@mui/material/styles';
import type { TFunction } from 'i18next';
import type { CSSProperties, ReactNode } from 'react';
import { HOUR } from '../../domain/formats/calendar';
import { formatRaceTime } from '../../domain/formats/formatRaceTime';
import { isOutOfRaceStatus } from '../../domain/results/resultRows';
import { ReasonIcon } from './cellIcons';
import { rankColor, textColorOn } from './colors';
import type { ParticipantFields, PassingFields, SectorFields } from './columnRows';

export const NO_VALUE = '—';

/** Headers of several words may wrap to two lines. A single long word ends with an ellipsis. */
export function headerTextClass(headerName: string): string {
  return headerName.includes(' ') ? 'tvk-two-lines' : 'tvk-ellipsis';
}

/** The column width that fits the whole header, in capital letters and with an icon. */
export const widthOfHeader = (header: string) => 44 + header.length * 8;

/** The column width that fits the longest race time at the event's precision. */
export const widthOfTime = (timekeeping: string | null | undefined) =>
  20 + formatRaceTime(timekeeping, 10 * HOUR).length * 7.5;

interface CellChipProps {
  color?: string;
  textColor?: string;
  outlined?: boolean;
  tooltip?: string;
  className?: string;
  style?: CSSProperties;
  children: ReactNode;
}

/** A single plain element, because hundreds of labels are rendered while the user scrolls. */
export function CellChip({ color, textColor, outlined, tooltip, className, style, children }: CellChipProps) {
  const colors = outlined
    ? { borderColor: color, color }
    : { backgroundColor: color, color: textColor ?? textColorOn(color) };
  return (
    <span
      className={`tvk-chip ${outlined ? 'tvk-chip-outlined' : ''} ${className ?? ''}`}
      data-tooltip={tooltip}
      style={{ ...colors, ...style }}
    >
      {children}
    </span>
  );
}

export function MissingValue({ theme }: { theme: Theme }) {
  return <span style={{ color: theme.palette.text.disabled }}>{NO_VALUE}</span>;
}

export function chipBackground({ palette }: Theme, percent: number): string {
  return `color-mix(in srgb, ${palette.custom.intervalChipBackground} ${percent}%, transparent)`;
}

export function rankChip(rank: unknown, theme: Theme): ReactNode {
  const number = Number(rank);
  if (rank == null || !(number > 0)) return null;
  return <CellChip color={rankColor(number, theme)}>{number}</CellChip>;
}

export function participantStatusColor(status: unknown, { palette }: Theme): string {
  return palette.participantStatusColors[String(status)] ?? palette.participantStatusColors.default;
}

/**
 * The dark red of disqualified participants is legible only as a background, so their status text has the red of DNF.
 */
export function statusTextColor(status: unknown, theme: Theme): string {
  return participantStatusColor(status === 'DSQ' ? 'DNF' : status, theme);
}

export function passingStatusColor(status: unknown, { palette }: Theme): string {
  return palette.passingStatusColors[String(status)] ?? palette.passingStatusColors.default;
}

export function trimmedText(value: unknown): string {
  return typeof value === 'string' ? value.trim() : '';
}

/** Translates a column's stored codes in groups and exports, as the cells do. */
export function translatedCode<Row>(t: TFunction, codeOf: (row: Row) => unknown) {
  const text = (_: unknown, row: Row) => {
    const code = codeOf(row);
    return code ? t(String(code)) : '';
  };
  return { groupingValueGetter: text, valueFormatter: text };
}

export function isExcludedParticipant(row: ParticipantFields): boolean {
  return isOutOfRaceStatus(typeof row.participant_status === 'string' ? row.participant_status : row.status);
}

export function deviceNameOf(row: PassingFields): string {
  const names = [
    row.device_name,
    row.device?.name,
    row.device?.label,
    row.device_info?.name,
    row.device_info?.label,
  ];
  return names.map(trimmedText).find((name) => name !== '') ?? '';
}

export function sectorName(sector: SectorFields, index: number, t: TFunction): string {
  return sector.checkpoint_name || sector.checkpoint_token || t('Sector {{index}}', { index: index + 1 });
}

export function statusReasonIcon(row: ParticipantFields, { palette }: Theme): ReactNode {
  const reason = trimmedText(row.status_reason);
  if (reason === '') return null;
  return (
    <span className="tvk-help" data-tooltip={reason} style={{ color: palette.text.primary, opacity: 0.78 }}>
      <ReasonIcon size={15} />
    </span>
  );
}

export function penaltyOrRewardText(row: ParticipantFields): string {
  const seconds = Number(row.penalty_or_reward_time_seconds);
  if (!Number.isFinite(seconds) || seconds === 0) return '';
  return `${seconds > 0 ? '+' : ''}${Math.trunc(seconds)}s`;
}

export function penaltyOrRewardChip(row: ParticipantFields, { palette }: Theme, t: TFunction): ReactNode {
  const text = penaltyOrRewardText(row);
  if (!text) return null;
  const { main, contrastText } = text.startsWith('+') ? palette.error : palette.success;
  const tooltip = trimmedText(row.penalty_or_reward_reason) || t('Penalty & Bonus');
  return (
    <CellChip className="tvk-adjustment" color={main} textColor={contrastText} tooltip={tooltip}>
      {text}
    </CellChip>
  );
}

export interface PositionChangeDisplay {
  delta: number;
  display: string;
  available: boolean;
}

/** The value is a number, or a string such as "+3", "-1" or "=". */
export function positionChangeDisplay(value: unknown): PositionChangeDisplay {
  if (typeof value === 'number') return signedChange(Number.isFinite(value) ? value : 0);
  const text = trimmedText(value);
  if (text === '' || text === '-') return { delta: 0, display: NO_VALUE, available: false };
  if (text === '=') return signedChange(0);

  const digits = /^[+-]?\d+/.exec(text);
  return digits ? signedChange(Number(digits[0])) : { delta: 0, display: text, available: false };
}

function signedChange(delta: number): PositionChangeDisplay {
  if (delta === 0) return { delta: 0, display: '=', available: true };
  return { delta, display: `${delta > 0 ? '+' : '-'}${Math.abs(delta)}`, available: true };
}
