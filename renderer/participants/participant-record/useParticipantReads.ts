import { skipToken, useQuery, useSubscription } from '@apollo/client/react';
import {
  GetParticipantInfoDocument,
  GetParticipantLiveTrackingProgressDocument,
  GetParticipantRaceDetailStateDocument,
  GetPassingsByParticipantDocument,
  RaceResetDocument,
} from '../../data/generated/graphql';
import { useRefetchWhenQuiet } from '../../data/live/useRefetchWhenQuiet';
import { parseJsonObject } from '../../data/mutationResults';
import { isDesktopApp } from '../../data/runMode';
import type { Participant } from '../../domain/generated/records';
import {
  LOCAL_REFETCH_SETTLE_MS,
  PARTICIPANTS_REFETCH_DEBOUNCE_MS,
  useRefetchOnPassingEvents,
} from '../../domain/stores/passingEvents';
import { isTimeTrialRace } from '../../domain/stores/raceResultsStore';
import { useEventCheckpoints, useEventRaces } from '../../domain/stores/useEventData';
import type { ParticipantRaceDetail } from '../detail-sections/participantRaceDetail';
import { useTrackedCourse } from '../live-tracking/useLiveTracking';
import { useTrackingRows } from '../live-tracking/useTrackingRows';
import { findRaceByToken } from '../swap/swapModel';
import { refreshingDuring, waitForCloudReadModel } from './cloudReadModel';

interface ParticipantReadsInput {
  event_token: string;
  participant_token: string;
  preview?: Participant | null;
  /** The race data is loaded only while it is visible. */
  isRaceInSight: boolean;
}

const cacheAndNetwork = { fetchPolicy: 'cache-and-network' } as const;

export function useParticipantReads(input: ParticipantReadsInput) {
  const { event_token, participant_token, preview = null, isRaceInSight } = input;
  const { races } = useEventRaces(event_token);
  const variables = { event_token, participant_token };
  const info = useQuery(GetParticipantInfoDocument, { variables, ...cacheAndNetwork });
  const passings = useQuery(GetPassingsByParticipantDocument, { variables, ...cacheAndNetwork });
  const record = info.data?.getParticipantInfo ?? null;
  const participant = record ?? preview;

  const race = findRaceByToken(races, participant?.race_token);
  const isTimeTrial = isTimeTrialRace(race);
  const raceInSight = isRaceInSight ? race?.race_token : null;
  const kind = isTimeTrial ? 'TIME_TRIAL' : 'CLASSICAL';
  const detail = useQuery(
    GetParticipantRaceDetailStateDocument,
    raceInSight
      ? {
          variables: { ...variables, race_token: raceInSight, kind, include_classical_progress: false },
          notifyOnNetworkStatusChange: true,
          ...cacheAndNetwork,
        }
      : skipToken,
  );

  const { checkpoints } = useEventCheckpoints(event_token);
  const course = useTrackedCourse({ race, eventCheckpoints: checkpoints });
  const trackedRace = race?.process_passings && course.isTrackable ? raceInSight : null;
  const progress = useQuery(
    GetParticipantLiveTrackingProgressDocument,
    trackedRace ? { variables: { ...variables, race_token: trackedRace }, ...cacheAndNetwork } : skipToken,
  );
  const classicalProgress = useTrackingRows(progress.data?.getParticipantLiveTrackingProgress);

  /** Never throws, because a failed refetch must not make the preceding change look refused. */
  const refreshRace = async () => {
    await Promise.allSettled([
      raceInSight ? detail.refetch() : null,
      trackedRace ? progress.refetch() : null,
    ]);
  };
  const refreshParticipantDetails = () =>
    Promise.allSettled([info.refetch(), passings.refetch(), refreshRace()]);
  const raceDetail = parseJsonObject<ParticipantRaceDetail>(detail.data?.getParticipantRaceDetailState);
  const readRaceDetail = async () =>
    parseJsonObject((await detail.refetch()).data?.getParticipantRaceDetailState);
  /** In the web build, the cloud updates the results some time after a change. */
  const followChange = (change: () => Promise<boolean>) =>
    isDesktopApp
      ? change()
      : refreshingDuring(refreshParticipantDetails, async () => {
          const isDone = await change();
          if (isDone) await waitForCloudReadModel(raceDetail, readRaceDetail).catch(() => undefined);
          return isDone;
        });
  useRefetchOnPassingEvents({
    raceToken: race?.race_token,
    participantToken: participant_token,
    debounceMs: PARTICIPANTS_REFETCH_DEBOUNCE_MS,
    onRefetch: refreshParticipantDetails,
  });
  // The participant's rank changes when others finish, and their times change when the start signal is corrected.
  const ofRace = { event_token, race_token: race?.race_token ?? null };
  useRefetchWhenQuiet(ofRace, LOCAL_REFETCH_SETTLE_MS, refreshParticipantDetails, {
    isActive: Boolean(race),
  });
  useSubscription(RaceResetDocument, {
    // Not limited to one race, because a reset of the whole event has no race token.
    variables: { event_token },
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: ({ data }) => {
      const reset = data.data?.raceReset?.race_token;
      if (!reset || reset === participant?.race_token) void refreshParticipantDetails();
    },
  });

  return {
    participant,
    /** Null until the participant is loaded, and after they were deleted. */
    record,
    isLoading: info.loading && !record,
    error: info.error,
    race,
    isTimeTrial,
    participantPassings: passings.data?.getPassingsByParticipant ?? [],
    refetchPassings: () => passings.refetch(),
    raceDetail,
    tracking: { course, classicalProgress, participantToken: participant_token },
    raceDetailError: detail.error,
    isLoadingRace: detail.loading,
    refreshRace,
    followChange,
    refreshParticipantDetails,
  };
}
