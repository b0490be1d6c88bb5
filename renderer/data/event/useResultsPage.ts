import type { OperationVariables, TypedDocumentNode } from '@apollo/client';
import { useQuery } from '@apollo/client/react';
import { useCallback, useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react';
import {
  normalizePage,
  selectResultsPageRead,
  type RememberedPage,
  type ResultsPage,
} from '../../domain/contracts/readModels';

type ResultsPageAnswer = { getResultsByRacePage?: unknown };
type DisplayedPage = RememberedPage<ResultsPage> & { datasetKey: string };

let requestCount = 0;

function newRequestId(scopeKey: string): string {
  requestCount += 1;
  return `results-page-${scopeKey.length}-${requestCount}`;
}

/** Loads one page of a race's results. The last complete page stays visible until the next page is complete. */
export function useResultsPage<Variables extends OperationVariables>(
  query: TypedDocumentNode<ResultsPageAnswer, Variables>,
  options: Omit<useQuery.Options<ResultsPageAnswer, Variables>, 'fetchPolicy'> & { variables: Variables },
  {
    requireRequestId = true,
    selectionKey = '',
    bufferMs = 0,
  }: {
    /** True if each response contains the ID of its request, as in the desktop application. */
    requireRequestId?: boolean;
    selectionKey?: string;
    /** Delay for updates of the visible rows, so that quick successive updates appear as one. */
    bufferMs?: number;
  } = {},
) {
  const [generation, setGeneration] = useState(0);
  const variablesText = JSON.stringify(options.variables);
  const scopeKey = JSON.stringify([variablesText, selectionKey, generation]);
  const datasetKey = useMemo(() => {
    const { offset: _, limit: __, ...dataset } = JSON.parse(variablesText) as Record<string, unknown>;
    return JSON.stringify([dataset, selectionKey, generation]);
  }, [variablesText, selectionKey, generation]);

  const requestId = useMemo(() => newRequestId(scopeKey), [scopeKey]);
  const sentVariables = useMemo<Variables>(() => {
    const variables = JSON.parse(variablesText) as Variables;
    return requireRequestId ? { ...variables, read_request_id: requestId } : variables;
  }, [variablesText, requireRequestId, requestId]);
  const result = useQuery(query, {
    ...options,
    variables: sentVariables,
    // Every request has a new ID, so the cache would keep every page in memory but never use it again.
    ...(requireRequestId
      ? { fetchPolicy: 'no-cache', nextFetchPolicy: undefined }
      : { fetchPolicy: 'cache-and-network' }),
  });

  const received = result.data?.getResultsByRacePage;
  const incoming = useMemo(() => normalizePage(received), [received]);
  const lastGoodPage = useRef<RememberedPage<ResultsPage>>(null);
  const choice = selectResultsPageRead({
    incoming,
    previous: lastGoodPage.current,
    scopeKey,
    requestId,
    requireRequestId,
    error: Boolean(result.error),
  });
  useLayoutEffect(() => {
    if (choice.remember) lastGoodPage.current = choice.remember;
    else if (lastGoodPage.current?.scopeKey !== scopeKey) lastGoodPage.current = null;
  });

  const [displayed, clearDisplayed] = useBufferedPage({ scopeKey, datasetKey, page: choice.page, bufferMs });
  const page = displayed?.scopeKey === scopeKey ? displayed.page : null;
  const reset = useCallback(() => {
    lastGoodPage.current = null;
    clearDisplayed();
    setGeneration((current) => current + 1);
  }, [clearDisplayed]);

  return {
    ...result,
    page,
    totalCount: displayed?.datasetKey === datasetKey ? countRows(displayed.page) : 0,
    reset,
    hasReadyPage: page !== null,
    pending: choice.pending || (page === null && choice.page !== null),
    refreshing: !result.error && (result.loading || choice.pending || page !== choice.page),
  };
}

function countRows(page: ResultsPage): number {
  const total = page.total_count == null ? NaN : Number(page.total_count);
  return Number.isFinite(total) ? total : (page.items?.length ?? 0);
}

/**
 * Delays updates of the visible rows by the buffer time. A page with other rows, or an empty page, appears immediately.
 */
function useBufferedPage({
  scopeKey,
  datasetKey,
  page,
  bufferMs,
}: {
  scopeKey: string;
  datasetKey: string;
  page: ResultsPage | null;
  bufferMs: number;
}): [DisplayedPage | null, () => void] {
  const [displayed, setDisplayed] = useState<DisplayedPage | null>(null);
  const latest = useRef<DisplayedPage>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  const stopTimer = useCallback(() => {
    clearTimeout(timer.current);
    timer.current = undefined;
  }, []);
  useEffect(() => stopTimer, [stopTimer]);

  useLayoutEffect(() => {
    const isSameScope = displayed?.scopeKey === scopeKey;
    if (!isSameScope) stopTimer();
    if (!page || (isSameScope && displayed.page === page)) return;

    latest.current = { scopeKey, datasetKey, page };
    if (!isSameScope || page.items?.length === 0 || bufferMs <= 0) {
      stopTimer();
      setDisplayed(latest.current);
    } else {
      timer.current ??= setTimeout(() => {
        timer.current = undefined;
        setDisplayed(latest.current);
      }, bufferMs);
    }
  }, [displayed, scopeKey, datasetKey, page, bufferMs, stopTimer]);

  const clear = useCallback(() => {
    stopTimer();
    latest.current = null;
    setDisplayed(null);
  }, [stopTimer]);
  return [displayed, clear];
}
