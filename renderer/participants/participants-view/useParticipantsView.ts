/*
 * Supplies the participants view with everything it shows. The summary query gives the figures,
 * these decide which of the tab's stored filters apply, and those filters steer the query for the
 * current page. Passing events and race resets both trigger one shared refetch of page and
 * figures. After a reset, an override is laid over the loaded rows until that refetch has settled.
 */
import { useQuery, useSubscription } from '@apollo/client/react';
import { useTheme } from '@mui/material/styles';
import { useCallback, useEffect, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  RaceResetDocument,
} from '../../data/generated/graphql';
import {
  REFETCH_DEBOUNCE_MS,
  REFETCH_MIN_INTERVAL_MS,
  REFETCH_SETTLE_MS,
  useRefetchOnPassingEvents,
} from '../../domain/stores/passingEvents';
import { useEventRaces } from '../../domain/stores/useEventData';
import type { GridFilterModel } from '../../grids/state/gridHandle';
import { useColumnFilter } from '../../grids/state/useColumnFilter';
import { getQuickFilterText } from '../../grids/rows/quickFilterText';
import { demographicsDistributionsFromSummary } from '../../grids/statistics/demographics';
import { statisticsFilterSummaryLines } from '../../grids/statistics/statisticsFilters';
import { buildStatusChartItems } from '../../grids/statistics/statusDistribution';
import { useTabState } from '../../tabs/tabMemory';
import { uiOperations, useUiState } from '../../tabs/uiState';
import type { ParticipantRow } from '../participantOperations';
import {
  effectiveFilters,
  filterCorrections,
  participantsPageVariables,
  registeredCount,
  statusCounts,
  withResetOverride,
  type RaceResetOverride,
  type StoredFilters,
} from './participantsViewModel';

export interface ParticipantsViewProps {
  event_token: string;
  /** Empty if the view shows the whole event. */
  raceToken: string;
  tabId: string;
}

/**
 * Defined once outside the hook, like the two defaults below, so that a fallback is the same
 * object on every render.
 */
const noValues: Record<string, unknown> = {};
const noFilter: GridFilterModel = { items: [], quickFilterValues: [] };
const FIRST_PAGE = { page: 0, pageSize: 100 };

export function useParticipantsView({ event_token, raceToken, tabId }: ParticipantsViewProps) {
  const { races } = useEventRaces(event_token);
  const tabValues =
    useUiState((ui) => ui.activeTabsData.find((data) => data.tabId === tabId)?.values) ?? noValues;
  const keep = (values: StoredFilters) => uiOperations.setActiveTabsData({ tabId, values: { ...values } });

  const figures = useFigures(event_token, raceToken);
  // The figures do not depend on the filters, so choosing a segment cannot remove the other
  // segments from the charts.
  const filters = effectiveFilters(tabValues, figures.statusItems, figures.distributions);
  // Kept as text so that the effect compares content: filterCorrections builds a new object on
  // every render, which would otherwise run the effect each time.
  const corrections = JSON.stringify(filterCorrections(tabValues, filters, figures.distributions));
  useEffect(() => {
    // Before the summary is loaded, the charts have no counts, and a valid stored filter would
    // look outdated and be erased. Once the stored values agree with the charts, the text is '{}'
    // and nothing is written.
    if (!figures.isLoaded || corrections === '{}') return;
    uiOperations.setActiveTabsData({ tabId, values: JSON.parse(corrections) as Record<string, unknown> });
  }, [figures.isLoaded, corrections, tabId]);

  const page = useParticipantsPage(event_token, raceToken, filters);
  const { refetch: refetchFigures } = figures;
  const { refetch: refetchPage } = page;
  // allSettled lets one query fail without holding up the other, and the promise does not reject.
  // useResetOverride relies on this, because it removes its override in a then without a catch.
  const refetch = useCallback(
    () => Promise.allSettled([refetchPage(), refetchFigures()]),
    [refetchPage, refetchFigures],
  );
  const raceResetOverride = useResetOverride(event_token, raceToken, refetch);
  useRefetchOnPassingEvents({
    raceToken: raceToken || null,
    debounceMs: REFETCH_DEBOUNCE_MS,
    minIntervalMs: REFETCH_MIN_INTERVAL_MS,
    settleMs: REFETCH_SETTLE_MS,
    isActive: event_token !== '',
    onRefetch: refetch,
  });

  const { t } = useTranslation();
  return {
    races,
    race: races.find((race) => race.race_token === raceToken),
    tabValues,
    keep,
    figures,
    filters,
    filterSummary: statisticsFilterSummaryLines({ ...filters, t }),
    page: { ...page, rows: withResetOverride(page.rows, raceResetOverride) },
  };
}

/** The counts include all pages, not only the current one. */
function useFigures(event_token: string, raceToken: string) {
  const { t } = useTranslation();
  const theme = useTheme();
  const { eventConfig } = useAppConfiguration();
  const genderMapping = eventConfig?.gender_mapping;
  // Without a race token, the summary covers the whole event.
  const filter = raceToken ? [{ field_name: 'race_token', value: raceToken }] : undefined;
  const { data, previousData, refetch } = useQuery(GetParticipantsRegistrationSummaryDocument, {
    variables: { event_token, filter },
    fetchPolicy: 'cache-and-network',
    skip: !event_token,
  });
  // While a query with new variables is loading, data is undefined; the previous summary keeps the
  // charts from going blank.
  const summary = (data ?? previousData)?.getParticipantsRegistrationSummary;

  // Keeps the chart items and distributions the same objects between renders, so the charts get
  // new data only when the summary, the language, the theme or the gender mapping changes.
  return useMemo(() => {
    const registered = registeredCount(summary);
    return {
      isLoaded: summary != null,
      registered,
      statusItems: buildStatusChartItems({
        counts: statusCounts(summary),
        participantsCount: registered,
        t,
        theme,
      }),
      distributions: demographicsDistributionsFromSummary({
        genderRows: summary?.genders_summary,
        ageGroupRows: summary?.age_groups_summary,
        groupRows: summary?.groups_summary,
        genderMapping,
        t,
        theme,
      }),
      genderMapping,
      refetch,
    };
  }, [summary, genderMapping, refetch, t, theme]);
}

function useParticipantsPage(
  event_token: string,
  raceToken: string,
  filters: ReturnType<typeof effectiveFilters>,
) {
  const [paginationModel, setPaginationModel] = useTabState('participants page', FIRST_PAGE);
  const [filterModel, setFilterModel] = useTabState('participants search', noFilter);
  const search = getQuickFilterText(filterModel);
  const column_filter = useColumnFilter(filterModel);

  // When the filter or the search changes, the grid returns to the first page.
  const scope = JSON.stringify([
    event_token,
    raceToken,
    search,
    column_filter,
    filters.statusFilter,
    filters.demographicsFilter,
  ]);
  // Starts out equal to the scope, so the first render leaves the page number as it is.
  const [shownScope, setShownScope] = useState(scope);
  // Comparing during render, not in an effect, moves the grid to page 0 before an old page number
  // is used for long with a new filter. The scope is text, so filter objects with equal content do
  // not count as a change. The page size is not part of it.
  if (scope !== shownScope) {
    setShownScope(scope);
    setPaginationModel({ ...paginationModel, page: 0 });
  }

  const request = { event_token, raceToken, ...paginationModel, search, filters };
  const variables = { ...participantsPageVariables(request), column_filter };
  // notifyOnNetworkStatusChange makes loading turn true during a refetch as well, not just on the
  // first load.
  const { client, data, previousData, loading, error, refetch } = useQuery(GetParticipantsPageDocument, {
    variables,
    fetchPolicy: 'cache-and-network',
    notifyOnNetworkStatusChange: true,
    skip: !event_token,
  });
  const page = (data ?? previousData)?.getParticipantsPage;
  const items = page?.items;

  // Reads any stretch of the list under the current filters and search, independent of the page on
  // screen: part is spread last and replaces offset and limit. With no-cache, the answer stays out
  // of the Apollo cache. A failed query rejects to the caller.
  async function readPart(part: { offset: number; limit: number }) {
    const request = { variables: { ...variables, ...part }, fetchPolicy: 'no-cache' } as const;
    const answer = await client.query({ query: GetParticipantsPageDocument, ...request });
    // The default covers only undefined, so a null items list is caught in the next line.
    const { items = [], total_count } = answer.data?.getParticipantsPage ?? {};
    return { rows: (items ?? []).filter((row) => row != null), total: total_count ?? 0 };
  }

  return {
    readPart,
    rows: useMemo(() => (items ?? []).filter((row): row is ParticipantRow => row != null), [items]),
    rowCount: page?.total_count ?? 0,
    loading,
    error,
    refetch,
    paginationModel,
    setPaginationModel,
    filterModel,
    // Changes the filter and returns to page 0 in one step. The updater form keeps the page size
    // that is current at that moment.
    setFilterModel: (model: GridFilterModel) => {
      setFilterModel(model);
      setPaginationModel((before) => ({ ...before, page: 0 }));
    },
  };
}

/** After a reset, shows the participants as not started until the refetched rows arrive. */
function useResetOverride(event_token: string, raceToken: string, refetch: () => Promise<unknown>) {
  const [raceResetOverride, setOverride] = useState<RaceResetOverride | null>(null);

  // Subscribes to the resets of all races with race_token null and sorts them out in onData. With
  // ignoreResults, an event causes a render only if the handler changes state.
  useSubscription(RaceResetDocument, {
    variables: { event_token, race_token: null },
    skip: !event_token,
    ignoreResults: true,
    onData: ({ data }) => {
      const reset = data.data?.raceReset;
      // A view of race a ignores a reset of race b. A reset without a race token concerns every
      // view, and a view of the whole event accepts all resets.
      if (!reset || (raceToken && reset.race_token && reset.race_token !== raceToken)) return;
      const id = Date.now();
      // Other scopes leave the statuses on screen alone and only lead to the refetch below.
      if (reset.reset_scope === 'event-reset' || reset.reset_scope === 'race-reset') {
        setOverride({ id, raceToken: reset.race_token ?? null });
      }
      // If a second reset arrives during the refetch, current holds the newer id and its override
      // stays until its own refetch is done. A failed refetch removes the override too.
      void refetch().then(() => setOverride((current) => (current?.id === id ? null : current)));
    },
  });
  return raceResetOverride;
}
