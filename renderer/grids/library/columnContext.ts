import type { ColDef } from 'ag-grid-community';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { PartStore } from './LibraryParts';

export interface LibraryContext {
  parts: PartStore;
  allRows: () => readonly GridRow[];
  edit: (row: GridRow, changes: GridRow) => void;
}

export interface ColumnContext {
  column: AnyColumn;
}

export function columnOf(definition: ColDef): AnyColumn {
  return (definition.context as ColumnContext).column;
}
