import { createContext, useContext, type RefObject } from 'react';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridFilterModel, GridHandle, GridPaginationModel, GridSortItem } from './gridHandle';
import type { GridLocaleText } from '../frame/gridTexts';

export interface GridPaging extends GridPaginationModel {
  rowCount: number;
  pageSizeOptions: readonly number[];
  change: (model: GridPaginationModel) => void;
}

/** The grid's state and actions for its headers, toolbar, menus and footer. */
export interface GridParts {
  handle: GridHandle;
  /** `handle` as a ref, for the exports. */
  apiRef: RefObject<GridHandle | null>;
  columns: ReadonlyMap<string, AnyColumn>;
  texts: GridLocaleText;
  sortModel: readonly GridSortItem[];
  /** Sorts by this column, or removes it from the sorting if `sort` is null. `add` keeps the other sorted columns. */
  sortBy: (field: string, sort: 'asc' | 'desc' | null, add?: boolean) => void;
  filterModel: GridFilterModel;
  canFilterBy: (column: AnyColumn) => boolean;
  setFilterModel: (model: GridFilterModel) => void;
  filteredRows: readonly GridRow[];
  /** Whether the backend searches and pages, so that the grid holds only one page. */
  onServer: boolean;
  /** Loads the rows of all pages, in the grid's order. Null if the grid already holds all rows. */
  readAllRows: ((onProgress: (share: number) => void) => Promise<readonly GridRow[]>) | null;
  rowGrouping: readonly string[];
  groupBy: (fields: readonly string[]) => void;
  toggleGroup: (id: string) => void;
  /** Null if the grid shows all rows in one list. */
  paging: GridPaging | null;
  /** Null if the grid has no column menu. */
  openColumnMenu: ((field: string, position: { top: number; left: number }) => void) | null;
}

export const GridContext = createContext<GridParts | null>(null);

export function useGrid(): GridParts {
  const grid = useContext(GridContext);
  if (!grid) throw new Error('This part stands inside a DataGrid only.');
  return grid;
}
