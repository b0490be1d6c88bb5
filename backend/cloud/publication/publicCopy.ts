import type { PublicEvent, PublicListKind } from '../../../renderer/domain/contracts/publicLists';
import type { EventStore } from '../../storage/eventStore';
import type { CloudClient } from '../cloudClient';

const STORE_EVENT = `mutation StorePublicEvent($event_token: ID!, $event: PublicEventInput!) {
  storePublicEvent(event_token: $event_token, event: $event)
}`;

const STORE_LISTS = `mutation StorePublicLists($event_token: ID!, $kind: PublicListKind!, $lists: AWSJSON!) {
  storePublicLists(event_token: $event_token, kind: $kind, lists: $lists)
}`;

/** The results of a large race are several megabytes, and the connection at a finish is often slow. */
const LISTS_TIMEOUT_MS = 60_000;

/** Makes the event public or updates its public copy. Returns its slug. */
export function sendPublicEvent(cloud: CloudClient, store: EventStore): Promise<string> {
  const { name, edition, location, start_date } = store.event;
  const event: PublicEvent = {
    name: name ?? '',
    edition: edition ?? null,
    location: location ?? null,
    start_date: start_date ?? null,
    subjects: [...store.races, ...store.teamCups].map(([token, { name }]) => ({ token, name: name ?? '' })),
  };
  return cloud.request<string>(STORE_EVENT, { event_token: store.token, event });
}

/**
 * `lists` is a JSON array of `PublicList` records. Call `sendPublicEvent` first, because the cloud rejects lists of
 * unknown races and team cups.
 */
export async function sendPublicLists(
  cloud: CloudClient,
  store: EventStore,
  kind: PublicListKind,
  lists: string,
): Promise<void> {
  await cloud.request(
    STORE_LISTS,
    { event_token: store.token, kind, lists },
    { timeoutMs: LISTS_TIMEOUT_MS },
  );
}
