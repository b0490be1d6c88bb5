import type { ApolloClient, DocumentNode, ObservableQuery } from '@apollo/client';
import {
  GetChipBibReferencesByBibDocument,
  GetParticipantInfoDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  GetPassingsByParticipantDocument,
  type GetParticipantsPageQuery,
} from '../data/generated/graphql';
import { errorMessage } from '../domain/formats/errorMessage';
import type { Participant } from '../domain/generated/records';
import { showErrorToast } from '../ui/toasts/toasts';

/** A participant as the lists of the page hold it. */
export type ParticipantRow = NonNullable<
  NonNullable<NonNullable<NonNullable<GetParticipantsPageQuery['getParticipantsPage']>['items']>[number]>
>;

/**
 * A mutation that answers once these queries are fetched again. With Apollo's `awaitRefetchQueries` a failed fetch would
 * make a change that was done look refused, and the operator would do it twice.
 */
export const refetchAfterwards = (refetchQueries: DocumentNode[]) => ({
  refetchQueries,
  onQueryUpdated: (query: ObservableQuery<unknown>) =>
    query
      .refetch()
      .retain()
      .catch(() => undefined),
});

/** Fetches again what an action on participants changes. */
export const REFETCH_PARTICIPANTS = refetchAfterwards([
  GetChipBibReferencesByBibDocument,
  GetParticipantInfoDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  GetPassingsByParticipantDocument,
]);

/** Fetches again what shows participants that were deleted. */
export const REFETCH_PARTICIPANT_LISTS = refetchAfterwards([
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
]);

/** The participant as it is now: another station may have changed what is on screen. */
export async function readParticipant(
  client: ApolloClient,
  event_token: string,
  participant_token: string,
): Promise<Participant | null> {
  const { data } = await client.query({
    query: GetParticipantInfoDocument,
    variables: { event_token, participant_token },
    fetchPolicy: 'network-only',
  });
  return data?.getParticipantInfo ?? null;
}

/** The texts of the error codes of saving a participant. */
export const PARTICIPANT_SAVE_ERRORS: Readonly<Record<string, string | undefined>> = {
  DuplicateChip: 'The selected chip code is already in use',
  DuplicateBib: 'The selected bib number is already in use',
  ExistingCheckeredReviewRequired:
    'Review the race checkered flag before changing the initial reading. No changes were saved. If that reading is missing, choose "Add passing" and give it the time of the start.',
};

/** Tells why a participant was not saved; takes the error, or the answer that refused it. */
export function showSaveRefusal(refusal: unknown): void {
  showErrorToast(PARTICIPANT_SAVE_ERRORS[errorMessage(refusal)] ?? refusal);
}

/** How menus name a participant. */
export function participantLabel(participant: Participant & { full_name?: string | null }): string {
  if (participant.bib) return `#${participant.bib}`;
  const name = [participant.name, participant.lastname].filter(Boolean).join(' ');
  return participant.full_name || name || String(participant.participant_token ?? '');
}
