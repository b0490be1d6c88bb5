import { useApolloClient, useMutation } from '@apollo/client/react';
import { useState } from 'react';
import { useAppConfiguration } from '../../data/AppConfigurationProvider';
import { GetCheckpointsListDocument, SaveCheckpointDocument } from '../../data/generated/graphql';
import { isSaved, succeeds } from '../../data/mutationResults';
import { patchEventCheckpoint } from '../../domain/stores/eventDataStore';
import { showSuccessToast } from '../../ui/toasts/toasts';

/** Starts or stops the processing of passings at a checkpoint. All screens show the change immediately. */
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
    const tokens = { event_token: eventToken, checkpoint_token: checkpointToken };
    const request = saveCheckpoint({ variables: { ...tokens, checkpoint: { process_passings } } });
    if (await succeeds(request, 'saveCheckpoint', isSaved)) {
      showSuccessToast('Checkpoint status updated');
      void client.refetchQueries({ include: [GetCheckpointsListDocument] }).catch(() => undefined);
    } else showEverywhere(processPassings);
    setNewValue(null);
  }

  return { processPassings: newValue ?? processPassings, canChange, change };
}
