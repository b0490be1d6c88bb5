/*
 * Keeps a race's figures current and decides which snapshot of them may be shown. On the desktop,
 * pushed states and passing events lead to refetches, while the web build has no such feed and
 * relies on the catch-up. Resets and recalculations are followed through the same reads.
 */
import { useRecalculation } from '../../data/read-models/useRecalculation';
import { useReloadAfterReset } from '../../data/read-models/useReloadAfterReset';
import { useWebPolling } from '../../data/read-models/useWebPolling';
import { isDesktopApp } from '../../data/runMode';
import {
  READ_MODEL_REFRESH_STATUSES,
  readModelErrorOf,
  readModelStatusOf,
  type RaceScope,
} from '../../domain/contracts/readModels';
import { pickNewerRaceSnapshot, usableRaceDashboardState, type ReadPhase } from './raceDashboardModel';
import { usePushedState } from './usePushedState';
import { useRaceActivity } from './useRaceActivity';
import type { useRaceReads } from './useRaceReads';

/** Refetches the race's data after readings, resets and recalculations. */
export function useLiveState(scope: RaceScope, reads: ReturnType<typeof useRaceReads>) {
  const { classical, timeTrial, shown, state, refetchPage } = reads;
  // Each pushed message also counts as activity of the race, so it leads to a scheduled refetch of
  // the page.
  const { pushedState, clearPushedState } = usePushedState(scope, useRaceActivity(scope, refetchPage));
  const resetting = useReloadAfterReset(scope, {
    staleQueries: ['getClassicalRaceProgress', 'getRaceDashboardCompactState'],
    // The pushed state lives outside the query cache, so it would outlast the reset if it were not
    // cleared here. Both grids return to their first page, whichever is shown.
    forget() {
      timeTrial.reset();
      clearPushedState();
      classical.showFirstPage();
      timeTrial.showFirstPage();
    },
    refetch: reads.refetchAll,
  });

  const compactState = state.data?.getRaceDashboardCompactState;
  const catchUp = useWebPolling(scope, {
    state: compactState,
    refetchState: () => state.refetch().then(({ data }) => data?.getRaceDashboardCompactState),
    page: shown.page,
    // The map's refetch is neither awaited nor allowed to fail the catch-up, whose result depends
    // on the shown page alone.
    refetchPage() {
      void reads.liveMap.refetch().catch(() => undefined);
      return shown.refetch();
    },
    pageKey: `${reads.isTimeTrial} ${shown.pageKey}`,
  });

  // The queried state takes precedence. The pushed one counts only while the query's answer
  // carries no status.
  const stateWithStatus = readModelStatusOf(compactState) ? compactState : pushedState;
  const status = readModelStatusOf(stateWithStatus);
  useRecalculation({
    eventToken: scope.event_token,
    status,
    error: readModelErrorOf(stateWithStatus),
    state,
    onReady: () => (isDesktopApp ? refetchPage() : catchUp(compactState)),
  });

  const phase: ReadPhase = {
    resetting,
    // The web build is notified of a reset too late to hide the old data.
    hidesOldData: resetting && isDesktopApp,
    isRebuilding: READ_MODEL_REFRESH_STATUSES.includes(status),
  };
  const newest = pickNewerRaceSnapshot(pushedState, usableRaceDashboardState(compactState));
  return { phase, liveState: phase.hidesOldData ? null : newest };
}
