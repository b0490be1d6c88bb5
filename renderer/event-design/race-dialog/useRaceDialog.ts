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
import { answerOf, isMutationSuccess, isSaved } from '../../data/mutationAnswers';
import { refreshPublicationSoon } from '../../data/publication/publicationRefresh';
import type { Checkpoint, NewRaceInput, Race } from '../../domain/generated/records';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import type { Problems, RaceBasics, RaceFormat } from './raceModel';

export interface RaceDialogProps {
  event_token: string;
  open: boolean;
  /** Null: a new race. */
  raceToEdit: Race | null;
  setRaceToEdit: (race: Race | null) => void;
  /** The event's races, without the one that stands for all. */
  races: readonly Race[];
  checkpoints: readonly Checkpoint[];
  handleClose: () => void;
}

/** What the dialogs of both formats do: fill, check, save and delete. `onEmptied` drops what one of them holds besides. */
export function useRaceDialog<Draft extends RaceBasics, Role extends string>(
  { event_token, raceToEdit, setRaceToEdit, races, checkpoints, handleClose }: RaceDialogProps,
  format: RaceFormat<Draft, Role>,
  onEmptied?: () => void,
) {
  const client = useApolloClient();
  const race_token = raceToEdit?.race_token;
  const isPublished = useAppConfiguration().eventConfig?.status === EVENT_STATUS.PUBLISHED;
  const nothingPicked = { token: null as string | null, role: format.firstRole };
  const [draft, setDraft] = useState(() => format.draftOf(raceToEdit));
  const [problems, setProblems] = useState<Problems<Draft>>({});
  const [picked, setPicked] = useState(nothingPicked);

  // Only another race fills the form anew: renewed lists of races and checkpoints leave it alone.
  const [filledFrom, setFilledFrom] = useState(raceToEdit);
  if (filledFrom !== raceToEdit) {
    setFilledFrom(raceToEdit);
    fill(raceToEdit);
  }

  const [createRace, { loading: creating }] = useMutation(NewRaceDocument);
  // A changed course moves the ends of its segments, and a deleted race takes them along.
  const refetchQueries = [GetRacesListDocument, GetSegmentsListDocument];
  const [saveRace, { loading: savingChanges }] = useMutation(SaveRaceDocument, { refetchQueries });
  const [reloading, setReloading] = useState(false);
  const [counting, setCounting] = useState(false);
  /** Above zero while the operator is asked whether to delete the race with them. */
  const [passingsAtStake, setPassingsAtStake] = useState(0);
  const [deleteRace, { loading: deleting }] = useMutation(DeleteRaceDocument, { refetchQueries });

  function fill(race: Race | null): void {
    setDraft(format.draftOf(race));
    setProblems({});
    setPicked(nothingPicked);
    onEmptied?.();
  }

  function reset(): void {
    fill(null);
    setRaceToEdit(null);
    handleClose();
  }

  function change(changes: Partial<Draft>): void {
    setDraft((current) => ({ ...current, ...changes }));
    const solved = Object.fromEntries(Object.keys(changes).map((field) => [field, '']));
    setProblems((current) => ({ ...current, ...solved }));
  }

  /** Answers whether the picked checkpoint was added. */
  function addPicked(): boolean {
    const checkpoint = checkpoints.find(({ checkpoint_token }) => checkpoint_token === picked.token);
    const refusal = format.entryRefusal(draft.entries, checkpoint, picked.role);
    if (refusal || !checkpoint) showInfoToast(refusal);
    else setDraft((current) => format.addEntry(current, checkpoint, picked.role));
    return !refusal;
  }

  /** Marks all fields that are wrong at once; answers whether there is none. */
  function checkFields(): boolean {
    const found = format.problems(draft);
    setProblems(found);
    return !Object.values(found).some(Boolean);
  }

  /** Ends the dialog with what the backend answered; a refusal keeps the form for the next opening. */
  function finish(answer: unknown, isDone: boolean, text: string): void {
    if (!isDone) {
      showErrorToast(answer);
      return handleClose();
    }
    showSuccessToast(text);
    reset();
  }

  /** Saves the race that is edited, or creates a new one. */
  async function send(race: NewRaceInput): Promise<void> {
    const variables = { event_token, race, generate_segments: false, generate_results_views: false };
    if (!race_token) return finishNewRace(await answerOf(createRace({ variables }), 'newRace'));
    const answer = await answerOf(saveRace({ variables: { ...variables, race_token } }), 'saveRace');
    if (answer !== undefined) finish(answer, isSaved(answer), 'Race saved');
  }

  async function finishNewRace(answer: string | null | undefined): Promise<void> {
    if (answer === undefined) return;
    setReloading(true);
    // The race exists: a list that cannot be had at the moment must not make it look refused.
    await client
      .refetchQueries({ include: [GetRacesListDocument, GetSegmentsListDocument] })
      .catch(() => undefined);
    setReloading(false);
    finish(answer, isMutationSuccess(answer), 'Race created');
    if (isMutationSuccess(answer) && isPublished) refreshPublicationSoon(client, event_token);
  }

  /** A race with passings is deleted only after a question. */
  async function removeRace(): Promise<void> {
    if (!race_token || counting) return;
    if (races.length === 1 && isPublished) {
      return showInfoToast('Race cannot be deleted. A published event needs at least one race');
    }
    setCounting(true);
    const count = await countPassings(client, { event_token, race_tokens: [race_token] });
    setCounting(false);
    if (!count) return;
    if (count.passings > 0) return setPassingsAtStake(count.passings);
    await removeForGood();
  }

  async function removeForGood(): Promise<void> {
    if (!race_token) return;
    const answer = await answerOf(deleteRace({ variables: { event_token, race_token } }), 'deleteRace');
    setPassingsAtStake(0);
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
    passingsAtStake,
    change,
    pick: (changes: Partial<typeof picked>) => setPicked((current) => ({ ...current, ...changes })),
    addPicked,
    removeEntry: (id: number) => setDraft((current) => format.removeEntry(current, id)),
    checkFields,
    send,
    finishNewRace,
    removeRace,
    removeForGood,
    keepRace: () => setPassingsAtStake(0),
    reset,
  };
}
