import type { GridColumn } from '../../grids/columns/columnModel';

/**
 * Turns off sorting and searching in the grid, because the backend sorts and searches the rows. Each column is a
 * separate argument, so that the compiler checks its field.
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
