/*
 * Keeps the page and search text of a list in tab state and turns them into the offset, limit and
 * search of a backend request. The name of the list is part of both storage keys, so two lists
 * with the same name in a tab would share them.
 */
import { useCallback, useMemo } from 'react';
import { useTabState } from '../tabs/tabMemory';
import type { GridFilterModel, GridPaginationModel } from './gridHandle';
import { FIRST_PAGE, nextPaging } from './paging';
import { getQuickFilterText } from './rows/quickFilterText';

/** What a grid asks of the backend that pages and searches for it. */
export function usePagedSearch(list: string) {
  const [paging, setPaging] = useTabState(`${list}: page`, FIRST_PAGE);
  const [search, setSearch] = useTabState(`${list}: search`, '');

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
      setSearch(getQuickFilterText(filter));
      // A new search can have fewer pages, so staying on the old page could show nothing.
      showFirstPage();
    },
    [setSearch, showFirstPage],
  );

  // Pages count from 0: page 2 with 50 rows gives offset 100. An empty search becomes null.
  const window = useMemo(
    () => ({ offset: paging.page * paging.pageSize, limit: paging.pageSize, search: search || null }),
    [paging, search],
  );
  return { paging, search, window, showFirstPage, onPagingChange, onFilterChange };
}
