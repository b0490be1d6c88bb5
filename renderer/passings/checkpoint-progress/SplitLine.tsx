import Box from '@mui/material/Box';
import Chip from '@mui/material/Chip';
import { alpha, useTheme, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import {
  formatCrossingWindow,
  formatSplitLabel,
  type CheckpointProgressRow,
} from '../../domain/results/checkpointProgress';
import { CrossingProgressBar } from './CrossingProgressBar';

interface SplitLineProps {
  row: CheckpointProgressRow;
  /** The checkpoint in a list for one race, and the race in a list for one checkpoint. */
  name: string;
  heading?: ReactNode;
  children?: ReactNode;
}

export function SplitLine({ row, name, heading, children }: SplitLineProps) {
  const { t } = useTranslation();
  const tint = splitColor(row, useTheme());
  const { crossedCount, notCrossedCount } = row;
  const toCome = (row.expectedCount ?? 0) > 0 ? (notCrossedCount ?? 0) : null;
  const splitLabel = formatSplitLabel(t, row);
  const crossings =
    formatCrossingWindow(row.firstCrossingTimestamp, row.lastCrossingTimestamp) || t('No crossings yet');
  const notCrossed = notCrossedCount === null ? t('Open-ended') : `${t('Not crossed')}: ${notCrossedCount}`;
  const summary = [name, splitLabel, crossings, `${t('Crossed')}: ${crossedCount}`, notCrossed];

  return (
    <Box component="li" sx={{ py: 0.75, display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 0.75 }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
        {heading ?? (
          <Typography noWrap variant="body2">
            {name}
          </Typography>
        )}
        <Chip size="small" label={splitLabel} sx={{ color: tint, bgcolor: alpha(tint, 0.08), height: 20 }} />
        <Typography noWrap variant="body2" sx={{ flex: 1, textAlign: 'right', color: 'text.secondary' }}>
          {crossings}
        </Typography>
        <CrossingCounts crossed={crossedCount} notCrossed={toCome} />
        {children}
      </Box>
      <Tooltip describeChild title={summary.join(' • ')}>
        <div>
          <CrossingProgressBar
            crossed={crossedCount}
            notCrossed={toCome}
            isProcessing={row.processPassings}
          />
        </div>
      </Tooltip>
    </Box>
  );
}

/** `notCrossed` is null if the number of expected participants is unknown. */
export function CrossingCounts({ crossed, notCrossed }: { crossed: number; notCrossed: number | null }) {
  return (
    <Typography sx={{ fontWeight: 700, fontVariantNumeric: 'tabular-nums', whiteSpace: 'nowrap' }}>
      <Box component="span" sx={{ color: 'success.main' }}>
        {crossed}
      </Box>
      {' / '}
      <Box component="span" sx={{ color: notCrossed === null ? 'text.secondary' : 'error.light' }}>
        {notCrossed ?? '—'}
      </Box>
    </Typography>
  );
}

function splitColor({ timingFormat, splitType }: CheckpointProgressRow, { palette }: Theme): string {
  if (timingFormat === 'TIME_TRIAL') return palette.info.main;
  if (splitType === 'FINISH') return palette.error.light;
  return splitType === 'START' ? palette.success.main : palette.warning.main;
}
