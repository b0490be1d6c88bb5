/*
 * Provides the state and the actions for controlling a laps race: clearing the winner, finishing
 * the race and the menu for participants. The race state is computed on each render from the race,
 * the backend's progress and the rows, together with a locally remembered flag that the operator
 * has cleared. Each action here first checks the backend's answer and reports failure with a
 * toast; only after success does it refetch the results. Setting a winner goes through the shared
 * participant actions, which report back so that the remembered flag can be dropped.
 */
import { useMutation } from '@apollo/client/react';
import FirstPageIcon from '@mui/icons-material/FirstPage';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import {
  FinishTtRaceDocument,
  RemoveLapsRaceWinnerDocument,
  SaveParticipantInfoDocument,
} from '../../data/generated/graphql';
import { mutationResult, isMutationSuccess, isSuccessfulMutationResult } from '../../data/mutationResults';
import type { TimeTrialResultRow } from '../../domain/results/timeTrialResults';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import type { ActionParticipant } from '../../participants/actions/participantActionsModel';
import { useParticipantActions } from '../../participants/actions/useParticipantActions';
import {
  PARTICIPANT_ACTION_REFETCH_QUERIES,
  showParticipantSaveError,
} from '../../participants/participantOperations';
import { showErrorToast, showSuccessToast } from '../../ui/toasts/toasts';
import type { RaceControlProps } from '../race-control/raceControlProps';
import type { LapsControlRow } from './lapsControlRows';
import { flagKey, lapsRaceState, type TimeTrialProgress } from './lapsProgressModel';

export interface LapsRaceControlProps extends RaceControlProps<TimeTrialResultRow> {
  timeTrialProgress: TimeTrialProgress | null;
}

/** After these actions, a winner that the operator has cleared is no longer hidden. */
const WINNER_ACTIONS = ['participant-set-winner', 'participant-status-restore'];

export function useLapsRaceControl(props: LapsRaceControlProps) {
  const { event_token, raceToken: race_token, race, timeTrialProgress: progress, refetchRaceResults } = props;
  const { t } = useTranslation();
  const variables = { event_token, race_token };
  const [removeWinner] = useMutation(RemoveLapsRaceWinnerDocument);
  const [finishTTRace, { loading: isFinishingRace }] = useMutation(FinishTtRaceDocument);
  const [saveParticipant, { loading: isSaving }] = useMutation(
    SaveParticipantInfoDocument,
    PARTICIPANT_ACTION_REFETCH_QUERIES,
  );

  // The cleared flag stays hidden until the backend reports a different flag or no flag.
  const [clearedFlag, setClearedFlag] = useState<string | null>(null);
  // Setting state during render makes React render again at once, before the old state is shown.
  // It cannot loop, because the first condition fails once the flag is null. If "W 11:00" was
  // cleared, both "V 11:00" and a missing flag end the hiding, but progress that is still null
  // does not.
  if (clearedFlag && progress && flagKey(progress) !== clearedFlag) setClearedFlag(null);
  const state = lapsRaceState({
    race,
    progress,
    results: props.page.results,
    isWinnerCleared: clearedFlag !== null,
  });

  const { participantMenu, participantActionDialogs } = useParticipantActions({
    eventToken: event_token,
    raceToken: race_token,
    race,
    refetchRaceResults,
    // Needed when the operator sets the same winner again: the flag could have the same key and
    // would otherwise stay hidden.
    onAfterParticipantAction: ({ action }) => WINNER_ACTIONS.includes(action) && setClearedFlag(null),
  });

  async function clearWinner(): Promise<void> {
    const answer = await mutationResult(removeWinner({ variables }), 'removeLapsRaceWinner');
    if (!isMutationSuccess(answer)) return showErrorToast('lapsRaceProgress.clearWinnerError');
    showSuccessToast('lapsRaceProgress.clearWinnerSuccess');
    // Set before the refetch, so the winner disappears while the old page is still in place. The
    // flag comes from the progress if there is one, as in lapsRaceState; without a winner the key
    // is null and nothing is hidden.
    setClearedFlag(flagKey(progress ?? race));
    await refetchRaceResults();
  }

  async function finishRace(): Promise<void> {
    const answer = await mutationResult(finishTTRace({ variables }), 'finishTTRace');
    if (!isMutationSuccess(answer)) return showErrorToast('lapsRaceProgress.finishRaceError');
    showSuccessToast('lapsRaceProgress.finishRaceSuccess');
    await refetchRaceResults();
  }

  async function switchFirstReading(row: LapsControlRow): Promise<void> {
    // Rows from buildLapsControlRows always have a token, since it drops those without one.
    const participant_token = row.participant_token!;
    // Sends the opposite of the row's current value, so the same menu entry switches in both
    // directions.
    const participant = { participant_token, tt_initial_section_missing: !row.tt_initial_section_missing };
    const answer = await saveParticipant({ variables: { event_token, participant } }).then(
      ({ data }) => data?.saveParticipantInfo,
      showParticipantSaveError,
    );
    if (!isSuccessfulMutationResult(answer))
      return showErrorToast('Failed to update participant information');
    showSuccessToast('Participant information saved');
    const participant_tokens = [participant_token];
    // Tells listeners which participant is affected. No checkpoint is given, because the change
    // concerns the participant and not a single checkpoint.
    emitPassingEvent({
      source: 'participant-initial-reading',
      race_token,
      checkpoint_token: null,
      participant_tokens,
    });
    await refetchRaceResults();
  }

  // Builds the menu for the selected participants. The winner entry is always offered, whereas the
  // entry for the first reading depends on the race's crossing option.
  function menuOf(participants: readonly ActionParticipant[], clicked: LapsControlRow) {
    // This entry changes only the clicked row, so it is disabled unless exactly one participant is
    // selected.
    const firstReading = {
      key: 'first-reading-full-lap',
      icon: <FirstPageIcon fontSize="small" />,
      label: clicked.tt_initial_section_missing
        ? t('First reading is the initial section (no lap)')
        : t('First reading is a full lap (initial reading missing)'),
      disabled: participants.length !== 1,
      // The menu does not wait for the save; switchFirstReading shows the outcome in a toast.
      onClick: () => void switchFirstReading(clicked),
    };
    return participantMenu(participants, {
      offersWinner: true,
      furtherEntries: race.initial_finish_crossing ? [firstReading] : [],
      isBusy: isSaving,
    }).participantMenuOptions;
  }

  return { state, clearWinner, finishRace, isFinishingRace, menuOf, participantActionDialogs };
}
