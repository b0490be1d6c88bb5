import type { ReactNode, Ref } from 'react';
import type { GridColumn } from './columns/columnModel';
import type { ReadPart } from './export/readAllRows';
import type { GridFilterModel, GridHandle, GridPaginationModel, GridState } from './state/gridHandle';
import type { ContextMenuOption } from './panels/contextMenuOptions';

/** What a row menu acts on. */
export interface GridMenuTarget<Row> {
  /** The ids chosen, on other pages too; only the clicked row's when it was not among them. */
  selection: readonly string[];
  /** The row under the pointer. */
  row: Row;
}

export interface DataGridProps<Row extends object> {
  columns: readonly NoInfer<GridColumn<Row>>[];
  rows: readonly Row[];
  /** A row keeps its id for as long as it is the same thing. */
  getRowId: (row: Row) => string;
  /** What the grid shows, told to assistive technology. */
  label: string;
  apiRef?: Ref<GridHandle>;

  loading?: boolean;
  /** Why there are no rows to show. */
  error?: string | null;
  onRetry?: () => void;
  noRowsLabel?: string;
  noResultsLabel?: string;

  /** Stands above the columns; may hold `GridQuickFilter` and other parts that know the grid. */
  toolbar?: ReactNode;
  /** Replaces the standard footer; null for none. */
  footer?: ReactNode;
  /** In pixels, or a CSS length; absent: the height of the surrounding box. */
  height?: number | string;
  /** Grows with its rows instead of scrolling; for a few dozen rows. */
  autoHeight?: boolean;
  minWidth?: number;
  /** False: no sorting, hiding, pinning or grouping by the user. */
  columnMenu?: boolean;
  reorderableColumns?: boolean;

  /** "server": `rows` are one page of `rowCount`, already searched; the grid reports what is asked for. */
  paginationMode?: 'client' | 'server';
  rowCount?: number;
  /** The backend gives any part of the list, so that a file can hold all pages, and filters it by its columns. */
  readPart?: ReadPart<Row>;
  /** Without page sizes all rows stand in one list. */
  pageSizeOptions?: readonly number[];
  paginationModel?: GridPaginationModel;
  onPaginationModelChange?: (model: GridPaginationModel) => void;
  filterModel?: GridFilterModel;
  onFilterModelChange?: (model: GridFilterModel) => void;

  /** The ids of the chosen rows; without them rows cannot be chosen. */
  selectedIds?: readonly string[];
  onSelectionChange?: (ids: string[]) => void;
  rowMenu?: (target: GridMenuTarget<Row>) => readonly ContextMenuOption[];
  onRowClick?: (row: Row) => void;
  /** A double click on a row, or Enter. */
  onRowOpen?: (row: Row) => void;
  /** An edited cell: its row, and the one field that changes. The grid shows what `rows` then holds. */
  onRowEdit?: (row: Row, change: Partial<Row>) => void;

  /** Taken when the grid appears. */
  initialState?: GridState;
  /** After a change of columns, sorting or grouping. */
  onStateChange?: (state: GridState) => void;
}
