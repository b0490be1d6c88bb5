import { isValidElement, type ReactNode } from 'react';
import type { AnyColumn, GridRow } from '../columns/columnModel';

/** The value of a column for sorting, searching, filtering and exports. */
export function columnValue(column: AnyColumn, row: GridRow): unknown {
  const own = row[column.field];
  return column.valueGetter ? column.valueGetter(own, row) : own;
}

/** The value by which the column groups its rows. */
export function groupingValue(column: AnyColumn, row: GridRow): unknown {
  const { groupingValueGetter } = column;
  return groupingValueGetter ? groupingValueGetter(row[column.field], row) : columnValue(column, row);
}

export function isEmptyValue(value: unknown): boolean {
  return value == null || value === '' || (typeof value === 'number' && Number.isNaN(value));
}

export function plainText(value: unknown): string {
  if (isEmptyValue(value)) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

/** The text of a cell for searches and exports. Cells without a `renderCell` also show it. */
export function columnText(column: AnyColumn, row: GridRow): string {
  const value = columnValue(column, row);
  return column.valueFormatter ? column.valueFormatter(value, row) : plainText(value);
}

/** The name of a column for menus and exports, which do not show its icon. */
export function columnName({ field, exportName, headerName, renderHeader }: AnyColumn): string {
  return exportName || headerName || renderedNodeText(renderHeader?.()).trim() || field;
}

function renderedNodeText(node: ReactNode): string {
  if (typeof node === 'string' || typeof node === 'number') return String(node);
  if (Array.isArray(node)) return (node as ReactNode[]).map(renderedNodeText).join('');
  return isValidElement<{ children?: ReactNode }>(node) ? renderedNodeText(node.props.children) : '';
}
