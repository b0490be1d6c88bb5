import { useEffect, useRef } from 'react';
import { useDashboardStates } from '../../data/live/useDashboardStates';
import {
  REFETCH_DEBOUNCE_MS,
  REFETCH_MIN_INTERVAL_SLOW_MS,
  REFETCH_SETTLE_MS,
  subscribePassingEvents,
  type PassingEvent,
} from '../../domain/stores/passingEvents';
import { RefetchScheduler } from '../../domain/stores/refetchScheduler';
import { useLatest } from '../../grids/state/useLatest';

const TIMING = {
  debounceMs: REFETCH_DEBOUNCE_MS,
  minIntervalMs: REFETCH_MIN_INTERVAL_SLOW_MS,
  settleMs: REFETCH_SETTLE_MS,
  refreshDuringActivity: true,
};

interface CupRefresh {
  event_token: string;
  raceTokens: readonly string[];
  isPending: boolean;
  refetch: () => Promise<unknown>;
}

/** Refetches the standings when the cup's races change, and regularly while the backend is still computing them. */
export function useCupRefresh(cup: CupRefresh): void {
  const { event_token, isPending } = cup;
  const latest = useLatest(cup);
  const onPassing = useRef<(event: PassingEvent) => void>(null);

  useEffect(() => {
    const rhythm = new RefetchScheduler(TIMING, () => ({
      isActive: true,
      onRefetch: latest.current.refetch,
    }));
    onPassing.current = (event) => {
      if (event.eventScopeOnly || (event.event_token && event.event_token !== event_token)) return;
      if (latest.current.raceTokens.includes(event.race_token ?? '')) rhythm.noteEvent();
    };
    const unsubscribe = subscribePassingEvents(onPassing.current);
    return () => {
      unsubscribe();
      rhythm.stop();
    };
  }, [event_token, latest]);

  // Penalties and disqualifications also change the standings, but they create no passings.
  useDashboardStates(event_token, ({ race_token }) => onPassing.current?.({ race_token }));

  useEffect(() => {
    if (!isPending) return;
    const timer = setInterval(() => void latest.current.refetch(), REFETCH_MIN_INTERVAL_SLOW_MS);
    return () => clearInterval(timer);
  }, [isPending, latest]);
}
