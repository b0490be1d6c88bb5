/*
 * Holds the state of the new-participant form and saves it through a GraphQL mutation. Edits go
 * through change, which also drops the messages of the edited fields; save validates, converts and
 * sends the form. A failed save leaves the input in place for another try. After a success, the
 * save mode decides whether the form closes or is emptied for the next participant.
 */
import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  GetParticipantsListDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  NewParticipantDocument,
} from '../../data/generated/graphql';
import { showSuccessToast } from '../../ui/toasts/toasts';
import {
  editsOf,
  emptyParticipantForm,
  toNewParticipant,
  validateParticipantForm,
  withEdits,
  type ParticipantForm,
  type ParticipantProblems,
} from '../participant-record/participantForm';
import { PARTICIPANT_SAVE_ERRORS, showParticipantSaveError } from '../participantOperations';

export type SaveMode = 'close' | 'reset';

export function useNewParticipant(event_token: string, handleClose: () => void) {
  const { eventConfig } = useAppConfiguration();
  // Skips null and blank names; the type guard narrows the rest to strings.
  const customFields = (eventConfig?.custom_fields ?? []).filter((name): name is string =>
    Boolean(name?.trim()),
  );
  const [form, setForm] = useState<ParticipantForm>(emptyParticipantForm);
  const [problems, setProblems] = useState<ParticipantProblems>({});
  const [saveMode, setSaveMode] = useState<SaveMode>('close');
  /** Part of a React key, so that each new form focuses its first field. */
  const [savedCount, setSavedCount] = useState(0);
  // After the mutation, the registration summary and both participant queries are refetched so
  // that they include the new participant.
  const [newParticipant, { loading: isSaving }] = useMutation(NewParticipantDocument, {
    refetchQueries: [
      GetParticipantsRegistrationSummaryDocument,
      GetParticipantsListDocument,
      GetParticipantsPageDocument,
    ],
  });

  function change(changes: Partial<ParticipantForm>): void {
    // Edits are worked out against the current state inside the updater, so several changes before
    // one render build on each other.
    setForm((current) => withEdits(current, editsOf(changes, current)));
    setProblems((current) => {
      // A message disappears as soon as its field is edited, even if the new value is still wrong;
      // the next save checks again.
      const kept = Object.entries(current).filter(([field]) => !(field in changes));
      return Object.fromEntries(kept);
    });
  }

  function clear(): void {
    setForm(emptyParticipantForm);
    setProblems({});
  }

  // Also puts the save mode back to 'close', which clear alone does not do.
  function close(): void {
    clear();
    setSaveMode('close');
    handleClose();
  }

  async function save(): Promise<void> {
    const found = validateParticipantForm(form);
    // Set even when nothing was found, which removes the messages of an earlier attempt.
    setProblems(found);
    if (Object.keys(found).length > 0) return;

    const participant = toNewParticipant(form, { genderMapping: eventConfig?.gender_mapping, customFields });
    try {
      const { data } = await newParticipant({ variables: { event_token, participant } });
      const answer = data?.newParticipant;
      // The backend can refuse without throwing: a missing answer or a known error code counts as
      // a failure too.
      if (!answer || answer in PARTICIPANT_SAVE_ERRORS) return showParticipantSaveError(answer);
    } catch (error) {
      return showParticipantSaveError(error);
    }
    showSuccessToast('New participant added');
    if (saveMode === 'close') return close();
    // The mode stays 'reset', so a series of participants can be entered without choosing it
    // again.
    clear();
    // Raised only after a successful save that keeps the form open.
    setSavedCount((count) => count + 1);
  }

  return {
    form,
    problems,
    customFields,
    change,
    save,
    isSaving,
    saveMode,
    setSaveMode,
    savedCount,
    close,
  };
}
