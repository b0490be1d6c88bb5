/*
 * Combines the passings, participants, race info and segments of a race into live results for the
 * screens. The records are gathered from the passings scope, a shared participants list and two
 * queries, then an effect writes them to a store shared by the screens of the same event and race.
 * The store answers with a new snapshot, from which the rows are derived, so rows follow their
 * records one step later. The time trial hook at the end only reads that store and never fills it.
 */
import { skipToken, useApolloClient, useQuery, useSubscription } from '@apollo/client/react';
import { useCallback, useEffect, useMemo } from 'react';
import type { Race, Segment } from '../../domain/generated/records';
import { getLeaderLaps, hasCheckeredFlag, sanitizeConsumerName } from '../../domain/results/resultRows';
import { inferHookConsumerName } from '../../domain/stores/consumerName';
import { mergeRaceDetails, prepareEventForRace } from '../../domain/stores/eventForRace';
import {
  PARTICIPANTS_REFETCH_DEBOUNCE_MS,
  PARTICIPANTS_REFETCH_MIN_INTERVAL_MS,
  useRefetchOnPassingEvents,
} from '../../domain/stores/passingEvents';
import {
  isTimeTrialRace,
  useRaceResultsStore,
  type DerivedOptions,
} from '../../domain/stores/raceResultsStore';
import { useStoreSnapshot } from '../../domain/stores/useStoreSnapshot';
import { useAppConfiguration } from '../AppConfigurationProvider';
import {
  GetRaceInfoDocument,
  GetSegmentsByRaceListDocument,
  RaceUpdatedDocument,
} from '../generated/graphql';
import { participantsLists } from './participantsListStore';
import { usePassingsScope } from './PassingsProvider';

/** Minimum time between updates while passings arrive. */
export const PASSINGS_DELAY_MS = 200;
/**
 * One shared array, because a new `[]` on each render would rebuild `event_for_race` and so run
 * the sync effect again each time.
 */
const NO_SEGMENTS: Segment[] = [];

type RaceToken = string | null | undefined;
type RaceResultsOptions = DerivedOptions & {
  /** If false, only the details of the race are loaded. */
  includePassings?: boolean;
  /** Identifies the screen in the performance metrics. */
  consumerName?: string;
};

/** Returns the live results of a race, with the records that they are built from. */
export function useRaceResults(raceToken: RaceToken, options: RaceResultsOptions = {}) {
  const { includePassings = true, includeResults, includeProgress, includeTimeTrialResults } = options;
  const { eventToken, ...records } = useRaceRecords(raceToken || null, includePassings, options.consumerName);
  const { race_info, event_for_race, passings, participants, loading } = records;
  const { store, snapshot } = useRaceResultsStore(eventToken, raceToken || null);

  useEffect(() => {
    if (!eventToken || !raceToken) return;
    // A screen without passings leaves these fields out instead of sending empty lists. The store
    // may be shared with a screen that did load them, and empty lists would wipe its results.
    store.syncInputs({
      raceToken,
      raceInfo: race_info,
      eventForRace: event_for_race,
      ...(includePassings && { passings, participants, loading }),
    });
  }, [
    store,
    eventToken,
    raceToken,
    race_info,
    event_for_race,
    includePassings,
    passings,
    participants,
    loading,
  ]);

  const { results, classicalProgress, timeTrialResults } = useMemo(
    () => store.getDerivedResults({ includeResults, includeProgress, includeTimeTrialResults }),
    // The store creates a new snapshot whenever its inputs change.
    // eslint-disable-next-line react-hooks/exhaustive-deps
    [store, snapshot, includeResults, includeProgress, includeTimeTrialResults],
  );
  // The race info of the snapshot comes first, so that it matches the rows derived from the same
  // snapshot. Until the effect has filled the store, the queried info is used.
  return {
    ...records,
    race_info: snapshot.raceInfo ?? race_info,
    results,
    time_trial_results: timeTrialResults,
    classical_progress: classicalProgress,
  };
}

function useRaceRecords(raceToken: string | null, includePassings: boolean, consumerName?: string) {
  const { eventConfig } = useAppConfiguration();
  const eventToken = eventConfig?.event_token ?? null;
  const consumer = useMemo(
    () => (consumerName ? sanitizeConsumerName(consumerName) : inferHookConsumerName('useRaceResults')),
    [consumerName],
  );
  const scope = usePassingsScope(
    { raceToken },
    { enabled: includePassings, consumerName: `useRaceResults:${consumer}`, delayMs: PASSINGS_DELAY_MS },
  );
  const { passings } = scope;
  const list = useParticipantsList(eventToken, raceToken, includePassings);
  // The merge object belongs to the shared list store, not to this component. It returns the
  // participants updated from the passings, together with the status counts.
  const { participants, statusCounts } = useMemo(
    () => list.merged.merge(passings, list.participants),
    [list.merged, list.participants, passings],
  );
  const race = useRaceInfo(eventToken, raceToken);
  // The configured race stands in until the race info arrives. Its timing format is enough to
  // decide whether segments are needed, so that query need not wait.
  const knownRace =
    race.info ?? eventConfig?.races?.find((candidate) => candidate.race_token === raceToken) ?? null;
  const isTimeTrial = isTimeTrialRace(knownRace);
  // Skipped while the race is unknown, because its format decides whether segments are requested
  // at all, and skipped for time trials.
  const segments = useQuery(
    GetSegmentsByRaceListDocument,
    eventToken && raceToken && knownRace && !isTimeTrial
      ? { variables: { event_token: eventToken, race_token: raceToken }, fetchPolicy: 'cache-and-network' }
      : skipToken,
  );
  const raceSegments = segments.data?.getSegmentsByRaceList ?? NO_SEGMENTS;
  const event_for_race = useMemo(
    () => prepareEventForRace(eventConfig, raceToken, race.info, raceSegments),
    [eventConfig, raceToken, race.info, raceSegments],
  );

  const { refreshFromCursor } = scope;
  const { refetch: refetchList } = list;
  const { refetch: refetchRaceInfoOnly } = race;
  const { refetch: refetchSegments } = segments;
  // Rejects as soon as one request fails, while the others still run to their end. For a time
  // trial the last entry is null, because its segments are never queried.
  const refetch = useCallback(
    () =>
      Promise.all([
        refreshFromCursor(),
        refetchList(),
        refetchRaceInfoOnly(),
        isTimeTrial ? null : refetchSegments(),
      ]),
    [refreshFromCursor, refetchList, refetchRaceInfoOnly, refetchSegments, isTimeTrial],
  );

  // Kept apart from the segments, so that `tt_loading` depends only on records a time trial uses.
  // If only the segments of a classical race are missing, `loading` and
  // `classical_progress_loading` are true and `race_loading` is false.
  const areRecordsLoading = scope.loading || list.loading || race.loading;
  const loading = areRecordsLoading || segments.loading;
  return {
    eventToken,
    passings,
    participants,
    loading,
    classical_progress_loading: !isTimeTrial && loading,
    classical_status_counts: statusCounts,
    tt_loading: isTimeTrial && areRecordsLoading,
    race_info: race.info,
    event_for_race,
    race_loading: race.loading,
    refetch,
    refetchRaceInfoOnly,
  };
}

function useParticipantsList(eventToken: string | null, raceToken: string | null, isNeeded: boolean) {
  const client = useApolloClient();
  const store = participantsLists.get(eventToken, raceToken);
  const { participants, loading, generation } = useStoreSnapshot(store);
  const refetch = useCallback(() => store.refetch(client), [store, client]);

  // `generation` is not read inside, but a new value must run the effect again so that the list is
  // requested anew. Nobody awaits this call, so a rejection is swallowed here.
  useEffect(() => {
    if (isNeeded) refetch().catch(() => undefined);
  }, [isNeeded, refetch, generation]);
  // Passings can change a participant's status, so they trigger a reload. The debounce and the
  // minimum interval keep a burst of finishers from causing one request each.
  useRefetchOnPassingEvents({
    raceToken,
    debounceMs: PARTICIPANTS_REFETCH_DEBOUNCE_MS,
    minIntervalMs: PARTICIPANTS_REFETCH_MIN_INTERVAL_MS,
    isActive: isNeeded && Boolean(eventToken && raceToken),
    onRefetch: refetch,
  });
  // A screen that did not ask for the list must not appear to be loading because of it.
  return { merged: store.merged, participants, loading: isNeeded && loading, refetch };
}

function useRaceInfo(eventToken: string | null, raceToken: string | null) {
  // Null until both tokens are known, which skips the query and the subscription alike.
  const variables = eventToken && raceToken ? { event_token: eventToken, race_token: raceToken } : null;
  const { data, loading, refetch } = useQuery(
    GetRaceInfoDocument,
    variables
      ? {
          variables,
          fetchPolicy: 'cache-and-network',
        }
      : skipToken,
  );
  useSubscription(
    RaceUpdatedDocument,
    variables
      ? {
          variables,
          ignoreResults: true,
          // The message is only a signal: its content is dropped and the race is requested again,
          // so the query stays the one source of race info. With `ignoreResults`, messages do not
          // render the component themselves.
          onData: ({ data: message }) => {
            if (message.data?.raceUpdated) refetch().catch(() => undefined);
          },
        }
      : skipToken,
  );
  return { info: data?.getRaceInfo ?? null, loading, refetch };
}

/** Works only while another screen shows the race's results. */
export function useTimeTrialRaceDetails(raceToken: RaceToken, raceDetails: Race | null = null) {
  const eventToken = useAppConfiguration().eventConfig?.event_token ?? null;
  const { store, snapshot } = useRaceResultsStore(eventToken, raceToken || null);
  const details = useMemo(
    () => mergeRaceDetails(snapshot.raceInfo, raceDetails),
    [snapshot.raceInfo, raceDetails],
  );
  // Switches off the other two derivations, since only the time trial rows are read here.
  const results = useMemo(
    () => store.getDerivedResults({ includeResults: false, includeProgress: false }).timeTrialResults,
    // The store creates a new snapshot whenever its inputs change.
    // eslint-disable-next-line react-hooks/exhaustive-deps
    [store, snapshot],
  );
  const leaderLaps = useMemo(() => getLeaderLaps(results), [results]);
  // The flag is checked on the merged details, so values from the caller's `raceDetails` count as
  // well.
  return { leaderLaps, showCheckered: hasCheckeredFlag(details), results, raceDetails: details };
}
