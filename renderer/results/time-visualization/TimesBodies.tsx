/*
 * Turns the loaded times into either a bar chart or a grid, for segments or for laps. SegmentTimes
 * and LapTimes each prepare chart series, grid columns, export formatters and texts, and pass them
 * to ChartOrGrid, which does the rendering for both. The two views read the same page of rows, so
 * switching between them changes only the presentation here. Series and columns are memoized,
 * because the chart and the grid derive further work from them.
 */
import { useMemo } from 'react';
import { useTranslation } from 'react-i18next';
import type { Segment } from '../../domain/generated/records';
import type { GridColumn } from '../../grids/columns/columnModel';
import { segmentTimesGridColumns, identityColumns } from '../../grids/columns/columnSets';
import { lapColumns } from '../../grids/columns/lapReportColumns';
import { lapsProgressColumn, totalElapsedTimeColumn } from '../../grids/columns/lapsRaceColumns';
import { customFieldColumns } from '../../grids/columns/participantColumns';
import { EmptyStateCard } from '../../grids/panels/EmptyStateCard';
import { statisticsFilterSummaryLines } from '../../grids/statistics/statisticsFilters';
import { settings } from '../../settings';
import { StandingsGrid } from '../shared/StandingsGrid';
import { useColumnOptions } from '../shared/useColumnOptions';
import { LoadingRow, ReadFailure } from '../shared/ViewStates';
import type { RaceViewProps } from '../shared/WithRace';
import { TimesChart } from './TimesChart';
import { lapSeries, segmentSeries, type TimesSeries } from './timesChartModel';
import { lapReportExportFormatters, segmentTimesExportFormatters } from './timesExport';
import type { TimeVisualizationRow } from './timeVisualizationModel';
import type { TimeVisualization } from './useTimeVisualization';

interface TimesProps extends RaceViewProps {
  times: TimeVisualization;
}

/**
 * The segments are taken out of the props here, since ChartOrGrid knows only series and columns.
 * Both are rebuilt when the segments array changes, so callers should pass the same array for as
 * long as its content is the same.
 */
export function SegmentTimes({ segments, ...props }: TimesProps & { segments: readonly Segment[] }) {
  const { race } = props;
  const options = useColumnOptions();
  const { t, timekeeping } = options;
  return (
    <ChartOrGrid
      {...props}
      series={useMemo(() => segmentSeries(segments, race), [segments, race])}
      columns={useMemo(
        () => [...segmentTimesGridColumns(options, segments), ...customFieldColumns(options)],
        [options, segments],
      )}
      report={{
        title: `${race.name}: ${t('All segments')}`,
        fieldFormatters: segmentTimesExportFormatters(segments, timekeeping),
      }}
      texts={{
        failed: t('Unable to load segments'),
        empty: t('No passings recorded for this race'),
        emptyHint: t('Send passings to start visualizing the timing data'),
        noSeries: t('Enable at least one segment label to display the chart'),
      }}
    />
  );
}

export function LapTimes(props: TimesProps) {
  const options = useColumnOptions();
  const { t, timekeeping } = options;
  // A string, because a new array with the same laps would rebuild the columns.
  const laps = JSON.stringify(props.times.lapNumbers);
  // Turns the string back into an array that keeps its identity while the text is equal. If [1,2]
  // arrives again as a new array, the columns and series below are reused; when lap 3 is added,
  // the text differs and both are rebuilt.
  const lapNumbers = useMemo(() => JSON.parse(laps) as number[], [laps]);
  // Depends on the lap numbers of the whole list, not on the laps found in the loaded rows, so
  // loading another page with the same laps leaves the columns alone.
  const columns = useMemo<GridColumn<TimeVisualizationRow>[]>(
    () => [
      ...identityColumns(options),
      lapsProgressColumn(options),
      totalElapsedTimeColumn(options),
      ...lapColumns({ ...options, lapNumbers }),
      ...customFieldColumns(options),
    ],
    [options, lapNumbers],
  );
  return (
    <ChartOrGrid
      {...props}
      series={useMemo(() => lapSeries(lapNumbers, options), [lapNumbers, options])}
      columns={columns}
      report={{
        title: `${props.race.name}: ${t('Lap report')}`,
        fieldFormatters: lapReportExportFormatters(lapNumbers, t, timekeeping),
      }}
      texts={{
        failed: t('Unable to load lap visualization'),
        failedHint: t('Verify the network connection and try again.'),
        empty: t('No laps recorded for this race'),
        emptyHint: t('Send passings or close laps to start visualizing lap timings.'),
        noSeries: t('Enable at least one lap label to display the chart'),
      }}
    />
  );
}

interface ChartOrGridProps extends TimesProps {
  series: readonly TimesSeries[];
  columns: readonly GridColumn<TimeVisualizationRow>[];
  /**
   * Derived from the props of StandingsGrid, so that a change to its report is checked by the
   * compiler here as well.
   */
  report: Parameters<typeof StandingsGrid>[0]['report'];
  texts: { failed: string; failedHint?: string; empty: string; emptyHint: string; noSeries: string };
}

/**
 * Takes the shared props apart: whatever is left in view describes the race and its tab, and is
 * passed to the grid as it is, while the chart needs only the tab id from it.
 */
function ChartOrGrid({ times, series, columns, report, texts, ...view }: ChartOrGridProps) {
  const { t } = useTranslation();
  const { page } = times;
  if (times.view === 'grid') {
    // The report names the active demographics filter, so that an export shows which participants
    // it covers.
    const filterSummary = statisticsFilterSummaryLines({ demographicsFilter: times.demographics.value, t });
    return (
      <StandingsGrid
        {...view}
        page={page}
        columns={columns}
        report={{ ...report, filterSummary }}
        texts={{
          label: t('Grid View'),
          empty: t('No participants to show'),
          failed: texts.failed,
          refreshing: t('Refreshing segment data'),
        }}
      />
    );
  }

  // Returns what the chart shows in place of bars, or null if it can draw. Both rows and series
  // are required: 20 participants without any recorded lap give no series, and so lead to the
  // empty card.
  function placeholder() {
    // Comes first so that bars stay visible during a refresh or after a failed one; the loading
    // and failure states matter only when there is nothing to draw.
    if (page.rows.length > 0 && series.length > 0) return null;
    // Checked before the empty card, which would otherwise claim that nothing was recorded while
    // the first rows are still on their way.
    if (page.isLoading) return <LoadingRow text={t('Loading participants…')} height={400} />;
    if (page.hasFailed)
      return <ReadFailure text={texts.failed} hint={texts.failedHint} onRetry={page.refetch} />;
    return (
      <EmptyStateCard
        title={texts.empty}
        subtitle={texts.emptyHint}
        helpLink={`${settings.helpUrl}/data-collection`}
      />
    );
  }
  // The series are passed in full, including those hidden at first, because the chart itself
  // decides which are shown and needs the others for its chips.
  return (
    <TimesChart
      tabId={view.tabId}
      rows={page.rows}
      series={series}
      placeholder={placeholder()}
      noSeriesText={texts.noSeries}
      onLoadMoreRows={times.loadMore}
      loadingMoreRows={times.loadingMoreRows}
    />
  );
}
