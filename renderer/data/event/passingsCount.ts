import type { ApolloClient } from '@apollo/client';
import { useQuery } from '@apollo/client/react';
import { useTranslation } from 'react-i18next';
import { showErrorToast } from '../../ui/toasts/toasts';
import { GetPassingsCountDocument, type GetPassingsCountQueryVariables } from '../generated/graphql';

/** Returns undefined after an error, which the operator has already been shown. */
export async function countPassings(client: ApolloClient, variables: GetPassingsCountQueryVariables) {
  try {
    const query = { query: GetPassingsCountDocument, variables, fetchPolicy: 'no-cache' as const };
    return (await client.query(query)).data?.getPassingsCount;
  } catch (error) {
    showErrorToast(error);
    return undefined;
  }
}

/** The last sentence of a confirmation dialog. Pass null while the dialog is closed. */
export function useDeletedPassingsText(deleted: GetPassingsCountQueryVariables | null): string {
  return usePassingsText('Passings to be deleted: {{count}}', deleted);
}

/** The last sentence of a confirmation dialog: how many passings will lose their participant. */
export function useOrphanedPassingsText(event_token: string, deletedParticipants: readonly string[]): string {
  return usePassingsText(
    'Passings that lose their participant: {{count}}',
    deletedParticipants.length > 0 ? { event_token, participant_tokens: [...deletedParticipants] } : null,
  );
}

function usePassingsText(text: string, subject: GetPassingsCountQueryVariables | null): string {
  const { t } = useTranslation();
  const { data } = useQuery(GetPassingsCountDocument, {
    variables: subject ?? { event_token: '' },
    skip: subject === null,
    fetchPolicy: 'no-cache',
  });
  const count = subject && data?.getPassingsCount.passings;
  return count == null ? '' : ` ${t(text, { count })}`;
}
