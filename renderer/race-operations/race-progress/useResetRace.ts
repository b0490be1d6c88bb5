import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { clearPassingsFeedCursors } from '../../data/event/passingsFeed';
import { ResetRaceDocument } from '../../data/generated/graphql';
import {
  reportLocalRecalculationFinished,
  reportLocalRecalculationStarted,
} from '../../data/live/eventDataPreparation';
import { isMutationSuccess } from '../../data/mutationAnswers';
import { clearPassingsStore } from '../../domain/stores/passingsStore';
import { clearRaceResultsStores } from '../../domain/stores/raceStores';
import { showErrorToast } from '../../ui/toasts/toasts';
import { refetchRace } from './useProcessPassings';

interface ResetRaceProps {
  eventToken: string | null | undefined;
  raceToken: string | null | undefined;
  onSuccess?: () => unknown;
}

/** Deletes a race's passings after a question to the operator. */
export function useResetRace({ eventToken, raceToken, onSuccess }: ResetRaceProps) {
  const client = useApolloClient();
  const [sendReset, { loading: isResetting }] = useMutation(ResetRaceDocument);
  const [isAsking, setIsAsking] = useState(false);

  async function reset(): Promise<void> {
    if (!eventToken || !raceToken || isResetting) return;
    reportLocalRecalculationStarted({ eventToken, stage: 'action_resetting_race' });
    try {
      const { data } = await sendReset({ variables: { event_token: eventToken, race_token: raceToken } });
      if (isMutationSuccess(data?.resetRace)) forgetPassings(eventToken, raceToken);
      else reportFailure(eventToken, 'Unable to reset race');
      setIsAsking(false);
    } catch (error) {
      // The question stays, so that the operator can try again.
      reportFailure(eventToken, error instanceof Error ? error.message : String(error));
    }
  }

  function forgetPassings(event: string, race: string): void {
    clearPassingsFeedCursors();
    clearPassingsStore(event, race);
    clearRaceResultsStores(event, race);
    onSuccess?.();
    void refetchRace(client);
  }

  return {
    isAsking,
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
