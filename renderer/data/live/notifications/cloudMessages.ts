/*
 * Decides what each message of the cloud changes. On the desktop, passings, race actions and
 * configurations are sent to the local backend as mutations; in the web build, they update the
 * stores or refresh queries directly. Reports go back through the receiver's callbacks, and
 * finished publications show a toast unless they were automatic. Errors of mutations reach the
 * caller, whereas an unreadable import response or a failed status query is handled here.
 */
import type { ApolloClient } from '@apollo/client';
import type { Passing, PublicationRuntime } from '../../../domain/generated/records';
import type { PublicationKind } from '../../../domain/contracts/publicLists';
import { NOTIFICATION } from '../../../domain/rules/domainConstants';
import { getPassingsStore } from '../../../domain/stores/passingsStore';
import { showPublicationSuccessToast } from '../../../ui/toasts/publicationToast';
import {
  AddPassingExtDocument,
  AddPexlaActionExtDocument,
  ApplyEventConfigurationUpdateDocument,
  GetAutoPublicationStatusDocument,
} from '../../generated/graphql';
import { isDesktopApp } from '../../runMode';
import { actionToForward, passingToForward } from './forwardRecords';
import type { CloudMessage } from './notificationSocket';
import { parseParticipantImportResult, type ParticipantImportSummary } from './participantImportResult';
import { followConfigurationChange, refetchAfterImport, refetchAfterRaceAction } from './staleQueries';

export interface MessageReceiver {
  client: ApolloClient;
  event_token: string;
  /**
   * Called in the web build only, for new passings and for status updates that name no passing.
   */
  onPassing(passing: Passing): void;
  onAgeGroupsApplied(report: CloudMessage): void;
  onParticipantsImported(summary: ParticipantImportSummary): void;
}

/**
 * The keys are `unknown` because the code comes unchecked from the message. A code that is not
 * listed gives `undefined` and is ignored.
 */
const publicationNotificationCodes = new Map<unknown, { domain: PublicationKind; text: string }>([
  [
    NOTIFICATION.PUBLISH_ATHLETES_FINISHED,
    { domain: 'participants', text: 'notification.participantsPublished' },
  ],
  [NOTIFICATION.PUBLISH_RESULTS_FINISHED, { domain: 'results', text: 'notification.resultsPublished' }],
  [NOTIFICATION.PUBLISH_PROGRESS_FINISHED, { domain: 'progress', text: 'notification.progressPublished' }],
]);

const RECENT_PUBLICATION_MS = 120_000;

/** On the desktop, the local backend owns the event's data, so changes are forwarded to it. */
export async function handleCloudMessage(message: CloudMessage, receiver: MessageReceiver): Promise<void> {
  // Adds the open event's token to messages that carry none. A token in the message wins, because
  // it is spread last.
  const ofEvent = { event_token: receiver.event_token, ...message };
  switch (message.notification) {
    case 'event_configuration_updated':
      // Passes the original message. With the token filled in, a configuration that names no event
      // would pass the check for the open event.
      return applyConfigurationChange(message, receiver);
    case NOTIFICATION.NEW_CLOUD_PASSING_PROCESSED:
      return isDesktopApp ? forwardPassing(ofEvent, receiver) : showPassing(ofEvent, receiver);
    case NOTIFICATION.NEW_CLOUD_RACE_ACTION_PROCESSED:
      return applyRaceAction(ofEvent, receiver);
    case NOTIFICATION.APPLY_AGE_GROUPS_FINISHED:
      return receiver.onAgeGroupsApplied(message);
    case NOTIFICATION.NEW_PARTICIPANTS_FROM_LIST_FINISHED:
      return handleImportSummary(message.import_summary, receiver);
    default:
      // Also receives unknown notifications, which end there without effect.
      return notifyPublication(message.notification, receiver);
  }
}

async function applyConfigurationChange(message: CloudMessage, { client, event_token }: MessageReceiver) {
  // The token may arrive as a number, hence the conversion. A missing one becomes the text
  // "undefined" and does not match.
  if (String(message.event_token) !== event_token) return;
  if (!isDesktopApp) return followConfigurationChange(client, event_token, message);
  const variables = { update: JSON.stringify(message) };
  await client.mutate({
    mutation: ApplyEventConfigurationUpdateDocument,
    variables,
    fetchPolicy: 'no-cache',
  });
}

async function forwardPassing(message: CloudMessage, { client }: MessageReceiver) {
  // Status updates are not forwarded, even if they are complete. Incomplete passings give null as
  // well and are dropped.
  const passing = message.is_status_update === true ? null : passingToForward(message);
  if (!passing) return;
  await client.mutate({ mutation: AddPassingExtDocument, variables: { passing }, fetchPolicy: 'no-cache' });
}

function showPassing(message: CloudMessage, { event_token, onPassing }: MessageReceiver): void {
  const passing = message as Passing & { passing_status?: string | null };
  // A status update without a passing token cannot be matched to a stored passing, so it is
  // treated like a new one.
  if (message.is_status_update !== true || !passing.passing_token) return onPassing(passing);
  // `status` takes precedence. If it is missing and `passing_status` is `EOTR`, then `EOTR` is
  // written to both fields below, so that readers of either agree.
  const status = passing.status ?? passing.passing_status;
  if (!status) return;
  // Goes straight to the store and not through the batch queue, so it changes a passing that is
  // already stored and emits no passing event from here.
  getPassingsStore(event_token).updatePassings([passing.passing_token], (stored) => ({
    ...stored,
    status,
    passing_status: status,
  }));
}

async function applyRaceAction(message: CloudMessage, { client, event_token }: MessageReceiver) {
  // In the web build, or if the message is incomplete, there is nothing to forward and only the
  // queries are refreshed.
  const action = isDesktopApp ? actionToForward(message) : null;
  try {
    if (action) {
      await client.mutate({
        mutation: AddPexlaActionExtDocument,
        variables: { action },
        fetchPolicy: 'no-cache',
      });
    }
  } finally {
    // Runs even if the mutation fails, and the error still reaches the caller afterwards.
    refetchAfterRaceAction(client, event_token);
  }
}

function handleImportSummary(
  response: unknown,
  { client, event_token, onParticipantsImported }: MessageReceiver,
) {
  try {
    const result = parseParticipantImportResult(response);
    // A response that was merely accepted has no summary yet, so the screens are not told.
    if (result.status === 'completed') onParticipantsImported(result.summary);
  } catch {
    // Continues, because a failed import may still have stored some participants.
  }
  if (!isDesktopApp) refetchAfterImport(client, event_token);
}

async function notifyPublication(notification: unknown, { client, event_token }: MessageReceiver) {
  const publication = publicationNotificationCodes.get(notification);
  if (!publication) return;
  // The web build does not ask, and a failed query counts as no answer. Both lead to the toast, so
  // in doubt the operator is notified.
  const status = isDesktopApp
    ? await client
        .query({
          query: GetAutoPublicationStatusDocument,
          variables: { event_token },
          fetchPolicy: 'no-cache',
        })
        .catch(() => null)
    : null;
  const runtime = status?.data?.getAutoPublicationStatus?.[publication.domain];
  if (!runtime || !wasAutomatic(runtime)) showPublicationSuccessToast(publication.text);
}

function wasAutomatic(runtime: PublicationRuntime): boolean {
  // An automatic publication that is still running counts at once, whatever the last result was.
  if (runtime.current_publish_source === 'AUTO') return true;
  // Without a completion time the age is `NaN`, and the comparison below is then false. With one,
  // 90 seconds give 90,000 ms, which is within the limit, and 150,000 ms is not.
  const age = Date.now() - new Date(runtime.last_publish_completed_at ?? NaN).getTime();
  const { last_publish_source, last_publish_result } = runtime;
  return last_publish_source === 'AUTO' && last_publish_result === 'SUCCESS' && age <= RECENT_PUBLICATION_MS;
}
