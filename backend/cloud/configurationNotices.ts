import type { Accounts } from '../accounts/accounts';
import type { Publisher } from '../messages/publisher';
import type { CloudClient } from './cloudClient';

const ANNOUNCE = `mutation AnnounceConfiguration($event_token: ID!, $notice: AWSJSON!) {
  announceConfiguration(event_token: $event_token, notice: $notice)
}`;

interface Parts {
  accounts: Accounts;
  cloud: CloudClient;
  publisher: Publisher;
}

/**
 * Notifies the cloud of changed settings, so that its web pages can update. Returns a function that stops the notices.
 */
export function sendConfigurationNotices({ accounts, cloud, publisher }: Parts): () => void {
  const changes = publisher.subscribe('eventConfigurationUpdated', { isScreen: false, disconnect: () => {} });
  void (async () => {
    for await (const { eventConfigurationUpdated: change } of changes) {
      if (change.source !== 'local' || !accounts.ownerToken) continue;
      // A failed notice is not repeated, because the cloud's pages reload everything when the cloud is back.
      cloud
        .request(ANNOUNCE, { event_token: change.event_token, notice: JSON.stringify(change) })
        .catch(() => {});
    }
  })();
  return () => void changes.return?.();
}
