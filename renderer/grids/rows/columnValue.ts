import { isValidElement, type ReactNode } from 'react';
import type { AnyColumn, GridRow } from '../columns/columnModel';

/** What a column sorts, searches, filters and exports of a row. */
export function columnValue(column: AnyColumn, row: GridRow): unknown {
  const own = row[column.field];
  return column.valueGetter ? column.valueGetter(own, row) : own;
}

/** The key under which rows stand together when they are grouped by the column. */
export function groupingValue(column: AnyColumn, row: GridRow): unknown {
  const { groupingValueGetter } = column;
  return groupingValueGetter ? groupingValueGetter(row[column.field], row) : columnValue(column, row);
}

export function isEmptyValue(value: unknown): boolean {
  return value == null || value === '' || (typeof value === 'number' && Number.isNaN(value));
}

/** A value as the user reads it where nothing draws it. */
export function plainText(value: unknown): string {
  if (isEmptyValue(value)) return '';
  return typeof value === 'object' ? JSON.stringify(value) : String(value);
}

/** The text of a cell: what is shown without `renderCell`, searched, and exported. */
export function columnText(column: AnyColumn, row: GridRow): string {
  const value = columnValue(column, row);
  return column.valueFormatter ? column.valueFormatter(value, row) : plainText(value);
}

/** The column's name where it stands without its icon. */
export function columnName({ field, exportName, headerName, renderHeader }: AnyColumn): string {
  return exportName || headerName || renderedNodeText(renderHeader?.()).trim() || field;
}

/** The plain text of drawn content. */
function renderedNodeText(node: ReactNode): string {
  if (typeof node === 'string' || typeof node === 'number') return String(node);
  if (Array.isArray(node)) return (node as ReactNode[]).map(renderedNodeText).join('');
  return isValidElement<{ children?: ReactNode }>(node) ? renderedNodeText(node.props.children) : '';
}
