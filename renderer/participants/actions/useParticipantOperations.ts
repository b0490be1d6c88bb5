import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import {
  ChangeParticipantsStatusDocument,
  ResetParticipantsStatusBasedOnPassingsDocument,
  SetParticipantAsWinnerDocument,
  SwapParticipantsBibsDocument,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { mutationResult, isMutationSuccess, isSuccessfulMutationResult } from '../../data/mutationResults';
import { trimToNull } from '../../domain/rules/recordValues';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { readParticipant, PARTICIPANT_ACTION_REFETCH_QUERIES } from '../participantOperations';
import { onSwapParticipantsError, type SwapMode, type SwapParticipant } from '../swap/swapModel';
import { participantsByRace, resolveRowRaceToken, type ActionParticipant } from './participantActionsModel';

export interface ParticipantOperationsInput {
  eventToken: string | null | undefined;
  raceToken?: string | null;
  refetchRaceResults?: (() => unknown) | null;
  refreshAllPassings?: (() => unknown) | null;
  onAfterParticipantAction?: (done: {
    action: string;
    participants: readonly ActionParticipant[];
  }) => unknown;
}

type Participants = readonly ActionParticipant[];

const WINNER_ERROR = 'lapsRaceProgress.setWinnerError';
const statusChange = { stage: 'action_updating_participant_status', done: 'Participant status updated' };

export function useParticipantOperations(input: ParticipantOperationsInput) {
  const { eventToken, raceToken, refetchRaceResults, refreshAllPassings, onAfterParticipantAction } = input;
  const event_token = eventToken ?? '';
  const client = useApolloClient();
  const [changeStatus, changing] = useMutation(
    ChangeParticipantsStatusDocument,
    PARTICIPANT_ACTION_REFETCH_QUERIES,
  );
  const [resetStatus, resetting] = useMutation(
    ResetParticipantsStatusBasedOnPassingsDocument,
    PARTICIPANT_ACTION_REFETCH_QUERIES,
  );
  const [setAsWinner, settingWinner] = useMutation(SetParticipantAsWinnerDocument);
  const [swapBibs] = useMutation(SwapParticipantsBibsDocument, PARTICIPANT_ACTION_REFETCH_QUERIES);
  const [isSwapping, setSwapping] = useState(false);

  async function finishParticipantAction(action: string, participants: Participants): Promise<void> {
    const notify = () => onAfterParticipantAction?.({ action, participants });
    await Promise.allSettled([refetchRaceResults, refreshAllPassings, notify].map(async (call) => call?.()));
    for (const [race_token, participant_tokens] of participantsByRace(participants, raceToken))
      emitPassingEvent({ source: action, race_token, checkpoint_token: null, participant_tokens });
  }

  async function changeStatuses(
    participants: Participants,
    texts: { stage: string; done: string; failed: string; action: string },
    request: (participants_tokens: string[]) => Promise<unknown>,
  ): Promise<boolean> {
    const tokens = participants.map(({ participant_token }) => participant_token!);
    if (!event_token || tokens.length === 0) {
      showErrorToast('No participants selected');
      return false;
    }
    const isDone = await reportLocalRecalculation(event_token, texts.stage, async () => {
      if (!isSuccessfulMutationResult(await request(tokens))) return false;
      showSuccessToast(texts.done);
      await finishParticipantAction(texts.action, participants);
      return true;
    });
    if (!isDone) showErrorToast(texts.failed);
    return isDone;
  }

  const setStatus = (
    participants: Participants,
    status: string,
    status_reason = '',
    { stage, done } = statusChange,
  ) =>
    changeStatuses(
      participants,
      { stage, done, failed: 'Failed to update participant status', action: 'participant-status-change' },
      (participants_tokens) => {
        const new_status = { status, status_reason };
        const variables = { event_token, participants_tokens, new_status };
        return mutationResult(changeStatus({ variables }), 'changeParticipantsStatus');
      },
    );

  const restoreStatus = (participants: Participants, done = 'Participant status restored') =>
    changeStatuses(
      participants,
      {
        stage: 'action_restoring_participant_status',
        done,
        failed: 'Failed to restore participant status',
        action: 'participant-status-restore',
      },
      (participants_tokens) => {
        const variables = { event_token, participants_tokens };
        return mutationResult(resetStatus({ variables }), 'resetParticipantsStatusBasedOnPassings');
      },
    );

  async function setWinner(participant: ActionParticipant): Promise<void> {
    const race_token = resolveRowRaceToken(participant, raceToken);
    const participant_token = participant.participant_token;
    if (!event_token || !race_token || !participant_token) return showErrorToast(WINNER_ERROR);
    const variables = { event_token, race_token, participant_token };
    const answer = await mutationResult(setAsWinner({ variables }), 'setParticipantAsWinner');
    if (!isMutationSuccess(answer)) return showErrorToast(WINNER_ERROR);
    showSuccessToast('lapsRaceProgress.setWinnerSuccess');
    await finishParticipantAction('participant-set-winner', [participant]);
  }

  /** Another station may have changed the bib, and the bib on screen may now belong to another participant. */
  async function currentBib({ participant_token, bib }: SwapParticipant): Promise<string | null> {
    if (!participant_token) return trimToNull(bib);
    return trimToNull((await readParticipant(client, event_token, participant_token))?.bib);
  }

  async function swap(source: ActionParticipant, target: SwapParticipant, mode: SwapMode): Promise<boolean> {
    setSwapping(true);
    try {
      const [participant1_bib, participant2_bib] = await Promise.all([source, target].map(currentBib));
      if (!event_token || !participant1_bib || !participant2_bib) {
        showErrorToast('Bib swap requires both bib numbers');
        return false;
      }
      const variables = { event_token, swap_info: { participant1_bib, participant2_bib, mode } };
      const answer = (await swapBibs({ variables })).data?.swapParticipantsBibs;
      if (!isMutationSuccess(answer)) throw new Error(answer ?? '');
    } catch (error) {
      onSwapParticipantsError(error);
      return false;
    } finally {
      setSwapping(false);
    }
    showSuccessToast('Swap completed');
    return true;
  }

  return {
    setStatus,
    restoreStatus,
    setWinner,
    swap,
    finishParticipantAction,
    isSwapping,
    isInProgress: isSwapping || [changing, resetting, settingWinner].some(({ loading }) => loading),
  };
}
