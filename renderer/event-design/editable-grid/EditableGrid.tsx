import DeleteOutlined from '@mui/icons-material/DeleteOutlined';
import { useCallback } from 'react';
import { DataGrid } from '../../grids/DataGrid';
import type { DataGridProps } from '../../grids/dataGridProps';
import type { GridState } from '../../grids/state/gridHandle';
import { useTabValue } from '../../tabs/useTabValue';
import type { EditableRow } from './useEditableRows';

type EditableGridProps<Row extends EditableRow> = Omit<DataGridProps<Row>, 'getRowId'> & {
  tabId: string;
  deleteLabel: (count: number) => string;
  onDelete: (ids: readonly string[]) => void;
};

const getRowId = (row: EditableRow) => row.__stableId;
const noIds: readonly string[] = [];
const noLayout: GridState = {};

/** For short lists that are edited directly in the cells. Keeps its layout and selection while its tab is open. */
export function EditableGrid<Row extends EditableRow>({
  tabId,
  deleteLabel,
  onDelete,
  ...grid
}: EditableGridProps<Row>) {
  const [layout, updateLayout] = useTabValue(tabId, 'gridState', noLayout);
  const [selected, updateSelected] = useTabValue(tabId, 'selectedRowsIds', noIds);
  const select = useCallback((ids: string[]) => updateSelected(() => ids), [updateSelected]);
  return (
    <DataGrid
      {...grid}
      getRowId={getRowId}
      height="clamp(320px, 100vh - 490px, 500px)"
      columnMenu={false}
      reorderableColumns={false}
      initialState={layout}
      onStateChange={(state) => updateLayout(() => state)}
      selectedIds={selected.filter((id) => grid.rows.some((row) => getRowId(row) === id))}
      onSelectionChange={select}
      rowMenu={({ selection }) => [
        {
          label: deleteLabel(selection.length),
          icon: <DeleteOutlined fontSize="small" />,
          onClick: () => onDelete(selection),
        },
      ]}
    />
  );
}
