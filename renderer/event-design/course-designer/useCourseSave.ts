/*
 * Saves the draft in two stages, checkpoints first and then the course. `validateAndSaveCourse` is
 * the checked entry: it stops on an empty plan or on warnings. `saveCourseDraft` skips these
 * checks, so it can also serve as the confirmation of the warnings. Only after every request has
 * succeeded is the state marked as saved.
 */
import { useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  GetCheckpointsListDocument,
  GetEventConfigurationDocument,
  GetRaceInfoDocument,
  GetRacesListDocument,
  SaveCheckpointDocument,
  SaveRaceCourseDocument,
} from '../../data/generated/graphql';
import { isSaved, succeeds } from '../../data/mutationResults';
import { showInfoToast, showSuccessToast } from '../../ui/toasts/toasts';
import { liveTrackingProblems, planCourseSave } from './courseSave';
import { markSaved } from './designerState';
import type { Designer } from './useCourseDesigner';

export function useCourseSave({ event_token, race, checkpoints, state, apply }: Designer) {
  const { t } = useTranslation();
  const [saving, setSaving] = useState(false);
  /** Why the race could not be tracked live. The operator has to confirm these warnings before the course is saved. */
  const [warnings, setWarnings] = useState<string[]>([]);
  const [saveCheckpoint] = useMutation(SaveCheckpointDocument, {
    refetchQueries: [GetCheckpointsListDocument, GetEventConfigurationDocument],
  });
  const [saveCourse] = useMutation(SaveRaceCourseDocument, {
    refetchQueries: [
      GetRacesListDocument,
      GetRaceInfoDocument,
      GetEventConfigurationDocument,
      GetCheckpointsListDocument,
    ],
  });
  // Calculated again on each call from the current render's draft and the stored records, so a
  // repeated attempt uses what is known by then.
  const plan = () => planCourseSave(state.draft, race, checkpoints, new Date());

  async function send(): Promise<boolean> {
    const { checkpointSaves, courseSave } = plan();
    // Sent one after another, and the first failure stops the rest, including the course.
    // Checkpoints accepted before that are not rolled back.
    for (const save of checkpointSaves) {
      const request = saveCheckpoint({ variables: { event_token, ...save } });
      if (!(await succeeds(request, 'saveCheckpoint', isSaved))) return false;
    }
    // A plan with checkpoint changes alone is complete at this point and counts as success.
    if (!courseSave) return true;
    const request = saveCourse({ variables: { event_token, race_token: state.raceToken, ...courseSave } });
    return succeeds(request, 'saveRaceCourse');
  }

  async function saveCourseDraft(): Promise<void> {
    setSaving(true);
    // `finally` ends the saving state even if a request throws. After a failure, the draft stays
    // dirty and open warnings remain.
    if (!(await send().finally(() => setSaving(false)))) return;
    showSuccessToast('Course designer changes saved');
    // `state` is the snapshot that was sent. If the operator moves a point during the save, the
    // current draft is a different object and stays marked as unsaved.
    apply(markSaved(state));
    setWarnings([]);
  }

  async function validateAndSaveCourse(): Promise<void> {
    if (plan().isEmpty) {
      return showInfoToast(
        'Place checkpoints on the map or define a route with at least two points before saving.',
      );
    }
    const problems = liveTrackingProblems(state.draft, race, t);
    if (problems.length > 0) setWarnings(problems);
    else await saveCourseDraft();
  }

  return { saving, warnings, closeWarning: () => setWarnings([]), saveCourseDraft, validateAndSaveCourse };
}
