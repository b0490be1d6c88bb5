import { useQuery } from '@apollo/client/react';
import { useEffect, useMemo, useRef, useState } from 'react';
import { authOperations } from '../../../data/account/authOperations';
import { GetCompanyEventsDocument } from '../../../data/generated/graphql';
import { useEventListChanges } from '../../../data/live/useEventListChanges';
import { credentialsVar } from '../../../data/reactiveVars';
import { isDesktopApp } from '../../../data/runMode';
import { countEvents, findEvents, listEvents, type EventFilter } from './eventsListModel';
import { useFreshDownload } from './useFreshDownload';

const RETRY_INTERVAL = 5000;

const { operations } = authOperations(credentialsVar);

export interface EventsSource {
  companyApiToken: string;
  /** The local data are being replaced: only the events that the download brings count. */
  requireFreshDownload?: boolean;
  onFreshDownloadSettled?: (hasFailed: boolean) => void;
}

export function useEventsList(source: EventsSource) {
  const [filter, setFilter] = useState<EventFilter>('ALL');
  const [search, setSearch] = useState('');
  const { answer, isLoading, isPreparing, hasFailed, isRefused, reload } = useCompanyEvents(source);
  const events = useMemo(() => listEvents(answer), [answer]);

  return {
    events,
    shownEvents: findEvents(events, filter, search),
    isLoading,
    isPreparing,
    hasFailed,
    isRefused,
    reload,
    filter,
    setFilter,
    search,
    setSearch,
    countOf: (value: EventFilter) => (isLoading || hasFailed ? null : countEvents(events, value)),
    openEvent: (eventToken: string) => operations.setEventToken(eventToken),
  };
}

function useCompanyEvents({
  companyApiToken,
  requireFreshDownload = false,
  onFreshDownloadSettled,
}: EventsSource) {
  const { isWaiting, isPreparing, isListening, initialSyncCompletion } =
    useFreshDownload(requireFreshDownload);
  const { data, error, loading, refetch } = useQuery(GetCompanyEventsDocument, {
    variables: { company_api_token: companyApiToken },
    skip: !companyApiToken || isWaiting,
    fetchPolicy: 'network-only',
  });

  // The backend may still be starting: the list goes on asking until it has an answer.
  const mustRepeat = companyApiToken !== '' && !data && !requireFreshDownload;
  useEffect(() => {
    if (!mustRepeat) return;
    const timer = setInterval(() => void refetch().catch(() => {}), RETRY_INTERVAL);
    return () => clearInterval(timer);
  }, [mustRepeat, refetch]);

  // Listed before the page was told of changes, the events may lack one that was shared, or what a first download brought.
  const toldSoFar = `${isListening}:${initialSyncCompletion}`;
  const listedAt = useRef(toldSoFar);
  useEffect(() => {
    if (!companyApiToken || requireFreshDownload || listedAt.current === toldSoFar) return;
    listedAt.current = toldSoFar;
    void refetch().catch(() => {});
  }, [companyApiToken, requireFreshDownload, toldSoFar, refetch]);

  useEventListChanges(() => void refetch().catch(() => {}));

  // On the web, waiting does not end a refusal. It stays on screen while the list asks again.
  const [isRefused, setIsRefused] = useState(false);
  const refusesNow = !isDesktopApp && error?.message === 'NotAuthorized';
  if (!loading && isRefused !== refusesNow) setIsRefused(refusesNow);

  const hasFailed = isRefused || (requireFreshDownload && error !== undefined && !loading);
  const isSettled = requireFreshDownload && !isWaiting && !loading && (hasFailed || data !== undefined);
  useEffect(() => {
    if (isSettled) onFreshDownloadSettled?.(hasFailed);
  }, [isSettled, hasFailed, onFreshDownloadSettled]);

  return {
    answer: hasFailed ? null : data?.getCompanyEvents,
    isLoading: !hasFailed && (!data || isWaiting || (requireFreshDownload && loading)),
    isPreparing,
    hasFailed,
    isRefused,
    reload: () => void refetch().catch(() => {}),
  };
}
