import type { ApolloClient } from '@apollo/client';
import { showSuccessToast } from '../../ui/toasts/toasts';
import { UpdatePublicationDocument } from '../generated/graphql';
import { succeeds } from '../mutationResults';

/** Gives the backend time to process the change first. */
const PUBLICATION_REFRESH_DELAY_MS = 2000;

/** Updates the public copy of an event, even if the calling screen has closed. */
export function refreshPublicationSoon(client: ApolloClient, event_token: string): void {
  showSuccessToast('Refreshing event publication...');
  setTimeout(() => void refreshPublication(client, event_token), PUBLICATION_REFRESH_DELAY_MS);
}

async function refreshPublication(client: ApolloClient, event_token: string): Promise<void> {
  const request = client.mutate({ mutation: UpdatePublicationDocument, variables: { event_token } });
  if (await succeeds(request, 'updatePublication')) showSuccessToast('Event publication updated');
}
