import Box from '@mui/material/Box';
import { CheckpointProgressCard } from '../checkpoint-progress/CheckpointProgressCard';
import { RaceProgressCard } from '../race-progress/RaceProgressCard';
import { DashboardNotice } from './DashboardNotice';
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
  const progressCard = useElementHeight<HTMLDivElement>();

  const notice = (
    <DashboardNotice
      isRaceGone={dashboard.isRaceGone}
      hasFailed={dashboard.hasFailed}
      onRetry={() => void refetchAll()}
    />
  );
  if (dashboard.isRaceGone) return <Box sx={{ p: 2 }}>{notice}</Box>;

  return (
    <Box sx={{ p: 2, display: 'grid', gap: 2 }}>
      {notice}
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: { xs: 'minmax(0, 600px)', md: 'repeat(2, minmax(0, 600px))' },
          alignItems: 'start',
          gap: 2,
        }}
      >
        <div ref={progressCard.ref}>
          <RaceProgressCard
            row={progressRow}
            eventToken={event_token}
            variant="dashboard"
            showResetAction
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
    </Box>
  );
}
