/*
 * Selects progress rows by checkpoint and lap, and gathers the rows of the same checkpoint from
 * different races into one group. Groups follow the order of the event's checkpoints. Within a
 * group, rows are sorted by race and then by their position in the race.
 */
import type { Checkpoint } from '../generated/records';
import { CFG } from '../rules/domainConstants';
import { indexCheckpointsByToken, toFiniteNumberOrNull, trimToNull } from '../rules/recordValues';
import { type CheckpointProgressGroup, type CheckpointProgressRow } from './checkpointProgress';
import { groupRowsByKey } from './resultRows';

/** Within a group, races are in the order in which they appear in `rows`. */
export function groupCheckpointRows(
  rows: readonly CheckpointProgressRow[],
  eventCheckpoints: readonly Checkpoint[] | null | undefined,
  filter: { checkpointToken?: unknown; lapId?: unknown } = {},
): CheckpointProgressGroup[] {
  const checkpointToken = trimToNull(filter.checkpointToken);
  const lapId = toFiniteNumberOrNull(filter.lapId);
  const wanted = rows.filter(
    (row) =>
      (checkpointToken === null || row.checkpointToken === checkpointToken) &&
      (lapId === null || row.lapId === lapId),
  );
  // Places come from the unfiltered rows, so a filter cannot change the order of the races.
  const racePlaces = new Map(
    [...new Set(rows.map((row) => row.raceToken))].map((token, place) => [token, place]),
  );
  const compareRows = (a: CheckpointProgressRow, b: CheckpointProgressRow) =>
    racePlaces.get(a.raceToken)! - racePlaces.get(b.raceToken)! || splitOrderKey(a) - splitOrderKey(b);

  // Groups whose token is null or not among the event's checkpoints share the place after the last
  // one, and are then sorted by name.
  const checkpointPlaces = [...indexCheckpointsByToken(eventCheckpoints).keys()];
  const placeOf = ({ checkpointToken: token }: CheckpointProgressGroup) => {
    const place = token === null ? -1 : checkpointPlaces.indexOf(token);
    return place === -1 ? checkpointPlaces.length : place;
  };
  // Without a token, the race is part of the key, so checkpoints with the same name in two races
  // stay apart.
  const keyOf = (row: CheckpointProgressRow) =>
    row.checkpointToken ?? `${row.raceToken}:${row.checkpointName}`;
  // The group's name and flag are read before `sort` reorders the array, so they come from the row
  // that appears first in `rows`.
  const groups = [...groupRowsByKey(wanted, keyOf).values()].map((groupRows): CheckpointProgressGroup => ({
    checkpointToken: groupRows[0]!.checkpointToken,
    checkpointName: groupRows[0]!.checkpointName || '—',
    processPassings: groupRows[0]!.processPassings,
    rows: groupRows.sort(compareRows),
  }));
  return groups.sort((a, b) => placeOf(a) - placeOf(b) || a.checkpointName.localeCompare(b.checkpointName));
}

/** The start is first and the finish last. */
function splitOrderKey({
  timingFormat,
  splitType,
  lapId,
  sectorSeq,
}: Pick<CheckpointProgressRow, 'timingFormat' | 'splitType' | 'lapId' | 'sectorSeq'>): number {
  if (timingFormat !== 'CLASSICAL') return sectorSeq ?? 0;
  if (splitType === 'START' || lapId === CFG.LAP_START) return CFG.LAP_START;
  if (splitType === 'FINISH' || lapId === CFG.LAP_FINISH) return CFG.LAP_FINISH;
  // An intermediate split without a lap sorts like lap 1.
  return lapId ?? 1;
}
