import type { ColDef } from 'ag-grid-community';
import type { GridColumn, GridRow } from '../columns/columnModel';
import type { PartStore } from './LibraryParts';

/** What the library hands to every cell it draws. */
export interface LibraryContext {
  parts: PartStore;
  allRows: () => readonly GridRow[];
}

/** Our record of a column, carried by the library's own definition. */
export interface ColumnContext {
  column: GridColumn;
}

export function columnOf(definition: ColDef): GridColumn {
  return (definition.context as ColumnContext).column;
}
