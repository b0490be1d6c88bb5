import type { ReactNode, Ref } from 'react';
import type { GridColumn } from './columns/columnModel';
import type { ReadPart } from './export/readAllRows';
import type { GridFilterModel, GridHandle, GridPaginationModel, GridState } from './state/gridHandle';
import type { ContextMenuOption } from './panels/contextMenuOptions';

/** The rows to which a context menu applies. */
export interface GridMenuTarget<Row> {
  /**
   * The ids of the selected rows. If the user right-clicked a row that was not selected, this is only the id of that
   * row.
   */
  selection: readonly string[];
  /** The row that the user right-clicked. */
  row: Row;
}

export interface DataGridProps<Row extends object> {
  columns: readonly NoInfer<GridColumn<Row>>[];
  rows: readonly Row[];
  /** Returns the id of a row. The id must stay the same when the record changes. */
  getRowId: (row: Row) => string;
  /** The name of the grid for screen readers. */
  label: string;
  apiRef?: Ref<GridHandle>;

  loading?: boolean;
  /** An error message that replaces the rows, for example after a failed request. */
  error?: string | null;
  onRetry?: () => void;
  noRowsLabel?: string;
  noResultsLabel?: string;

  /**
   * Content above the column headers. It may contain `GridQuickFilter` and other components that use the grid's
   * context.
   */
  toolbar?: ReactNode;
  /** Replaces the standard footer. If null, the grid has no footer. */
  footer?: ReactNode;
  /** The height in pixels, or as a CSS length. By default, the grid fills its parent element. */
  height?: number | string;
  /** Makes the grid as high as all its rows, so that it does not scroll. Only suitable for a few dozen rows. */
  autoHeight?: boolean;
  minWidth?: number;
  /** Whether columns have a menu for sorting, hiding, pinning and grouping. True by default. */
  columnMenu?: boolean;
  reorderableColumns?: boolean;

  /**
   * If "server", the backend searches the list and returns one page at a time. `rows` then contains only the current
   * page, and `rowCount` is the number of rows on all pages.
   */
  paginationMode?: 'client' | 'server';
  rowCount?: number;
  /**
   * Loads any part of the list from the backend. Needed for exporting all pages, and for filtering by columns that are
   * stored in the backend.
   */
  readPart?: ReadPart<Row>;
  /** The page sizes that the user can choose from. If missing, the grid shows all rows without pages. */
  pageSizeOptions?: readonly number[];
  paginationModel?: GridPaginationModel;
  onPaginationModelChange?: (model: GridPaginationModel) => void;
  filterModel?: GridFilterModel;
  onFilterModelChange?: (model: GridFilterModel) => void;

  selectedIds?: readonly string[];
  onSelectionChange?: (ids: string[]) => void;
  rowMenu?: (target: GridMenuTarget<Row>) => readonly ContextMenuOption[];
  onRowClick?: (row: Row) => void;
  /** Called when the user double-clicks a row or presses Enter. */
  onRowOpen?: (row: Row) => void;
  /**
   * Called with the row and its changed field when the user edits a cell. The cell shows the old value until `rows`
   * contains the new value.
   */
  onRowEdit?: (row: Row, change: Partial<Row>) => void;

  /** The initial layout of the grid. Later changes to this property have no effect. */
  initialState?: GridState;
  /** Called when the user changes the columns, the sorting or the grouping. */
  onStateChange?: (state: GridState) => void;
}
