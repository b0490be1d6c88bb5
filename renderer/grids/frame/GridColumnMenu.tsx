/*
 * Shows the menu of one column and, after a choice of filter or column management, the matching
 * panel at the same position. The options are built again on each render from the sorting, pinning
 * and grouping of the grid, so that they can disable what already applies. Sorting and grouping go
 * through the grid context, while pinning and hiding go through its handle.
 */
import { useState } from 'react';
import { GridColumnPanel } from './GridColumnPanel';
import { useGrid, type GridParts } from '../state/GridContext';
import { GridFilterPanel } from './GridFilterPanel';
import { CascadingContextMenu } from '../panels/CascadingContextMenu';
import type { ContextMenuOption } from '../panels/contextMenuOptions';
import { columnName } from '../rows/columnValue';

interface GridColumnMenuProps {
  field: string;
  position: { top: number; left: number };
  onClose: () => void;
}

type Panel = 'columns' | 'filter';

/** The menu of a column. It closes when the user opens the column panel or the filter panel from it. */
export function GridColumnMenu({ field, position, onClose }: GridColumnMenuProps) {
  const grid = useGrid();
  // Null shows the menu. The choice lives in this component, so it must stay mounted after the
  // click, which is why both options that open a panel set `closeOnClick` to false. The panel then
  // receives the same `onClose` as the menu.
  const [panel, setPanel] = useState<Panel | null>(null);

  if (panel === 'columns') return <GridColumnPanel position={position} onClose={onClose} />;
  if (panel === 'filter') return <GridFilterPanel field={field} position={position} onClose={onClose} />;
  return (
    <CascadingContextMenu
      open
      anchorPosition={position}
      onClose={onClose}
      options={columnMenuOptions(grid, field, setPanel)}
    />
  );
}

function columnMenuOptions(
  grid: GridParts,
  field: string,
  open: (panel: Panel) => void,
): ContextMenuOption[] {
  const { texts, handle, rowGrouping } = grid;
  const column = grid.columns.get(field);
  // A field without a column gives an empty menu instead of an error.
  if (!column) return [];
  const name = columnName(column);
  const sorted = grid.sortModel.some((item) => item.field === field);
  const pinned = handle.exportState().pinnedColumns;
  // Null means not pinned. Exactly one of the three pinning options is therefore disabled: the one
  // that matches the current state.
  const side = pinned?.left?.includes(field) ? 'left' : pinned?.right?.includes(field) ? 'right' : null;
  const grouped = rowGrouping.includes(field);

  // The divider belongs to the group, so a column that cannot be sorted loses both together and no
  // stray line remains at the top.
  const sorting: ContextMenuOption[] = [
    { label: texts.columnMenuSortAsc, onClick: () => grid.sortBy(field, 'asc') },
    { label: texts.columnMenuSortDesc, onClick: () => grid.sortBy(field, 'desc') },
    { label: texts.columnMenuUnsort, disabled: !sorted, onClick: () => grid.sortBy(field, null) },
    { type: 'divider' },
  ];
  const pinning: ContextMenuOption[] = [
    { label: texts.pinToLeft, disabled: side === 'left', onClick: () => handle.pinColumn(field, 'left') },
    { label: texts.pinToRight, disabled: side === 'right', onClick: () => handle.pinColumn(field, 'right') },
    { label: texts.unpin, disabled: side === null, onClick: () => handle.pinColumn(field, null) },
    { type: 'divider' },
  ];
  // The order of `rowGrouping` is kept, and a new field goes last: with `['gender']`, grouping by
  // `club` gives `['gender', 'club']`.
  const grouping: ContextMenuOption = grouped
    ? {
        label: texts.unGroupColumn(name),
        onClick: () => grid.groupBy(rowGrouping.filter((other) => other !== field)),
      }
    : { label: texts.groupColumn(name), onClick: () => grid.groupBy([...rowGrouping, field]) };

  // Columns can be sorted and grouped unless they say otherwise. A column that is already grouped
  // keeps its option even if `groupable` is false, so that the user can still undo the grouping.
  return [
    ...((column.sortable ?? true) ? sorting : []),
    ...pinning,
    ...(grouped || (column.groupable ?? true) ? [grouping, { type: 'divider' } as const] : []),
    ...(grid.canFilterBy(column)
      ? [{ label: texts.columnMenuFilter, closeOnClick: false, onClick: () => open('filter') }]
      : []),
    {
      label: texts.columnMenuHideColumn,
      disabled: column.hideable === false,
      onClick: () => handle.setColumnVisible(field, false),
    },
    { label: texts.columnMenuManageColumns, closeOnClick: false, onClick: () => open('columns') },
  ];
}
