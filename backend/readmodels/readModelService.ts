import Database from 'better-sqlite3';
import type { MessagePort } from 'node:worker_threads';
import { FollowedEvent } from './followedEvent';
import type { Answer, ChangeNotice, Question, Reply } from './messages';

/** Events asked about last stay in memory, and always the operator's. */
const EVENTS_KEPT = 2;

const textOf = (error: unknown): string =>
  error instanceof Error ? (error.stack ?? error.message) : String(error);

/**
 * Answers from the results of the events in a database. It reads for itself what others store there, so it can run
 * in a thread of its own: ranking a large race takes longer than a reading may wait.
 */
export function serveReadModels(port: MessagePort, databaseFile: string): void {
  const database = new Database(databaseFile, { readonly: true });
  // Whatever others store makes all its pages out of date.
  database.pragma('cache_size = -2000');
  /** The one asked about last stands at the end. */
  const events = new Map<string, FollowedEvent>();
  /** The event that anybody but a display has asked about last. */
  let operatorsEvent = '';
  const reply = (message: Reply) => port.postMessage(message);

  function follow(eventToken: string, revision: number): FollowedEvent {
    const event =
      events.get(eventToken) ??
      new FollowedEvent(database, eventToken, revision, {
        tell: (news) => reply({ event_token: eventToken, ...news }),
        fail: (error) => reply({ failure: textOf(error) }),
      });
    events.delete(eventToken);
    events.set(eventToken, event);
    const oldest = [...events.keys()].find((token) => token !== operatorsEvent)!;
    if (events.size > EVENTS_KEPT) {
      events.get(oldest)?.close();
      events.delete(oldest);
    }
    return event;
  }

  function answer({ event_token, revision, question, options }: Question): Answer {
    if (question !== 'screenView') operatorsEvent = event_token;
    const event = follow(event_token, revision);
    const answered = event.answer(question, options);
    const text = typeof answered === 'string' ? answered : JSON.stringify(answered);
    return { answer: text, revision: event.revision };
  }

  function note(notice: ChangeNotice): void {
    const { event_token, changes, isWatched } = notice;
    const event = isWatched ? follow(event_token, changes.revision) : events.get(event_token);
    event?.note(notice);
  }

  port.on('message', (message: Question | ChangeNotice) => {
    const id = 'question' in message ? message.id : undefined;
    try {
      if ('question' in message) reply({ id: message.id, ...answer(message) });
      else note(message);
    } catch (error) {
      reply({ id, failure: textOf(error) });
    }
  });
  port.on('close', () => {
    for (const event of events.values()) event.close();
    database.close();
  });
}
