import { useMutation } from '@apollo/client/react';
import {
  GetEventConfigurationDocument,
  SaveEventConfigurationDocument,
  type SaveEventInfoInput,
} from './generated/graphql';
import { isSaved } from './mutationAnswers';
import { showErrorToast } from './toasts';

/**
 * Saves fields of the event and reloads its configuration. `save` answers whether they were
 * saved; when not, the operator has been told why, or the fallback text where no reason came.
 */
export function useSaveEventConfiguration() {
  const [mutate, { loading }] = useMutation(SaveEventConfigurationDocument, {
    refetchQueries: [GetEventConfigurationDocument],
  });

  async function save(
    event_token: string,
    event_info: SaveEventInfoInput,
    fallbackKey?: string,
  ): Promise<boolean> {
    try {
      const { data } = await mutate({ variables: { event_token, event_info } });
      if (isSaved(data?.saveEventConfiguration)) return true;
      showErrorToast(data?.saveEventConfiguration, fallbackKey);
    } catch (error) {
      showErrorToast(error, fallbackKey);
    }
    return false;
  }

  return { save, saving: loading };
}
