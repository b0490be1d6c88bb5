import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import type { Archives } from '../archives/archives';
import { announceEventList } from '../messages/announcements';
import type { Publisher } from '../messages/publisher';
import type { TimingDatabase } from '../storage/timingDatabase';
import type { CloudClient } from './cloudClient';

const NEXT = 'query GetSharedEvent { getSharedEvent { event_token archive } }';
const DROP = 'mutation DropSharedEvent($event_token: ID!) { dropSharedEvent(event_token: $event_token) }';
const TIMEOUT_MS = 60_000;

interface Parts {
  archives: Archives;
  cloud: CloudClient;
  database: TimingDatabase;
  publisher: Publisher;
}

/** Two simultaneous runs would store the same event twice. */
const running = new WeakMap<Parts, Promise<void>>();

/** The cloud keeps each shared event until it is stored on this computer. */
export function fetchSharedEvents(parts: Parts, company_api_token: string, idToken: string): Promise<void> {
  const fetchNext = () => fetchAll(parts, company_api_token, idToken);
  const done = (running.get(parts) ?? Promise.resolve()).then(fetchNext, fetchNext);
  running.set(parts, done);
  return done;
}

async function fetchAll(parts: Parts, company_api_token: string, idToken: string): Promise<void> {
  const { archives, cloud, database } = parts;
  const options = { idToken, timeoutMs: TIMEOUT_MS };
  for (;;) {
    const shared = await cloud.request<{ event_token: string; archive: string } | null>(NEXT, {}, options);
    if (!shared) return;
    const { event_token } = shared;
    if (!database.hasEvent(event_token)) {
      const own = { event_token, company_api_token, status: EVENT_STATUS.DRAFT };
      const added = await archives.add('readShared', { archive: shared.archive }, own);
      // This version of TVK cannot read the event. It stays in the cloud until TVK is updated.
      if (!added) return;
      announceEventList(parts, 'insert');
    }
    await database.flushed();
    await cloud.request(DROP, { event_token }, options);
  }
}
