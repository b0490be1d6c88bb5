import type Database from 'better-sqlite3';
import type { EventChanges, EventLists } from './eventStore';
import { keyOf, RECORD_KEYS, type EventRecords, type RecordKind, type StoredEvent } from './records';

/** The name under which the small values of an event stand among its records. */
const VALUES = 'values';

/** The next token, one counter for all events of the database. */
export interface PassingTokens {
  next(): string;
}

/** Reads and writes the records of one event; the SQL behind an `EventStore`. */
export class EventStatements {
  readonly #database: Database.Database;
  readonly #eventToken: string;
  readonly #passingTokens: PassingTokens;
  readonly #putRecord: Database.Statement;
  readonly #removeRecord: Database.Statement;
  readonly #addPassing: Database.Statement;
  readonly #removePassing: Database.Statement;
  readonly #setRevision: Database.Statement;
  readonly #setEvent: Database.Statement;
  readonly #writeAll: (changes: EventChanges, event: StoredEvent | null, revision: number) => void;

  constructor(database: Database.Database, eventToken: string, passingTokens: PassingTokens) {
    this.#database = database;
    this.#eventToken = eventToken;
    this.#passingTokens = passingTokens;
    this.#putRecord = database.prepare(
      `INSERT INTO records (event_token, kind, key, record) VALUES (?, ?, ?, ?)
       ON CONFLICT (event_token, kind, key) DO UPDATE SET record = excluded.record`,
    );
    this.#removeRecord = database.prepare(
      'DELETE FROM records WHERE event_token = ? AND kind = ? AND key = ?',
    );
    this.#addPassing = database.prepare(
      `INSERT INTO passings (passing_token, event_token, record) VALUES (?, ?, ?)
       ON CONFLICT (passing_token) DO UPDATE SET record = excluded.record`,
    );
    this.#removePassing = database.prepare(
      'DELETE FROM passings WHERE passing_token = ? AND event_token = ?',
    );
    this.#setRevision = database.prepare('UPDATE events SET revision = ? WHERE event_token = ?');
    this.#setEvent = database.prepare('UPDATE events SET record = ? WHERE event_token = ?');
    this.#writeAll = database.transaction(this.#writeChanges.bind(this));
  }

  nextPassingToken(): string {
    return this.#passingTokens.next();
  }

  load(): { event: StoredEvent; revision: number; lists: EventLists; values: Map<string, unknown> } {
    const row = this.#database
      .prepare('SELECT revision, record FROM events WHERE event_token = ?')
      .get(this.#eventToken) as { revision: number; record: string } | undefined;
    if (!row) throw new Error('EventNotFound');

    const lists = Object.fromEntries(
      Object.keys(RECORD_KEYS).map((kind) => [kind, new Map()]),
    ) as unknown as EventLists;
    const values = new Map<string, unknown>();
    const records = this.#database
      .prepare('SELECT kind, key, record FROM records WHERE event_token = ? ORDER BY id')
      .iterate(this.#eventToken) as IterableIterator<{ kind: string; key: string; record: string }>;
    for (const { kind, key, record } of records) {
      const list: Map<string, unknown> = kind === VALUES ? values : lists[kind as RecordKind];
      list.set(key, JSON.parse(record));
    }
    const passings = this.#database
      .prepare('SELECT record FROM passings WHERE event_token = ? ORDER BY passing_token')
      .pluck()
      .iterate(this.#eventToken) as IterableIterator<string>;
    for (const record of passings) {
      const passing = JSON.parse(record) as EventRecords['passings'];
      lists.passings.set(passing.passing_token, passing);
    }
    return { event: JSON.parse(row.record) as StoredEvent, revision: row.revision, lists, values };
  }

  /** Everything in one transaction, which is on the disk when this returns. */
  write(changes: EventChanges, event: StoredEvent | null, revision: number): void {
    this.#writeAll(changes, event, revision);
  }

  #writeChanges(changes: EventChanges, event: StoredEvent | null, revision: number) {
    this.#setRevision.run(revision, this.#eventToken);
    if (event) this.#setEvent.run(JSON.stringify(event), this.#eventToken);
    for (const [name, value] of Object.entries(changes.values ?? {})) {
      this.#putRecord.run(this.#eventToken, VALUES, name, JSON.stringify(value));
    }
    for (const kind of Object.keys(changes.remove ?? {}) as RecordKind[]) {
      for (const key of changes.remove?.[kind] ?? []) {
        if (kind === 'passings') this.#removePassing.run(Number(key), this.#eventToken);
        else this.#removeRecord.run(this.#eventToken, kind, key);
      }
    }
    for (const kind of Object.keys(changes.put ?? {}) as RecordKind[])
      this.#putAll(kind, changes.put?.[kind]);
  }

  #putAll<Kind extends RecordKind>(kind: Kind, records: readonly EventRecords[Kind][] = []) {
    for (const record of records) {
      const key = keyOf(kind, record);
      if (kind === 'passings') this.#addPassing.run(Number(key), this.#eventToken, JSON.stringify(record));
      else this.#putRecord.run(this.#eventToken, kind, key, JSON.stringify(record));
    }
  }
}
