/*
 * Renders a switch that shows whether a checkpoint processes passings and lets the user change it.
 * `useCheckpointProcessing` supplies the state, the permission to change it and the function that
 * does so.
 */
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import { useTranslation } from 'react-i18next';
import type { Checkpoint } from '../../domain/generated/records';
import { useCheckpointProcessing } from './useCheckpointProcessing';

type CheckpointProcessingChipProps = {
  checkpoint: Pick<Checkpoint, 'checkpoint_token' | 'name' | 'process_passings'>;
};

export function CheckpointProcessingChip({ checkpoint }: CheckpointProcessingChipProps) {
  const { t } = useTranslation();
  const { checkpoint_token, name, process_passings } = checkpoint;
  const { processPassings, canChange, change } = useCheckpointProcessing(
    checkpoint_token,
    Boolean(process_passings),
  );
  const tooltip = processPassings
    ? 'Checkpoint is open and processing passings'
    : 'Checkpoint is not processing passings right now';
  // The click is stopped here so that it does not also trigger a handler on a surrounding element.
  // The checkpoint's name serves as the accessible label, since the switch has no visible text.
  return (
    <Tooltip title={t(tooltip)}>
      <Switch
        size="small"
        checked={processPassings}
        disabled={!canChange}
        onClick={(event) => event.stopPropagation()}
        onChange={(_event, checked) => void change(checked)}
        slotProps={{ input: { 'aria-label': name || t('Unnamed checkpoint') } }}
      />
    </Tooltip>
  );
}
