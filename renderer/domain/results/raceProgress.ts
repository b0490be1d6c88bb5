import type { Checkpoint, Race } from '../generated/records';
import { indexCheckpointsByToken, trimToNull } from '../rules/recordValues';
import type { CheckpointProgressRow } from './checkpointProgress';
import type { RaceLeader } from './raceLeaders';
import type { RaceProgressCounts } from './statusCounts';

export interface RaceProgressRow extends RaceProgressCounts {
  raceToken: string;
  raceName: string;
  timingFormat: string | null;
  processPassings: boolean;
  startTimestamp: string | null;
  pauses: Race['pauses'];
  race: Race;
  femaleLeader: RaceLeader | null;
  maleLeader: RaceLeader | null;
}

type RefreshedFields = Pick<CheckpointProgressRow, 'checkpointToken' | 'checkpointName' | 'processPassings'>;

/** Returns the same list if nothing changed. */
export function refreshCheckpointRowsFromEvent<Row extends RefreshedFields>(
  rows: Row[] | null | undefined,
  eventCheckpoints: readonly Checkpoint[] | null | undefined,
): Row[] {
  if (!Array.isArray(rows) || rows.length === 0) return [];
  const index = indexCheckpointsByToken(eventCheckpoints);
  if (index.size === 0) return rows;
  const refreshed = rows.map((row) => {
    const checkpoint = index.get(trimToNull(row.checkpointToken) ?? '');
    if (!checkpoint) return row;
    const processPassings = Boolean(checkpoint.process_passings);
    const checkpointName =
      trimToNull(checkpoint.name) ?? (row.checkpointName || trimToNull(row.checkpointToken)!);
    const isSame = row.processPassings === processPassings && row.checkpointName === checkpointName;
    return isSame ? row : { ...row, processPassings, checkpointName };
  });
  return refreshed.some((row, place) => row !== rows[place]) ? refreshed : rows;
}

export function refreshCheckpointGroupsFromEvent<
  Row extends RefreshedFields,
  Group extends Partial<RefreshedFields> & { rows?: Row[] | null },
>(groups: Group[] | null | undefined, eventCheckpoints: readonly Checkpoint[] | null | undefined): Group[] {
  if (!Array.isArray(groups) || groups.length === 0) return [];
  const index = indexCheckpointsByToken(eventCheckpoints);
  if (index.size === 0) return groups;
  const refreshed = groups.map((group) => {
    const token = trimToNull(group.checkpointToken);
    const checkpoint = index.get(token ?? '');
    const rows = refreshCheckpointRowsFromEvent(group.rows, eventCheckpoints);
    const processPassings = checkpoint ? Boolean(checkpoint.process_passings) : group.processPassings;
    const checkpointName = trimToNull(checkpoint?.name) ?? (group.checkpointName || token || 'Checkpoint');
    const isSame =
      rows === group.rows &&
      group.processPassings === processPassings &&
      group.checkpointName === checkpointName;
    return isSame ? group : { ...group, rows, processPassings, checkpointName };
  });
  return refreshed.some((group, place) => group !== groups[place]) ? refreshed : groups;
}

export function buildRaceCheckpointProgressRows({
  pageIsCurrent,
  pageRows,
  stateRows,
  eventCheckpoints,
}: {
  pageIsCurrent?: boolean;
  pageRows?: CheckpointProgressRow[] | null;
  stateRows?: CheckpointProgressRow[] | null;
  eventCheckpoints: readonly Checkpoint[] | null | undefined;
}): CheckpointProgressRow[] {
  const rows = pageIsCurrent || !stateRows?.length ? pageRows : stateRows;
  return refreshCheckpointRowsFromEvent(rows, eventCheckpoints);
}
