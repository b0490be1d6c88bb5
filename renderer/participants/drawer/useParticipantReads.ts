import { skipToken, useQuery } from '@apollo/client/react';
import {
  GetParticipantInfoDocument,
  GetParticipantRaceDetailStateDocument,
  GetPassingsByParticipantDocument,
} from '../../data/generated/graphql';
import { parseJsonAnswer } from '../../data/mutationAnswers';
import type { Participant } from '../../domain/generated/records';
import type { ParticipantRankingEntry } from '../../domain/results/rankingEngine';
import { useEventRaces } from '../../domain/stores/useEventData';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { findRaceByToken } from '../swap/swapModel';

export type DrawerSection = 'details' | 'race' | 'passings';

export interface DrawerParticipant {
  eventToken: string;
  participantToken: string;
  /** Stands in until the participant is read. */
  participantPreview: Participant | null;
  activeSection: DrawerSection;
}

interface RaceDetail {
  result?: object | null;
  rankings?: { rows?: ParticipantRankingEntry[] } | null;
}

const followed = { fetchPolicy: 'cache-and-network' } as const;

/** What the backend tells of one participant. The places in the race are read only while they are in sight. */
export function useParticipantReads(input: DrawerParticipant) {
  const { eventToken: event_token, participantToken: participant_token, participantPreview } = input;
  const { races } = useEventRaces(event_token);
  const variables = { event_token, participant_token };
  const info = useQuery(GetParticipantInfoDocument, { variables, ...followed });
  const passings = useQuery(GetPassingsByParticipantDocument, { variables, ...followed });
  const record = info.data?.getParticipantInfo ?? null;
  const participant = record ?? participantPreview;

  const race = findRaceByToken(races, participant?.race_token);
  const isTimeTrial = isTimeTrialRace(race);
  const detail = useQuery(
    GetParticipantRaceDetailStateDocument,
    input.activeSection === 'race' && race?.race_token
      ? {
          variables: {
            ...variables,
            race_token: race.race_token,
            kind: isTimeTrial ? 'TIME_TRIAL' : 'CLASSICAL',
            include_classical_progress: false,
          },
          notifyOnNetworkStatusChange: true,
          ...followed,
        }
      : skipToken,
  );

  async function refreshParticipantDetails(): Promise<void> {
    const reads = [info, passings, ...(input.activeSection === 'race' ? [detail] : [])];
    await Promise.allSettled(reads.map(({ refetch }) => refetch()));
  }

  return {
    participant,
    /** What the backend answered; null before. */
    record,
    loading: info.loading && !record,
    error: record ? undefined : info.error,
    races,
    race,
    isTimeTrial,
    participantPassings: passings.data?.getPassingsByParticipant ?? [],
    refetchPassings: passings.refetch,
    raceDetail: parseJsonAnswer<RaceDetail>(detail.data?.getParticipantRaceDetailState),
    raceDetailError: detail.error,
    loadingRace: detail.loading,
    refreshParticipantDetails,
  };
}
