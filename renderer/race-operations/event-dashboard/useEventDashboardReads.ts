/*
 * Feeds the event dashboard session from its queries and live events and returns the resulting
 * figures with the passings page. Data flows one way: reads and events are ingested by the
 * session, and the component renders from the session's store snapshot. Incoming events also
 * schedule rereads, cheap ones during activity and a full one after it settles. A reset changes
 * the scope of both queries, and a source switch also changes that of the compact state.
 */
import { useCallback, useEffect, useLayoutEffect, useMemo, useState } from 'react';
import {
  GetEventDashboardCompactStateDocument,
  GetEventDashboardDataDocument,
} from '../../data/generated/graphql';
import { GetEventDashboardCompactStateDocument as WithParticipantProgress } from '../../data/generated/variants/graphql';
import { subscribeLivePassings, useResetCount } from '../../data/live/liveEvents';
import { useDashboardStates } from '../../data/live/useDashboardStates';
import { useScopedNoCacheQuery } from '../../data/live/useScopedNoCacheQuery';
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

/** The web build receives no live states, so it polls while passings arrive. */
const ACTIVITY_POLL_MS = 1500;

export function useEventDashboardReads(event_token: string) {
  const [session] = useTabState('event dashboard', new EventDashboardSession(event_token, isDesktopApp));
  const figures = useStoreSnapshot(session);
  const resetCount = useResetCount(event_token);
  const page = usePassingsPage({ event_token }, figures.sourceSwitches);

  const dashboard = useScopedNoCacheQuery({
    query: GetEventDashboardDataDocument,
    variables: { event_token },
    scope: resetCount,
    // `beginRead` runs before the data exists, and the function it returns takes the result. The
    // session thus knows when the read began and not just when it ended.
    onRead: () => {
      const ingest = session.beginRead();
      return (data) => ingest(data.getEventDashboardData);
    },
  });
  const { refresh: refreshStates, hasFailed } = useScopedNoCacheQuery({
    query: isDesktopApp ? WithParticipantProgress : GetEventDashboardCompactStateDocument,
    variables: { event_token },
    scope: `${resetCount} ${figures.sourceSwitches}`,
    onRead: () => (data) => session.ingestCompactState(data.getEventDashboardCompactState),
  });

  const [requestDashboardReread, refreshPage] = [dashboard.refresh, page.refresh];
  // A layout effect runs before the passive effects of the same commit, so on mount the session is
  // attached before the live subscription below can deliver passings. Whatever `attach` returns
  // serves as the cleanup.
  useLayoutEffect(
    () => session.attach(resetCount, requestDashboardReread),
    [session, resetCount, requestDashboardReread],
  );
  useEffect(
    () => subscribeLivePassings((passings) => session.ingestLiveDashboardPassings(passings)),
    [session],
  );
  const refreshAllPassings = useCallback(
    () => Promise.all([requestDashboardReread(), refreshStates(), refreshPage()]),
    [requestDashboardReread, refreshStates, refreshPage],
  );

  // While many passings arrive, only the cheap queries are refetched.
  const activityPoll = usePoll(refreshStates);
  const scheduleStatesRefresh = useRefetchOnPassingEvents({
    minIntervalMs: REFETCH_MIN_INTERVAL_MS,
    onRefetch: () => Promise.all([refreshStates(), refreshPage()]),
  });
  // Waits until the passings settle, then rereads everything. The activity poll is stopped first,
  // since this reread also covers the states it was polling.
  const scheduleDashboardReread = useRefetchOnPassingEvents({
    settleMs: REFETCH_SETTLE_MS,
    refreshDuringActivity: false,
    onRefetch: () => {
      activityPoll.stopPolling();
      return refreshAllPassings();
    },
  });
  // Each batch of passings asks for polling again. React ignores an unchanged state value, so
  // repeated calls don't restart the running timer, and polling goes on until the settled reread
  // stops it.
  useEffect(
    () =>
      isDesktopApp ? undefined : subscribeLivePassings(() => activityPoll.startPolling(ACTIVITY_POLL_MS)),
    [activityPoll],
  );
  // The state is ingested at once, so the figures don't wait for the refetches scheduled after it.
  useDashboardStates<EventRaceState>(event_token, (state) => {
    session.ingestLiveState(state);
    scheduleStatesRefresh();
    scheduleDashboardReread();
  });
  // Has its own poll, so the `stopPolling` of the activity poll can't end the one used for a
  // recalculation.
  useRecalculation({
    eventToken: event_token,
    status: figures.readModelStatus,
    error: null,
    state: usePoll(refreshStates),
    onReady: refreshAllPassings,
  });

  return { figures, page, refreshAllPassings, hasFailed: hasFailed || dashboard.hasFailed };
}

/**
 * Null means that polling is off. The first read comes one full interval after the start, and a
 * changed `read` replaces the timer.
 */
function usePoll(read: () => Promise<void>) {
  const [intervalMs, startPolling] = useState<number | null>(null);
  useEffect(() => {
    if (intervalMs === null) return;
    const timer = setInterval(() => void read(), intervalMs);
    return () => clearInterval(timer);
  }, [intervalMs, read]);
  // The state setter is stable, so this object can be too. Effects that depend on it therefore
  // don't resubscribe on each render.
  return useMemo(() => ({ startPolling, stopPolling: () => startPolling(null) }), []);
}
