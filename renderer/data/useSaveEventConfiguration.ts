import { useMutation } from '@apollo/client/react';
import {
  GetEventConfigurationDocument,
  SaveEventConfigurationDocument,
  type SaveEventInfoInput,
} from './generated/graphql';
import { isSaved, succeeds } from './mutationResults';

/**
 * Saves fields of the event and reloads its configuration. `save` returns whether it succeeded. After a failure, it has
 * already shown the operator the error or the fallback text.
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
