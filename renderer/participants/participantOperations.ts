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

export type ParticipantRow = NonNullable<
  NonNullable<NonNullable<NonNullable<GetParticipantsPageQuery['getParticipantsPage']>['items']>[number]>
>;

/**
 * The mutation resolves after these queries have been refetched. With Apollo's `awaitRefetchQueries`, a failed refetch
 * would make a completed change look refused, and the operator would repeat the change.
 */
export const refetchAfterwards = (refetchQueries: DocumentNode[]) => ({
  refetchQueries,
  onQueryUpdated: (query: ObservableQuery<unknown>) =>
    query
      .refetch()
      .retain()
      .catch(() => undefined),
});

export const PARTICIPANT_ACTION_REFETCH_QUERIES = refetchAfterwards([
  GetChipBibReferencesByBibDocument,
  GetParticipantInfoDocument,
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
  GetPassingsByParticipantDocument,
]);

export const REFETCH_PARTICIPANT_LISTS = refetchAfterwards([
  GetParticipantsPageDocument,
  GetParticipantsRegistrationSummaryDocument,
]);

/** Always asks the backend, because another station may have changed the participant. */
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

export const PARTICIPANT_SAVE_ERRORS: Readonly<Record<string, string | undefined>> = {
  DuplicateChip: 'The selected chip code is already in use',
  DuplicateBib: 'The selected bib number is already in use',
  ExistingCheckeredReviewRequired:
    'Review the race checkered flag before changing the initial reading. No changes were saved. If that reading is missing, choose "Add passing" and enter the start time.',
};

export function showParticipantSaveError(refusal: unknown): void {
  showErrorToast(PARTICIPANT_SAVE_ERRORS[errorMessage(refusal)] ?? refusal);
}

/** Returns the bib, or the name if there is no bib. */
export function participantMenuLabel(participant: Participant & { full_name?: string | null }): string {
  if (participant.bib) return `#${participant.bib}`;
  const name = [participant.name, participant.lastname].filter(Boolean).join(' ');
  return participant.full_name || name || String(participant.participant_token ?? '');
}
