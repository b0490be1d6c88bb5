import { EVENT_STATUS } from '../../renderer/domain/rules/domainConstants';
import { announceEventList } from '../messages/announcements';
import type { Publisher } from '../messages/publisher';
import { addArchivedEvent, unpackEventArchive } from '../storage/eventArchive';
import type { TimingDatabase } from '../storage/timingDatabase';
import type { CloudClient } from './cloudClient';

const NEXT = 'query GetSharedEvent { getSharedEvent { event_token archive } }';
const DROP = 'mutation DropSharedEvent($event_token: ID!) { dropSharedEvent(event_token: $event_token) }';
const PATIENCE_MS = 60_000;

interface Parts {
  cloud: CloudClient;
  database: TimingDatabase;
  publisher: Publisher;
}

/** Stores the events that were shared with the company. The cloud keeps each until it is on the disk here. */
export async function fetchSharedEvents(parts: Parts, company_api_token: string, idToken: string) {
  const { cloud, database } = parts;
  const options = { idToken, patienceMs: PATIENCE_MS };
  for (;;) {
    const shared = await cloud.ask<{ event_token: string; archive: string } | null>(NEXT, {}, options);
    if (!shared) return;
    const { event_token } = shared;
    const archived = await unpackEventArchive(Buffer.from(shared.archive, 'base64'));
    // It waits for a version that can read it.
    if (!archived) return;
    if (!database.openEvent(event_token)) {
      addArchivedEvent(database, archived, { event_token, company_api_token, status: EVENT_STATUS.DRAFT });
      announceEventList(parts, 'insert');
    }
    await database.flushed();
    await cloud.ask(DROP, { event_token }, options);
  }
}
