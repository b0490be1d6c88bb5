/*
 * Brings the displayed data up to date after a participant import, a race action or a
 * configuration change. Each case selects a list of documents, and the shared refetch function
 * reloads those of them that are active on the screen. Configuration changes that concern race
 * actions take the same path as race actions, and the others are fanned out. After starting the
 * reload, refetch also emits a passing event, for listeners that do not depend on Apollo queries.
 */
import type { ApolloClient, DocumentNode } from '@apollo/client';
import { getOperationAST } from 'graphql';
import { RACE_ACTIONS_FIELD } from '../../../domain/rules/domainConstants';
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
import { fanOutEventConfigurationChange } from '../eventConfigurationChanges';

const PARTICIPANT_LISTS = [
  GetParticipantsListDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
];

/**
 * A screen that shows race actions through a query missing from this list keeps its old data until
 * something else reloads it. The participant lists are included, so a race action reloads
 * everything that an import does.
 */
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

/** The backend also reports judges' actions from the cloud as configuration changes. */
export function followConfigurationChange(client: ApolloClient, event_token: string, change: object): void {
  // The type of the change is not checked before this point, so changed_fields may be absent or
  // something other than an array. Both cases lead to the fan-out.
  const { changed_fields } = change as { changed_fields?: unknown };
  if (Array.isArray(changed_fields) && changed_fields.includes(RACE_ACTIONS_FIELD))
    refetchAfterRaceAction(client, event_token);
  else fanOutEventConfigurationChange(client, change);
}

/** Refetches queries by name, because some operations have two documents. */
function refetch(client: ApolloClient, event_token: string, documents: DocumentNode[]): void {
  const names = new Set(documents.map((document) => getOperationAST(document)?.name?.value));
  // Apollo asks onQueryUpdated about each active query, and returning false leaves that query
  // alone. Errors are dropped here, so a failed reload does not become an unhandled rejection.
  client
    .refetchQueries({ include: 'active', onQueryUpdated: ({ queryName }) => names.has(queryName) })
    .catch(() => {});
  // Does not wait for the queries, so listeners may run before the new results arrive.
  emitPassingEvent({ source: 'cloud', event_token });
}
