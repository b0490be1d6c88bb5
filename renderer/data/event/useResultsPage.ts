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

/**
 * Reads one page of a race's results. The last good page stays on screen until the next one is complete, and the
 * count of rows stays while the operator pages through them.
 */
export function useResultsPage<Variables extends OperationVariables>(
  query: TypedDocumentNode<ResultsPageAnswer, Variables>,
  options: Omit<useQuery.Options<ResultsPageAnswer, Variables>, 'fetchPolicy'> & { variables: Variables },
  {
    requireRequestId = true,
    selectionKey = '',
    bufferMs = 0,
  }: {
    /** For answers that name the request they belong to, as those of the desktop application do. */
    requireRequestId?: boolean;
    selectionKey?: string;
    /** How long a new page of the same rows waits, so that several in a row are shown as one. */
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
  const answer = useQuery(query, {
    ...options,
    variables: sentVariables,
    // No request id comes twice, and the cache would remember each page that was read, also after its eviction.
    ...(requireRequestId
      ? { fetchPolicy: 'no-cache', nextFetchPolicy: undefined }
      : { fetchPolicy: 'cache-and-network' }),
  });

  const received = answer.data?.getResultsByRacePage;
  const incoming = useMemo(() => normalizePage(received), [received]);
  const lastGoodPage = useRef<RememberedPage<ResultsPage>>(null);
  const choice = selectResultsPageRead({
    incoming,
    previous: lastGoodPage.current,
    scopeKey,
    requestId,
    requireRequestId,
    error: Boolean(answer.error),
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
    ...answer,
    page,
    totalCount: displayed?.datasetKey === datasetKey ? countRows(displayed.page) : 0,
    reset,
    hasReadyPage: page !== null,
    pending: choice.pending || (page === null && choice.page !== null),
    refreshing: !answer.error && (answer.loading || choice.pending || page !== choice.page),
  };
}

function countRows(page: ResultsPage): number {
  const total = page.total_count == null ? NaN : Number(page.total_count);
  return Number.isFinite(total) ? total : (page.items?.length ?? 0);
}

/** The page on screen. A page of other rows, or an empty one, replaces it at once, a fresher copy after the buffer. */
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
