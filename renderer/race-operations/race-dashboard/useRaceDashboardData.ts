/*
 * Assembles what the race dashboard shows from the race's reads and its live state. useRaceReads
 * supplies the data, useLiveState decides whether it may be shown and picks the live figures, and
 * the model functions turn both into rows. While a reset hides the old data, the page, the live
 * state and the map's rows are withheld together, so that no part still shows the race as it was.
 */
import { useMemo } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import { useLiveMapGate } from '../live-map/useLiveMapGate';
import { useLiveMapView } from '../live-map/useLiveMapView';
import {
  classicalPageOf,
  NO_ROWS,
  raceCheckpointRowsOf,
  raceProgressRowOf,
  timeTrialPageOf,
  type RacePage,
} from './raceDashboardModel';
import { useLiveState } from './useLiveState';
import { useRaceReads } from './useRaceReads';

interface RaceDashboardDataProps {
  eventToken: string;
  raceToken: string;
  tabId: string;
}

/** To show another race, the dashboard is remounted. */
export function useRaceDashboardData({ eventToken, raceToken, tabId }: RaceDashboardDataProps) {
  // One scope object serves all hooks below for as long as both tokens stay the same.
  const scope = useMemo(() => ({ event_token: eventToken, race_token: raceToken }), [eventToken, raceToken]);
  const { eventConfig } = useAppConfiguration();
  const { checkpoints, loading: checkpointsLoading } = useEventCheckpoints(eventToken);
  // An empty list, whether still loading or really empty, falls back to the configuration's
  // checkpoints. NO_ROWS is a shared constant, so the memos below do not see a new array on each
  // render.
  const eventCheckpoints = checkpoints.length > 0 ? checkpoints : (eventConfig?.checkpoints ?? NO_ROWS);

  const view = useLiveMapView(tabId);
  const reads = useRaceReads(scope, tabId, view);
  const { liveState, phase } = useLiveState(scope, reads);
  const { race } = reads;

  const page = phase.hidesOldData ? null : (reads.shown.page as RacePage | null);
  const genderMapping = eventConfig?.gender_mapping;
  const progressRow = useMemo(
    () => raceProgressRowOf({ race, page, liveState }, genderMapping),
    [race, page, liveState, genderMapping],
  );
  const checkpointRows = useMemo(
    () => raceCheckpointRowsOf({ page, liveState }, eventCheckpoints),
    [page, liveState, eventCheckpoints],
  );

  const classicalPage = classicalPageOf(reads.classical, phase);
  const mapRows = phase.hidesOldData ? NO_ROWS : reads.liveMap.rows;
  // Without rows of its own, the map uses those of the classical page.
  const liveMapRows = mapRows.length > 0 ? mapRows : classicalPage.results;
  // A race without a known timing format counts as still loading, just as one whose checkpoints
  // are being read.
  const course = useLiveMapGate({
    // The race's own record may come from the cache, and may lack a course that was added later.
    race: reads.listedRace ?? race,
    eventCheckpoints,
    checkpointProgressRows: checkpointRows,
    view,
    rowCount: liveMapRows.length,
    isLoading: !race?.timing_format || checkpointsLoading,
  });

  // areFiguresLoaded is false while a reset hides the page, even if the reads still hold one.
  return {
    race,
    isRaceGone: reads.isRaceGone,
    hasFailed: Boolean(reads.state.error ?? reads.shown.error),
    isTimeTrial: reads.isTimeTrial,
    eventCheckpoints,
    checkpointsLoading,
    progressRow,
    areFiguresLoaded: page !== null,
    checkpointRows,
    refetchAll: reads.refetchAll,
    classical: {
      page: classicalPage,
      onShowLastArrivalsFirstChange: reads.classical.onShowLastArrivalsFirstChange,
    },
    liveMap: { view, course, classicalProgress: liveMapRows },
    timeTrial: timeTrialPageOf(reads.timeTrial, phase),
  };
}
