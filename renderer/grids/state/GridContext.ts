import { createContext, useContext, type RefObject } from 'react';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridFilterModel, GridHandle, GridPaginationModel, GridSortItem } from './gridHandle';
import type { GridLocaleText } from '../frame/gridTexts';

export interface GridPaging extends GridPaginationModel {
  rowCount: number;
  pageSizeOptions: readonly number[];
  change: (model: GridPaginationModel) => void;
}

export interface GridParts {
  handle: GridHandle;
  apiRef: RefObject<GridHandle | null>;
  columns: ReadonlyMap<string, AnyColumn>;
  texts: GridLocaleText;
  sortModel: readonly GridSortItem[];
  /**
   * If `sort` is null, stops sorting by this column. If `add` is true, the grid stays sorted by its other columns too.
   */
  sortBy: (field: string, sort: 'asc' | 'desc' | null, add?: boolean) => void;
  filterModel: GridFilterModel;
  canFilterBy: (column: AnyColumn) => boolean;
  setFilterModel: (model: GridFilterModel) => void;
  filteredRows: readonly GridRow[];
  /** Whether the grid contains only the current page, because the backend searches and pages the list. */
  onServer: boolean;
  /** In the order of the grid. Null if the grid already contains all rows. */
  readAllRows: ((onProgress: (share: number) => void) => Promise<readonly GridRow[]>) | null;
  rowGrouping: readonly string[];
  groupBy: (fields: readonly string[]) => void;
  toggleGroup: (id: string) => void;
  paging: GridPaging | null;
  openColumnMenu: ((field: string, position: { top: number; left: number }) => void) | null;
}

export const GridContext = createContext<GridParts | null>(null);

export function useGrid(): GridParts {
  const grid = useContext(GridContext);
  if (!grid) throw new Error('This part stands inside a DataGrid only.');
  return grid;
}
