import ManageSearchRounded from '@mui/icons-material/ManageSearchRounded';
import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import IconButton from '@mui/material/IconButton';
import { alpha, useTheme, type Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import {
  formatCrossingWindow,
  formatSplitLabel,
  type CheckpointProgressRow,
} from '../../domain/results/checkpointProgress';
import { processPassingsColor } from '../../grids/columns/colors';
import { areaIcons } from '../../tabs/areaIcons';
import { openCheckpointDashboard } from '../../tabs/openTabs';
import { hasScreen, TAB_TYPE } from '../../tabs/tabTypes';
import { CheckpointProcessingChip } from './CheckpointProcessingChip';
import { CrossingProgressBar } from './CrossingProgressBar';

const CheckpointIcon = areaIcons.checkpoints;

interface CheckpointProgressLineProps {
  row: CheckpointProgressRow;
  loading: boolean;
  onLookup?: (rowId: string) => void;
}

/** One split of the race: who has passed it, and who is still to come. */
export const CheckpointProgressLine = memo(function CheckpointProgressLine({
  row,
  loading,
  onLookup,
}: CheckpointProgressLineProps) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { checkpointToken, checkpointName, processPassings, crossedCount, notCrossedCount } = row;
  const hasKnownTotal = (row.expectedCount ?? 0) > 0;
  const splitLabel = formatSplitLabel(t, row);
  const crossings =
    formatCrossingWindow(row.firstCrossingTimestamp, row.lastCrossingTimestamp) || t('No crossings yet');
  const notCrossed = notCrossedCount === null ? t('Open-ended') : `${t('Not crossed')}: ${notCrossedCount}`;
  const summary = [checkpointName, splitLabel, crossings, `${t('Crossed')}: ${crossedCount}`, notCrossed];

  const name = (
    <>
      <CheckpointIcon sx={{ fontSize: 20, color: processPassingsColor(processPassings, theme) }} />
      <Typography noWrap sx={{ fontWeight: 600 }}>
        {checkpointName}
      </Typography>
    </>
  );
  const nameLook = { display: 'flex', alignItems: 'center', gap: 0.75, minWidth: 0 };
  const token = checkpointToken?.trim();
  const tint = splitColor(row, theme);

  return (
    <Box component="li" sx={{ py: 0.75, display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 0.75 }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
        {token && hasScreen(TAB_TYPE.CHECKPOINT_DASHBOARD) ? (
          <ButtonBase
            sx={nameLook}
            onClick={() => openCheckpointDashboard({ checkpoint_token: token, name: checkpointName })}
          >
            {name}
          </ButtonBase>
        ) : (
          <Box sx={nameLook}>{name}</Box>
        )}
        <Chip size="small" label={splitLabel} sx={{ color: tint, bgcolor: alpha(tint, 0.08), height: 20 }} />
        <Typography noWrap variant="body2" sx={{ flex: 1, textAlign: 'right', color: 'text.secondary' }}>
          {crossings}
        </Typography>
        <Typography sx={{ fontWeight: 700, fontVariantNumeric: 'tabular-nums', whiteSpace: 'nowrap' }}>
          <Box component="span" sx={{ color: 'success.main' }}>
            {crossedCount}
          </Box>
          {' / '}
          <Box component="span" sx={{ color: hasKnownTotal ? 'error.light' : 'text.secondary' }}>
            {hasKnownTotal ? (notCrossedCount ?? 0) : '—'}
          </Box>
        </Typography>
        {token && onLookup && (
          <Tooltip title={t('Lookup participant crossings')}>
            <span>
              <IconButton
                size="small"
                sx={{ p: 0.25 }}
                aria-label={t('Lookup participant crossings')}
                disabled={loading}
                onClick={() => onLookup(row.id)}
              >
                <ManageSearchRounded fontSize="small" />
              </IconButton>
            </span>
          </Tooltip>
        )}
        <CheckpointProcessingChip
          checkpoint={{
            checkpoint_token: checkpointToken ?? '',
            name: checkpointName,
            process_passings: processPassings,
          }}
        />
      </Box>
      <Tooltip describeChild title={summary.join(' • ')}>
        <div>
          <CrossingProgressBar
            crossed={crossedCount}
            notCrossed={hasKnownTotal ? notCrossedCount : null}
            isProcessing={processPassings}
          />
        </div>
      </Tooltip>
    </Box>
  );
});

function splitColor({ timingFormat, splitType }: CheckpointProgressRow, { palette }: Theme): string {
  if (timingFormat === 'TIME_TRIAL') return palette.info.main;
  if (splitType === 'FINISH') return palette.error.light;
  return splitType === 'START' ? palette.success.main : palette.warning.main;
}
