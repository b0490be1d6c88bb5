import { matchesRaceScope } from '../../domain/contracts/readModels';
import { LONGEST_REFETCH_WAIT_MS, useRefetchOnPassingEvents } from '../../domain/stores/passingEvents';
import { useDashboardStates } from './useDashboardStates';

/**
 * Reads again once there has been no news for so long, or when that takes too long. News are passings and changes such as
 * a penalty: of the race, or without one of the whole event.
 */
export function useRefetchWhenQuiet(
  { event_token, race_token }: { event_token: string; race_token: string | null },
  quietMs: number,
  refetch: () => unknown,
  { isActive = true, maxWaitMs = LONGEST_REFETCH_WAIT_MS } = {},
) {
  const tellNews = useRefetchOnPassingEvents({
    raceToken: race_token,
    settleMs: quietMs,
    refreshDuringActivity: false,
    maxWaitMs,
    isActive,
    onRefetch: refetch,
  });
  useDashboardStates(event_token, (state) => {
    if (!race_token || matchesRaceScope(state, event_token, race_token)) tellNews();
  });
}
