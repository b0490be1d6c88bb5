import Box from '@mui/material/Box';
import { useDeferredValue, useMemo } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';
import { CheckpointProgressCard } from '../../passings/checkpoint-progress/CheckpointProgressCard';
import { ClassicalRaceControlGrid } from '../race-control/ClassicalRaceControlGrid';
import { RaceProgressCard } from '../race-progress/RaceProgressCard';
import { DashboardNotice } from './DashboardNotice';
import { PublishProgressButton } from './PublishProgressButton';
import { RACE_CONTROL_PAGE_SIZE_OPTIONS } from './raceDashboardModel';
import { useElementHeight } from './useElementHeight';
import { useRaceDashboardData } from './useRaceDashboardData';

interface RaceDashboardPanelProps {
  event_token: string;
  raceToken: string;
  tabId: string;
}

/** Everything that the operator needs to run one race. */
export function RaceDashboardPanel({ event_token, raceToken, tabId }: RaceDashboardPanelProps) {
  const dashboard = useRaceDashboardData({ eventToken: event_token, raceToken, tabId });
  const { race, progressRow, checkpointRows, checkpointsLoading, refetchAll } = dashboard;
  const { eventConfig } = useAppConfiguration();
  const progressCard = useElementHeight<HTMLDivElement>();
  const { classicalSearch } = dashboard;
  const classicalFilter = useMemo(
    () => ({ items: [], quickFilterValues: classicalSearch ? [classicalSearch] : [] }),
    [classicalSearch],
  );
  // The cards and the operator's typing go before the grid.
  const gridRows = useDeferredValue(dashboard.classicalRows);

  const notice = (
    <DashboardNotice
      isRaceGone={dashboard.isRaceGone}
      hasFailed={dashboard.hasFailed}
      onRetry={() => void refetchAll()}
    />
  );
  if (dashboard.isRaceGone) return <Box sx={{ p: 2 }}>{notice}</Box>;

  return (
    <Box sx={{ px: 3, py: 2, display: 'grid', gridTemplateColumns: 'minmax(0, 1fr)', gap: 2 }}>
      {notice}
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: { xs: 'minmax(0, 600px)', md: 'repeat(2, minmax(0, 600px))' },
          alignItems: 'start',
          gap: 3,
        }}
      >
        <div ref={progressCard.ref}>
          <RaceProgressCard
            row={progressRow}
            eventToken={event_token}
            variant="dashboard"
            showResetAction
            headerAction={
              raceToken && eventConfig?.status === EVENT_STATUS.PUBLISHED ? (
                <PublishProgressButton eventToken={event_token} raceToken={raceToken} />
              ) : null
            }
            onResetSuccess={refetchAll}
          />
        </div>
        <CheckpointProgressCard
          key={checkpointRows.length}
          checkpointRows={checkpointRows}
          eventToken={event_token}
          raceToken={raceToken}
          raceName={race?.name}
          loading={checkpointsLoading}
          maxHeight={progressCard.height}
        />
      </Box>
      {race?.timing_format && !dashboard.isTimeTrial && (
        <ClassicalRaceControlGrid
          event_token={event_token}
          raceToken={raceToken}
          tabId={tabId}
          race={race}
          refetchRaceResults={refetchAll}
          results={gridRows}
          loading={dashboard.classicalLoading}
          backgroundRefreshActive={dashboard.classicalBackgroundRefresh}
          rowCount={dashboard.classicalRowCount}
          pageSizeOptions={RACE_CONTROL_PAGE_SIZE_OPTIONS}
          paginationModel={dashboard.classicalPaging}
          onPaginationModelChange={dashboard.onClassicalPagingChange}
          filterModel={classicalFilter}
          onFilterModelChange={dashboard.onClassicalFilterChange}
          onShowLastArrivalsFirstChange={dashboard.onShowLastArrivalsFirstChange}
          timekeeping={eventConfig?.timekeeping}
          genderMapping={eventConfig?.gender_mapping}
          eventCheckpoints={dashboard.eventCheckpoints}
        />
      )}
    </Box>
  );
}
