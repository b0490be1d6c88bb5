import { matchesRaceScope } from '../../domain/contracts/readModels';
import { MAX_REFETCH_WAIT_MS, useRefetchOnPassingEvents } from '../../domain/stores/passingEvents';
import { useDashboardStates } from './useDashboardStates';

/**
 * Refetches after `quietMs` without changes, or after `maxWaitMs` at the latest. If `race_token` is null, changes in
 * any race of the event count.
 */
export function useRefetchWhenQuiet(
  { event_token, race_token }: { event_token: string; race_token: string | null },
  quietMs: number,
  refetch: () => unknown,
  { isActive = true, maxWaitMs = MAX_REFETCH_WAIT_MS } = {},
) {
  const notifyChange = useRefetchOnPassingEvents({
    raceToken: race_token,
    settleMs: quietMs,
    refreshDuringActivity: false,
    maxWaitMs,
    isActive,
    onRefetch: refetch,
  });
  useDashboardStates(event_token, (state) => {
    if (!race_token || matchesRaceScope(state, event_token, race_token)) notifyChange();
  });
}
