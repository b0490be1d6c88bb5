import { useSubscription } from '@apollo/client/react';
import { matchesRaceScope, normalizePage } from '../../domain/contracts/readModels';
import { RaceDashboardStateUpdatedDocument } from '../generated/graphql';
import { LOCAL_MESSAGES } from './localMessages';

interface PushedState {
  event_token?: string;
  race_token?: string;
}

/** No other message reports a deletion or a checkpoint reset in another window. */
export function useDashboardStates<State extends PushedState>(
  event_token: string,
  onState: (state: State) => void,
): void {
  useSubscription(RaceDashboardStateUpdatedDocument, {
    ...LOCAL_MESSAGES,
    variables: { event_token },
    onData: ({ data }) => {
      const state = normalizePage<State>(data.data?.raceDashboardStateUpdated);
      if (state && matchesRaceScope(state, event_token, state.race_token)) onState(state);
    },
  });
}
