/*
 * Gives components the races, checkpoints, segments, participant summary, groups and age groups of
 * an event. Each exported hook reads the snapshot of the same event store and picks one kind of
 * data with its loading and error state.
 */
import { EventDataStore, getEventDataStore } from './eventDataStore';
import { useStoreSnapshot } from './useStoreSnapshot';

/**
 * Created once for the module, so that components without an event read the same store on every
 * render.
 */
const NO_EVENT = new EventDataStore();

function useEventData(eventToken: string | null | undefined) {
  // Null, undefined and an empty token choose NO_EVENT. The choice is made in the argument,
  // because React needs the hook to be called on every render.
  return useStoreSnapshot(eventToken ? getEventDataStore(eventToken) : NO_EVENT);
}

export function useEventRaces(eventToken: string | null | undefined) {
  const { races, racesLoading, racesError } = useEventData(eventToken);
  return { races, loading: racesLoading, error: racesError };
}

export function useEventCheckpoints(eventToken: string | null | undefined) {
  const { checkpoints, checkpointsLoading, checkpointsError } = useEventData(eventToken);
  return { checkpoints, loading: checkpointsLoading, error: checkpointsError };
}

export function useEventSegments(eventToken: string | null | undefined) {
  const { segments, segmentsLoading, segmentsError } = useEventData(eventToken);
  return { segments, loading: segmentsLoading, error: segmentsError };
}

export function useEventParticipantSummary(eventToken: string | null | undefined) {
  const { participantSummary, participantSummaryLoading, participantSummaryError } = useEventData(eventToken);
  return { summary: participantSummary, loading: participantSummaryLoading, error: participantSummaryError };
}

export function useEventGroups(eventToken: string | null | undefined) {
  const { groups, groupsLoading, groupsError } = useEventData(eventToken);
  return { groups, loading: groupsLoading, error: groupsError };
}

export function useEventAgeGroups(eventToken: string | null | undefined) {
  const { ageGroups, ageGroupsLoading, ageGroupsError } = useEventData(eventToken);
  return { ageGroups, loading: ageGroupsLoading, error: ageGroupsError };
}
