/*
 * Renders one checkpoint of the progress card: a link as heading, an optional lookup button and
 * the processing switch. It is memoized, so `onLookup` should keep its identity between renders.
 */
import { memo } from 'react';
import type { CheckpointProgressRow } from '../../domain/results/checkpointProgress';
import { CheckpointLink, LookupButton } from './checkpointControls';
import { CheckpointProcessingChip } from './CheckpointProcessingChip';
import { SplitLine } from './SplitLine';

interface CheckpointProgressLineProps {
  row: CheckpointProgressRow;
  loading: boolean;
  onLookup?: (rowId: string) => void;
}

export const CheckpointProgressLine = memo(function CheckpointProgressLine({
  row,
  loading,
  onLookup,
}: CheckpointProgressLineProps) {
  const { checkpointToken, checkpointName, processPassings } = row;
  // The button needs a checkpoint token that is not blank, because the backend lookup depends on
  // it. The switch is rendered in either case.
  return (
    <SplitLine row={row} name={checkpointName} heading={<CheckpointLink {...row} />}>
      {checkpointToken?.trim() && onLookup && (
        <LookupButton disabled={loading} onClick={() => onLookup(row.id)} />
      )}
      <CheckpointProcessingChip
        checkpoint={{
          checkpoint_token: checkpointToken ?? '',
          name: checkpointName,
          process_passings: processPassings,
        }}
      />
    </SplitLine>
  );
});
