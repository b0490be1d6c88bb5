import RestartAlt from '@mui/icons-material/RestartAltRounded';
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Tooltip from '@mui/material/Tooltip';
import { useTranslation } from 'react-i18next';
import type { CheckpointProgressGroup } from '../../domain/results/checkpointProgress';
import { CheckpointButton, CheckpointLink, LookupButton } from '../checkpoint-progress/checkpointControls';
import { CheckpointProcessingChip } from '../checkpoint-progress/CheckpointProcessingChip';
import { CrossingProgressBar } from '../checkpoint-progress/CrossingProgressBar';
import { CrossingCounts, SplitLine } from '../checkpoint-progress/SplitLine';
import { summarizeCheckpointGroup } from './splitProgressModel';
import type { useResetCheckpoint } from './useResetCheckpoint';

interface SplitProgressGroupProps {
  group: CheckpointProgressGroup;
  loading: boolean;
  /** Whether the splits are hidden until the group is hovered or focused. */
  isCollapsed: boolean;
  contentHeight?: number;
  maxHeight?: number;
  onLookup: () => void;
  reset: ReturnType<typeof useResetCheckpoint>;
}

const surface = {
  px: 2,
  py: 1,
  bgcolor: 'custom.menuBackground',
  border: 1,
  borderColor: 'divider',
  borderRadius: 3,
};
const collapsed = { '&:not(:hover, :focus-within) > ul': { maxHeight: 0, overflow: 'hidden' } };

export function SplitProgressGroup(props: SplitProgressGroupProps) {
  const { group, loading, isCollapsed, contentHeight, maxHeight = 420, onLookup, reset } = props;
  const { checkpointToken, checkpointName, processPassings = false } = group;
  const { t } = useTranslation();
  const isResetting = reset.isResetting && reset.pendingToken === checkpointToken;

  return (
    <Box role="group" aria-label={checkpointName} sx={{ ...surface, ...(isCollapsed && collapsed) }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, minHeight: 32 }}>
        <CheckpointLink {...group} />
        <CheckpointGroupSummary group={group} />
        <LookupButton disabled={loading || !checkpointToken} onClick={onLookup} />
        <CheckpointButton
          label={t('Reset checkpoint')}
          disabled={!checkpointToken || processPassings || reset.isResetting}
          onClick={() => reset.ask(checkpointToken)}
        >
          {isResetting ? <CircularProgress size={20} color="inherit" /> : <RestartAlt fontSize="small" />}
        </CheckpointButton>
        <CheckpointProcessingChip
          checkpoint={{
            checkpoint_token: checkpointToken ?? '',
            name: checkpointName,
            process_passings: processPassings,
          }}
        />
      </Box>
      <Box
        component="ul"
        sx={{
          m: 0,
          p: 0,
          listStyle: 'none',
          height: contentHeight,
          maxHeight,
          overflow: 'auto',
          transition: 'max-height 200ms',
        }}
      >
        {group.rows.map((row) => (
          <SplitLine key={row.id} row={row} name={row.raceName ?? ''} />
        ))}
      </Box>
    </Box>
  );
}

function CheckpointGroupSummary({ group }: { group: CheckpointProgressGroup }) {
  const { t } = useTranslation();
  const { crossed, notCrossed, percentage, tooltip } = summarizeCheckpointGroup(
    group.checkpointName,
    group.rows,
    t,
  );
  return (
    <Tooltip describeChild title={tooltip}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, ml: 'auto' }}>
        {notCrossed === null ? (
          <Box sx={{ width: 28 }}>
            <CrossingProgressBar crossed={crossed} notCrossed={null} />
          </Box>
        ) : (
          <CircularProgress
            variant="determinate"
            enableTrackSlot
            color="success"
            size={18}
            thickness={7}
            value={percentage}
            aria-label={t('Crossed')}
          />
        )}
        <CrossingCounts crossed={crossed} notCrossed={notCrossed} />
      </Box>
    </Tooltip>
  );
}
