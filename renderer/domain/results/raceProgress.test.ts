import { expect, it } from 'vitest';
import { refreshCheckpointGroupsFromEvent, refreshCheckpointRowsFromEvent } from './raceProgress';

it('updates the names and settings of checkpoints in progress rows', () => {
  const rows = [
    { checkpointToken: 'a', checkpointName: 'Old', processPassings: true },
    { checkpointToken: 'b', checkpointName: 'B', processPassings: false },
  ];
  const checkpoints = [{ checkpoint_token: ' a ', name: 'New', process_passings: false }];
  const refreshed = refreshCheckpointRowsFromEvent(rows, checkpoints);
  expect(refreshed[0]).toEqual({ checkpointToken: 'a', checkpointName: 'New', processPassings: false });
  expect(refreshed[1]).toBe(rows[1]);
  expect(refreshCheckpointRowsFromEvent(refreshed, checkpoints)).toBe(refreshed);
  expect(refreshCheckpointRowsFromEvent(rows, [])).toBe(rows);

  const groups = [{ checkpointToken: 'a', checkpointName: 'New', processPassings: false, rows: refreshed }];
  expect(refreshCheckpointGroupsFromEvent(groups, checkpoints)).toBe(groups);
  expect(refreshCheckpointGroupsFromEvent([{ checkpointToken: 'a', rows: null }], checkpoints)).toEqual([
    { checkpointToken: 'a', checkpointName: 'New', processPassings: false, rows: [] },
  ]);
});
