import type { ApolloClient, DocumentNode } from '@apollo/client';
import { getOperationAST } from 'graphql';
import { emitPassingEvent } from '../../../domain/stores/passingEvents';
import {
  GetClassicalRaceProgressDocument,
  GetEventDashboardCompactStateDocument,
  GetEventDashboardDataDocument,
  GetEventDashboardPassingsPageDocument,
  GetParticipantInfoDocument,
  GetParticipantLiveTrackingProgressDocument,
  GetParticipantRaceDetailStateDocument,
  GetParticipantsListDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  GetPassingsByParticipantDocument,
  GetPexlaActionsFeedDocument,
  GetPexlaActionsSummaryDocument,
  GetRaceDashboardDataDocument,
  GetResultsByRacePageDocument,
  GetResultsByRaceV2Document,
  GetResultsPanelStateDocument,
} from '../../generated/graphql';

const PARTICIPANT_LISTS = [
  GetParticipantsListDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
];

const SHOWING_RACE_ACTIONS = [
  ...PARTICIPANT_LISTS,
  GetParticipantInfoDocument,
  GetPassingsByParticipantDocument,
  GetParticipantRaceDetailStateDocument,
  GetParticipantLiveTrackingProgressDocument,
  GetResultsByRaceV2Document,
  GetResultsByRacePageDocument,
  GetResultsPanelStateDocument,
  GetRaceDashboardDataDocument,
  GetClassicalRaceProgressDocument,
  GetEventDashboardDataDocument,
  GetEventDashboardPassingsPageDocument,
  GetEventDashboardCompactStateDocument,
  GetPexlaActionsFeedDocument,
  GetPexlaActionsSummaryDocument,
];

export function refetchAfterImport(client: ApolloClient, event_token: string): void {
  refetch(client, event_token, PARTICIPANT_LISTS);
}

export function refetchAfterRaceAction(client: ApolloClient, event_token: string): void {
  refetch(client, event_token, SHOWING_RACE_ACTIONS);
}

/** By name, since some operations have two documents. What is read outside the cache follows the passing event. */
function refetch(client: ApolloClient, event_token: string, documents: DocumentNode[]): void {
  const names = new Set(documents.map((document) => getOperationAST(document)?.name?.value));
  client
    .refetchQueries({ include: 'active', onQueryUpdated: ({ queryName }) => names.has(queryName) })
    .catch(() => {});
  emitPassingEvent({ source: 'cloud', event_token });
}
