import type { AnyColumn, GridRow } from '../columns/columnModel';

export interface GridSortItem {
  field: string;
  sort: 'asc' | 'desc';
}

export interface GridFilterItem {
  id?: string | number;
  field: string;
  is_custom?: boolean;
  operator: string;
  /** The text that the user typed. For "isAnyOf", it is a comma-separated list. */
  value?: string;
}

export interface GridFilterModel {
  items: GridFilterItem[];
  /** Whether a row must match all filters ("and") or at least one filter ("or"). "and" by default. */
  logicOperator?: 'and' | 'or';
  /** The words of the quick search. A row must contain all of these words. */
  quickFilterValues?: string[];
}

export interface GridPaginationModel {
  /** The number of the current page, starting at 0. */
  page: number;
  pageSize: number;
}

/** The layout of a grid. Screens save it, and restore it when the grid opens again. */
export interface GridState {
  columns?: {
    /** Whether each column is visible. Columns that are missing here are visible. */
    columnVisibilityModel?: Record<string, boolean>;
    orderedFields?: string[];
    dimensions?: Record<string, { width: number }>;
  };
  pinnedColumns?: { left?: string[]; right?: string[] };
  sorting?: { sortModel: GridSortItem[] };
  rowGrouping?: { model: string[] };
  filter?: { filterModel: GridFilterModel };
  pagination?: { paginationModel: GridPaginationModel };
  preferencePanel?: unknown;
}

/** The functions of a grid that screens and exports can call. */
export interface GridHandle {
  /** Returns the visible columns in the order on screen. */
  visibleColumns: () => AnyColumn[];
  column: (field: string) => AnyColumn | undefined;
  /**
   * Returns the rows that match the filters, in the order of the grid. Includes the rows of collapsed groups, and of
   * all pages that the grid has loaded.
   */
  filteredRows: () => readonly GridRow[];
  /**
   * Returns the number of rows on all pages if the backend pages the list. Returns null if the grid contains all rows.
   */
  rowsOnAllPages: () => number | null;
  exportState: () => GridState;
  setColumnVisible: (field: string, visible: boolean) => void;
  pinColumn: (field: string, side: 'left' | 'right' | null) => void;
  groupBy: (fields: readonly string[]) => void;
  setFilterModel: (model: GridFilterModel) => void;
  scrollToRow: (id: string) => void;
}
