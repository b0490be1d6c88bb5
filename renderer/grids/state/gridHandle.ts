import type { AnyColumn, GridRow } from '../columns/columnModel';

export interface GridSortItem {
  field: string;
  sort: 'asc' | 'desc';
}

export interface GridFilterItem {
  id?: string | number;
  field: string;
  /** The field is a custom one of the event. */
  is_custom?: boolean;
  operator: string;
  /** As typed; "isAnyOf" takes several texts with commas between them. */
  value?: string;
}

export interface GridFilterModel {
  items: GridFilterItem[];
  /** How the items join; "and" unless set. */
  logicOperator?: 'and' | 'or';
  /** The words of the quick search; a row must hold them all. */
  quickFilterValues?: string[];
}

export interface GridPaginationModel {
  /** Counted from 0. */
  page: number;
  pageSize: number;
}

/** The layout of a grid as screens store and restore it; every part may be missing. */
export interface GridState {
  columns?: {
    /** False hides a column; columns not named are shown. */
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

/** What screens and exports may ask of a grid that is shown. */
export interface GridHandle {
  /** The columns in sight, in the order on screen. */
  visibleColumns: () => AnyColumn[];
  column: (field: string) => AnyColumn | undefined;
  /** The rows that the filters let through, sorted and group by group: all pages, folded groups too. */
  filteredRows: () => readonly GridRow[];
  /** How many rows there are on all pages, when the grid holds only one of them; else null. */
  rowsOnAllPages: () => number | null;
  exportState: () => GridState;
  setColumnVisible: (field: string, visible: boolean) => void;
  pinColumn: (field: string, side: 'left' | 'right' | null) => void;
  groupBy: (fields: readonly string[]) => void;
  setFilterModel: (model: GridFilterModel) => void;
  scrollToRow: (id: string) => void;
}
