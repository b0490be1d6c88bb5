import type { ApolloClient } from '@apollo/client';
import {
  GetParticipantInfoDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
} from '../data/generated/graphql';
import { emitPassingEvent } from '../domain/stores/passingEvents';

/** Refetches participants and results after a change that affects many participants. */
export function refetchParticipants(client: ApolloClient, event_token: string): void {
  const include = [
    GetParticipantInfoDocument,
    GetParticipantsPageDocument,
    GetParticipantsRegistrationSummaryDocument,
  ];
  client.refetchQueries({ include }).catch(() => {});
  emitPassingEvent({ event_token, source: 'manual' });
}
