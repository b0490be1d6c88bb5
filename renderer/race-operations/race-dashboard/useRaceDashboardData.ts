import { useMemo } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { useRecalculation } from '../../data/read-models/useRecalculation';
import { useReloadAfterReset } from '../../data/read-models/useReloadAfterReset';
import { useWebFollowing } from '../../data/read-models/useWebFollowing';
import { isDesktopApp } from '../../data/runMode';
import {
  READ_MODEL_REFRESH_STATUSES,
  readModelErrorOf,
  readModelStatusOf,
} from '../../domain/rules/readModels';
import { useEventCheckpoints } from '../../domain/stores/useEventData';
import {
  pickNewerRaceSnapshot,
  raceCheckpointRowsOf,
  raceProgressRowOf,
  usableRaceDashboardState,
  type RacePage,
} from './raceDashboardModel';
import { useRaceActivity } from './useRaceActivity';
import { useRaceReads } from './useRaceReads';
import { useToldState } from './useToldState';

interface RaceDashboardDataProps {
  eventToken: string;
  raceToken: string;
  tabId: string;
}

const NO_ROWS: never[] = [];

/** All that the dashboard of one race shows, kept fresh. For another race the screen is mounted anew. */
export function useRaceDashboardData({ eventToken, raceToken, tabId }: RaceDashboardDataProps) {
  const scope = useMemo(() => ({ event_token: eventToken, race_token: raceToken }), [eventToken, raceToken]);
  const { eventConfig } = useAppConfiguration();
  const { checkpoints, loading: checkpointsLoading } = useEventCheckpoints(eventToken);
  const eventCheckpoints = checkpoints.length > 0 ? checkpoints : (eventConfig?.checkpoints ?? NO_ROWS);

  const reads = useRaceReads(scope, tabId);
  const { race, isTimeTrial, classical, timeTrial, refetchPage, refetchAll } = reads;
  const { toldState, forgetToldState } = useToldState(scope, useRaceActivity(scope, refetchPage));
  const resetting = useReloadAfterReset(scope, {
    staleQueries: ['getClassicalRaceProgress', 'getRaceDashboardCompactState'],
    forget() {
      timeTrial.reset();
      forgetToldState();
      classical.showFirstPage();
      timeTrial.showFirstPage();
    },
    refetch: refetchAll,
  });

  const compactState = reads.state.data?.getRaceDashboardCompactState;
  const newestState = pickNewerRaceSnapshot(toldState, usableRaceDashboardState(compactState));
  const catchUp = useWebFollowing(scope, {
    state: compactState,
    refetchState: () => reads.state.refetch().then(({ data }) => data?.getRaceDashboardCompactState),
    page: isTimeTrial ? timeTrial.page : classical.page,
    refetchPage: reads.refetchRows,
    pageKey: `${isTimeTrial} ${classical.pageKey} ${timeTrial.pageKey}`,
  });
  const toldStatus = readModelStatusOf(compactState) ? compactState : toldState;
  const status = readModelStatusOf(toldStatus);
  const isRebuilding = READ_MODEL_REFRESH_STATUSES.includes(status);
  useRecalculation({
    eventToken,
    status,
    error: readModelErrorOf(toldStatus),
    state: reads.state,
    onReady: () => (isDesktopApp ? refetchPage() : catchUp(compactState)),
  });

  // Nothing from before a reset may stay on screen. The web build is told of it too late to do so.
  const isForgetting = resetting && isDesktopApp;
  const liveState = isForgetting ? null : newestState;
  const classicalPage = isForgetting ? null : classical.page;
  const timeTrialPage = isForgetting ? null : (timeTrial.page as RacePage | null);

  const classicalRows = classicalPage?.items ?? NO_ROWS;
  const timeTrialRows = timeTrialPage?.items ?? NO_ROWS;
  const classicalRowCount = classicalPage?.total_count ?? classicalRows.length;
  const hasClassicalRows = classicalRows.length > 0 || classicalRowCount > 0;

  const page = isTimeTrial ? timeTrialPage : (classicalPage as RacePage | null);
  const rows = isTimeTrial ? timeTrialRows : classicalRows;
  const genderMapping = eventConfig?.gender_mapping;
  const progressRow = useMemo(
    () => raceProgressRowOf({ race, page, rows, liveState }, genderMapping),
    [race, page, rows, liveState, genderMapping],
  );
  const checkpointRows = useMemo(
    () => raceCheckpointRowsOf({ page, liveState }, eventCheckpoints),
    [page, liveState, eventCheckpoints],
  );

  return {
    race,
    races: reads.races,
    isRaceGone: reads.isRaceGone,
    hasFailed: Boolean(reads.state.error ?? (isTimeTrial ? timeTrial : classical).error),
    isTimeTrial,
    eventCheckpoints,
    checkpointsLoading,
    progressRow,
    checkpointRows,
    refetchAll,

    classicalRows,
    classicalRowCount,
    classicalLoading:
      isForgetting ||
      (classical.loading && classicalRows.length === 0) ||
      (!isTimeTrial && isRebuilding && !hasClassicalRows),
    classicalBackgroundRefresh: hasClassicalRows && ((!resetting && classical.loading) || isRebuilding),
    classicalPaging: classical.paging,
    classicalSearch: classical.search,
    onClassicalPagingChange: classical.onPagingChange,
    onClassicalFilterChange: classical.onFilterChange,
    onShowLastArrivalsFirstChange: classical.onShowLastArrivalsFirstChange,
  };
}
