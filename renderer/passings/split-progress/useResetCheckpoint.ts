import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useDeletedPassingsText } from '../../data/event/passingsCount';
import {
  GetCheckpointDashboardDataDocument,
  GetCheckpointPassingsPageDocument,
  GetRaceInfoDocument,
  GetRacesListDocument,
  ResetCheckpointDocument,
} from '../../data/generated/graphql';
import {
  reportLocalRecalculationFinished,
  reportLocalRecalculationStarted,
} from '../../data/live/eventDataPreparation';
import { clearPassingStores } from '../../data/live/livePassings';
import { isMutationSuccess } from '../../data/mutationResults';
import { isDesktopApp } from '../../data/runMode';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { errorText, showErrorToast } from '../../ui/toasts/toasts';

export interface ResetCheckpointProps {
  eventToken: string;
  /** If null, the checkpoint is reset in all races. */
  raceToken?: string | null;
  onResetSuccess?: () => unknown;
}

const STALE = [
  GetCheckpointDashboardDataDocument,
  GetCheckpointPassingsPageDocument,
  GetRaceInfoDocument,
  GetRacesListDocument,
];

export function useResetCheckpoint({ eventToken, raceToken = null, onResetSuccess }: ResetCheckpointProps) {
  const { t } = useTranslation();
  const client = useApolloClient();
  const [sendReset, { loading: isResetting }] = useMutation(ResetCheckpointDocument);
  const [pendingToken, setPendingToken] = useState<string | null>(null);

  const deletedPassings = useDeletedPassingsText(
    pendingToken === null
      ? null
      : {
          event_token: eventToken,
          checkpoint_token: pendingToken,
          race_tokens: raceToken ? [raceToken] : null,
        },
  );

  async function reset(): Promise<void> {
    if (!pendingToken || isResetting) return;
    const variables = { event_token: eventToken, checkpoint_token: pendingToken, race_token: raceToken };
    reportLocalRecalculationStarted({ eventToken, stage: 'action_resetting_checkpoint' });
    try {
      const answer = (await sendReset({ variables })).data?.resetCheckpoint;
      if (isMutationSuccess(answer)) showReset();
      else if (answer === 'CheckpointIsProcessingPassings')
        fail(t('Disable checkpoint processing before resetting it'));
      else fail(t('Unable to reset checkpoint'));
      setPendingToken(null);
    } catch (error) {
      // The confirmation stays open after an error, so that the operator can try again.
      fail(errorText(error));
    }
    await client.refetchQueries({ include: STALE }).catch(() => undefined);
  }

  function showReset(): void {
    if (!isDesktopApp)
      reportLocalRecalculationStarted({ eventToken, stage: 'action_checkpoint_reset_queued' });
    clearPassingStores(eventToken, raceToken);
    // The backend does not notify other views of the reset, such as the details of a participant.
    emitPassingEvent({ source: 'manual-delete', event_token: eventToken, race_token: raceToken });
    onResetSuccess?.();
  }

  function fail(error: string): void {
    reportLocalRecalculationFinished({ eventToken, stage: 'action_reset_failed', status: 'failed', error });
    showErrorToast(error);
  }

  return {
    pendingToken,
    deletedPassings,
    isResetting,
    ask: setPendingToken,
    cancel: () => !isResetting && setPendingToken(null),
    reset,
  };
}
