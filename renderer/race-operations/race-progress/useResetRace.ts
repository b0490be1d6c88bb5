import { useApolloClient } from '@apollo/client/react';
import { useState } from 'react';
import { useDeletedPassingsText } from '../../data/event/passingsCount';
import {
  reportLocalRecalculationFinished,
  reportLocalRecalculationStarted,
} from '../../data/live/eventDataPreparation';
import { showErrorToast } from '../../ui/toasts/toasts';
import { resetRaces } from './resetRaces';

interface ResetRaceProps {
  eventToken: string | null | undefined;
  raceToken: string | null | undefined;
  onSuccess?: () => unknown;
}

export function useResetRace({ eventToken, raceToken, onSuccess }: ResetRaceProps) {
  const client = useApolloClient();
  const [isResetting, setIsResetting] = useState(false);
  const [isAsking, setIsAsking] = useState(false);

  const deletedPassings = useDeletedPassingsText(
    isAsking && eventToken && raceToken ? { event_token: eventToken, race_tokens: [raceToken] } : null,
  );

  async function reset(): Promise<void> {
    if (!eventToken || !raceToken || isResetting) return;
    reportLocalRecalculationStarted({ eventToken, stage: 'action_resetting_race' });
    setIsResetting(true);
    const [failure] = (await resetRaces(client, eventToken, [raceToken])).failures;
    setIsResetting(false);
    if (failure === undefined) onSuccess?.();
    else reportFailure(eventToken, failure ?? 'Unable to reset race');
    // If the request failed, the operator can try again.
    if (!failure) setIsAsking(false);
  }

  return {
    isAsking,
    deletedPassings,
    isResetting,
    ask: () => setIsAsking(true),
    cancel: () => !isResetting && setIsAsking(false),
    reset,
  };
}

function reportFailure(eventToken: string, error: string): void {
  reportLocalRecalculationFinished({ eventToken, stage: 'action_reset_failed', status: 'failed', error });
  showErrorToast(error);
}
