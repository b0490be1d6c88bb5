import type { CustomCellEditorProps } from 'ag-grid-react';
import { useState } from 'react';
import type { GridRow } from '../columns/columnModel';
import { columnValue } from '../rows/columnValue';
import { columnOf, type LibraryContext } from './columnContext';

/** Draws a cell under edit as its column tells. */
export function GridEditView(props: CustomCellEditorProps<GridRow, unknown, LibraryContext>) {
  const { data, colDef, context, onValueChange, stopEditing } = props;
  const column = columnOf(colDef);
  const [value, setValue] = useState(() => columnValue(column, data));

  return column.renderEditCell!({
    row: data,
    value,
    field: column.field,
    allRows: context.allRows,
    setValue: (edited) => {
      setValue(edited);
      onValueChange(edited);
    },
    finish: () => stopEditing(),
  });
}
