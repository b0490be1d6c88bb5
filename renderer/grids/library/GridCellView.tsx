import type { ICellRendererParams } from 'ag-grid-community';
import type { GridRow } from '../columns/columnModel';
import { columnValue } from '../rows/columnValue';
import { columnOf, type LibraryContext } from './columnContext';

/** Draws a cell as its column tells. */
export function GridCellView({
  data,
  colDef,
  context,
}: ICellRendererParams<GridRow, unknown, LibraryContext>) {
  if (!data || !colDef) return null;
  const column = columnOf(colDef);
  return column.renderCell!({
    row: data,
    value: columnValue(column, data),
    field: column.field,
    allRows: context.allRows,
  });
}
