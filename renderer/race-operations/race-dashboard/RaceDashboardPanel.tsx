/*
 * Lays out the dashboard of one race from the data of a single hook. A deleted race shows only a
 * notice; otherwise the page is either the live map with the progress card on top, or two cards
 * above a results grid. The grid depends on whether the race is a time trial. Retry, a successful
 * reset and the grids all reload through the same `refetchAll`.
 */
import Box from '@mui/material/Box';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';
import { CheckpointProgressCard } from '../../passings/checkpoint-progress/CheckpointProgressCard';
import { lazyComponent } from '../../ui/lazyComponent';
import { LazyScreen } from '../../ui/LazyScreen';
import { layout } from '../../ui/theme/layout';
import { useFocusInView } from '../../ui/useFocusInView';
import { LapsRaceControlGrid } from '../laps-control/LapsRaceControlGrid';
import { LiveMapButton } from '../live-map/LiveMapButton';
import { ClassicalRaceControlGrid } from '../race-control/ClassicalRaceControlGrid';
import { RaceProgressCard } from '../race-progress/RaceProgressCard';
import { ClockChangeNotice } from './ClockChangeNotice';
import { DashboardNotice } from './DashboardNotice';
import { PublishProgressButton } from './PublishProgressButton';
import { useElementHeight } from './useElementHeight';
import { useRaceDashboardData } from './useRaceDashboardData';

/**
 * Loaded on first use, so the map code isn't fetched until someone opens the live map. It needs
 * the `LazyScreen` around it while loading.
 */
const RaceLiveMapPanel = lazyComponent(() => import('../live-map/RaceLiveMapPanel'), 'RaceLiveMapPanel');

interface RaceDashboardPanelProps {
  event_token: string;
  raceToken: string;
  tabId: string;
}

export function RaceDashboardPanel({ event_token, raceToken, tabId }: RaceDashboardPanelProps) {
  const dashboard = useRaceDashboardData({ eventToken: event_token, raceToken, tabId });
  const { race, progressRow, checkpointRows, checkpointsLoading, refetchAll } = dashboard;
  const { eventConfig } = useAppConfiguration();
  // The measured height of the progress card limits the checkpoint card beside it. The ref is
  // attached only in the layout without the map.
  const progressCard = useElementHeight<HTMLDivElement>();
  useFocusInView(dashboard.areFiguresLoaded);
  // Props that both results grids need. Each grid adds its own paging and rows from the hook.
  const control = {
    event_token,
    raceToken,
    tabId,
    refetchRaceResults: refetchAll,
    timekeeping: eventConfig?.timekeeping,
    genderMapping: eventConfig?.gender_mapping,
  };

  // Built once and used by all three layouts. The clock warning is left out for a deleted race,
  // whose last data may still be there.
  const notice = (
    <>
      <DashboardNotice
        isRaceGone={dashboard.isRaceGone}
        hasFailed={dashboard.hasFailed}
        onRetry={() => void refetchAll()}
      />
      {race && !dashboard.isRaceGone && <ClockChangeNotice race={race} />}
    </>
  );
  // This return must stay below the hooks, because React needs them to run in the same order on
  // every render.
  if (dashboard.isRaceGone) return <Box sx={{ p: 2 }}>{notice}</Box>;

  // A function, because the map overlay chooses whether the card starts folded, while the normal
  // layout keeps it open. Publishing is offered only for a published event.
  const raceCard = (isFolded = false) => (
    <RaceProgressCard
      row={progressRow}
      eventToken={event_token}
      variant="dashboard"
      showResetAction
      collapseInfoByDefault={isFolded}
      headerAction={
        raceToken && eventConfig?.status === EVENT_STATUS.PUBLISHED ? (
          <PublishProgressButton eventToken={event_token} raceToken={raceToken} />
        ) : null
      }
      onResetSuccess={refetchAll}
    />
  );
  const { liveMap } = dashboard;
  // Both conditions are needed: if the course can't be tracked, the normal layout appears even
  // though the map view is still selected.
  if (race && liveMap.view.isLiveMapView && liveMap.course.isTrackable) {
    const overlay = (isFolded: boolean) => (
      <>
        {notice}
        {raceCard(isFolded)}
      </>
    );
    return (
      <LazyScreen>
        <RaceLiveMapPanel
          {...liveMap}
          race={race}
          genderMapping={control.genderMapping}
          progressCard={overlay}
        />
      </LazyScreen>
    );
  }

  // The checkpoint card uses its row count as key, so it is mounted afresh and loses its local
  // state when a checkpoint is added or removed. No grid appears until the timing format is known,
  // because the choice between the two depends on the race.
  return (
    <Box
      sx={{
        px: 3,
        pt: 2,
        pb: `calc(16px + ${layout.bottomDockHeight})`,
        display: 'grid',
        gridTemplateColumns: 'minmax(0, 1fr)',
        gap: 2,
      }}
    >
      {notice}
      {race?.timing_format === 'CLASSICAL' && (
        <LiveMapButton course={liveMap.course} onOpen={() => liveMap.view.change({ isLiveMapView: true })} />
      )}
      <Box
        sx={{
          display: 'grid',
          gridTemplateColumns: { xs: 'minmax(0, 600px)', md: 'repeat(2, minmax(0, 600px))' },
          alignItems: 'start',
          gap: 3,
        }}
      >
        <div ref={progressCard.ref}>{raceCard()}</div>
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
      {race?.timing_format &&
        (dashboard.isTimeTrial ? (
          <LapsRaceControlGrid {...control} {...dashboard.timeTrial} race={race} />
        ) : (
          <ClassicalRaceControlGrid
            {...control}
            {...dashboard.classical}
            race={race}
            eventCheckpoints={dashboard.eventCheckpoints}
          />
        ))}
    </Box>
  );
}
