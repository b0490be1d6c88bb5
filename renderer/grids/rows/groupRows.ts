import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridSortItem } from '../state/gridHandle';
import { groupingValue, isEmptyValue, plainText } from './columnValue';
import { compareValues } from './sortRows';

/** The head that stands above the rows of one group. */
export class GroupHead {
  constructor(
    readonly id: string,
    readonly column: AnyColumn,
    readonly key: unknown,
    /** A row of the group, by which the key can be drawn. */
    readonly sample: GridRow,
    readonly count: number,
    readonly level: number,
    readonly folded: boolean,
  ) {}
}

export interface GroupedRows {
  /** Every row, group by group. */
  rows: readonly GridRow[];
  /** What the grid shows: heads, and the rows of the groups that are not folded. */
  shown: readonly (GridRow | GroupHead)[];
}

interface Grouping {
  columns: readonly AnyColumn[];
  sortModel: readonly GridSortItem[];
  folded: ReadonlySet<string>;
}

/** Puts rows that are already sorted under the heads of their groups; the groups follow each other by key. */
export function groupRows(sorted: readonly GridRow[], grouping: Grouping): GroupedRows {
  if (grouping.columns.length === 0) return { rows: sorted, shown: sorted };
  const rows: GridRow[] = [];
  const shown: (GridRow | GroupHead)[] = [];
  addLevel(sorted, grouping, 0, '', true, rows, shown);
  return { rows, shown };
}

function addLevel(
  members: readonly GridRow[],
  grouping: Grouping,
  level: number,
  parentId: string,
  visible: boolean,
  rows: GridRow[],
  shown: (GridRow | GroupHead)[],
) {
  const column = grouping.columns[level];
  if (!column) {
    for (const row of members) {
      rows.push(row);
      if (visible) shown.push(row);
    }
    return;
  }
  for (const { key, members: groupMembers } of splitByKey(members, column, grouping.sortModel)) {
    const id = `${parentId}/${column.field}=${plainText(key)}`;
    const folded = grouping.folded.has(id);
    if (visible) {
      shown.push(new GroupHead(id, column, key, groupMembers[0]!, groupMembers.length, level, folded));
    }
    addLevel(groupMembers, grouping, level + 1, id, visible && !folded, rows, shown);
  }
}

function splitByKey(members: readonly GridRow[], column: AnyColumn, sortModel: readonly GridSortItem[]) {
  const groups = new Map<string, { key: unknown; members: GridRow[] }>();
  for (const row of members) {
    const key = groupingValue(column, row);
    const name = plainText(key);
    const group = groups.get(name);
    if (group) group.members.push(row);
    else groups.set(name, { key, members: [row] });
  }
  const direction = sortModel.find(({ field }) => field === column.field)?.sort === 'desc' ? -1 : 1;
  return [...groups.values()].sort((a, b) => {
    const emptyA = isEmptyValue(a.key);
    const emptyB = isEmptyValue(b.key);
    if (emptyA || emptyB) return Number(emptyA) - Number(emptyB);
    return direction * compareValues(a.key, b.key);
  });
}
