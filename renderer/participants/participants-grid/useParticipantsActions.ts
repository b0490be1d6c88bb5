/*
 * Runs bulk actions on participants, the risky ones in two steps. ask works out what deleting or
 * resetting would affect and stores the answer in pending; acceptPending, restorePending or
 * cancelPending then ends that question by setting pending back to null. Only tokens travel
 * through the hook, and participantsOf turns them into rows just before a status operation. A
 * plain setStatus skips the question and goes straight to useParticipantOperations.
 */
import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { DeleteParticipantsFromListDocument } from '../../data/generated/graphql';
import { countPassings } from '../../data/event/passingsCount';
import { mutationResult, isSuccessfulMutationResult } from '../../data/mutationResults';
import type { Race } from '../../domain/generated/records';
import { needsNewWinner } from '../../domain/rules/checkeredFlag';
import { PARTICIPANT_STATUS } from '../../domain/rules/domainConstants';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useParticipantOperations } from '../actions/useParticipantOperations';
import { REFETCH_PARTICIPANT_LISTS, type ParticipantRow } from '../participantOperations';

/**
 * A snapshot taken when ask finishes. acceptPending works on these tokens, so a selection changed
 * in the meantime does not alter what was asked.
 */
interface PendingAction {
  action: 'delete' | 'reset-status';
  tokens: readonly string[];
  /** Number of participants whom the action would remove from the results. */
  competingCount: number;
  /** Whether the action affects the winner. The checkered flag is then lowered until a winner is set again. */
  lowersFlag: boolean;
}

interface ParticipantsActionsInput {
  event_token: string;
  participants: readonly ParticipantRow[];
  races: readonly Race[];
  clearSelection: () => void;
}

const statusReset = { stage: 'action_resetting_participant_status', done: 'Participants status reseted' };

/** If the backend refuses an action, nothing changes on screen. */
export function useParticipantsActions(input: ParticipantsActionsInput) {
  const { event_token, participants, races, clearSelection } = input;
  const client = useApolloClient();
  const [pending, setPending] = useState<PendingAction | null>(null);
  const [deleteParticipants, { loading: isDeleting }] = useMutation(
    DeleteParticipantsFromListDocument,
    REFETCH_PARTICIPANT_LISTS,
  );
  const operations = useParticipantOperations({ eventToken: event_token });

  /** For participants selected on other pages, only the token is known. */
  const participantsOf = (tokens: readonly string[]) =>
    tokens.map(
      (token) => participants.find((row) => row.participant_token === token) ?? { participant_token: token },
    );

  async function runDelete(tokens: readonly string[]): Promise<void> {
    const variables = { event_token, participants_tokens: [...tokens] };
    const answer = await mutationResult(deleteParticipants({ variables }), 'deleteParticipantsFromList');
    // A refused delete returns before clearSelection, so the same participants stay selected for
    // another attempt.
    if (!isSuccessfulMutationResult(answer)) return showErrorToast('Could not delete the participants');
    showSuccessToast('Participants deleted');
    clearSelection();
  }

  async function acceptPending(): Promise<void> {
    if (!pending) return;
    const { action, tokens } = pending;
    if (action === 'delete') await runDelete(tokens);
    else await operations.setStatus(participantsOf(tokens), PARTICIPANT_STATUS.NOT_STARTED, '', statusReset);
    // Runs after the await, so pending stays set while the request is under way and is cleared
    // whether or not runDelete succeeded.
    setPending(null);
  }

  async function ask(action: PendingAction['action'], tokens: readonly string[]): Promise<void> {
    if (tokens.length === 0) return;
    const variables = { event_token, participant_tokens: [...tokens] };
    // Three outcomes matter here: a count object for a reset, null for a delete, which needs no
    // count, and undefined, which ends the request without a question. With null, competingCount
    // becomes 0.
    const count = action === 'reset-status' ? await countPassings(client, variables) : null;
    if (count === undefined) return;
    // One participant who needs a new winner in one race is enough to set this; a delete leaves it
    // false.
    const lowersFlag =
      action === 'reset-status' &&
      participantsOf(tokens).some((each) => races.some((race) => needsNewWinner(race, each)));
    setPending({ action, tokens, competingCount: count?.participants ?? 0, lowersFlag });
  }

  async function restorePending(): Promise<void> {
    if (pending) await operations.restoreStatus(participantsOf(pending.tokens));
    setPending(null);
  }

  return {
    participantsOf,
    pending,
    ask: (action: PendingAction['action'], tokens: readonly string[]) => void ask(action, tokens),
    cancelPending: () => setPending(null),
    acceptPending,
    restorePending,
    setStatus: (tokens: readonly string[], status: string) =>
      operations.setStatus(participantsOf(tokens), status),
    isDeleting,
    isChangingStatus: operations.isInProgress,
  };
}
