/*
 * Holds the page and the search text of a grid, and turns them into the offset, limit and search
 * term of a request.
 */
import { useCallback, useMemo, useState } from 'react';
import type { GridFilterModel, GridPaginationModel } from '../../grids/gridHandle';
import { getQuickFilterText } from '../../grids/rows/quickFilterText';
import { FIRST_PAGE, nextPaging } from './raceDashboardModel';

/** What a grid asks of the backend that pages and searches for it. */
export function usePagedSearch() {
  const [paging, setPaging] = useState(FIRST_PAGE);
  const [search, setSearch] = useState('');

  const showFirstPage = useCallback(
    () => setPaging((current) => nextPaging(current, { ...current, page: 0 })),
    [],
  );
  const onPagingChange = useCallback(
    (wanted: GridPaginationModel) => setPaging((current) => nextPaging(current, wanted)),
    [],
  );
  const onFilterChange = useCallback(
    (filter: GridFilterModel) => {
      setSearch(getQuickFilterText(filter));
      // A narrower result may have fewer pages than the one being shown, so a new search starts on
      // the first.
      showFirstPage();
    },
    [showFirstPage],
  );

  // Pages count from 0: page 2 with 50 rows per page gives offset 100 and limit 50. The object
  // stays the same until paging or search changes.
  const window = useMemo(
    () => ({ offset: paging.page * paging.pageSize, limit: paging.pageSize, search: search || null }),
    [paging, search],
  );
  return { paging, search, window, showFirstPage, onPagingChange, onFilterChange };
}
