import { useSubscription } from '@apollo/client/react';
import { RaceResetDocument } from '../../data/generated/graphql';

/** Else a participant who is opened after a reset would first show his old finish and ranks. */
export function useDropRaceDetailsOnReset(event_token: string): void {
  useSubscription(RaceResetDocument, {
    variables: { event_token },
    ignoreResults: true,
    fetchPolicy: 'no-cache',
    onData: ({ client }) => {
      // Those in sight are read anew by their own screens.
      client.cache.evict({ id: 'ROOT_QUERY', fieldName: 'getParticipantRaceDetailState', broadcast: false });
    },
  });
}
