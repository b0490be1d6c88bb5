import { useApolloClient } from '@apollo/client/react';
import { useEffect } from 'react';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { clearPassingsFeedCursors } from '../event/passingsFeed';
import { onMissedMessages } from '../links/missedMessages';

/** Time for all subscriptions to reconnect. Changes between an earlier reload and the reconnect would be missed. */
const SETTLE_MS = 500;

/** Reloads all visible data after live messages may have been missed. */
export function useCatchUp(event_token: string): void {
  const client = useApolloClient();
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stopListening = onMissedMessages(() => {
      clearTimeout(timer);
      timer = setTimeout(() => {
        clearPassingsFeedCursors();
        client.refetchQueries({ include: 'active' }).catch(() => undefined);
        emitPassingEvent({ source: 'local', event_token });
      }, SETTLE_MS);
    });
    return () => {
      stopListening();
      clearTimeout(timer);
    };
  }, [client, event_token]);
}
