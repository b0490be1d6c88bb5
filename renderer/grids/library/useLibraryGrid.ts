import { createGrid, type ColDef, type GridApi, type GridOptions, type Theme } from 'ag-grid-community';
import { t } from 'i18next';
import { useCallback, useEffect, useLayoutEffect, useRef, useState, type RefObject } from 'react';
import { useTabRef } from '../../tabs/tabMemory';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { DataGridProps } from '../dataGridProps';
import type { GridState } from '../state/gridHandle';
import { GroupHeader } from '../rows/groupRows';
import { useLatest } from '../state/useLatest';
import type { LibraryContext } from './columnContext';
import { columnDefinition, columnLayout, orderColumns } from './columnDefinitions';
import { gridModules, ROW_HEIGHT } from './gridLibrary';
import { PartStore } from './LibraryParts';
import { GroupHeaderPart } from './partComponents';

type ShownRow = GridRow | GroupHeader;

interface LibraryInput<Row extends object> {
  props: DataGridProps<Row>;
  columns: ReadonlyMap<string, AnyColumn>;
  shown: readonly ShownRow[];
  theme: Theme;
  onLayoutChange: () => void;
}

export function useLibraryGrid<Row extends object>(input: LibraryInput<Row>) {
  const { props, columns, shown, theme } = input;
  const { selectedIds } = props;
  const [api, setApi] = useState<GridApi<ShownRow> | null>(null);
  /** The same object as `api`, but already set when the effects of the first render run. */
  const apiRef = useRef<GridApi<ShownRow>>(null);
  const [parts] = useState(() => new PartStore());
  const elementRef = useRef<HTMLDivElement>(null);
  const latest = useLatest(input);
  const drawn = useRef({ columns, rows: shown });
  const layout = useRef(props.initialState ?? {});
  const readLayout = useCallback(() => {
    if (apiRef.current) layout.current = columnLayout(apiRef.current.getColumnState(), layout.current);
    return layout.current;
  }, []);
  const firstRow = useTabRef(`${props.label}: first row`, 0);

  // The library reads its options only when the grid is created. The effects below pass on later changes.
  useLayoutEffect(() => {
    const { columns, shown, props } = latest.current;
    const options: GridOptions<ShownRow> = {
      ...libraryOptions(latest),
      theme,
      context: {
        parts,
        allRows: () => latest.current.props.rows as readonly GridRow[],
        edit: (row, changes) => latest.current.props.onRowEdit?.(row as Row, changes as Partial<Row>),
      } satisfies LibraryContext,
      columnDefs: definitions(columns, props, layout.current),
      rowData: [...shown],
      onFirstDataRendered: ({ api }) => {
        if (firstRow.current > 0) api.ensureIndexVisible(firstRow.current, 'top');
      },
    };
    const created = createGrid(elementRef.current!, options, { modules: gridModules });
    drawn.current = { columns, rows: shown };
    apiRef.current = created;
    setApi(created);
    return () => {
      created.stopEditing();
      readLayout();
      firstRow.current = Math.round(created.getVerticalPixelRange().top / ROW_HEIGHT);
      created.destroy();
    };
  }, [latest, parts, theme, firstRow, readLayout]);

  useLayoutEffect(() => {
    if (!api || drawn.current.columns === columns) return;
    api.setGridOption('columnDefs', definitions(columns, latest.current.props, readLayout()));
    drawn.current.columns = columns;
  }, [api, columns, latest, readLayout]);

  useLayoutEffect(() => {
    if (!api || drawn.current.rows === shown) return;
    showRows(api, drawn.current.rows, shown);
    drawn.current.rows = shown;
  }, [api, shown]);

  useEffect(() => {
    if (api && selectedIds) showSelection(api, new Set(selectedIds));
  }, [api, selectedIds, shown]);

  useEffect(() => {
    const element = elementRef.current;
    if (!api || !element) return;
    const leave = ({ relatedTarget }: FocusEvent) => {
      if (!isStillEditing(element, relatedTarget as Element | null)) api.stopEditing();
    };
    element.addEventListener('focusout', leave);
    return () => element.removeEventListener('focusout', leave);
  }, [api]);

  return { apiRef, elementRef, parts, readLayout };
}

/** Opening the editor's menu or switching to another window does not end the edit. */
function isStillEditing(element: HTMLElement, focused: Element | null): boolean {
  if (!focused) return !document.hasFocus();
  return element.contains(focused) || focused.closest('.MuiPopover-root, .MuiPopper-root') !== null;
}

function definitions<Row extends object>(
  columns: ReadonlyMap<string, AnyColumn>,
  { reorderableColumns = true }: DataGridProps<Row>,
  layout: GridState,
): ColDef[] {
  return orderColumns([...columns.values()], layout.columns?.orderedFields ?? []).map((column) =>
    columnDefinition(column, layout, reorderableColumns),
  );
}

function libraryOptions<Row extends object>(latest: RefObject<LibraryInput<Row>>): GridOptions<ShownRow> {
  const layoutChanged = () => latest.current.onLayoutChange();
  return {
    getRowId: ({ data }) =>
      data instanceof GroupHeader ? data.id : latest.current.props.getRowId(data as Row),
    rowHeight: ROW_HEIGHT,
    rowSelection: { mode: 'multiRow', checkboxes: false, headerCheckbox: false, enableClickSelection: false },
    isFullWidthRow: ({ rowNode }) => rowNode.data instanceof GroupHeader,
    fullWidthCellRenderer: GroupHeaderPart,
    domLayout: latest.current.props.autoHeight ? 'autoHeight' : 'normal',
    animateRows: false,
    suppressColumnMoveAnimation: true,
    suppressDragLeaveHidesColumns: true,
    suppressMaxRenderedRowRestriction: true,
    // Tab leaves the rows, because there can be thousands of them. The arrow keys move between cells.
    tabToNextCell: ({ editing, nextCellPosition }) => editing && (nextCellPosition ?? false),
    focusGridInnerElement: ({ api, fromBottom }) => fromBottom && focusLastCell(api),
    localeText: {
      ariaRowSelect: t('Press SPACE to select this row'),
      ariaRowDeselect: t('Press SPACE to deselect this row'),
    },
    suppressNoRowsOverlay: true,
    // The library's own tooltips would add listeners to every cell. The grid uses `GridTooltip` instead.
    enableBrowserTooltips: true,
    onColumnResized: ({ finished, source }) => {
      if (finished && source === 'uiColumnResized') layoutChanged();
    },
    onColumnMoved: ({ finished, source }) => {
      if (finished && source === 'uiColumnMoved') layoutChanged();
    },
    onColumnVisible: layoutChanged,
    onBodyScroll: ({ api, top }) => {
      const { props, shown } = latest.current;
      if (!props.onScroll) return;
      const { bottom } = api.getVerticalPixelRange();
      props.onScroll({ isAtTop: top <= 0, isAtEnd: bottom >= shown.length * ROW_HEIGHT });
    },
    onColumnPinned: layoutChanged,
  };
}

/** Without this, Shift+Tab into the grid would focus the end of the list. */
function focusLastCell(api: GridApi): boolean {
  const cell = api.getFocusedCell();
  if (cell) api.setFocusedCell(cell.rowIndex, cell.column, cell.rowPinned);
  return cell !== null;
}

/** During a race, only a few rows change every second. Updating them is faster than replacing the whole list. */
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
