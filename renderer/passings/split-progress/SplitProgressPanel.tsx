import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { memo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { CheckpointProgressGroup } from '../../domain/results/checkpointProgress';
import { ConfirmationDialog } from '../../ui/dialogs/ConfirmationDialog';
import { CheckpointLookupDialog } from '../checkpoint-lookup/CheckpointLookupDialog';
import { SplitProgressGroup } from './SplitProgressGroup';
import { checkpointGroupKey } from './splitProgressModel';
import { useResetCheckpoint, type ResetCheckpointProps } from './useResetCheckpoint';

interface SplitProgressPanelProps extends ResetCheckpointProps {
  checkpointGroups: readonly CheckpointProgressGroup[];
  loading?: boolean;
  collapseGroupsWhenClosed?: boolean;
  /** In pixels, for the list of splits of each checkpoint. Longer lists scroll. */
  contentHeight?: number;
  maxHeight?: number;
}

export const SplitProgressPanel = memo(function SplitProgressPanel(props: SplitProgressPanelProps) {
  const {
    checkpointGroups,
    eventToken,
    raceToken,
    loading = false,
    collapseGroupsWhenClosed = false,
  } = props;
  const { t } = useTranslation();
  const reset = useResetCheckpoint(props);
  // Kept when the dialog closes, so that the dialog does not become empty while it fades out.
  const [lookup, setLookup] = useState({ key: '', isOpen: false });
  const lookupGroup = checkpointGroups.find((group) => checkpointGroupKey(group) === lookup.key) ?? null;

  return (
    <Stack
      component="section"
      aria-label={t('Split progress by checkpoint')}
      spacing={1}
      sx={{ maxWidth: 600 }}
    >
      {checkpointGroups.length === 0 && (
        <Typography sx={{ color: 'text.secondary', py: 1 }}>
          {t(loading ? 'Loading split progress...' : 'No split data available')}
        </Typography>
      )}
      {checkpointGroups.map((group) => (
        <SplitProgressGroup
          key={checkpointGroupKey(group)}
          group={group}
          loading={loading}
          isCollapsed={collapseGroupsWhenClosed && !group.processPassings}
          contentHeight={props.contentHeight}
          maxHeight={props.maxHeight}
          onLookup={() => setLookup({ key: checkpointGroupKey(group), isOpen: true })}
          reset={reset}
        />
      ))}
      <CheckpointLookupDialog
        open={lookup.isOpen && lookupGroup !== null}
        group={lookupGroup}
        eventToken={eventToken}
        raceToken={raceToken}
        serverLookupEnabled
        loading={loading}
        onClose={() => setLookup({ ...lookup, isOpen: false })}
      />
      <ConfirmationDialog
        open={reset.pendingToken !== null}
        title={t('Reset checkpoint?')}
        description={
          t(
            'This deletes all passings for this checkpoint and restores affected participant statuses from their remaining passings.',
          ) + reset.deletedPassings
        }
        isLoading={reset.isResetting}
        handleAccept={() => void reset.reset()}
        handleClose={reset.cancel}
      />
    </Stack>
  );
});
