/*
 * Reads one page of a classical race's progress and keeps the previous page on display until the
 * next one arrives. The window from the paged search and the sort order both go into the query's
 * variables, so a change of either asks for other rows. The order starts from the tab's stored
 * setting, and changing it also returns to the first page.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import { useCallback, useState } from 'react';
import { GetClassicalRaceProgressDocument } from '../../data/generated/variants/graphql';
import { uiStateVar } from '../../data/reactiveVars';
import type { RaceScope } from '../../domain/contracts/readModels';
import { usePagedSearch } from '../../grids/state/usePagedSearch';
import { tabValuesOf } from '../../tabs/uiState';

type ProgressOrder = 'RANKING' | 'LAST_ARRIVALS';

function getRaceControlSortMode(tabId: string): ProgressOrder {
  const values = tabValuesOf(uiStateVar(), tabId);
  return values.classicalRaceControlShowLastArrivalsFirst === true ? 'LAST_ARRIVALS' : 'RANKING';
}

export function useClassicalPage(scope: RaceScope, tabId: string, isNeeded: boolean) {
  const { window, showFirstPage, ...grid } = usePagedSearch('race progress');
  // Read once, on mount. A later change of the stored tab value has no effect here until
  // onShowLastArrivalsFirstChange is called.
  const [order, setOrder] = useState(() => getRaceControlSortMode(tabId));
  const answer = useQuery(
    GetClassicalRaceProgressDocument,
    isNeeded ? { variables: { ...scope, ...window, order }, fetchPolicy: 'cache-and-network' } : skipToken,
  );
  const onShowLastArrivalsFirstChange = useCallback(
    (isLastFirst: boolean) => {
      const wanted = isLastFirst ? 'LAST_ARRIVALS' : 'RANKING';
      // Choosing the current order again must not throw the user back from a later page to the
      // first one.
      if (wanted === order) return;
      setOrder(wanted);
      showFirstPage();
    },
    [order, showFirstPage],
  );

  const { data, previousData, loading, error, refetch: refetchAnswer } = answer;
  const refetch = useCallback(
    () => refetchAnswer().then((fresh) => fresh.data?.getClassicalRaceProgress),
    [refetchAnswer],
  );
  return {
    ...grid,
    page: (data ?? previousData)?.getClassicalRaceProgress ?? null,
    pageKey: JSON.stringify([window, order]),
    loading,
    error,
    refetch,
    showFirstPage,
    onShowLastArrivalsFirstChange,
  };
}
