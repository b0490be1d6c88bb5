import { useCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import {
  GetEventDashboardCompactStateDocument,
  GetEventDashboardDataDocument,
} from '../../data/generated/graphql';
import { GetEventDashboardCompactStateDocument as WithParticipantProgress } from '../../data/generated/variants/graphql';
import { subscribeLivePassings, useResetCount } from '../../data/live/liveNews';
import { useDashboardStates } from '../../data/live/useDashboardStates';
import { useScopedRead } from '../../data/live/useScopedRead';
import { useRecalculation } from '../../data/read-models/useRecalculation';
import { isDesktopApp } from '../../data/runMode';
import {
  REFETCH_MIN_INTERVAL_MS,
  REFETCH_SETTLE_MS,
  useRefetchOnPassingEvents,
} from '../../domain/stores/passingEvents';
import { useStoreSnapshot } from '../../domain/stores/useStoreSnapshot';
import { usePassingsPage } from '../../passings/passings-grid/usePassingsPage';
import { useTabState } from '../../tabs/tabMemory';
import { EventDashboardSession, type EventRaceState } from './EventDashboardSession';

/** The web build is told of no states: while passings come in it asks for them. */
const ACTIVITY_POLL_MS = 1500;

/** The three roads of the event's figures, and the page of its passings. */
export function useEventDashboardReads(event_token: string) {
  const [session] = useTabState('event dashboard', new EventDashboardSession(event_token, isDesktopApp));
  const figures = useStoreSnapshot(session);
  const resetCount = useResetCount(event_token);
  const page = usePassingsPage({ event_token }, figures.sourceSwitches);

  const dashboard = useScopedRead({
    query: GetEventDashboardDataDocument,
    variables: { event_token },
    scope: resetCount,
    onRead: () => {
      const take = session.beginRead();
      return (data) => take(data.getEventDashboardData);
    },
  });
  const { refresh: refreshStates, hasFailed } = useScopedRead({
    query: isDesktopApp ? WithParticipantProgress : GetEventDashboardCompactStateDocument,
    variables: { event_token },
    scope: `${resetCount} ${figures.sourceSwitches}`,
    onRead: () => (data) => session.takeCompactState(data.getEventDashboardCompactState),
  });

  const [reread, refreshPage] = [dashboard.refresh, page.refresh];
  useLayoutEffect(() => session.attach(resetCount, reread), [session, resetCount, reread]);
  useEffect(() => subscribeLivePassings((passings) => session.takeLivePassings(passings)), [session]);
  const refreshAllPassings = useCallback(
    () => Promise.all([reread(), refreshStates(), refreshPage()]),
    [reread, refreshStates, refreshPage],
  );

  // During a rush only what is cheap is read again, and everything once it is over.
  const activityPoll = usePoll(refreshStates);
  const noteChange = useRefetchOnPassingEvents({
    minIntervalMs: REFETCH_MIN_INTERVAL_MS,
    onRefetch: () => Promise.all([refreshStates(), refreshPage()]),
  });
  const noteUnrest = useRefetchOnPassingEvents({
    settleMs: REFETCH_SETTLE_MS,
    refreshDuringActivity: false,
    onRefetch: () => {
      activityPoll.stopPolling();
      return refreshAllPassings();
    },
  });
  useEffect(
    () =>
      isDesktopApp ? undefined : subscribeLivePassings(() => activityPoll.startPolling(ACTIVITY_POLL_MS)),
    [activityPoll],
  );
  useDashboardStates<EventRaceState>(event_token, (state) => {
    session.takeLiveState(state);
    noteChange();
    noteUnrest();
  });
  useRecalculation({
    eventToken: event_token,
    status: figures.readModelStatus,
    error: null,
    state: usePoll(refreshStates),
    onReady: refreshAllPassings,
  });

  return { figures, page, refreshAllPassings, hasFailed: hasFailed || dashboard.hasFailed };
}

function usePoll(read: () => Promise<void>) {
  const [intervalMs, startPolling] = useState<number | null>(null);
  useEffect(() => {
    if (intervalMs === null) return;
    const timer = setInterval(() => void read(), intervalMs);
    return () => clearInterval(timer);
  }, [intervalMs, read]);
  return useMemo(() => ({ startPolling, stopPolling: () => startPolling(null) }), []);
}
