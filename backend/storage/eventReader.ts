import type Database from 'better-sqlite3';
import type { StoredEvent } from './records';

interface RecordRow {
  /** A `RecordKind`, or `VALUES`. */
  kind: string;
  key: string;
  /** JSON text. */
  record: string;
}

/** The name under which the small values of an event stand among its records. */
export const VALUES = 'values';

/** Reads the records of one event from the disk. */
export class EventReader {
  readonly #database: Database.Database;
  readonly #eventToken: string;
  readonly #eventId: number;
  readonly #record: Database.Statement;
  readonly #passing: Database.Statement;

  constructor(database: Database.Database, eventToken: string) {
    const id = database.prepare('SELECT id FROM events WHERE event_token = ?').pluck().get(eventToken);
    if (id === undefined) throw new Error('EventNotFound');
    this.#database = database;
    this.#eventToken = eventToken;
    this.#eventId = id as number;
    this.#record = database
      .prepare('SELECT record FROM records WHERE event_token = ? AND kind = ? AND key = ?')
      .pluck();
    this.#passing = database
      .prepare('SELECT record FROM passings WHERE event_id = ? AND passing_token = ?')
      .pluck();
  }

  event(): StoredEvent {
    const record = this.#database
      .prepare('SELECT record FROM events WHERE id = ?')
      .pluck()
      .get(this.#eventId);
    return JSON.parse(record as string) as StoredEvent;
  }

  /** All but the passings, in the order in which they were first stored. */
  records(): IterableIterator<RecordRow> {
    return this.#database
      .prepare('SELECT kind, key, record FROM records WHERE event_token = ? ORDER BY id')
      .iterate(this.#eventToken) as IterableIterator<RecordRow>;
  }

  /** As JSON text, oldest first. */
  passings(): IterableIterator<string> {
    return this.#database
      .prepare('SELECT record FROM passings WHERE event_id = ? ORDER BY passing_token')
      .pluck()
      .iterate(this.#eventId) as IterableIterator<string>;
  }

  /** One record of any list as JSON text; undefined when it was deleted. */
  record(kind: string, key: string): string | undefined {
    if (kind === 'passings') return this.#passing.get(this.#eventId, Number(key)) as string | undefined;
    return this.#record.get(this.#eventToken, kind, key) as string | undefined;
  }
}
