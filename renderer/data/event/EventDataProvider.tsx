/*
 * Runs the list queries of one event and copies their results into that event's store, from which
 * the screens read. The provider renders nothing of its own. Races take a separate path, because
 * live messages about an updated or reset race make their query run again. Each query passes
 * through useSlice, which writes the loading state and the data separately.
 */
import { skipToken, useQuery, useSubscription } from '@apollo/client/react';
import { useEffect, type ReactNode } from 'react';
import { getEventDataStore, type EventData } from '../../domain/stores/eventDataStore';
import {
  GetAgeGroupsListDocument,
  GetCheckpointsListDocument,
  GetGroupsListDocument,
  GetParticipantsRegistrationSummaryDocument,
  GetRacesListDocument,
  GetSegmentsListDocument,
  RaceResetDocument,
  RaceUpdatedDocument,
} from '../generated/graphql';

type EventToken = string | null | undefined;

/** Loads an event's configuration lists once for all screens, which read them with the hooks in `useEventData.ts`. */
export function EventDataProvider({
  event_token,
  children,
}: {
  event_token?: EventToken;
  children: ReactNode;
}) {
  // Without an event, the token makes each query skip its request.
  const ofEvent = event_token
    ? ({ variables: { event_token }, fetchPolicy: 'cache-and-network' } as const)
    : skipToken;

  useRaces(event_token);
  const checkpoints = useQuery(GetCheckpointsListDocument, ofEvent);
  const segments = useQuery(GetSegmentsListDocument, ofEvent);
  const summary = useQuery(GetParticipantsRegistrationSummaryDocument, ofEvent);
  const groups = useQuery(GetGroupsListDocument, ofEvent);
  const ageGroups = useQuery(GetAgeGroupsListDocument, ofEvent);

  useSlice(event_token, 'checkpoints', checkpoints, checkpoints.data?.getCheckpointsList);
  useSlice(event_token, 'segments', segments, segments.data?.getSegmentsList);
  useSlice(event_token, 'participantSummary', summary, summary.data?.getParticipantsRegistrationSummary);
  useSlice(event_token, 'groups', groups, groups.data?.getGroupsList);
  useSlice(event_token, 'ageGroups', ageGroups, ageGroups.data?.getAgeGroupsList);
  return children;
}

function useRaces(eventToken: EventToken): void {
  const races = useQuery(
    GetRacesListDocument,
    eventToken
      ? {
          variables: { event_token: eventToken, include_all: true },
          fetchPolicy: 'cache-and-network',
        }
      : skipToken,
  );
  // A reload after a message takes this path too, so the store follows without extra code.
  useSlice(eventToken, 'races', races, races.data?.getRacesList);

  const onMessage = eventToken
    ? {
        variables: { event_token: eventToken },
        ignoreResults: true,
        // The failure is swallowed here because the query also reports it as its error, which
        // useSlice writes to the store.
        onData: () => void races.refetch().catch(() => undefined),
      }
    : skipToken;
  // The content of the message is not used: both kinds reload the whole list.
  useSubscription(RaceUpdatedDocument, onMessage);
  useSubscription(RaceResetDocument, onMessage);
  useSubscription(
    RaceResetDocument,
    eventToken
      ? {
          variables: { event_token: eventToken },
          ignoreResults: true,
          // Otherwise, opening a participant after a reset would briefly show their old finish and ranks.
          onData: ({ client }) => {
            for (const fieldName of ['getParticipantRaceDetailState', 'getParticipantLiveTrackingProgress']) {
              // Without arguments, evict removes the field for all participants. With broadcast
              // off, this call does not notify the queries that are watching the cache.
              client.cache.evict({ id: 'ROOT_QUERY', fieldName, broadcast: false });
            }
          },
        }
      : skipToken,
  );
}

/** Copies the results of a query into the event's store. After an error, the store keeps its data. */
function useSlice<Slice extends keyof EventData>(
  eventToken: EventToken,
  slice: Slice,
  { loading, error = null }: { loading: boolean; error?: Error | null },
  result: EventData[Slice] | null | undefined,
): void {
  // Separate from the effect below, so that a change of the loading state does not write the list
  // again and raise its version.
  useEffect(() => {
    if (eventToken) getEventDataStore(eventToken).setLoadingState(slice, loading, error);
  }, [eventToken, slice, loading, error]);
  useEffect(() => {
    // A missing result is skipped, so data from an earlier response stays in the store while a
    // query loads or fails.
    if (eventToken && result) getEventDataStore(eventToken).setSlice(slice, result);
  }, [eventToken, slice, result]);
}
