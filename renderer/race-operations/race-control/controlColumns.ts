import type { GridColumn } from '../../grids/columns/columnModel';

/**
 * The columns cannot be sorted or searched, because the backend sorts and searches the rows. They are separate
 * arguments, so that the compiler rejects a column whose field the rows do not have.
 */
export function controlColumns<Row>(
  hideable: readonly string[],
  ...columns: GridColumn<Row>[]
): GridColumn<Row>[] {
  return columns.map((column) => ({
    ...column,
    sortable: false,
    filterable: false,
    groupable: false,
    hideable: hideable.includes(column.field),
  }));
}
