/*
 * Renders one checkpoint, with split progress and two charts above the grid of its passings. All
 * of the data comes from a single useCheckpointView call, so a reset in the progress panel and a
 * refresh in the grid run the same refreshAllPassings. The figures and the grid page load
 * separately, and isLoadingFigures covers only the panel and the charts.
 */
import Box from '@mui/material/Box';
import { useAvailableHeight } from '../../grids/panels/useAvailableHeight';
import { DevicesContributionChart, PassingsCompositionChart } from '../../passings/charts/passingsCharts';
import { PassingsGrid } from '../../passings/passings-grid/PassingsGrid';
import { SplitProgressPanel } from '../../passings/split-progress/SplitProgressPanel';
import { useFocusInView } from '../../ui/useFocusInView';
import { useCheckpointView, type CheckpointScope } from './useCheckpointView';

/** Shows the passings of all races if no race is given. */
export function CheckpointView({
  tabId,
  event_token,
  checkpointToken,
  raceToken,
}: CheckpointScope & { tabId: string }) {
  const scope = { event_token, checkpointToken, raceToken };
  const { page, layout, summary, checkpointGroups, isLoadingFigures, refreshAllPassings } =
    useCheckpointView(scope);
  const { ref, height } = useAvailableHeight({ minHeight: 450, bottomOffset: 60 });
  // isLoadingFigures also ends when the request fails, so a failed request does not hold this
  // back.
  useFocusInView(!isLoadingFigures);

  // One row in the page is enough to show the charts, in their loading state, before the summary
  // has arrived.
  return (
    <div>
      <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'flex-start', gap: 2, mb: 2 }}>
        <Box sx={{ flex: '1 1 520px', minWidth: 0, maxWidth: 600 }}>
          <SplitProgressPanel
            checkpointGroups={checkpointGroups}
            eventToken={event_token}
            raceToken={raceToken}
            loading={isLoadingFigures}
            maxHeight={360}
            contentHeight={raceToken ? undefined : 150}
            onResetSuccess={refreshAllPassings}
          />
        </Box>
        {(summary.totalPassings > 0 || page.rows.length > 0) && (
          <>
            <PassingsCompositionChart summary={summary} loading={isLoadingFigures} />
            <DevicesContributionChart summary={summary} loading={isLoadingFigures} />
          </>
        )}
      </Box>
      <div ref={ref}>
        <PassingsGrid
          tabId={tabId}
          scope={scope}
          page={page}
          layout={layout}
          height={height}
          refreshAllPassings={refreshAllPassings}
        />
      </div>
    </div>
  );
}
