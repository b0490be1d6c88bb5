/*
 * Extends the shared race dialog with an optional review step for new classical races. Saving
 * validates the draft and either sends the race at once or stores it with its proposed segments in
 * the review. Confirming the review then creates both in one request and hands the answer to the
 * shared dialog, which reports it and resets the form.
 */
import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { NewRaceWithSegmentsDocument } from '../../data/generated/graphql';
import { mutationResult } from '../../data/mutationResults';
import type { NewRaceInput, RaceSegmentDraftInput } from '../../domain/generated/records';
import { generateDefaultSegments } from '../../domain/results/defaultSegments';
import { showErrorToast, showInfoToast } from '../../ui/toasts/toasts';
import { CLASSICAL_FORMAT, hasFinish, toRaceInput } from './classicalRaceModel';
import { useRaceDialog, type RaceDialogProps } from './useRaceDialog';

interface Review {
  open: boolean;
  race: NewRaceInput;
  segments: readonly RaceSegmentDraftInput[];
}

const noReview: Review = { open: false, race: {}, segments: [] };

/** A new race can be created together with segments, which the operator reviews first. */
export function useClassicalRaceDialog(props: RaceDialogProps) {
  const { event_token, checkpoints } = props;
  const [generatesSegments, setGeneratesSegments] = useState(true);
  const [review, setReview] = useState(noReview);
  const [createWithSegments, { loading: creating }] = useMutation(NewRaceWithSegmentsDocument);
  // Runs whenever the form is filled or reset, so a review of one race cannot carry over to the
  // next.
  const dialog = useRaceDialog(props, CLASSICAL_FORMAT, () => {
    setGeneratesSegments(true);
    setReview(noReview);
  });

  function closeReview(): void {
    // Changes only the flag, so the race and its segments stay in the state until the next reset.
    setReview((current) => ({ ...current, open: false }));
  }

  async function save(): Promise<void> {
    if (!dialog.checkFields()) return;
    if (!hasFinish(dialog.draft))
      return showInfoToast('You should have at least one FINISH checkpoint in the race');

    const race = toRaceInput(dialog.draft);
    // An empty list means that the race is sent without segments, as for an edited race. Null
    // means that the proposal failed, so nothing is sent.
    const segments = dialog.isNew && generatesSegments ? proposeSegments(race) : [];
    if (segments === null) return;
    if (segments.length > 0) return setReview({ open: true, race, segments });
    await dialog.send(race);
  }

  /** Returns null if the segments cannot be named. The operator has already been notified. */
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
    // Sends the race as it was converted when the review opened, so it matches the proposed
    // segments.
    const request = createWithSegments({ variables: { event_token, race: review.race, segments } });
    const answer = await mutationResult(request, 'newRaceWithSegments');
    await dialog.finishNewRace(answer);
    // An undefined answer leaves the review open for another attempt. A refusal does not reset the
    // form, so the review has to be closed here.
    if (answer !== undefined) closeReview();
  }

  return {
    ...dialog,
    saving: dialog.saving || creating,
    generatesSegments,
    setGeneratesSegments,
    review,
    closeReview,
    createReviewed,
    save,
  };
}
