import type { GridColumn } from '../../grids/columns/columnModel';

/**
 * The race orders its rows, so no column of a control grid can be sorted or searched by itself. They are arguments, not a
 * list, so that the compiler looks at each and refuses one whose field the rows lack.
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
