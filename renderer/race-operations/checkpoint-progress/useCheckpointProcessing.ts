import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { SaveCheckpointDocument } from '../../data/generated/graphql';
import { isSaved } from '../../data/mutationAnswers';
import { showErrorToast, showSuccessToast } from '../../data/toasts';
import { patchEventCheckpoint } from '../../domain/stores/eventDataStore';
import { useAppConfiguration } from '../../shell/AppConfigurationProvider';

/** The switch that opens a checkpoint to passings and closes it; every screen shows the new value at once. */
export function useCheckpointProcessing(
  checkpointToken: string | null | undefined,
  processPassings: boolean,
) {
  const client = useApolloClient();
  const eventToken = useAppConfiguration().eventConfig?.event_token;
  const [saveCheckpoint] = useMutation(SaveCheckpointDocument);
  const [newValue, setNewValue] = useState<boolean | null>(null);
  const isSaving = newValue !== null;
  const canChange = Boolean(eventToken && checkpointToken) && !isSaving;

  async function change(process_passings: boolean): Promise<void> {
    if (!eventToken || !checkpointToken || isSaving) return;
    const showEverywhere = (value: boolean) =>
      patchEventCheckpoint(eventToken, checkpointToken, { process_passings: value });
    setNewValue(process_passings);
    showEverywhere(process_passings);
    try {
      const variables = { event_token: eventToken, checkpoint_token: checkpointToken };
      const { data } = await saveCheckpoint({
        variables: { ...variables, checkpoint: { process_passings } },
      });
      if (!isSaved(data?.saveCheckpoint)) throw new Error(data?.saveCheckpoint ?? '');
      showSuccessToast('Checkpoint status updated');
      void client.refetchQueries({ include: ['GetCheckpointsList'] }).catch(() => undefined);
    } catch (error) {
      showErrorToast(error);
      showEverywhere(processPassings);
    } finally {
      setNewValue(null);
    }
  }

  return { processPassings: newValue ?? processPassings, canChange, change };
}
