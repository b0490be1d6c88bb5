import type { ApolloClient } from '@apollo/client';
import {
  GetParticipantInfoDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
} from '../data/generated/graphql';
import { emitPassingEvent } from '../domain/stores/passingEvents';

/** Refetches participants and results after a change to many participants at once. */
export function refetchParticipants(client: ApolloClient, event_token: string): void {
  const include = [
    GetParticipantInfoDocument,
    GetParticipantsPageDocument,
    GetParticipantsRegistrationSummaryDocument,
  ];
  client.refetchQueries({ include }).catch(() => {});
  emitPassingEvent({ event_token, source: 'manual' });
}
