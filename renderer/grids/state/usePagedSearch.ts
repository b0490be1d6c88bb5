/*
 * Keeps page, filter and outside selection in tab state under the name of the list, and derives
 * from them the window that a backend request needs. Page changes go through nextPaging, which
 * keeps the old object when nothing changes and so avoids a new window. A changed filter or
 * selection leads back to page 0, since the old offset may lie beyond the new result.
 */
import { useCallback, useMemo } from 'react';
import { useTabState } from '../../tabs/tabMemory';
import type { GridFilterModel, GridPaginationModel } from './gridHandle';
import { FIRST_PAGE, nextPaging } from './paging';
import { getQuickFilterText } from '../rows/quickFilterText';
import { useColumnFilter } from './useColumnFilter';

const NO_FILTER: GridFilterModel = { items: [] };

interface PagedSearchOptions {
  pageSize?: number;
  /** Identifies the active filters outside the grid. When they change, the grid returns to the first page. */
  selection?: string;
}

/** Stores the page, search and filters of a grid whose list is paged by the backend. */
export function usePagedSearch(
  list: string,
  { pageSize = FIRST_PAGE.pageSize, selection = '' }: PagedSearchOptions = {},
) {
  const [paging, setPaging] = useTabState(`${list}: page`, { page: 0, pageSize });
  const [filterModel, setFilterModel] = useTabState(`${list}: filter`, NO_FILTER);
  const search = getQuickFilterText(filterModel);
  const column_filter = useColumnFilter(filterModel);

  const [pagedSelection, setPagedSelection] = useTabState(`${list}: selection`, selection);
  // Storing the new selection makes both values equal on the next render, which ends the
  // repetition. The page is therefore reset once for each change.
  if (selection !== pagedSelection) {
    setPagedSelection(selection);
    setPaging({ ...paging, page: 0 });
  }

  const showFirstPage = useCallback(
    () => setPaging((current) => nextPaging(current, { ...current, page: 0 })),
    [setPaging],
  );
  const onPagingChange = useCallback(
    (wanted: GridPaginationModel) => setPaging((current) => nextPaging(current, wanted)),
    [setPaging],
  );
  const onFilterChange = useCallback(
    (filter: GridFilterModel) => {
      setFilterModel(filter);
      showFirstPage();
    },
    [setFilterModel, showFirstPage],
  );

  // Page 2 with 100 rows per page gives offset 200 and limit 100. An empty search is sent as null,
  // and column_filter is left out when there is none.
  const window = useMemo(
    () => ({
      offset: paging.page * paging.pageSize,
      limit: paging.pageSize,
      search: search || null,
      ...(column_filter && { column_filter }),
    }),
    [paging, search, column_filter],
  );
  const isNarrowed = search !== '' || column_filter !== null;
  return { paging, search, filterModel, isNarrowed, window, showFirstPage, onPagingChange, onFilterChange };
}
