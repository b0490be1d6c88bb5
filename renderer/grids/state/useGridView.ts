/*
 * Runs the rows of a grid through a chain of memoised steps: sort, filter, group, then cut out the
 * current page. Each step starts again only when its own inputs change, so turning a page neither
 * sorts nor groups. In server mode the filter and the page cut are skipped, because the rows that
 * arrive are already one page of the result. The setters returned at the end change the state that
 * feeds this chain.
 */
import { useEffect, useMemo, useState } from 'react';
import { useTabState } from '../../tabs/tabMemory';
import { sortInSlices } from '../../ui/files/inSlices';
import type { AnyColumn, GridRow } from '../columns/columnModel';
import type { DataGridProps } from '../dataGridProps';
import type { GridPaging } from './GridContext';
import type { GridFilterModel, GridPaginationModel, GridSortItem } from './gridHandle';
import { rowFilter } from '../rows/filterRows';
import { groupRows } from '../rows/groupRows';
import { sortRows } from '../rows/sortRows';

const noFilter: GridFilterModel = { items: [] };
const noneCollapsed: ReadonlySet<string> = new Set();

/** Sorts, filters and groups the rows of a grid, and selects the rows of the current page. */
export function useGridView<Row extends object>(
  props: DataGridProps<Row>,
  columns: ReadonlyMap<string, AnyColumn>,
) {
  const {
    label,
    rows,
    initialState,
    paginationMode = 'client',
    pageSizeOptions,
    onFilterModelChange,
  } = props;
  const onServer = paginationMode === 'server';
  const [sortModel, setSortModel] = useState<readonly GridSortItem[]>(initialState?.sorting?.sortModel ?? []);
  const [rowGrouping, setRowGrouping] = useState<readonly string[]>(initialState?.rowGrouping?.model ?? []);
  const [collapsed, setCollapsed] = useTabState<ReadonlySet<string>>(`${label}: folded`, noneCollapsed);
  const [ownFilter, setOwnFilter] = useTabState(
    `${label}: filter`,
    initialState?.filter?.filterModel ?? noFilter,
  );
  const [ownPage, setOwnPage] = useTabState<GridPaginationModel>(
    `${label}: page`,
    initialState?.pagination?.paginationModel ?? { page: 0, pageSize: pageSizeOptions?.[0] ?? 100 },
  );
  // A model passed in the props wins over the grid's own state. The setters below still write the
  // own state as well as informing the parent.
  const filterModel = props.filterModel ?? ownFilter;
  const pageModel = props.paginationModel ?? ownPage;

  // Sorts before filtering, so that the rows are not sorted again when the search text changes.
  const sorted = useMemo(
    () => sortRows(rows as readonly GridRow[], columns, sortModel),
    [rows, columns, sortModel],
  );

  const filtered = useMemo(() => {
    const passes = onServer ? null : rowFilter(filterModel, columns);
    return passes ? sorted.filter(passes) : sorted;
  }, [sorted, filterModel, columns, onServer]);

  // A grouping field without a matching column is dropped by flatMap instead of leaving a hole in
  // the list.
  const grouping = useMemo(
    () => ({ columns: rowGrouping.flatMap((field) => columns.get(field) ?? []), sortModel, collapsed }),
    [columns, rowGrouping, sortModel, collapsed],
  );
  const grouped = useMemo(() => groupRows(filtered, grouping), [filtered, grouping]);

  const pagesHere = !onServer && pageSizeOptions !== undefined;
  const { pageSize } = pageModel;
  // Limits the page when a filter or a collapsed group shortens the list. With 230 entries and 100
  // per page the last page is 2, so a stored page 7 becomes 2. An empty list gives page 0 instead
  // of -1.
  const page = pagesHere
    ? Math.min(pageModel.page, Math.max(0, Math.ceil(grouped.shown.length / pageSize) - 1))
    : pageModel.page;
  const shown = useMemo(
    () => (pagesHere ? grouped.shown.slice(page * pageSize, (page + 1) * pageSize) : grouped.shown),
    [grouped, pagesHere, page, pageSize],
  );

  const paging: GridPaging | null = pageSizeOptions
    ? {
        page,
        pageSize,
        pageSizeOptions,
        rowCount: onServer ? (props.rowCount ?? rows.length) : grouped.shown.length,
        change: (model) => {
          setOwnPage(model);
          props.onPaginationModelChange?.(model);
        },
      }
    : null;

  const rowCount = paging?.rowCount ?? 0;
  // With 200 rows left and 100 per page, page 2 starts at 200 and is gone, so the effect asks for
  // page 1. A count of 0 is excluded because it would lead to page -1. The effect runs after every
  // render, and this condition is what stops it once the page is valid.
  const isPageGone = onServer && rowCount > 0 && page * pageSize >= rowCount;
  useEffect(() => {
    if (isPageGone) paging?.change({ page: Math.ceil(rowCount / pageSize) - 1, pageSize });
  });

  return {
    onServer,
    sortModel,
    // With add, the field moves to the end of the sort order and the other fields keep their
    // places. Without add it replaces them all. A null sort removes the field, or clears the whole
    // order without add.
    sortBy: (field: string, sort: 'asc' | 'desc' | null, add = false) => {
      const others = add ? sortModel.filter((item) => item.field !== field) : [];
      setSortModel(sort ? [...others, { field, sort }] : others);
    },
    rowGrouping,
    groupBy: setRowGrouping,
    toggleGroup: (id: string) =>
      setCollapsed((before) => {
        // Changes a copy, because React compares state by identity and the initial set is a shared
        // constant.
        const after = new Set(before);
        if (!after.delete(id)) after.add(id);
        return after;
      }),
    filterModel,
    // Returns only the grid's own page to 0. A parent that controls the page resets it itself, as
    // onFilterChange in usePagedSearch does.
    setFilterModel: (model: GridFilterModel) => {
      setOwnFilter(model);
      setOwnPage((before) => ({ ...before, page: 0 }));
      onFilterModelChange?.(model);
    },
    paging,
    /** In the order of the grid. If the backend pages the list, these are only the rows of the current page. */
    filteredRows: grouped.rows,
    // Puts any given list into the current sort and group order without filtering it or cutting it
    // into pages.
    async inOrder(list: readonly GridRow[]) {
      const inSortOrder = await sortInSlices(list, (part) => sortRows(part, columns, sortModel));
      return groupRows(inSortOrder, grouping).rows;
    },
    shown,
  };
}
