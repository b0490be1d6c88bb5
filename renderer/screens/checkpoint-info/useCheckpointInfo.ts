import { useMemo } from 'react';
import type { CheckpointInfoView } from '../../domain/results/screenViews';
import { countOr, DEFAULT_CHECKPOINT_ROWS } from '../../domain/contracts/screenOptions';
import { newestTimestamp, newestFirst } from '../parts/activityRotation';
import { useActivityRotation } from '../parts/useActivityRotation';
import { useSwipe } from '../parts/useSwipe';
import { listOf, type ScreenEntryProps } from '../screenEntry';

export function useCheckpointInfo({ screenConfig, snapshotView }: ScreenEntryProps<CheckpointInfoView>) {
  const items = useMemo(() => rotationItems(snapshotView), [snapshotView]);
  const { key, move } = useActivityRotation(items);
  const { selection, rows = [] } = items.find((item) => item.key === key) ?? {};
  const count = countOr(snapshotView?.visible_rows ?? screenConfig.visible_rows, DEFAULT_CHECKPOINT_ROWS);
  return {
    race: selection,
    raceLabel: selection?.race_label || selection?.race_token || 'All races',
    checkpointLabel: selection?.checkpoint_label || selection?.checkpoint_token || 'Checkpoint',
    isTimeTrial: selection?.timing_format?.toUpperCase() === 'TIME_TRIAL',
    rows: rows.slice(0, count),
    rowLimit: count,
    swipes: useSwipe(move),
  };
}

function rotationItems(view: CheckpointInfoView | null | undefined) {
  return listOf(view?.selections)
    .filter(({ race_token, checkpoint_token }) => race_token && checkpoint_token)
    .map((selection) => {
      const rows = newestFirst(listOf(selection.rows));
      const key = selection.key || `${selection.race_token}:${selection.checkpoint_token}`;
      return { key, lastArrivalTs: newestTimestamp(rows), hasRows: rows.length > 0, selection, rows };
    });
}
