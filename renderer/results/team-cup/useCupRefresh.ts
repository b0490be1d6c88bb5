import { useEffect, useRef } from 'react';
import { useDashboardStates } from '../../data/live/useDashboardStates';
import {
  REFETCH_DEBOUNCE_MS,
  REFETCH_MIN_INTERVAL_SLOW_MS,
  REFETCH_SETTLE_MS,
  subscribePassingEvents,
  type PassingEvent,
} from '../../domain/stores/passingEvents';
import { RefetchRhythm } from '../../domain/stores/refetchRhythm';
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
  /** The backend is still computing. */
  isPending: boolean;
  refetch: () => Promise<unknown>;
}

/** Reads a cup's standings again while its races change, in a calm rhythm, and until they are final. */
export function useCupRefresh(cup: CupRefresh): void {
  const { event_token, isPending } = cup;
  const latest = useLatest(cup);
  const hear = useRef<(news: PassingEvent) => void>(null);

  useEffect(() => {
    const rhythm = new RefetchRhythm(TIMING, () => ({
      isActive: true,
      onRefetch: latest.current.refetch,
    }));
    hear.current = (news) => {
      if (news.eventScopeOnly || (news.event_token && news.event_token !== event_token)) return;
      if (latest.current.raceTokens.includes(news.race_token ?? '')) rhythm.noteEvent();
    };
    const unsubscribe = subscribePassingEvents(hear.current);
    return () => {
      unsubscribe();
      rhythm.stop();
    };
  }, [event_token, latest]);

  // A judge's penalty or disqualification changes the standings without any passing.
  useDashboardStates(event_token, ({ race_token }) => hear.current?.({ race_token }));

  useEffect(() => {
    if (!isPending) return;
    const timer = setInterval(() => void latest.current.refetch(), REFETCH_MIN_INTERVAL_SLOW_MS);
    return () => clearInterval(timer);
  }, [isPending, latest]);
}
