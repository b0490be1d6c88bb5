import type { ColDef, ColumnState } from 'ag-grid-community';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { GridState } from '../state/gridHandle';
import { columnText, columnValue } from '../rows/columnValue';
import { GroupHeader } from '../rows/groupRows';
import type { ColumnContext, LibraryContext } from './columnContext';
import { CellPart, EditPart, HeaderPart } from './partComponents';

const DEFAULT_WIDTH = 100;

/** The saved layout is applied only when a column is first added to the grid. */
export function columnDefinition(column: AnyColumn, layout: GridState, reorderable: boolean): ColDef {
  const { field } = column;
  const savedWidth = layout.columns?.dimensions?.[field]?.width;
  const align = column.align && `tvk-cell-${column.align}`;
  return {
    colId: field,
    context: { column } satisfies ColumnContext,
    headerName: column.headerName ?? '',
    headerComponent: HeaderPart,
    initialWidth: savedWidth ?? column.width ?? DEFAULT_WIDTH,
    initialFlex: savedWidth === undefined ? column.flex : undefined,
    minWidth: column.minWidth ?? 50,
    maxWidth: column.maxWidth,
    initialHide: layout.columns?.columnVisibilityModel?.[field] === false,
    initialPinned: pinnedSide(layout, field),
    resizable: column.resizable ?? true,
    suppressMovable: !reorderable,
    sortable: false,
    cellClass: align,
    ...cellDefinition(column),
    ...editDefinition(column),
  };
}

function pinnedSide({ pinnedColumns }: GridState, field: string) {
  if (pinnedColumns?.left?.includes(field)) return 'left';
  return pinnedColumns?.right?.includes(field) ? 'right' : undefined;
}

/**
 * A cell with `renderCell` can depend on any field. Its value is the whole row, so that the library redraws it whenever
 * the record changes.
 */
function cellDefinition(column: AnyColumn): ColDef<GridRow | GroupHeader> {
  if (column.renderCell) return { valueGetter: ({ data }) => data, cellRenderer: CellPart };
  return {
    valueGetter: ({ data }) => (data && !(data instanceof GroupHeader) ? columnText(column, data) : ''),
  };
}

function editDefinition(column: AnyColumn): ColDef<GridRow | GroupHeader> {
  const { editable, renderEditCell } = column;
  if (!editable) return {};
  const mayEdit = (row: GridRow | GroupHeader) =>
    !(row instanceof GroupHeader) && (typeof editable === 'function' ? editable(row) : true);
  return {
    editable: ({ data }) => data !== undefined && mayEdit(data),
    // The library's edit event comes too late: if a click ends the edit, the click would be handled first.
    valueSetter: ({ data, newValue, context }) => {
      (context as LibraryContext).edit(data as GridRow, { [column.field]: newValue as unknown });
      // The cell keeps its old value until the grid receives the changed row.
      return false;
    },
    cellEditor: renderEditCell ? EditPart : 'agTextCellEditor',
    // Without this, the editor of a cell with `renderCell` would receive the whole row as its value.
    cellEditorParams: ({ data }: { data: GridRow }) => ({ value: columnValue(column, data) }),
  };
}

/** A column that is not in the saved layout keeps its left neighbour. */
export function orderColumns(columns: readonly AnyColumn[], orderedFields: readonly string[]): AnyColumn[] {
  const byField = new Map(columns.map((column) => [column.field, column]));
  return orderFields([...byField.keys()], orderedFields).map((field) => byField.get(field)!);
}

function orderFields(fields: readonly string[], orderedFields: readonly string[]): string[] {
  const ordered = orderedFields.filter((field) => fields.includes(field));
  fields.forEach((field, index) => {
    if (ordered.includes(field)) return;
    const before = fields[index - 1];
    ordered.splice(before === undefined ? 0 : ordered.indexOf(before) + 1, 0, field);
  });
  return ordered;
}

/** Columns without any values are not in the grid at the moment, so they keep their previous layout. */
export function columnLayout(present: readonly ColumnState[], before: GridState): GridState {
  const fields = present.map(({ colId }) => colId);
  const { columnVisibilityModel, orderedFields = [], dimensions } = before.columns ?? {};
  const pinned = (side: 'left' | 'right') => [
    ...present.filter((column) => column.pinned === side).map(({ colId }) => colId),
    ...(before.pinnedColumns?.[side] ?? []).filter((field) => !fields.includes(field)),
  ];
  return {
    columns: {
      columnVisibilityModel: {
        ...columnVisibilityModel,
        ...Object.fromEntries(present.map(({ colId, hide }) => [colId, !hide])),
      },
      orderedFields: orderFields([...new Set([...orderedFields, ...fields])], fields),
      dimensions: {
        ...dimensions,
        ...Object.fromEntries(
          present.flatMap(({ colId, width, flex }) => (width && !flex ? [[colId, { width }]] : [])),
        ),
      },
    },
    pinnedColumns: { left: pinned('left'), right: pinned('right') },
  };
}
