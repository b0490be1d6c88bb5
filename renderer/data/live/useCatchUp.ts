import { useApolloClient } from '@apollo/client/react';
import { useEffect } from 'react';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { clearPassingsFeedCursors } from '../event/passingsFeed';
import { onMissedMessages } from '../links/missedMessages';

/** First all subscriptions have to stand again, or what comes meanwhile is missed too. */
const SETTLE_MS = 500;

/** Reads everything on screen again after a time in which live messages were missed. */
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
