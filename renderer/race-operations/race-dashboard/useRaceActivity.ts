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
import { RefetchScheduler } from '../../domain/stores/refetchScheduler';

const LIVE_TIMING = {
  debounceMs: REFETCH_DEBOUNCE_MS,
  minIntervalMs: REFETCH_MIN_INTERVAL_SLOW_MS,
  settleMs: RACE_VIEW_SETTLE_MS,
  refreshDuringActivity: true,
};
/** An operator who has just typed a bib expects to see it in the grid immediately. */
const OPERATOR_TIMING = {
  debounceMs: 50,
  minIntervalMs: RACE_VIEW_BUFFER_MS,
  settleMs: 0,
  refreshDuringActivity: true,
};

const isFromFeed = ({ source }: PassingEvent) => source === 'local' || source === 'cloud';

/**
 * Refetches the race's page when the race changes: at intervals while readings arrive, and almost immediately after an
 * action of the operator. Call the returned function after any other change to the race.
 */
export function useRaceActivity({ event_token, race_token }: RaceScope, refetchPage: () => Promise<unknown>) {
  const refetch = useRef(refetchPage);
  useLayoutEffect(() => {
    refetch.current = refetchPage;
  });
  const live = useRef<RefetchScheduler>(null);

  useEffect(() => {
    if (!isDesktopApp) return undefined;
    const view = () => ({ isActive: true, onRefetch: () => refetch.current() });
    const [ofFeed, ofOperator] = [LIVE_TIMING, OPERATOR_TIMING].map(
      (timing) => new RefetchScheduler(timing, view),
    ) as [RefetchScheduler, RefetchScheduler];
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
