import type { ApolloClient } from '@apollo/client';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { UpdatePublicationDocument } from '../generated/graphql';
import { succeeds } from '../mutationAnswers';

/** The backend first settles what was changed. */
const PUBLICATION_REFRESH_DELAY_MS = 2000;

/** Brings the public copy of a published event up to date, also when the screen that asked has closed. */
export function refreshPublicationSoon(client: ApolloClient, event_token: string): void {
  showSuccessToast('Refreshing event publication...');
  setTimeout(() => void refreshPublication(client, event_token), PUBLICATION_REFRESH_DELAY_MS);
}

async function refreshPublication(client: ApolloClient, event_token: string): Promise<void> {
  const request = client.mutate({ mutation: UpdatePublicationDocument, variables: { event_token } });
  if (await succeeds(request, 'updatePublication')) showSuccessToast('Event publication updated');
}
