import { useMutation } from '@apollo/client/react';
import {
  GetEventConfigurationDocument,
  SaveEventConfigurationDocument,
  type SaveEventInfoInput,
} from './generated/graphql';
import { isSaved, succeeds } from './mutationResults';

/** `save` returns whether it succeeded. After a failure, the operator has already seen the error. */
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
