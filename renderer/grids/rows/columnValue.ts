import { isValidElement, type ReactNode } from 'react';
import type { AnyColumn, GridRow } from '../columns/columnModel';

/** The value for sorting, searching, filtering and exports. */
export function columnValue(column: AnyColumn, row: GridRow): unknown {
  const own = row[column.field];
  return column.valueGetter ? column.valueGetter(own, row) : own;
}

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

/** The text for searches and exports, and for cells without `renderCell`. */
export function columnText(column: AnyColumn, row: GridRow): string {
  const value = columnValue(column, row);
  return column.valueFormatter ? column.valueFormatter(value, row) : plainText(value);
}

/** The name for menus and exports, where the header icon is missing. */
export function columnName({ field, exportName, headerName, renderHeader }: AnyColumn): string {
  return exportName || headerName || renderedNodeText(renderHeader?.()).trim() || field;
}

function renderedNodeText(node: ReactNode): string {
  if (typeof node === 'string' || typeof node === 'number') return String(node);
  if (Array.isArray(node)) return (node as ReactNode[]).map(renderedNodeText).join('');
  return isValidElement<{ children?: ReactNode }>(node) ? renderedNodeText(node.props.children) : '';
}
