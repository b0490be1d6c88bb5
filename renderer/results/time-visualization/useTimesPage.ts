import { skipToken, useQuery, useSubscription } from '@apollo/client/react';
import { useEffect, useMemo, useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  GetResultsByRacePageDocument,
  GetTimeVisualizationByRacePageDocument,
  RaceUpdatedDocument,
} from '../../data/generated/graphql';
import { useRefetchWhenQuiet } from '../../data/live/useRefetchWhenQuiet';
import { useReloadAfterReset } from '../../data/read-models/useReloadAfterReset';
import { normalizePage, type RaceScope } from '../../domain/contracts/readModels';
import { LOCAL_REFETCH_DEBOUNCE_MS } from '../../domain/stores/passingEvents';
import { useCloudRebuild } from '../shared/useCloudRebuild';
import { partReader } from '../shared/partReader';
import type { demographicsVariables } from '../shared/useDemographics';
import {
  CHART_LOAD_STEP,
  matchesRequest,
  pageWhileLoading,
  type AcceptedPage,
  type TimesPage,
  type TimeVisualizationRow,
  type ViewMode,
} from './timeVisualizationModel';

type Window = ReturnType<typeof demographicsVariables> & {
  offset: number;
  limit: number;
  search: string | null;
};

/** Refetches the times when they change. Never returns rows of another list or from before a reset. */
export function useTimesPage(scope: RaceScope, isTimeTrial: boolean, view: ViewMode, window: Window) {
  const { offset, limit, ...selection } = window;
  const request = { list: JSON.stringify([view, selection]), view, offset, limit };
  const { query, response, readPart } = useTimesQuery({ ...scope, ...window }, isTimeTrial, view);
  const received = useMemo(() => normalizePage<TimesPage>(response), [response]);
  const [last, setLast] = useState<AcceptedPage | null>(null);

  const { refetchEventConfig } = useAppConfiguration();
  const refetchEvent = () => void refetchEventConfig().catch(() => undefined);
  const refetch = (): Promise<unknown> => query.refetch().catch(() => undefined);
  useRefetchWhenQuiet(scope, LOCAL_REFETCH_DEBOUNCE_MS, refetch);
  useSubscription(RaceUpdatedDocument, {
    variables: scope,
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: refetchEvent,
  });
  const isResetting = useReloadAfterReset(scope, {
    staleQueries: [],
    forget() {
      setLast(null);
      refetchEvent();
    },
    refetch,
  });
  const isRebuilding = useCloudRebuild({
    eventToken: scope.event_token,
    readModels: isTimeTrial ? [received ?? last?.page] : [],
    polled: query,
  });

  const hasFailed = Boolean(query.error) && !query.loading;
  const current = !hasFailed && !isResetting && matchesRequest(received, request) ? received : null;
  if (current && current !== last?.page) setLast({ request, page: current });
  return {
    page: current ?? (query.loading ? pageWhileLoading(last, request) : null),
    isLoading: query.loading || isResetting || isRebuilding,
    isRebuilding,
    hasFailed,
    readPart,
    refetch,
  };
}

function useTimesQuery(variables: RaceScope & Window, isTimeTrial: boolean, view: ViewMode) {
  const fetchPolicy = 'cache-and-network';
  const lapsVariables = { ...variables, kind: 'TIME_TRIAL', include_non_finishers: true };
  const segments = useQuery(
    GetTimeVisualizationByRacePageDocument,
    isTimeTrial ? skipToken : { variables, fetchPolicy },
  );
  const laps = useQuery(
    GetResultsByRacePageDocument,
    isTimeTrial ? { variables: lapsVariables, fetchPolicy } : skipToken,
  );

  // Each list of the chart repeats the rows of all previous lists, so the cache would grow to millions of rows.
  const { client } = segments;
  const { cache } = client;
  const isLongList = view === 'chart' && variables.limit > CHART_LOAD_STEP;
  const longList = isLongList ? JSON.stringify(isTimeTrial ? lapsVariables : variables) : null;
  useEffect(() => {
    if (longList === null) return undefined;
    const fieldName = isTimeTrial ? 'getResultsByRacePage' : 'getTimeVisualizationByRacePage';
    const args = JSON.parse(longList) as Record<string, unknown>;
    return () => void cache.evict({ id: 'ROOT_QUERY', fieldName, args, broadcast: false });
  }, [cache, isTimeTrial, longList]);

  const readPart = partReader<TimeVisualizationRow>(async (part) => {
    const fetchPolicy = 'no-cache';
    if (isTimeTrial) {
      const request = { query: GetResultsByRacePageDocument, variables: { ...lapsVariables, ...part } };
      return (await client.query({ ...request, fetchPolicy })).data?.getResultsByRacePage;
    }
    const request = { query: GetTimeVisualizationByRacePageDocument, variables: { ...variables, ...part } };
    return (await client.query({ ...request, fetchPolicy })).data?.getTimeVisualizationByRacePage;
  });

  return isTimeTrial
    ? { query: laps, response: laps.data?.getResultsByRacePage, readPart }
    : { query: segments, response: segments.data?.getTimeVisualizationByRacePage, readPart };
}
