import { useMemo, useState } from 'react';
import { lapNumbersOf } from '../../domain/results/timeTrialLaps';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import {
  normalizeDemographicsFilter,
  type DemographicsSummary,
  type StoredDemographics,
} from '../../grids/statistics/demographics';
import { filterParticipantsByStatistics } from '../../grids/statistics/statisticsFilters';
import { usePagedSearch } from '../../grids/state/usePagedSearch';
import { useTabState } from '../../tabs/tabMemory';
import { useTabValues } from '../../tabs/useTabValues';
import type { StandingsPage } from '../shared/StandingsGrid';
import { demographicsVariables, useDemographics } from '../shared/useDemographics';
import type { RaceViewProps } from '../shared/WithRace';
import {
  CHART_LOAD_STEP,
  nextChartLimit,
  selectTimeVisualizationDemographics,
  type TimeVisualizationRow,
  type ViewMode,
} from './timeVisualizationModel';
import { useTimesPage } from './useTimesPage';

const NO_ROWS: TimeVisualizationRow[] = [];

export function useTimeVisualization({ scope, race, tabId }: RaceViewProps) {
  const isTimeTrial = isTimeTrialRace(race);
  const [tabValues, setTabValues] = useTabValues<StoredDemographics & { timeVisualizationToggle: ViewMode }>(
    tabId,
  );
  const view = tabValues.timeVisualizationToggle ?? 'chart';
  const slice = demographicsVariables(normalizeDemographicsFilter(tabValues.participantDemographicsFilter));
  const selection = JSON.stringify(slice);

  const list = usePagedSearch('times', { selection });
  const [chart, setChart] = useTabState('times: chart', { selection, limit: CHART_LOAD_STEP });
  if (chart.selection !== selection) setChart({ selection, limit: CHART_LOAD_STEP });
  const window = view === 'chart' ? { offset: 0, limit: chart.limit, search: null } : list.window;
  const { page, isRebuilding, ...reading } = useTimesPage(scope, isTimeTrial, view, { ...window, ...slice });
  const total = page?.total_count ?? 0;
  const items = page?.items instanceof Array ? page.items : NO_ROWS;

  // Not every page has a summary, so the card keeps the last one.
  const [lastSummary, setLastSummary] = useState<DemographicsSummary | null>(null);
  if (page?.demographics && page.demographics !== lastSummary) setLastSummary(page.demographics);
  const summary = selectTimeVisualizationDemographics(lastSummary, isTimeTrial);
  const demographics = useDemographics(tabId, summary, isRebuilding);

  const { value: filter, genderMapping } = demographics;
  const canFilterHere = isTimeTrial && demographics.distributions !== null;
  const rows = useMemo(() => {
    const demographicsFilter = canFilterHere
      ? normalizeDemographicsFilter(tabValues.participantDemographicsFilter)
      : null;
    return demographicsFilter
      ? filterParticipantsByStatistics({ participants: items, demographicsFilter, genderMapping })
      : items;
  }, [items, canFilterHere, tabValues.participantDemographicsFilter, genderMapping]);

  const shownPage: StandingsPage<TimeVisualizationRow> = { ...reading, rows, total, list };
  const isSettled = !reading.isLoading && !reading.hasFailed;
  return {
    view,
    showView: (timeVisualizationToggle: ViewMode) => setTabValues({ timeVisualizationToggle }),
    page: shownPage,
    isTotalKnown: page !== null,
    lapNumbers: page?.lap_numbers ?? lapNumbersOf(items),
    demographics,
    sample: isTimeTrial && !summary ? items : undefined,
    /** During a search, an empty grid stays visible, because it contains the search field. */
    matchesNobody: filter !== null && isSettled && total === 0 && !(view === 'grid' && list.isNarrowed),
    loadMore:
      isSettled && chart.limit < total
        ? () => setChart({ selection, limit: nextChartLimit(chart.limit, total) })
        : undefined,
    loadingMoreRows: reading.isLoading && items.length < Math.min(chart.limit, total),
  };
}

export type TimeVisualization = ReturnType<typeof useTimeVisualization>;
