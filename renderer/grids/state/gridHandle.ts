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
  /** As typed. For "isAnyOf", a list separated by commas. */
  value?: string;
}

export interface GridFilterModel {
  items: GridFilterItem[];
  /** How the filters are combined. "and" by default. */
  logicOperator?: 'and' | 'or';
  /** The words of the quick search. A row must contain all of them. */
  quickFilterValues?: string[];
}

export interface GridPaginationModel {
  /** The first page is 0. */
  page: number;
  pageSize: number;
}

/** The layout of a grid. Screens store it and restore it. */
export interface GridState {
  columns?: {
    /** False hides a column. Columns that are not listed are visible. */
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

/** What screens and exports can read from a grid and do with it. */
export interface GridHandle {
  /** In the order on screen. */
  visibleColumns: () => AnyColumn[];
  column: (field: string) => AnyColumn | undefined;
  /** The rows that pass the filters, in the grid's order. Includes other pages and collapsed groups. */
  filteredRows: () => readonly GridRow[];
  /** The number of rows on all pages. Null if the grid holds all rows. */
  rowsOnAllPages: () => number | null;
  exportState: () => GridState;
  setColumnVisible: (field: string, visible: boolean) => void;
  pinColumn: (field: string, side: 'left' | 'right' | null) => void;
  groupBy: (fields: readonly string[]) => void;
  setFilterModel: (model: GridFilterModel) => void;
  scrollToRow: (id: string) => void;
}
