import { useMutation } from '@apollo/client/react';
import {
  GetEventConfigurationDocument,
  SaveEventConfigurationDocument,
  type SaveEventInfoInput,
} from './generated/graphql';
import { isSaved, succeeds } from './mutationAnswers';

/**
 * Saves fields of the event and reloads its configuration. `save` answers whether they were
 * saved; when not, the operator has been told why, or the fallback text where no reason came.
 */
export function useSaveEventConfiguration() {
  const [mutate, { loading }] = useMutation(SaveEventConfigurationDocument, {
    refetchQueries: [GetEventConfigurationDocument],
  });

  const save = (event_token: string, event_info: SaveEventInfoInput, fallbackKey?: string) => {
    const request = mutate({ variables: { event_token, event_info } });
    return succeeds(request, 'saveEventConfiguration', isSaved, fallbackKey);
  };

  return { save, saving: loading };
}
