import type { ApolloClient } from '@apollo/client';
import {
  GetParticipantInfoDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
} from '../data/generated/graphql';
import { emitPassingEvent } from '../domain/stores/passingEvents';

/** After a change to many participants at once: whatever shows them, or their results, reads them again. */
export function refetchParticipants(client: ApolloClient, event_token: string): void {
  const include = [
    GetParticipantInfoDocument,
    GetParticipantsPageDocument,
    GetParticipantsRegistrationSummaryDocument,
  ];
  client.refetchQueries({ include }).catch(() => {});
  emitPassingEvent({ event_token, source: 'manual' });
}
