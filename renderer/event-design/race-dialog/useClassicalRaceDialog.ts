import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import {
  DeleteRaceDocument,
  GetRacesListDocument,
  GetSegmentsListDocument,
  NewRaceDocument,
  NewRaceWithSegmentsDocument,
  SaveRaceDocument,
} from '../../data/generated/graphql';
import { answerOf, isMutationSuccess, isSaved } from '../../data/mutationAnswers';
import { refreshPublicationSoon } from '../../data/publication/publicationRefresh';
import type { Checkpoint, NewRaceInput, Race, RaceSegmentDraftInput } from '../../domain/generated/records';
import { generateDefaultSegments } from '../../domain/results/defaultSegments';
import { EVENT_STATUS } from '../../domain/rules/domainConstants';
import { showErrorToast, showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import {
  addEntry,
  entryRefusal,
  hasFinish,
  newRaceDraft,
  noRaceProblems,
  raceDraft,
  raceProblems,
  removeEntry,
  toRaceInput,
  type CheckpointRole,
  type RaceDraft,
} from './classicalRaceModel';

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

export function useClassicalRaceDialog({
  event_token,
  raceToEdit,
  setRaceToEdit,
  races,
  checkpoints,
  handleClose,
}: RaceDialogProps) {
  const client = useApolloClient();
  const race_token = raceToEdit?.race_token;
  const isPublished = useAppConfiguration().eventConfig?.status === EVENT_STATUS.PUBLISHED;
  const [draft, setDraft] = useState(() => raceDraft(raceToEdit));
  const [problems, setProblems] = useState(noRaceProblems);
  const [generatesSegments, setGeneratesSegments] = useState(true);
  const [review, setReview] = useState(noReview);
  const [picked, setPicked] = useState<{ token: string | null; role: CheckpointRole }>(nothingPicked);

  // Only another race fills the form anew: renewed lists of races and checkpoints leave it alone.
  const [filledFrom, setFilledFrom] = useState(raceToEdit);
  if (filledFrom !== raceToEdit) {
    setFilledFrom(raceToEdit);
    empty(raceDraft(raceToEdit));
  }

  const [createRace, { loading: creating }] = useMutation(NewRaceDocument);
  const [createWithSegments, { loading: creatingWithSegments }] = useMutation(NewRaceWithSegmentsDocument);
  const [saveRace, { loading: savingChanges }] = useMutation(SaveRaceDocument, {
    refetchQueries: [GetRacesListDocument],
  });
  const [reloading, setReloading] = useState(false);
  const [deleteRace, { loading: deleting }] = useMutation(DeleteRaceDocument, {
    refetchQueries: [GetRacesListDocument],
  });

  function empty(next: RaceDraft = newRaceDraft): void {
    setDraft(next);
    setProblems(noRaceProblems);
    setPicked(nothingPicked);
    setGeneratesSegments(true);
    setReview(noReview);
  }

  function reset(): void {
    empty();
    setRaceToEdit(null);
    handleClose();
  }

  function closeReview(): void {
    setReview((current) => ({ ...current, open: false }));
  }

  function change(changes: Partial<RaceDraft>): void {
    setDraft((current) => ({ ...current, ...changes }));
    const solved = Object.keys(changes).map((field) => [field, ''] as const);
    setProblems((current) => ({ ...current, ...Object.fromEntries(solved) }));
  }

  function addPicked(): void {
    const checkpoint = checkpoints.find(({ checkpoint_token }) => checkpoint_token === picked.token);
    const refusal = entryRefusal(draft.entries, checkpoint, picked.role);
    if (refusal || !checkpoint) return showInfoToast(refusal);
    setDraft((current) => addEntry(current, checkpoint, picked.role));
  }

  /** Ends the dialog with what the backend answered; a refusal keeps the form for the next opening. */
  function finish(answer: unknown, isDone: boolean, text: string): void {
    if (!isDone) {
      showErrorToast(answer);
      closeReview();
      return handleClose();
    }
    showSuccessToast(text);
    reset();
  }

  async function save(): Promise<void> {
    const found = raceProblems(draft);
    setProblems(found);
    if (found.name || found.type) return;
    if (!hasFinish(draft)) return showInfoToast('You should have at least one FINISH checkpoint in the race');

    const race = toRaceInput(draft);
    const variables = { event_token, race, generate_segments: false, generate_results_views: false };
    if (race_token) {
      const request = saveRace({ variables: { ...variables, race_token } });
      const answer = await answerOf(request, 'saveRace');
      if (answer !== undefined) finish(answer, isSaved(answer), 'Race saved');
      return;
    }
    const segments = generatesSegments ? proposeSegments(race) : [];
    if (segments === null) return;
    if (segments.length > 0) return setReview({ open: true, race, segments });
    await finishNewRace(await answerOf(createRace({ variables }), 'newRace'));
  }

  /** Null: there is no way to name them, and the operator has been told. */
  function proposeSegments(race: NewRaceInput): RaceSegmentDraftInput[] | null {
    try {
      const segments = generateDefaultSegments({ race, eventCheckpoints: checkpoints });
      if (segments.length === 0) showInfoToast('No segments could be generated for this race');
      return segments;
    } catch (error) {
      showErrorToast(error);
      return null;
    }
  }

  async function createReviewed(segments: RaceSegmentDraftInput[]): Promise<void> {
    const request = createWithSegments({ variables: { event_token, race: review.race, segments } });
    await finishNewRace(await answerOf(request, 'newRaceWithSegments'));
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

  async function removeRace(): Promise<void> {
    if (!race_token) return;
    if (races.length === 1 && isPublished) {
      return showInfoToast('Race cannot be deleted. A published event needs at least one race');
    }
    const request = deleteRace({ variables: { event_token, race_token } });
    const answer = await answerOf(request, 'deleteRace');
    if (answer === undefined) return;
    finish(answer, isMutationSuccess(answer), 'Race deleted');
    if (isMutationSuccess(answer) && isPublished) refreshPublicationSoon(client, event_token);
  }

  return {
    draft,
    problems,
    picked,
    isPublished,
    saving: creating || creatingWithSegments || savingChanges || reloading,
    generatesSegments,
    setGeneratesSegments,
    review,
    closeReview,
    createReviewed,
    deleting,
    change,
    pick: (changes: Partial<typeof picked>) => setPicked((current) => ({ ...current, ...changes })),
    addPicked,
    removeEntry: (id: number) => setDraft((current) => removeEntry(current, id)),
    save,
    removeRace,
    reset,
  };
}

const nothingPicked = { token: null, role: 'START' } as const;

interface Review {
  open: boolean;
  race: NewRaceInput;
  segments: readonly RaceSegmentDraftInput[];
}

const noReview: Review = { open: false, race: {}, segments: [] };
