import type { ReactNode, Ref } from 'react';
import type { GridColumn } from './columns/columnModel';
import type { ReadPart } from './export/readAllRows';
import type { GridFilterModel, GridHandle, GridPaginationModel, GridState } from './state/gridHandle';
import type { ContextMenuOption } from './panels/contextMenuOptions';

export interface GridMenuTarget<Row> {
  /** The selected rows, or only the right-clicked row if it was not selected. */
  selection: readonly string[];
  row: Row;
}

export interface DataGridProps<Row extends object> {
  columns: readonly NoInfer<GridColumn<Row>>[];
  rows: readonly Row[];
  /** The id must stay the same when the record changes. */
  getRowId: (row: Row) => string;
  label: string;
  apiRef?: Ref<GridHandle>;

  loading?: boolean;
  error?: string | null;
  onRetry?: () => void;
  noRowsLabel?: string;
  noResultsLabel?: string;

  toolbar?: ReactNode;
  /** Replaces the standard footer. If null, the grid has no footer. */
  footer?: ReactNode;
  /** In pixels, or a CSS length. By default, the grid fills its parent element. */
  height?: number | string;
  /** Makes the grid as high as all its rows. Only suitable for a few dozen rows. */
  autoHeight?: boolean;
  /**
   * If the grid is narrower, its rows scroll sideways. The toolbar and the footer do not. Not needed if the columns are
   * always wider than this, because they scroll anyway.
   */
  minWidth?: number;
  columnMenu?: boolean;
  reorderableColumns?: boolean;

  /** If "server", the backend searches the list, and `rows` contains only the current page. */
  paginationMode?: 'client' | 'server';
  rowCount?: number;
  /** Needed for exporting all pages, and for filtering by columns that are stored in the backend. */
  readPart?: ReadPart<Row>;
  /** If missing, the grid shows all rows without pages. */
  pageSizeOptions?: readonly number[];
  paginationModel?: GridPaginationModel;
  onPaginationModelChange?: (model: GridPaginationModel) => void;
  filterModel?: GridFilterModel;
  onFilterModelChange?: (model: GridFilterModel) => void;

  onScroll?: (position: { isAtTop: boolean; isAtEnd: boolean }) => void;

  selectedIds?: readonly string[];
  onSelectionChange?: (ids: string[]) => void;
  rowMenu?: (target: GridMenuTarget<Row>) => readonly ContextMenuOption[];
  onRowClick?: (row: Row) => void;
  onRowOpen?: (row: Row) => void;
  onRowEdit?: (row: Row, change: Partial<Row>) => void;

  /** Later changes to this property have no effect. */
  initialState?: GridState;
  onStateChange?: (state: GridState) => void;
}
