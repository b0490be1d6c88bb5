import { useCallback, useEffect, useLayoutEffect, useRef } from 'react';
import { isDesktopApp } from '../../data/runMode';
import type { RaceScope } from '../../domain/contracts/readModels';
import { matchesRaceScope } from '../../domain/contracts/readModels';
import {
  RACE_VIEW_BUFFER_MS,
  RACE_VIEW_SETTLE_MS,
  REFETCH_DEBOUNCE_MS,
  REFETCH_MIN_INTERVAL_SLOW_MS,
  subscribePassingEvents,
  type PassingEvent,
} from '../../domain/stores/passingEvents';
import { RefetchRhythm } from '../../domain/stores/refetchRhythm';

const LIVE_TIMING = {
  debounceMs: REFETCH_DEBOUNCE_MS,
  minIntervalMs: REFETCH_MIN_INTERVAL_SLOW_MS,
  settleMs: RACE_VIEW_SETTLE_MS,
  refreshDuringActivity: true,
};
/** Who has just typed a bib wants to see it in the grid. */
const OPERATOR_TIMING = {
  debounceMs: 50,
  minIntervalMs: RACE_VIEW_BUFFER_MS,
  settleMs: 0,
  refreshDuringActivity: true,
};

const isFromFeed = ({ source }: PassingEvent) => source === 'local' || source === 'cloud';

/**
 * Reads the race's page again while it changes: now and then while readings pour in, once more when they have
 * stopped, and soon after each act of the operator. Returns what to call when the race changed otherwise.
 */
export function useRaceActivity({ event_token, race_token }: RaceScope, refetchPage: () => Promise<unknown>) {
  const refetch = useRef(refetchPage);
  useLayoutEffect(() => {
    refetch.current = refetchPage;
  });
  const live = useRef<RefetchRhythm>(null);

  useEffect(() => {
    if (!isDesktopApp) return undefined;
    const view = () => ({ isActive: true, onRefetch: () => refetch.current() });
    const [ofFeed, ofOperator] = [LIVE_TIMING, OPERATOR_TIMING].map(
      (timing) => new RefetchRhythm(timing, view),
    ) as [RefetchRhythm, RefetchRhythm];
    live.current = ofFeed;
    const unsubscribe = subscribePassingEvents((event) => {
      if (event.eventScopeOnly || !matchesRaceScope(event, event_token, race_token)) return;
      (isFromFeed(event) ? ofFeed : ofOperator).noteEvent();
    });
    return () => {
      unsubscribe();
      ofFeed.stop();
      ofOperator.stop();
    };
  }, [event_token, race_token]);

  return useCallback(() => live.current?.noteEvent(), []);
}
