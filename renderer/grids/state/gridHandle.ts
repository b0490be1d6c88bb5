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
  /** For "isAnyOf", a comma-separated list. */
  value?: string;
}

export interface GridFilterModel {
  items: GridFilterItem[];
  /** "and" by default. */
  logicOperator?: 'and' | 'or';
  /** A row must contain all of these words. */
  quickFilterValues?: string[];
}

export interface GridPaginationModel {
  /** Starts at 0. */
  page: number;
  pageSize: number;
}

export interface GridState {
  columns?: {
    /** Columns that are missing here are visible. */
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

export interface GridHandle {
  /** In the order on screen. */
  visibleColumns: () => AnyColumn[];
  column: (field: string) => AnyColumn | undefined;
  /** In the order of the grid. Includes the rows of collapsed groups, and of all pages that the grid has loaded. */
  filteredRows: () => readonly GridRow[];
  /** Null if the grid contains all rows. */
  rowsOnAllPages: () => number | null;
  exportState: () => GridState;
  setColumnVisible: (field: string, visible: boolean) => void;
  pinColumn: (field: string, side: 'left' | 'right' | null) => void;
  groupBy: (fields: readonly string[]) => void;
  setFilterModel: (model: GridFilterModel) => void;
  scrollToRow: (id: string) => void;
}
