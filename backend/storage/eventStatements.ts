import type Database from 'better-sqlite3';
import { placeOnDisk, VALUES } from './eventReader';
import { GrowingNumber } from './growingNumber';
import type { EventChanges } from './records';
import { keyOf, type EventRecords, type RecordKind, type StoredEvent } from './records';

/** The marks to write to disk for each `GrowingNumber`. Null if the mark on disk is still far enough ahead. */
interface Marks {
  revision: number | null;
  passingTokens: number | null;
}

export class EventStatements {
  readonly #database: Database.Database;
  readonly #eventToken: string;
  readonly #eventId: number;
  readonly #revision: GrowingNumber;
  readonly #passingTokens: GrowingNumber;
  readonly #putRecord: Database.Statement;
  readonly #removeRecord: Database.Statement;
  readonly #addPassing: Database.Statement;
  readonly #removePassing: Database.Statement;
  readonly #markRevision: Database.Statement;
  readonly #markPassingTokens: Database.Statement;
  readonly #setEvent: Database.Statement;
  readonly #writeAll: (changes: EventChanges, event: StoredEvent | null, marks: Marks) => void;

  constructor(
    database: Database.Database,
    eventToken: string,
    passingTokens: GrowingNumber,
    /** If a damaged page stops the step, repairs the file and runs the step again. */
    private readonly withRepair: (step: () => void) => void,
  ) {
    const row = database.prepare('SELECT id, revision FROM events WHERE event_token = ?').get(eventToken) as
      { id: number; revision: number } | undefined;
    if (!row) throw new Error('EventNotFound');
    this.#database = database;
    this.#eventToken = eventToken;
    this.#eventId = row.id;
    this.#revision = new GrowingNumber(row.revision);
    this.#passingTokens = passingTokens;
    this.#putRecord = database.prepare(
      `INSERT INTO records (event_token, kind, key, record) VALUES (?, ?, ?, ?)
       ON CONFLICT (event_token, kind, key) DO UPDATE SET record = excluded.record`,
    );
    this.#removeRecord = database.prepare(
      'DELETE FROM records WHERE event_token = ? AND kind = ? AND key = ?',
    );
    this.#addPassing = database.prepare(
      `INSERT INTO passings (event_id, passing_token, record) VALUES (?, ?, ?)
       ON CONFLICT (event_id, passing_token) DO UPDATE SET record = excluded.record`,
    );
    this.#removePassing = database.prepare('DELETE FROM passings WHERE event_id = ? AND passing_token = ?');
    this.#markRevision = database.prepare('UPDATE events SET revision = ? WHERE event_token = ?');
    this.#markPassingTokens = database.prepare('UPDATE passing_tokens SET newest = ?');
    this.#setEvent = database.prepare('UPDATE events SET record = ? WHERE event_token = ?');
    this.#writeAll = database.transaction(this.#writeChanges.bind(this));
  }

  nextPassingToken(): string {
    return String(this.#passingTokens.next());
  }

  /** Increases with every write and never decreases. */
  get revision(): number {
    return this.#revision.value;
  }

  write(changes: EventChanges, event: StoredEvent | null): void {
    const marks = { revision: this.#revision.missingMark, passingTokens: this.#passingTokens.missingMark };
    this.withRepair(() => this.#writeAll(changes, event, marks));
    this.#revision.next();
    // A larger transaction may still be rolled back, and the marks with it.
    if (this.#database.inTransaction) return;
    if (marks.revision !== null) this.#revision.wasMarked(marks.revision);
    if (marks.passingTokens !== null) this.#passingTokens.wasMarked(marks.passingTokens);
  }

  #writeChanges(changes: EventChanges, event: StoredEvent | null, marks: Marks) {
    if (marks.revision !== null) this.#markRevision.run(marks.revision, this.#eventToken);
    if (marks.passingTokens !== null) this.#markPassingTokens.run(marks.passingTokens);
    if (event) this.#setEvent.run(JSON.stringify(event), this.#eventToken);
    for (const [name, value] of Object.entries(changes.values ?? {})) {
      this.#putRecord.run(this.#eventToken, VALUES, name, JSON.stringify(value));
    }
    for (const kind of Object.keys(changes.remove ?? {}) as RecordKind[]) {
      for (const key of changes.remove?.[kind] ?? []) {
        if (kind === 'passings') this.#removePassing.run(this.#eventId, Number(key));
        else this.#removeRecord.run(this.#eventToken, ...placeOnDisk(kind, key));
      }
    }
    for (const kind of Object.keys(changes.put ?? {}) as RecordKind[])
      this.#putAll(kind, changes.put?.[kind]);
  }

  #putAll<Kind extends RecordKind>(kind: Kind, records: readonly EventRecords[Kind][] = []) {
    for (const record of records) {
      const key = keyOf(kind, record);
      if (kind === 'passings') this.#addPassing.run(this.#eventId, Number(key), JSON.stringify(record));
      else this.#putRecord.run(this.#eventToken, ...placeOnDisk(kind, key), JSON.stringify(record));
    }
  }
}
