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

/** A participant in a paged list. */
export type ParticipantRow = NonNullable<
  NonNullable<NonNullable<NonNullable<GetParticipantsPageQuery['getParticipantsPage']>['items']>[number]>
>;

/**
 * Returns options for a mutation, so that it resolves only after these queries have been refetched. Apollo's
 * `awaitRefetchQueries` is not used, because a failed refetch would make a completed change look refused. The operator
 * would then repeat the change.
 */
export const refetchAfterwards = (refetchQueries: DocumentNode[]) => ({
  refetchQueries,
  onQueryUpdated: (query: ObservableQuery<unknown>) =>
    query
      .refetch()
      .retain()
      .catch(() => undefined),
});

/** Refetches everything that an action on participants can change. */
export const PARTICIPANT_ACTION_REFETCH_QUERIES = refetchAfterwards([
  GetChipBibReferencesByBibDocument,
  GetParticipantInfoDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  GetPassingsByParticipantDocument,
]);

/** Refetches the lists after participants were deleted. */
export const REFETCH_PARTICIPANT_LISTS = refetchAfterwards([
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
]);

/** Reads the current participant from the backend, because another station may have changed the participant. */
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

/** Error messages, by error code. */
export const PARTICIPANT_SAVE_ERRORS: Readonly<Record<string, string | undefined>> = {
  DuplicateChip: 'The selected chip code is already in use',
  DuplicateBib: 'The selected bib number is already in use',
  ExistingCheckeredReviewRequired:
    'Review the race checkered flag before changing the initial reading. No changes were saved. If that reading is missing, choose "Add passing" and enter the start time.',
};

/** Shows the reason why a participant was not saved. Accepts an error or the result of the mutation. */
export function showParticipantSaveError(refusal: unknown): void {
  showErrorToast(PARTICIPANT_SAVE_ERRORS[errorMessage(refusal)] ?? refusal);
}

/** Returns the participant's bib, or their name if they have no bib. */
export function participantMenuLabel(participant: Participant & { full_name?: string | null }): string {
  if (participant.bib) return `#${participant.bib}`;
  const name = [participant.name, participant.lastname].filter(Boolean).join(' ');
  return participant.full_name || name || String(participant.participant_token ?? '');
}
