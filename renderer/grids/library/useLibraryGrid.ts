import type { ColDef, GridApi, GridOptions } from 'ag-grid-community';
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import type { GridColumn, GridRow } from '../columns/columnModel';
import type { DataGridProps } from '../DataGrid';
import type { GridState } from '../gridHandle';
import { GroupHead } from '../rows/groupRows';
import { useLatest } from '../useLatest';
import { columnOf, type LibraryContext } from './columnContext';
import { columnDefinition, orderColumns } from './columnDefinitions';
import { ROW_HEIGHT } from './gridLibrary';
import { GroupHeadView } from './GroupHeadView';

type ShownRow = GridRow | GroupHead;

const noLayout: GridState = {};

interface LibraryInput<Row extends GridRow> {
  props: DataGridProps<Row>;
  columns: ReadonlyMap<string, GridColumn>;
  shown: readonly ShownRow[];
  onLayoutChange: () => void;
}

/** Keeps the library's grid showing our columns, rows and selection. */
export function useLibraryGrid<Row extends GridRow>({
  props,
  columns,
  shown,
  onLayoutChange,
}: LibraryInput<Row>) {
  const { initialState = noLayout, reorderableColumns = true, selectedIds } = props;
  const [api, setApi] = useState<GridApi<ShownRow> | null>(null);
  const latest = useLatest({ ...props, onLayoutChange });

  // The library takes its options once; later changes reach it through the effects below.
  const options = useMemo<GridOptions<ShownRow>>(() => {
    const rowId = (row: ShownRow) =>
      row instanceof GroupHead ? row.id : latest.current.getRowId(row as Row);
    const layoutChanged = () => latest.current.onLayoutChange();
    return {
      context: { allRows: () => latest.current.rows } satisfies LibraryContext,
      getRowId: ({ data }) => rowId(data),
      onGridReady: (event) => setApi(event.api),
      rowHeight: ROW_HEIGHT,
      rowSelection: {
        mode: 'multiRow',
        checkboxes: false,
        headerCheckbox: false,
        enableClickSelection: false,
      },
      isFullWidthRow: ({ rowNode }) => rowNode.data instanceof GroupHead,
      fullWidthCellRenderer: GroupHeadView,
      domLayout: latest.current.autoHeight ? 'autoHeight' : 'normal',
      animateRows: false,
      suppressColumnMoveAnimation: true,
      suppressDragLeaveHidesColumns: true,
      suppressMaxRenderedRowRestriction: true,
      readOnlyEdit: true,
      stopEditingWhenCellsLoseFocus: true,
      onCellEditRequest: ({ data, colDef, newValue }) => {
        const before = data as Row;
        latest.current.onRowEdit?.({ ...before, [columnOf(colDef).field]: newValue }, before);
      },
      onColumnResized: ({ finished, source }) => finished && source === 'uiColumnResized' && layoutChanged(),
      onColumnMoved: ({ finished, source }) => finished && source === 'uiColumnMoved' && layoutChanged(),
      onColumnVisible: layoutChanged,
      onColumnPinned: layoutChanged,
    };
  }, [latest]);

  useLayoutEffect(() => {
    if (!api) return;
    const order = api.getColumnState().map(({ colId }) => colId);
    const ordered = orderColumns(
      [...columns.values()],
      order.length > 0 ? order : (initialState.columns?.orderedFields ?? []),
    );
    api.setGridOption(
      'columnDefs',
      ordered.map((column): ColDef => columnDefinition(column, initialState, reorderableColumns)),
    );
  }, [api, columns, initialState, reorderableColumns]);

  const drawn = useRef<readonly ShownRow[]>([]);
  useLayoutEffect(() => {
    if (!api) return;
    showRows(api, drawn.current, shown);
    drawn.current = shown;
  }, [api, shown]);

  useEffect(() => {
    if (api && selectedIds) showSelection(api, new Set(selectedIds));
  }, [api, selectedIds, shown]);

  return { api, options };
}

/** A few changed records in an unchanged list are replaced one by one: a live race changes some rows a second. */
function showRows(api: GridApi<ShownRow>, before: readonly ShownRow[], after: readonly ShownRow[]) {
  const changed = changedRows(api, before, after);
  if (changed) api.applyTransaction({ update: changed });
  else api.setGridOption('rowData', after as ShownRow[]);
}

function changedRows(api: GridApi<ShownRow>, before: readonly ShownRow[], after: readonly ShownRow[]) {
  if (before.length !== after.length || before.length === 0) return null;
  const rowId = api.getGridOption('getRowId')!;
  const idOf = (data: ShownRow) => rowId({ data, level: 0, api, context: undefined });
  const changed: ShownRow[] = [];
  for (let index = 0; index < after.length; index++) {
    const row = after[index]!;
    const old = before[index]!;
    if (row === old) continue;
    if (changed.length > 1000 || idOf(row) !== idOf(old)) return null;
    changed.push(row);
  }
  return changed;
}

function showSelection(api: GridApi<ShownRow>, selected: ReadonlySet<string>) {
  const gone = api.getSelectedNodes().filter((node) => !selected.has(node.id!));
  const added = [...selected].flatMap((id) => {
    const node = api.getRowNode(id);
    return node && !node.isSelected() ? [node] : [];
  });
  if (gone.length > 0) api.setNodesSelected({ nodes: gone, newValue: false });
  if (added.length > 0) api.setNodesSelected({ nodes: added, newValue: true });
}
