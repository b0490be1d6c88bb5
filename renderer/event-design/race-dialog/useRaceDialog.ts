/*
 * Holds the state and the requests that both kinds of race dialog share, while a format object
 * supplies the rules that differ. Edits go into a draft, which is checked and then sent as a new
 * or a changed race. Answers end in finish, which resets the form on success and only closes the
 * dialog on a refusal. An undefined answer stops the flow early, so the dialog stays open with its
 * values. For a published event, creating or deleting a race also schedules a refresh of the
 * publication.
 */
import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  DeleteRaceDocument,
  GetRacesListDocument,
  GetSegmentsListDocument,
  NewRaceDocument,
  SaveRaceDocument,
} from '../../data/generated/graphql';
import { countPassings } from '../../data/event/passingsCount';
import { mutationResult, isMutationSuccess, isSaved } from '../../data/mutationResults';
import { refreshPublicationSoon } from '../../data/publication/publicationRefresh';
import type { Checkpoint, NewRaceInput, Race } from '../../domain/generated/records';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import type { Problems, RaceBasics, RaceFormat } from './raceModel';

export interface RaceDialogProps {
  event_token: string;
  open: boolean;
  raceToEdit: Race | null;
  setRaceToEdit: (race: Race | null) => void;
  /** The event's races, without the "all races" entry. */
  races: readonly Race[];
  checkpoints: readonly Checkpoint[];
  handleClose: () => void;
}

/** For classical races and laps races. `onReset` resets the state that only one of the two dialogs has. */
export function useRaceDialog<Draft extends RaceBasics, Role extends string>(
  { event_token, raceToEdit, setRaceToEdit, races, checkpoints, handleClose }: RaceDialogProps,
  format: RaceFormat<Draft, Role>,
  onReset?: () => void,
) {
  const client = useApolloClient();
  const race_token = raceToEdit?.race_token;
  const isPublished = useAppConfiguration().eventConfig?.status === EVENT_STATUS.PUBLISHED;
  const nothingPicked = { token: null as string | null, role: format.firstRole };
  const [draft, setDraft] = useState(() => format.draftOf(raceToEdit));
  const [problems, setProblems] = useState<Problems<Draft>>({});
  const [picked, setPicked] = useState(nothingPicked);

  // The form is filled only when another race is opened, so that refetching the lists keeps the operator's edits.
  const [filledFrom, setFilledFrom] = useState(raceToEdit);
  // Compares by identity and sets the state during rendering, so React renders again before it
  // shows the values of the previous race. Storing the new race ends the repetition, because the
  // next comparison finds no difference.
  if (filledFrom !== raceToEdit) {
    setFilledFrom(raceToEdit);
    fill(raceToEdit);
  }

  const [createRace, { loading: creating }] = useMutation(NewRaceDocument);
  // Changing a course can move the ends of segments, and deleting a race deletes its segments.
  const refetchQueries = [GetRacesListDocument, GetSegmentsListDocument];
  const [saveRace, { loading: savingChanges }] = useMutation(SaveRaceDocument, { refetchQueries });
  // Covers the refetch after a creation, when the mutation itself is no longer loading, so that
  // saving stays true until the lists are up to date.
  const [reloading, setReloading] = useState(false);
  const [counting, setCounting] = useState(false);
  /** If the race has passings, the operator has to confirm its deletion. */
  const [affectedPassings, setAffectedPassings] = useState(0);
  const [deleteRace, { loading: deleting }] = useMutation(DeleteRaceDocument, { refetchQueries });

  // Replaces all the state that belongs to one race, so that no error or picked checkpoint remains
  // from the previous one.
  function fill(race: Race | null): void {
    setDraft(format.draftOf(race));
    setProblems({});
    setPicked(nothingPicked);
    onReset?.();
  }

  // Empties the form directly, because after creating a race raceToEdit is already null and
  // setting it to null again would not trigger the refill.
  function reset(): void {
    fill(null);
    setRaceToEdit(null);
    handleClose();
  }

  function change(changes: Partial<Draft>): void {
    setDraft((current) => ({ ...current, ...changes }));
    // Clears the message of a changed field without checking its new value: changing the name
    // gives { name: '' }. The next call of checkFields validates it.
    const solved = Object.fromEntries(Object.keys(changes).map((field) => [field, '']));
    setProblems((current) => ({ ...current, ...solved }));
  }

  function addPicked(): boolean {
    const checkpoint = checkpoints.find(({ checkpoint_token }) => checkpoint_token === picked.token);
    // The checkpoint is undefined if nothing is picked or if the picked one has left the list, so
    // the format gets to give the reason.
    const refusal = format.entryRefusal(draft.entries, checkpoint, picked.role);
    if (refusal || !checkpoint) showInfoToast(refusal);
    else setDraft((current) => format.addEntry(current, checkpoint, picked.role));
    // Tells the caller whether it may clear the choice.
    return !refusal;
  }

  /** Marks all invalid fields. Returns whether all fields are valid. */
  function checkFields(): boolean {
    // Replaces the earlier messages completely, so fields that have become valid lose theirs.
    const found = format.problems(draft);
    setProblems(found);
    return !Object.values(found).some(Boolean);
  }

  /** If the backend refused the change, the form keeps its values. */
  function finish(answer: unknown, isDone: boolean, text: string): void {
    // The backend has answered but not accepted, so the answer itself is shown as the error.
    if (!isDone) {
      showErrorToast(answer);
      return handleClose();
    }
    showSuccessToast(text);
    reset();
  }

  async function send(race: NewRaceInput): Promise<void> {
    const variables = { event_token, race, generate_segments: false, generate_results_views: false };
    // Without a token there is no stored race to change, so the race is created.
    if (!race_token) return finishNewRace(await mutationResult(createRace({ variables }), 'newRace'));
    const answer = await mutationResult(saveRace({ variables: { ...variables, race_token } }), 'saveRace');
    if (answer !== undefined) finish(answer, isSaved(answer), 'Race saved');
  }

  // Also called by the dialog that creates a race together with its segments, so it takes the
  // answer of either request. Undefined means that there is no answer to report.
  async function finishNewRace(answer: string | null | undefined): Promise<void> {
    if (answer === undefined) return;
    setReloading(true);
    // The race has already been created, so a failed refetch must not be reported as a refusal.
    await client
      .refetchQueries({ include: [GetRacesListDocument, GetSegmentsListDocument] })
      .catch(() => undefined);
    setReloading(false);
    finish(answer, isMutationSuccess(answer), 'Race created');
    // Not awaited, and independent of this component, which may be gone before the refresh runs.
    if (isMutationSuccess(answer) && isPublished) refreshPublicationSoon(client, event_token);
  }

  /** If the race has passings, asks for confirmation first. */
  async function removeRace(): Promise<void> {
    // A second call while the passings are being counted does nothing.
    if (!race_token || counting) return;
    // The list includes the race to delete, so a length of 1 means that none would remain.
    if (races.length === 1 && isPublished) {
      return showInfoToast('Race cannot be deleted. A published event needs at least one race');
    }
    setCounting(true);
    const count = await countPassings(client, { event_token, race_tokens: [race_token] });
    setCounting(false);
    // A missing count stops the deletion, because it is then unknown whether passings exist. A
    // count of 0 passings is still an object, so it gets past this line.
    if (!count) return;
    // A number above 0 asks the operator to confirm. For example, 8 passings store 8 and send
    // nothing yet.
    if (count.passings > 0) return setAffectedPassings(count.passings);
    await confirmRemoval();
  }

  // Deletes without counting again. It is called directly if there are no passings, and otherwise
  // once the operator agrees.
  async function confirmRemoval(): Promise<void> {
    if (!race_token) return;
    const answer = await mutationResult(deleteRace({ variables: { event_token, race_token } }), 'deleteRace');
    // Ends the confirmation whatever the answer is, so after a failure the deletion has to be
    // started again.
    setAffectedPassings(0);
    if (answer === undefined) return;
    finish(answer, isMutationSuccess(answer), 'Race deleted');
    if (isMutationSuccess(answer) && isPublished) refreshPublicationSoon(client, event_token);
  }

  return {
    draft,
    problems,
    picked,
    isNew: raceToEdit === null,
    isNameLocked: raceToEdit !== null && isPublished,
    saving: creating || savingChanges || reloading,
    deleting: deleting || counting,
    affectedPassings,
    change,
    // Merges the changes, so the checkpoint and the role can be chosen separately.
    pick: (changes: Partial<typeof picked>) => setPicked((current) => ({ ...current, ...changes })),
    addPicked,
    removeEntry: (id: number) => setDraft((current) => format.removeEntry(current, id)),
    checkFields,
    send,
    finishNewRace,
    removeRace,
    confirmRemoval,
    // Setting the number to 0 withdraws the request for confirmation, and nothing has been sent by
    // then.
    cancelRemoval: () => setAffectedPassings(0),
    reset,
  };
}
