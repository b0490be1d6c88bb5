/*
 * Holds the form state of the checkpoint dialog and sends its create, save and delete mutations.
 * Edits collect in the details, which save checks and converts before it sends anything. The
 * checkpoint being edited belongs to the caller and decides between saving and creating. A success
 * shows a toast and resets the form, while a failure keeps what was typed.
 */
import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import {
  DeleteCheckpointDocument,
  GetCheckpointsListDocument,
  GetEventConfigurationDocument,
  NewCheckpointDocument,
  SaveCheckpointDocument,
} from '../../data/generated/graphql';
import { mutationResult, isMutationSuccess, isSaved, succeeds } from '../../data/mutationResults';
import type { Checkpoint } from '../../domain/generated/records';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import {
  checkpointDetails,
  checkpointProblems,
  newCheckpointDetails,
  noCheckpointProblems,
  toCheckpointInput,
  type CheckpointDetails,
} from './checkpointModel';

export interface CheckpointDialogProps {
  open: boolean;
  handleClose: () => void;
  event_token: string;
  checkpointToEdit: Checkpoint | null;
  setCheckpointToEdit: (checkpoint: Checkpoint | null) => void;
}

export function useCheckpointDialog({
  event_token,
  checkpointToEdit,
  setCheckpointToEdit,
  handleClose,
}: CheckpointDialogProps) {
  // Remembers which checkpoint the form was last filled from, to notice when the caller passes
  // another one.
  const [filledFrom, setFilledFrom] = useState(checkpointToEdit);
  const [details, setDetails] = useState(() => checkpointDetails(checkpointToEdit));
  const [problems, setProblems] = useState(noCheckpointProblems);
  // Setting state during render makes React render again at once, before the old values are shown.
  // The comparison stops the loop, because the second pass finds both equal. A change to null
  // leaves the details alone, so reset has to empty them itself.
  if (filledFrom !== checkpointToEdit) {
    setFilledFrom(checkpointToEdit);
    if (checkpointToEdit) setDetails(checkpointDetails(checkpointToEdit));
  }

  const [create, { loading: creating }] = useMutation(NewCheckpointDocument, {
    refetchQueries: [GetCheckpointsListDocument],
  });
  const [saveChanges, { loading: savingChanges }] = useMutation(SaveCheckpointDocument, {
    refetchQueries: [GetCheckpointsListDocument, GetEventConfigurationDocument],
  });
  const [remove, { loading: deleting }] = useMutation(DeleteCheckpointDocument, {
    refetchQueries: [GetCheckpointsListDocument],
  });

  function change(changes: Partial<CheckpointDetails>): void {
    setDetails((current) => ({ ...current, ...changes }));
    // Each edited field loses its message until the next save: a change of latitude merges {
    // latitude: '' } into the problems.
    const solved = Object.keys(changes).map((field) => [field, ''] as const);
    setProblems((current) => ({ ...current, ...Object.fromEntries(solved) }));
  }

  function reset(): void {
    setCheckpointToEdit(null);
    handleClose();
    setDetails(newCheckpointDetails);
    setProblems(noCheckpointProblems);
  }

  function finish(text: string): void {
    showSuccessToast(text);
    reset();
  }

  async function save(): Promise<void> {
    // An empty string means that a field has no problem, so one non-empty message is enough to
    // stop before any request.
    const found = checkpointProblems(details);
    setProblems(found);
    if (Object.values(found).some(Boolean)) return;

    const checkpoint = toCheckpointInput(details);
    if (checkpointToEdit) {
      const { checkpoint_token } = checkpointToEdit;
      const request = saveChanges({ variables: { event_token, checkpoint_token, checkpoint } });
      // If this yields false, the dialog stays open with the input intact.
      if (await succeeds(request, 'saveCheckpoint', isSaved)) finish('Checkpoint saved');
      return;
    }

    const answer = await mutationResult(create({ variables: { event_token, checkpoint } }), 'newCheckpoint');
    // Without an answer there is no refusal to show, so the dialog stays open and keeps its
    // values.
    if (answer === undefined) return;
    if (isMutationSuccess(answer)) return finish('Checkpoint created');
    // The form keeps its values, so that the operator can try again.
    showErrorToast(answer);
    handleClose();
  }

  async function deleteCheckpoint(): Promise<void> {
    // A checkpoint that is still being created has no token to delete by.
    if (!checkpointToEdit) return;
    const { checkpoint_token } = checkpointToEdit;
    const request = remove({ variables: { event_token, checkpoint_token } });
    if (await succeeds(request, 'deleteCheckpoint')) finish('Checkpoint deleted');
  }

  return {
    details,
    problems,
    saving: creating || savingChanges,
    deleting,
    change,
    save,
    deleteCheckpoint,
    reset,
  };
}
