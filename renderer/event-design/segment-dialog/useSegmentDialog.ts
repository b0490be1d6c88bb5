import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  DeleteSegmentDocument,
  GetSegmentsListDocument,
  NewSegmentDocument,
  SaveSegmentDocument,
} from '../../data/generated/graphql';
import { mutationResult, isMutationSuccess, isSaved } from '../../data/mutationResults';
import type { Checkpoint, Race, Segment } from '../../domain/generated/records';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import {
  newSegmentDetails,
  noSegmentProblems,
  segmentDetails,
  segmentEndOptions,
  segmentProblems,
  toSegmentInput,
  withDiscipline,
  withRace,
  type SegmentDetails,
} from './segmentModel';

export interface SegmentDialogProps {
  open: boolean;
  handleClose: () => void;
  event_token: string;
  segmentToEdit: Segment | null;
  setSegmentToEdit: (segment: Segment | null) => void;
  /** The event's races, without the "all races" entry. */
  races: readonly Race[];
  segments: readonly Segment[];
  checkpoints: readonly Checkpoint[];
}

const refetch = { refetchQueries: [GetSegmentsListDocument] };

export function useSegmentDialog(props: SegmentDialogProps) {
  const { event_token, segmentToEdit, setSegmentToEdit, handleClose, races, checkpoints } = props;
  const { t } = useTranslation();
  const [filledFrom, setFilledFrom] = useState(segmentToEdit);
  const [details, setDetails] = useState(() => segmentDetails(segmentToEdit));
  const [problems, setProblems] = useState(noSegmentProblems);
  if (filledFrom !== segmentToEdit) {
    setFilledFrom(segmentToEdit);
    if (segmentToEdit) setDetails(segmentDetails(segmentToEdit));
  }
  const race = races.find(({ race_token }) => race_token === details.race);
  const ends = segmentEndOptions(race, checkpoints, t);

  const [create, { loading: creating }] = useMutation(NewSegmentDocument, refetch);
  const [saveChanges, { loading: savingChanges }] = useMutation(SaveSegmentDocument, refetch);
  const [remove, { loading: deleting }] = useMutation(DeleteSegmentDocument, refetch);

  function replace(next: SegmentDetails, solved: Partial<typeof problems>): void {
    setDetails(next);
    setProblems({ ...problems, ...solved });
  }

  function change(changes: Partial<SegmentDetails>): void {
    const solved = Object.keys(changes).map((field) => [field, ''] as const);
    replace({ ...details, ...changes }, Object.fromEntries(solved));
  }

  function reset(): void {
    setDetails(newSegmentDetails);
    setProblems(noSegmentProblems);
    setSegmentToEdit(null);
    handleClose();
  }

  /** If the backend refused the segment, the form keeps its values. */
  function finish(answer: unknown, isDone: boolean, text: string): void {
    if (answer === undefined) return;
    if (!isDone) {
      showErrorToast(answer);
      return handleClose();
    }
    showSuccessToast(text);
    reset();
  }

  async function save(): Promise<void> {
    const found = segmentProblems(details, props, ends);
    setProblems(found);
    // The dialog has no field for the order.
    if (found.order) showErrorToast(found.order);
    if (Object.values(found).some(Boolean)) return;

    const segment = toSegmentInput(details);
    const segment_token = segmentToEdit?.segment_token;
    if (segment_token) {
      const request = saveChanges({ variables: { event_token, segment_token, segment } });
      const answer = await mutationResult(request, 'saveSegment');
      return finish(answer, isSaved(answer), 'Segment saved');
    }
    const answer = await mutationResult(create({ variables: { event_token, segment } }), 'newSegment');
    finish(answer, isMutationSuccess(answer), 'Segment created');
  }

  async function deleteSegment(): Promise<void> {
    const segment_token = segmentToEdit?.segment_token;
    if (!segment_token) return;
    const answer = await mutationResult(
      remove({ variables: { event_token, segment_token } }),
      'deleteSegment',
    );
    finish(answer, isMutationSuccess(answer), 'Segment deleted');
  }

  return {
    details,
    problems,
    ends,
    saving: creating || savingChanges,
    deleting,
    change,
    changeRace: (token: string | null) => replace(withRace(details, token, props), { race: '' }),
    changeDiscipline: (discipline: string | null) =>
      replace(withDiscipline(details, discipline), { discipline: '', distance: '', units: '' }),
    save,
    deleteSegment,
    reset,
  };
}
