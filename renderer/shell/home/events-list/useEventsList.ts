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
  /** True while a new download replaces the local data. */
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

  // The backend may still be starting.
  const needsRetry = companyApiToken !== '' && !data && !requireFreshDownload;
  useEffect(() => {
    if (!needsRetry) return;
    const timer = setInterval(() => void refetch().catch(() => {}), RETRY_INTERVAL);
    return () => clearInterval(timer);
  }, [needsRetry, refetch]);

  // Loads the events again after a first download, and when the page starts to receive live changes, because earlier
  // changes may have been missed.
  const syncState = `${isListening}:${initialSyncCompletion}`;
  const loadedInState = useRef(syncState);
  useEffect(() => {
    if (!companyApiToken || requireFreshDownload || loadedInState.current === syncState) return;
    loadedInState.current = syncState;
    void refetch().catch(() => {});
  }, [companyApiToken, requireFreshDownload, syncState, refetch]);

  useEventListChanges(() => void refetch().catch(() => {}));

  // On the web, a retry is usually refused too, so the message stays visible during the retry.
  const [isRefused, setIsRefused] = useState(false);
  const isRefusedNow = !isDesktopApp && error?.message === 'NotAuthorized';
  if (!loading && isRefused !== isRefusedNow) setIsRefused(isRefusedNow);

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
