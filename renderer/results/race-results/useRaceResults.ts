import { useApolloClient, useQuery } from '@apollo/client/react';
import { useMemo } from 'react';
import { useResultsPage } from '../../data/event/useResultsPage';
import { GetResultsPanelStateDocument } from '../../data/generated/graphql';
import { GetResultsByRacePageDocument } from '../../data/generated/variants/graphql';
import { useRefetchWhenQuiet } from '../../data/live/useRefetchWhenQuiet';
import { parseJsonObject } from '../../data/mutationResults';
import { useReloadAfterReset } from '../../data/read-models/useReloadAfterReset';
import { useWebPolling } from '../../data/read-models/useWebPolling';
import { isDesktopApp } from '../../data/runMode';
import type { Race } from '../../domain/generated/records';
import {
  activeReadModelVersion,
  cloudReadModelStatus,
  normalizePage,
  READ_MODEL_REFRESH_STATUSES,
  type RaceScope,
} from '../../domain/contracts/readModels';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { usePagedSearch } from '../../grids/state/usePagedSearch';
import { usePodiumChoice } from '../podiums/usePodiums';
import { useCloudRebuild } from '../shared/useCloudRebuild';
import { partReader } from '../shared/partReader';
import type { StandingsPage } from '../shared/StandingsGrid';
import { demographicsVariables, useDemographics } from '../shared/useDemographics';
import { buildResultsGridRows, type ResultRow, type ResultsPanelState } from './raceResultsModel';

const FIRST_REFETCH_DELAY_MS = 350;
/** The first refetch may come too early, while the backend is still computing the results. */
const SECOND_REFETCH_DELAY_MS = 3_200;
const WEB_QUIET_MS = 15_000;

/** Version 0 stands for a summary without a version, so that the page of results is still refetched. */
const versionOf = (state: unknown) => ({ version: activeReadModelVersion(state) ?? 0 });

/** Returns the summary and one page of a race's results, and refetches both when the results change. */
export function useRaceResults(scope: RaceScope, race: Race, tabId: string) {
  const client = useApolloClient();
  const variables = { ...scope, kind: isTimeTrialRace(race) ? 'TIME_TRIAL' : 'CLASSICAL' };
  const listVariables = { ...variables, include_segments: false };
  const [{ scope: podium_scope }] = usePodiumChoice(race);
  const stateQuery = useQuery(GetResultsPanelStateDocument, {
    variables: { ...variables, podium_scope },
    fetchPolicy: 'cache-and-network',
    // The cached podiums of another scope may be outdated, so they are always refetched.
    nextFetchPolicy: (policy, { reason }) => (reason === 'variables-changed' ? 'network-only' : policy),
  });
  const stateResponse = (stateQuery.data ?? stateQuery.previousData)?.getResultsPanelState;
  const state = useMemo(() => parseJsonObject<ResultsPanelState>(stateResponse), [stateResponse]);

  const isStateBuilding = READ_MODEL_REFRESH_STATUSES.includes(cloudReadModelStatus(state));
  const demographics = useDemographics(tabId, state?.demographics, isStateBuilding);
  const slice = demographicsVariables(demographics.value);
  const list = usePagedSearch('results', { pageSize: 500, selection: JSON.stringify(slice) });
  const pageQuery = useResultsPage(
    GetResultsByRacePageDocument,
    { variables: { ...listVariables, ...list.window, ...slice } },
    { requireRequestId: isDesktopApp },
  );
  const refetch = () => Promise.allSettled([stateQuery.refetch(), pageQuery.refetch()]);

  useRefetchWhenQuiet(scope, FIRST_REFETCH_DELAY_MS, refetch, { isActive: isDesktopApp });
  useRefetchWhenQuiet(scope, SECOND_REFETCH_DELAY_MS, refetch, { isActive: isDesktopApp, maxWaitMs: 0 });
  const catchUp = useWebPolling(scope, {
    state,
    refetchState: () => stateQuery.refetch().then(({ data }) => versionOf(data?.getResultsPanelState)),
    page: pageQuery.page,
    refetchPage: () => pageQuery.refetch().then(({ data }) => data?.getResultsByRacePage),
    pageKey: JSON.stringify([list.window, slice]),
    quietMs: WEB_QUIET_MS,
  });

  const pageResponse = pageQuery.data?.getResultsByRacePage;
  const newestPage = useMemo(() => normalizePage(pageResponse), [pageResponse]);
  const isRebuilding = useCloudRebuild({
    eventToken: scope.event_token,
    readModels: [newestPage, state],
    // The cloud may still be rebuilding the data of either query.
    polled: useBothPolled(stateQuery, pageQuery),
    onReady: () => (isDesktopApp ? refetch() : catchUp(versionOf(state))),
  });
  useReloadAfterReset(scope, { staleQueries: [], forget: pageQuery.reset, refetch });

  const items = pageQuery.page?.items as ResultRow[] | undefined;
  const page: StandingsPage<ResultRow> = {
    rows: useMemo(() => buildResultsGridRows(items ?? [], race), [items, race]),
    total: pageQuery.totalCount,
    isLoading: pageQuery.refreshing || isRebuilding,
    hasFailed: Boolean(pageQuery.error),
    list,
    readPart: partReader(
      async (part) => {
        const request = { ...listVariables, ...list.window, ...slice, ...part };
        const query = GetResultsByRacePageDocument;
        return (await client.query({ query, variables: request, fetchPolicy: 'no-cache' })).data
          ?.getResultsByRacePage;
      },
      (items) => buildResultsGridRows(items as ResultRow[], race),
    ),
    refetch,
  };
  const hasGridRows = Number(state?.grid_count) > 0 || page.total > 0;
  return {
    state,
    isStateLoading: stateQuery.loading && !state,
    hasStateFailed: Boolean(stateQuery.error),
    demographics,
    page,
    hasResults: Number(state?.total_count) > 0 || page.total > 0,
    hasGridRows,
    /**
     * Whether no participant matches the demographics filter. False during a text search, because the empty grid
     * contains the search field.
     */
    matchesNobody:
      pageQuery.hasReadyPage && hasGridRows && page.total === 0 && !list.isNarrowed && !page.hasFailed,
  };
}

type Polled = Parameters<typeof useCloudRebuild>[0]['polled'];

function useBothPolled(
  { startPolling, stopPolling }: Polled,
  { startPolling: startOther, stopPolling: stopOther }: Polled,
) {
  return useMemo<Polled>(
    () => ({
      startPolling: (intervalMs) => [startPolling, startOther].forEach((start) => start(intervalMs)),
      stopPolling: () => [stopPolling, stopOther].forEach((stop) => stop()),
    }),
    [startPolling, stopPolling, startOther, stopOther],
  );
}
