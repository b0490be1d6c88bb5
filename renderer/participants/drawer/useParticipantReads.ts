/*
 * Reads one participant, its passings and, on demand, its standing in the race, and keeps them
 * current. The participant's race token leads to the race among the event's races; the race then
 * decides the kind of detail to ask for. Passing events and the callers' refresh functions read
 * the same queries again, so the results reach the sections through Apollo's cache.
 */
import { skipToken, useQuery } from '@apollo/client/react';
import {
  GetParticipantInfoDocument,
  GetParticipantRaceDetailStateDocument,
  GetPassingsByParticipantDocument,
} from '../../data/generated/graphql';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import type { Participant } from '../../domain/generated/records';
import {
  PARTICIPANTS_REFETCH_DEBOUNCE_MS,
  PARTICIPANTS_REFETCH_MIN_INTERVAL_MS,
  useRefetchOnPassingEvents,
} from '../../domain/stores/passingEvents';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { useEventRaces } from '../../domain/stores/useEventData';
import type { ParticipantRaceDetail } from '../detail-sections/participantRaceDetail';
import { findRaceByToken } from '../swap/swapModel';

export type DrawerSection = 'details' | 'race' | 'passings';

export interface DrawerParticipant {
  eventToken: string;
  participantToken: string;
  /** Stands in until the participant is read. */
  participantPreview: Participant | null;
  activeSection: DrawerSection;
}

/**
 * Shows cached data at once but still asks the backend, so a participant opened again appears
 * without a wait and is then updated.
 */
const followed = { fetchPolicy: 'cache-and-network' } as const;

/** What the backend tells of one participant. How it stands in its race is read only while that is in sight. */
export function useParticipantReads(input: DrawerParticipant) {
  const { eventToken: event_token, participantToken: participant_token, activeSection } = input;
  const { races } = useEventRaces(event_token);
  const variables = { event_token, participant_token };
  const info = useQuery(GetParticipantInfoDocument, { variables, ...followed });
  const passings = useQuery(GetPassingsByParticipantDocument, { variables, ...followed });
  // Kept apart from `participant`, so callers can tell the backend's answer from the preview.
  const record = info.data?.getParticipantInfo ?? null;
  const participant = record ?? input.participantPreview;

  // The preview's race token is enough, so the race can be known before the participant is read.
  const race = findRaceByToken(races, participant?.race_token);
  const isTimeTrial = isTimeTrialRace(race);
  // Null in another section or without a race. The query below is then skipped, and `refreshRace`
  // does nothing.
  const raceInSight = activeSection === 'race' ? race?.race_token : null;
  const kind = isTimeTrial ? 'TIME_TRIAL' : 'CLASSICAL';
  // The race token and the kind are among the variables, so a change of race or kind starts a new
  // read. `notifyOnNetworkStatusChange` makes `loading` true during a refetch too, which the
  // refresh button's spinner relies on.
  const detail = useQuery(
    GetParticipantRaceDetailStateDocument,
    raceInSight
      ? {
          variables: { ...variables, race_token: raceInSight, kind, include_classical_progress: false },
          notifyOnNetworkStatusChange: true,
          ...followed,
        }
      : skipToken,
  );

  const refreshRace = async () => {
    if (raceInSight) await detail.refetch();
  };
  // Waits for all three reads and does not reject if one fails, so callers may ignore the promise.
  // Failures of the participant and race reads show up in `error` and `raceDetailError`.
  const refreshParticipantDetails = () =>
    Promise.allSettled([info.refetch(), passings.refetch(), refreshRace()]);
  useRefetchOnPassingEvents({
    raceToken: race?.race_token,
    participantToken: participant_token,
    debounceMs: PARTICIPANTS_REFETCH_DEBOUNCE_MS,
    minIntervalMs: PARTICIPANTS_REFETCH_MIN_INTERVAL_MS,
    onRefetch: refreshParticipantDetails,
  });

  return {
    participant,
    /** As the backend has it; null until it has answered, and for a participant that was deleted. */
    record,
    isLoading: info.loading && !record,
    error: info.error,
    race,
    isTimeTrial,
    participantPassings: passings.data?.getPassingsByParticipant ?? [],
    // Takes no arguments, because `refetch` would treat one as new variables.
    refetchPassings: () => passings.refetch(),
    raceDetail: parseJsonAnswer<ParticipantRaceDetail>(detail.data?.getParticipantRaceDetailState),
    raceDetailError: detail.error,
    isLoadingRace: detail.loading,
    refreshRace,
    refreshParticipantDetails,
  };
}
