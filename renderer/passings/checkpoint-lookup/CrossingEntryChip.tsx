/*
 * Shows one participant as a coloured chip with the bib and crossing state, and the full summary
 * as a tooltip. Both texts come from `checkpointLookupModel` and use the same `now`.
 */
import Chip from '@mui/material/Chip';
import { alpha, useTheme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import type { CheckpointCrossingEntry } from '../../domain/results/checkpointProgress';
import { crossingDetail, crossingSummary } from './checkpointLookupModel';

interface CrossingEntryChipProps {
  entry: CheckpointCrossingEntry;
  now: number;
  onOpen: (entry: CheckpointCrossingEntry) => void;
}

export const CrossingEntryChip = memo(function CrossingEntryChip({
  entry,
  now,
  onOpen,
}: CrossingEntryChipProps) {
  const { t } = useTranslation();
  const { palette } = useTheme();
  const { status, bib } = entry;
  // Statuses other than pending and partial, such as `CROSSED` and `COMPLETE`, share the success
  // colour.
  const { main: color } =
    status === 'NOT_CROSSED' ? palette.error : status === 'PARTIAL' ? palette.warning : palette.success;
  // Without a participant token there is no click handler, so the chip is not a button. A missing
  // bib is shown as a dash.
  return (
    <Tooltip title={crossingSummary(t, entry, now)}>
      <Chip
        size="small"
        onClick={entry.participantToken ? () => onOpen(entry) : undefined}
        label={
          <>
            <b>{bib ? `#${bib}` : '—'}</b> <span style={{ color }}>{crossingDetail(t, entry, now)}</span>
          </>
        }
        sx={{ bgcolor: alpha(color, 0.12), border: 1, borderColor: alpha(color, 0.6) }}
      />
    </Tooltip>
  );
});
