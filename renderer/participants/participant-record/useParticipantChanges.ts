/*
 * Runs the changes to a participant that take effect without the form's save: status, note,
 * penalty or bonus, deletion and bib swap. They all pass through one wrapper, which marks the
 * operation as running, shows its new values ahead of the backend and removes both marks at the
 * end. The backend calls go partly through mutations made here and partly through the shared
 * participant operations. The caller supplies the callbacks that refresh the race, follow a change
 * on screen and close the screen after a deletion.
 */
import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import {
  ChangeParticipantsStatusDocument,
  DeleteParticipantsFromListDocument,
  SaveParticipantInfoDocument,
} from '../../data/generated/graphql';
import { reportLocalRecalculation } from '../../data/live/eventDataPreparation';
import { isSaved, isSuccessfulMutationResult, succeeds } from '../../data/mutationResults';
import type { Participant } from '../../domain/generated/records';
import { trimToNull } from '../../domain/rules/recordValues';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import { useParticipantOperations } from '../actions/useParticipantOperations';
import {
  readParticipant,
  REFETCH_PARTICIPANT_LISTS,
  PARTICIPANT_ACTION_REFETCH_QUERIES,
} from '../participantOperations';
import type { SwapMode, SwapParticipant } from '../swap/swapModel';

interface ParticipantChangesInput {
  event_token: string;
  participant: Participant | null;
  /** Not needed for the participant and their passings, which are refetched automatically. */
  refreshRace: () => Promise<unknown>;
  /** Resolves when the screen shows the result of the change. */
  followChange: (change: () => Promise<boolean>) => Promise<boolean>;
  /** The screen must close without asking about unsaved edits. */
  onDeleted: () => void;
}

type AppliedFields = Pick<
  Participant,
  'status' | 'status_reason' | 'penalty_or_reward_time_seconds' | 'penalty_or_reward_reason'
>;

/**
 * Changes that are saved immediately. Each operation reports its result and returns whether it succeeded. `applied`
 * contains the new values while an operation runs, and the stored values after a refusal.
 */
export function useParticipantChanges(input: ParticipantChangesInput) {
  const { event_token, participant, refreshRace, followChange, onDeleted } = input;
  const client = useApolloClient();
  const [pending, setPending] = useState<AppliedFields>({});
  // Names of the operations in progress. This is a list because different operations may overlap,
  // and each one has its own flag in the result.
  const [running, setRunning] = useState<readonly string[]>([]);
  const [changeStatus] = useMutation(ChangeParticipantsStatusDocument, PARTICIPANT_ACTION_REFETCH_QUERIES);
  const [savePenaltyInfo] = useMutation(SaveParticipantInfoDocument, PARTICIPANT_ACTION_REFETCH_QUERIES);
  const [deleteParticipants] = useMutation(DeleteParticipantsFromListDocument, REFETCH_PARTICIPANT_LISTS);
  const operations = useParticipantOperations({
    eventToken: event_token,
    refetchRaceResults: refreshRace,
  });

  // The empty token is never sent, because `apply` returns before it runs an action without a
  // participant.
  const token = participant?.participant_token ?? '';
  // Pending values come last, so they hide the stored ones while an operation runs. Without a
  // participant, only the pending values remain.
  const applied: AppliedFields = { ...participant, ...pending };

  // Wraps an operation. `fields` are the values to show while `action` runs; an action that throws
  // is reported and counts as failed, so callers get false instead of a rejection.
  async function apply(
    name: string,
    fields: AppliedFields,
    action: () => Promise<boolean>,
  ): Promise<boolean> {
    if (!participant) return false;
    setRunning((names) => [...names, name]);
    setPending((current) => ({ ...current, ...fields }));
    try {
      // The await is needed: without it, a rejected action would skip the catch block, and the
      // pending values would be removed while the action is still running.
      return await action();
    } catch (error) {
      showErrorToast(error);
      return false;
    } finally {
      setRunning((names) => names.filter((other) => other !== name));
      // Removes this operation's fields and leaves those of others. After a success the
      // participant's own record supplies the new values, after a refusal it still has the old
      // ones.
      setPending((current) =>
        Object.fromEntries(Object.entries(current).filter(([field]) => !(field in fields))),
      );
    }
  }

  // Without a `note`, the note now shown is sent along, so changing the status keeps it.
  const updateStatus = (status: string, note = applied.status_reason) =>
    apply('status', { status, status_reason: note }, () =>
      operations.setStatus([participant!], status, note?.trim()),
    );

  /** Restoring the status also removes the note. */
  const restoreParticipantStatus = () =>
    apply('restore', { status_reason: null }, () =>
      followChange(() =>
        operations.restoreStatus([participant!], 'Participant status restored based on passings'),
      ),
    );

  const saveNote = (note: string) =>
    apply('note', { status_reason: note }, async () => {
      // The note can only be saved together with a status, which another station may have changed.
      const present = await readParticipant(client, event_token, token);
      // Falls back to the status on screen if the read gives none. For example, if another station
      // has just set a new status, that one is sent back with the note and not the older one shown
      // here.
      const status = trimToNull(present?.status ?? applied.status);
      if (!status) return false;
      // A blank note becomes null, so saving an empty text removes the note.
      const new_status = { status, status_reason: trimToNull(note) };
      const variables = { event_token, participants_tokens: [token], new_status };
      if (!(await succeeds(changeStatus({ variables }), 'changeParticipantsStatus'))) return false;
      showSuccessToast('Participant note updated');
      return true;
    });

  /** Positive seconds are a penalty, negative seconds a bonus. */
  const savePenaltyOrBonus = (seconds: number, reason: string) => {
    // The same object is shown at once and sent to the backend, so the two cannot differ. A blank
    // reason becomes null in both.
    const fields = {
      penalty_or_reward_time_seconds: seconds,
      penalty_or_reward_reason: trimToNull(reason),
    };
    return apply('penalty', fields, async () => {
      const variables = { event_token, participant: { participant_token: token, ...fields } };
      if (!(await succeeds(savePenaltyInfo({ variables }), 'saveParticipantInfo', isSaved))) return false;
      showSuccessToast('Participant penalty / bonus updated');
      // Awaited inside the action, so the pending values and the saving flag stay until the race
      // has been refreshed.
      await refreshRace();
      return true;
    });
  };

  // There are no values to show ahead of the result, so `fields` is empty and just the running
  // flag changes.
  const deleteParticipant = () =>
    apply('delete', {}, async () => {
      const isDone = await reportLocalRecalculation(event_token, 'action_deleting_participant', async () => {
        const variables = { event_token, participants_tokens: [token] };
        const answer = (await deleteParticipants({ variables })).data?.deleteParticipantsFromList;
        return isSuccessfulMutationResult(answer);
      });
      // An answer that reports failure does not throw, so it needs its own message. Thrown errors
      // are reported by `apply`.
      if (!isDone) {
        showErrorToast('Could not delete participant');
        return false;
      }
      showSuccessToast('Participant deleted');
      // Called after a successful deletion only, so the screen stays open after a refusal.
      onDeleted();
      return true;
    });

  const swapBibs = (target: SwapParticipant, mode: SwapMode) =>
    apply('swap', {}, async () => {
      if (!(await operations.swap(participant!, target, mode))) return false;
      // Runs after a successful swap and is part of the action, so `swappingBibs` stays true until
      // it is done.
      await operations.finishParticipantAction('participant-swap', [participant!]);
      return true;
    });

  // The flags compare with the names passed to `apply`. A renamed operation must be changed in
  // both places, or its flag stays false.
  return {
    applied,
    updateStatus,
    restoreParticipantStatus,
    saveNote,
    savePenaltyOrBonus,
    deleteParticipant,
    swapBibs,
    changingStatus: running.includes('status'),
    restoringStatus: running.includes('restore'),
    isSavingNote: running.includes('note'),
    savingAdjustment: running.includes('penalty'),
    deletingParticipant: running.includes('delete'),
    swappingBibs: running.includes('swap'),
  };
}

export type ParticipantChanges = ReturnType<typeof useParticipantChanges>;
