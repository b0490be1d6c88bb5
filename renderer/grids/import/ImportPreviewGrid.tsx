import { useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import type { GridColumn } from '../columns/columnModel';
import { DataGrid } from '../DataGrid';

/** The window would freeze if the grid loaded all rows of a long file at once. */
const PAGE_SIZES = [1000];
const FIRST_PAGE = { page: 0, pageSize: 1000 };

interface PreviewRow<Item> {
  id: string;
  item: Item;
}

export interface PreviewColumn<Item> extends Pick<
  GridColumn<PreviewRow<Item>>,
  'headerName' | 'renderHeader' | 'renderCell' | 'minWidth'
> {
  valueOf: (item: Item) => unknown;
}

interface ImportPreviewGridProps<Item> {
  columns: readonly PreviewColumn<Item>[];
  rows: readonly Item[];
  loading: boolean;
}

const getRowId = ({ id }: { id: string }) => id;

export function ImportPreviewGrid<Item>({ columns, rows, loading }: ImportPreviewGridProps<Item>) {
  const { t } = useTranslation();
  const [paging, setPaging] = useState(FIRST_PAGE);
  const model = paging.page * paging.pageSize < rows.length ? paging : FIRST_PAGE;
  const shown = useMemo(() => {
    const from = model.page * model.pageSize;
    return rows.slice(from, from + model.pageSize).map((item, index) => ({ id: String(from + index), item }));
  }, [rows, model]);
  const gridColumns = useMemo(
    () =>
      columns.map(({ valueOf, ...column }, index): GridColumn<PreviewRow<Item>> => ({
        field: `column${index}`,
        minWidth: 200,
        flex: 1,
        sortable: false,
        valueGetter: (_, { item }) => valueOf(item),
        ...column,
      })),
    [columns],
  );
  return (
    <DataGrid
      label={t('Preview')}
      height={300}
      columns={gridColumns}
      rows={shown}
      getRowId={getRowId}
      loading={loading}
      columnMenu={false}
      footer={rows.length > model.pageSize ? undefined : null}
      paginationMode="server"
      rowCount={rows.length}
      pageSizeOptions={PAGE_SIZES}
      paginationModel={model}
      onPaginationModelChange={setPaging}
    />
  );
}
