import type { ReactNode, Ref } from 'react';
import type { GridColumn } from './columns/columnModel';
import type { ReadPart } from './export/readAllRows';
import type { GridFilterModel, GridHandle, GridPaginationModel, GridState } from './state/gridHandle';
import type { ContextMenuOption } from './panels/contextMenuOptions';

/** The rows that a row menu applies to. */
export interface GridMenuTarget<Row> {
  /** The ids of the selected rows, including those on other pages. If the clicked row was not selected, only its id. */
  selection: readonly string[];
  /** The row under the pointer. */
  row: Row;
}

export interface DataGridProps<Row extends object> {
  columns: readonly NoInfer<GridColumn<Row>>[];
  rows: readonly Row[];
  /** Must return the same id after the record has changed. */
  getRowId: (row: Row) => string;
  /** The accessible name of the grid. */
  label: string;
  apiRef?: Ref<GridHandle>;

  loading?: boolean;
  /** Shown instead of the rows, for example after a failed request. */
  error?: string | null;
  onRetry?: () => void;
  noRowsLabel?: string;
  noResultsLabel?: string;

  /** Shown above the columns. It may contain `GridQuickFilter` and other parts that use the grid's context. */
  toolbar?: ReactNode;
  /** Replaces the standard footer. Null removes it. */
  footer?: ReactNode;
  /** In pixels or as a CSS length. By default the grid fills the surrounding element. */
  height?: number | string;
  /** Makes the grid as high as its rows, without scrolling. Only for a few dozen rows. */
  autoHeight?: boolean;
  minWidth?: number;
  /** False hides the menu for sorting, hiding, pinning and grouping. */
  columnMenu?: boolean;
  reorderableColumns?: boolean;

  /**
   * With "server", the backend searches and pages the list. `rows` is then the current page, and `rowCount` the length
   * of the whole list.
   */
  paginationMode?: 'client' | 'server';
  rowCount?: number;
  /** Loads any part of the list from the backend. Needed to export all pages and to filter by stored columns. */
  readPart?: ReadPart<Row>;
  /** Without page sizes, the grid shows all rows in one list. */
  pageSizeOptions?: readonly number[];
  paginationModel?: GridPaginationModel;
  onPaginationModelChange?: (model: GridPaginationModel) => void;
  filterModel?: GridFilterModel;
  onFilterModelChange?: (model: GridFilterModel) => void;

  selectedIds?: readonly string[];
  onSelectionChange?: (ids: string[]) => void;
  rowMenu?: (target: GridMenuTarget<Row>) => readonly ContextMenuOption[];
  onRowClick?: (row: Row) => void;
  /** Called on a double click, and on Enter. */
  onRowOpen?: (row: Row) => void;
  /** Called with the row and the edited field. The grid shows the new value once `rows` contains it. */
  onRowEdit?: (row: Row, change: Partial<Row>) => void;

  /** Only read on the first render. */
  initialState?: GridState;
  /** Called after a change to the columns, the sorting or the grouping. */
  onStateChange?: (state: GridState) => void;
}
