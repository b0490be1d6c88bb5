/*
 * Connects the grid library, the view (sorting, grouping, filtering, paging) and the row selection
 * into one set of values for the grid component. The view decides which rows are shown, and the
 * library and the selection both work on those rows. Callers control the grid through a handle,
 * which reads the current view through a ref and so needs no rebuilding when the view changes.
 * Mouse and keyboard events go to headers first, then to group rows for keys, and otherwise to the
 * selection. State changes are reported from two places: layout changes by the library, sorting
 * and grouping by an effect.
 */
import { useTheme } from '@mui/material';
import {
  useEffect,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
  type KeyboardEvent,
  type MouseEvent,
} from 'react';
import { useTranslation } from 'react-i18next';
import type { AnyColumn, GridRow } from './columns/columnModel';
import type { DataGridProps } from './dataGridProps';
import { readAllRows, type ReadPart } from './export/readAllRows';
import type { GridParts } from './state/GridContext';
import type { GridHandle, GridState } from './state/gridHandle';
import { buildGridLocaleText } from './frame/gridTexts';
import { columnOf } from './library/columnContext';
import { nextSort } from './library/GridHeader';
import { gridTheme } from './library/gridLibrary';
import { headerFieldAt, rowIdAt } from './library/libraryIds';
import { useLibraryGrid } from './library/useLibraryGrid';
import { GroupHeader } from './rows/groupRows';
import { useGridView } from './state/useGridView';
import { useLatest } from './state/useLatest';
import { useRowSelection } from './state/useRowSelection';

interface ColumnMenuTarget {
  field: string;
  position: { top: number; left: number };
}

export function useDataGrid<Row extends object>(props: DataGridProps<Row>) {
  const { columns: columnList, onStateChange, columnMenu: hasColumnMenu = true } = props;
  const { t } = useTranslation();
  const texts = useMemo(() => buildGridLocaleText(t), [t]);
  // Depends on the identity of the list, so a caller that passes a new array on each render has
  // the map rebuilt each time.
  const columns = useMemo(() => columnsByField(columnList as readonly AnyColumn[]), [columnList]);
  const rootRef = useRef<HTMLDivElement>(null);
  const [menuTarget, setMenuTarget] = useState<ColumnMenuTarget | null>(null);

  const view = useGridView(props, columns);
  const theme = gridTheme(useTheme());
  const {
    apiRef: library,
    elementRef,
    parts: libraryParts,
    readLayout,
  } = useLibraryGrid({
    theme,
    props,
    columns,
    shown: view.shown,
    // `handle` is declared further down, so this callback may run only after the render has passed
    // that line.
    onLayoutChange: () => onStateChange?.(handle.exportState()),
  });
  const selection = useRowSelection(props, view.shown, rootRef);
  // Lets the handle and the effect below read current values without listing them as dependencies.
  const latest = useLatest({ view, columns, onStateChange });

  const handle = useMemo<GridHandle>(() => {
    const exportState = (): GridState => {
      const { view } = latest.current;
      // The sort and grouping lists are copied, so changing the exported lists doesn't change the
      // view's own. Pagination is included only if the view has paging.
      return {
        ...readLayout(),
        sorting: { sortModel: [...view.sortModel] },
        rowGrouping: { model: [...view.rowGrouping] },
        filter: { filterModel: view.filterModel },
        ...(view.paging && {
          pagination: { paginationModel: { page: view.paging.page, pageSize: view.paging.pageSize } },
        }),
      };
    };
    return {
      // Gives an empty list as long as the library has no grid yet.
      visibleColumns: () =>
        (library.current?.getAllDisplayedColumns() ?? []).map((column) => columnOf(column.getColDef())),
      column: (field) => latest.current.columns.get(field),
      filteredRows: () => latest.current.view.filteredRows,
      // Gives a number only if the backend has more rows than are loaded: with 50 rows loaded of
      // 340 it is 340. Null means that there is nothing beyond `filteredRows`.
      rowsOnAllPages: () => {
        const { onServer, paging, filteredRows } = latest.current.view;
        return onServer && paging && paging.rowCount > filteredRows.length ? paging.rowCount : null;
      },
      exportState,
      setColumnVisible: (field, visible) => library.current?.setColumnsVisible([field], visible),
      pinColumn: (field, side) => library.current?.setColumnsPinned([field], side),
      groupBy: (fields) => latest.current.view.groupBy(fields),
      setFilterModel: (model) => latest.current.view.setFilterModel(model),
      scrollToRow: (id) => {
        // An id without a row node is ignored.
        const node = library.current?.getRowNode(id);
        if (node) library.current?.ensureNodeVisible(node);
      },
    };
  }, [latest, library, readLayout]);
  useImperativeHandle(props.apiRef, () => handle, [handle]);
  // The same handle in the form of a ref, for the grid's own parts, whether or not the caller
  // passed an `apiRef`.
  const apiRef = useMemo(() => ({ current: handle }), [handle]);

  const { sortModel, rowGrouping } = view;
  // Skips the first run of the effect, so mounting the grid doesn't report its initial state as a
  // change.
  const shownOnce = useRef(false);
  useEffect(() => {
    if (shownOnce.current) latest.current.onStateChange?.(handle.exportState());
    shownOnce.current = true;
  }, [sortModel, rowGrouping, handle, latest]);

  const openColumnMenu = hasColumnMenu
    ? (field: string, position: { top: number; left: number }) => setMenuTarget({ field, position })
    : null;
  const { readPart, getRowId } = props;
  const parts: GridParts = {
    ...view,
    handle,
    apiRef,
    columns,
    texts,
    openColumnMenu,
    // If the backend filters, a column qualifies only if its text is stored there and `readPart`
    // is given. Otherwise the column's own `filterable` setting decides, which is true by default.
    canFilterBy: ({ filterable = true, isStoredText = false }) =>
      filterable && (!view.onServer || (readPart !== undefined && isStoredText)),
    readAllRows: readPart
      ? async (onProgress) => {
          const idOf = getRowId as (row: GridRow) => string;
          // The parts arrive as the backend delivers them, so the view puts the complete list in
          // its order.
          return view.inOrder(await readAllRows(readPart as ReadPart<GridRow>, idOf, onProgress));
        }
      : null,
  };

  return {
    parts,
    rootRef,
    rootEvents: {
      ...selection.events,
      onContextMenu: (event: MouseEvent<HTMLElement>) => {
        const field = headerFieldAt(event.target);
        // Outside a header, or without a column menu, the event belongs to the row selection.
        if (!field || !openColumnMenu) return selection.events.onContextMenu(event);
        event.preventDefault();
        openColumnMenu(field, { left: event.clientX, top: event.clientY });
      },
      onKeyDown: (event: KeyboardEvent<HTMLElement>) => {
        const field = headerFieldAt(event.target);
        if (!field) {
          // Keys on a group row never reach the selection: Enter and Space toggle the group, and
          // others do nothing here.
          const header = groupHeaderAt(event.target, view.shown);
          if (!header) return selection.events.onKeyDown(event);
          if (event.key !== 'Enter' && event.key !== ' ') return;
          // Space would otherwise scroll the page.
          event.preventDefault();
          return view.toggleGroup(header.id);
        }
        // A column is sortable unless it says otherwise, and so is a field that is missing from
        // the map.
        if (event.key === 'Enter' && (columns.get(field)?.sortable ?? true)) {
          const sort = sortModel.find((item) => item.field === field)?.sort;
          view.sortBy(field, nextSort(sort), event.shiftKey);
        }
        if (event.key === 'ArrowDown' && event.altKey && openColumnMenu) {
          // A key press has no pointer position, so the menu opens at the lower left corner of the
          // focused element.
          const { left, bottom } = (event.target as Element).getBoundingClientRect();
          openColumnMenu(field, { left, top: bottom });
        }
      },
    },
    libraryRef: elementRef,
    libraryParts,
    rowMenu: selection.menu,
    columnMenu: { target: menuTarget, close: () => setMenuTarget(null) },
  };
}

/** If a custom field has the same `field` as a built-in column, only the first column is kept. */
function columnsByField(columns: readonly AnyColumn[]): ReadonlyMap<string, AnyColumn> {
  const byField = new Map<string, AnyColumn>();
  for (const column of columns) if (!byField.has(column.field)) byField.set(column.field, column);
  return byField;
}

/**
 * Gives undefined for ordinary rows and for targets outside rows, which tells the key handler to
 * pass the event on.
 */
function groupHeaderAt(target: EventTarget, shown: readonly unknown[]): GroupHeader | undefined {
  const id = rowIdAt(target);
  return shown.find((row): row is GroupHeader => row instanceof GroupHeader && row.id === id);
}
