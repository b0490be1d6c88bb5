import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import {
  ChangeParticipantsStatusDocument,
  DeleteParticipantsFromListDocument,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { isSuccessfulMutationResult } from '../../data/mutationAnswers';
import { showErrorToast, showSuccessToast } from '../../data/toasts';
import { PARTICIPANT_LIST_REFETCH_QUERIES } from '../participantOperations';

/** What is done to the chosen participants once the operator has confirmed it. */
export interface PendingAction {
  action: 'delete' | 'reset-status';
  tokens: readonly string[];
}

interface ParticipantsActionsInput {
  event_token: string;
  clearSelection: () => void;
  onParticipantsChanged: () => Promise<unknown>;
}

const refetch = { refetchQueries: PARTICIPANT_LIST_REFETCH_QUERIES, awaitRefetchQueries: true };

/** The bulk actions of the participants grid. What the backend refuses changes nothing here. */
export function useParticipantsActions(input: ParticipantsActionsInput) {
  const { event_token, clearSelection, onParticipantsChanged } = input;
  const [pending, setPending] = useState<PendingAction | null>(null);
  const [deleteParticipants, { loading: isDeleting }] = useMutation(
    DeleteParticipantsFromListDocument,
    refetch,
  );
  const [changeStatus, { loading: isChangingStatus }] = useMutation(
    ChangeParticipantsStatusDocument,
    refetch,
  );

  async function runDelete(tokens: readonly string[]): Promise<void> {
    const variables = { event_token, participants_tokens: [...tokens] };
    const { data } = await deleteParticipants({ variables });
    if (!isSuccessfulMutationResult(data?.deleteParticipantsFromList)) return;
    showSuccessToast('Participants deleted');
    clearSelection();
    await onParticipantsChanged();
  }

  /** Answers whether the backend accepted the status. */
  function runStatus(tokens: readonly string[], status: string, done: string, stage: string) {
    return reportLocalRecalculation(event_token, stage, async () => {
      const new_status = { status, status_reason: '' };
      const variables = { event_token, participants_tokens: [...tokens], new_status };
      const { data } = await changeStatus({ variables });
      if (!isSuccessfulMutationResult(data?.changeParticipantsStatus)) return false;
      showSuccessToast(done);
      await onParticipantsChanged();
      return true;
    });
  }

  async function acceptPending(): Promise<void> {
    if (!pending) return;
    const { action, tokens } = pending;
    const run =
      action === 'delete'
        ? runDelete(tokens)
        : runStatus(
            tokens,
            'NOT_STARTED',
            'Participants status reseted',
            'action_resetting_participant_status',
          );
    await run.catch(showErrorToast);
    setPending(null);
  }

  async function setStatus(tokens: readonly string[], status: string): Promise<void> {
    const targets = [...new Set(tokens)].filter((token) => token !== '');
    if (targets.length === 0) return showErrorToast('No participants selected');
    try {
      const isDone = await runStatus(
        targets,
        status,
        'Participant status updated',
        'action_updating_participant_status',
      );
      if (!isDone) showErrorToast('Failed to update participant status');
    } catch (error) {
      showErrorToast(error);
    }
  }

  return {
    pending,
    /** Asks first; without participants there is nothing to ask. */
    ask: (action: PendingAction['action'], tokens: readonly string[]) => {
      if (tokens.length > 0) setPending({ action, tokens });
    },
    cancelPending: () => setPending(null),
    acceptPending,
    setStatus,
    isDeleting,
    isChangingStatus,
  };
}
