import type { GridColumn } from '../../grids/columns/columnModel';

/** The race orders its rows, so no column of a control grid can be sorted or searched by itself. */
export function controlColumns<Row>(
  columns: GridColumn<Row>[],
  hideable: readonly string[],
): GridColumn<Row>[] {
  return columns.map((column) => ({
    ...column,
    sortable: false,
    filterable: false,
    groupable: false,
    hideable: hideable.includes(column.field),
  }));
}
