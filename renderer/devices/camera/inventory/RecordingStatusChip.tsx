/*
 * Shows a recording status as a small coloured chip; the caller's own chip props come last, so
 * they override these defaults.
 */
import Chip, { type ChipProps } from '@mui/material/Chip';
import { useTranslation } from 'react-i18next';
import { TONE_COLORS, type RecordingStatus } from './recordingStatus';

export function RecordingStatusChip({ status, ...chip }: ChipProps & { status: RecordingStatus }) {
  const { t } = useTranslation();
  return <Chip size="small" color={TONE_COLORS[status.tone]} label={t(status.label)} {...chip} />;
}
