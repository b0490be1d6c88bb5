import Database from 'better-sqlite3';
import type { MessagePort } from 'node:worker_threads';
import { LiveEvent } from './liveEvent';
import type { QueryResult, ChangeNotice, Query, Reply } from './messages';

/** The operator's event and the most recently queried event stay in memory. */
const MAX_EVENTS = 2;

const textOf = (error: unknown): string =>
  error instanceof Error ? (error.stack ?? error.message) : String(error);

/**
 * Answers queries in a worker thread with its own database connection, because ranking a large race would delay new
 * readings.
 */
export function serveReadModels(port: MessagePort, databaseFile: string): void {
  const database = new Database(databaseFile, { readonly: true });
  // A larger cache would not help, because every write by another connection invalidates it.
  database.pragma('cache_size = -2000');
  /** The event queried most recently comes last. */
  const events = new Map<string, LiveEvent>();
  /** The event of the latest query that did not come from a display. */
  let operatorsEvent = '';
  const reply = (message: Reply) => port.postMessage(message);

  function openEvent(eventToken: string, revision: number): LiveEvent {
    const event =
      events.get(eventToken) ??
      new LiveEvent(database, eventToken, revision, {
        tell: (news) => reply({ event_token: eventToken, ...news }),
        fail: (error) => reply({ failure: textOf(error) }),
      });
    events.delete(eventToken);
    events.set(eventToken, event);
    const oldest = [...events.keys()].find((token) => token !== operatorsEvent)!;
    if (events.size > MAX_EVENTS) {
      events.get(oldest)?.close();
      events.delete(oldest);
    }
    return event;
  }

  function answer({ event_token, revision, query, options }: Query): QueryResult {
    if (query !== 'screenView') operatorsEvent = event_token;
    const event = openEvent(event_token, revision);
    const result = event.query(query, options);
    const text = typeof result === 'string' ? result : JSON.stringify(result);
    return { answer: text, revision: event.revision };
  }

  function applyChanges(notice: ChangeNotice): void {
    const { event_token, changes, isWatched } = notice;
    const event = isWatched ? openEvent(event_token, changes.revision) : events.get(event_token);
    event?.addChanges(notice);
  }

  port.on('message', (message: Query | ChangeNotice) => {
    const id = 'query' in message ? message.id : undefined;
    try {
      if ('query' in message) reply({ id: message.id, ...answer(message) });
      else applyChanges(message);
    } catch (error) {
      reply({ id, failure: textOf(error) });
    }
  });
  port.on('close', () => {
    for (const event of events.values()) event.close();
    database.close();
  });
}
