import { useMemo } from 'react';
import type { CheckpointInfoView } from '../../domain/results/screenViews';
import { countOr, DEFAULT_CHECKPOINT_ROWS } from '../../domain/contracts/screenOptions';
import { lastInstantOf, newestFirst } from '../parts/activityRotation';
import { useActivityRotation } from '../parts/useActivityRotation';
import { useSwipe } from '../parts/useSwipe';
import { listOf, type ScreenEntryProps } from '../screenEntry';

/** The checkpoint that is on show, with its newest passings. */
export function useCheckpointInfo({ screenConfig, snapshotView }: ScreenEntryProps<CheckpointInfoView>) {
  const places = useMemo(() => placesOf(snapshotView), [snapshotView]);
  const { key, move } = useActivityRotation(places);
  const { selection, rows = [] } = places.find((place) => place.key === key) ?? {};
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

function placesOf(view: CheckpointInfoView | null | undefined) {
  return listOf(view?.selections)
    .filter(({ race_token, checkpoint_token }) => race_token && checkpoint_token)
    .map((selection) => {
      const rows = newestFirst(listOf(selection.rows));
      const key = selection.key || `${selection.race_token}:${selection.checkpoint_token}`;
      return { key, lastAt: lastInstantOf(rows), hasRows: rows.length > 0, selection, rows };
    });
}
