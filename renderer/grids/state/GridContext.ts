import { createContext, useContext, type RefObject } from 'react';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridFilterModel, GridHandle, GridPaginationModel, GridSortItem } from './gridHandle';
import type { GridLocaleText } from '../frame/gridTexts';

export interface GridPaging extends GridPaginationModel {
  rowCount: number;
  pageSizeOptions: readonly number[];
  change: (model: GridPaginationModel) => void;
}

/** What the parts around the rows (headers, toolbar, menus, footer) read of the grid and do with it. */
export interface GridParts {
  handle: GridHandle;
  /** The same handle, as the exports take it. */
  apiRef: RefObject<GridHandle | null>;
  columns: ReadonlyMap<string, AnyColumn>;
  texts: GridLocaleText;
  sortModel: readonly GridSortItem[];
  /** Sorts by the column, or no longer with null; `add` keeps the other sorted columns. */
  sortBy: (field: string, sort: 'asc' | 'desc' | null, add?: boolean) => void;
  filterModel: GridFilterModel;
  canFilterBy: (column: AnyColumn) => boolean;
  setFilterModel: (model: GridFilterModel) => void;
  /** Every row that passes the filters. */
  filteredRows: readonly GridRow[];
  /** The backend searches and pages, so the grid holds one page only. */
  onServer: boolean;
  /** Every row of every page, read anew, in the grid's order; null when the grid holds them all. */
  readAllRows: ((onProgress: (share: number) => void) => Promise<readonly GridRow[]>) | null;
  rowGrouping: readonly string[];
  groupBy: (fields: readonly string[]) => void;
  toggleGroup: (id: string) => void;
  /** Null when all rows stand in one list. */
  paging: GridPaging | null;
  /** Absent when the grid has no column menu. */
  openColumnMenu: ((field: string, position: { top: number; left: number }) => void) | null;
}

export const GridContext = createContext<GridParts | null>(null);

export function useGrid(): GridParts {
  const grid = useContext(GridContext);
  if (!grid) throw new Error('This part stands inside a DataGrid only.');
  return grid;
}
