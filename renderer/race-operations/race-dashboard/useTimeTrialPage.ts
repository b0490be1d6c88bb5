/*
 * Reads one page of a time trial's results in the form that the dashboard also gets for classical
 * races. On the desktop the reader requires a request id and buffers its updates; in the web build
 * it does neither.
 */
import { useCallback } from 'react';
import { useResultsPage } from '../../data/event/useResultsPage';
import { GetResultsByRacePageDocument } from '../../data/generated/variants/graphql';
import { isDesktopApp } from '../../data/runMode';
import type { RaceScope } from '../../domain/contracts/readModels';
import { RACE_VIEW_BUFFER_MS } from '../../domain/stores/passingEvents';
import { usePagedSearch } from '../../grids/state/usePagedSearch';

/** Includes participants who are still in the race. */
export function useTimeTrialPage(scope: RaceScope, tabId: string, isNeeded: boolean) {
  const { window, ...grid } = usePagedSearch('time trial');
  const { refetch: refetchAnswer, ...reader } = useResultsPage(
    GetResultsByRacePageDocument,
    {
      variables: {
        ...scope,
        ...window,
        kind: 'TIME_TRIAL',
        demographics_mode: null,
        demographics_value: null,
        include_non_finishers: true,
        // All laps of a hundred riders are several megabytes, which would freeze the page.
        latest_laps: 2,
      },
      skip: !isNeeded,
    },
    {
      requireRequestId: isDesktopApp,
      selectionKey: tabId,
      bufferMs: isDesktopApp ? RACE_VIEW_BUFFER_MS : 0,
    },
  );
  // Unwraps the answer to the page itself, as useClassicalPage does, so that callers can refetch
  // either kind through the same property.
  const refetch = useCallback(
    () => refetchAnswer().then((fresh) => fresh.data?.getResultsByRacePage),
    [refetchAnswer],
  );
  // The window leaves this hook only as text: pageKey changes when a value in it changes, not when
  // the object is merely rebuilt.
  return { ...grid, ...reader, refetch, pageKey: JSON.stringify(window) };
}
