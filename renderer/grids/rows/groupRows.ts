import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridSortItem } from '../state/gridHandle';
import { groupingValue, isEmptyValue, plainText } from './columnValue';
import { compareValues } from './sortRows';

export class GroupHeader {
  constructor(
    readonly id: string,
    readonly column: AnyColumn,
    readonly key: unknown,
    readonly count: number,
    readonly level: number,
    readonly collapsed: boolean,
  ) {}
}

export interface GroupedRows {
  /** Includes the rows of collapsed groups. */
  rows: readonly GridRow[];
  /** The group headers, and the rows of expanded groups. */
  shown: readonly (GridRow | GroupHeader)[];
}

interface Grouping {
  columns: readonly AnyColumn[];
  sortModel: readonly GridSortItem[];
  collapsed: ReadonlySet<string>;
}

/** Groups are sorted by the value that their rows have in common. */
export function groupRows(sorted: readonly GridRow[], grouping: Grouping): GroupedRows {
  if (grouping.columns.length === 0) return { rows: sorted, shown: sorted };
  const rows: GridRow[] = [];
  const shown: (GridRow | GroupHeader)[] = [];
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
  shown: (GridRow | GroupHeader)[],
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
    const collapsed = grouping.collapsed.has(id);
    if (visible) {
      shown.push(new GroupHeader(id, column, key, groupMembers.length, level, collapsed));
    }
    addLevel(groupMembers, grouping, level + 1, id, visible && !collapsed, rows, shown);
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
