import Database from 'better-sqlite3';
import { randomUUID } from 'node:crypto';
import { closeSync, fdatasync, mkdirSync, openSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { isDamage, setAside, type TellDamage } from './damage';
import { DiskBarrier } from './diskBarrier';
import { parsed } from './eventReader';
import { EventStatements } from './eventStatements';
import { EventStore, type SaveListener } from './eventStore';
import { GrowingNumber } from './growingNumber';
import { migrate } from './migrations';
import type { StoredEvent } from './records';
import { type EventChanges } from './records';

const flushFile = promisify(fdatasync);

/** A new token for anything but a passing: letters and digits only. */
export const newToken = (): string => randomUUID().replaceAll('-', '');

/** Events used last stay in memory; an older one only while something still holds it. */
const EVENTS_KEPT_OPEN = 2;

export const databaseFile = (dataFolder: string): string => join(dataFolder, 'events', 'events.sqlite');

function openDatabase(file: string): Database.Database {
  const database = new Database(file);
  try {
    database.pragma('journal_mode = WAL');
    // Commits don't wait for the disk; answers and messages do: see `flushed`.
    database.pragma('synchronous = NORMAL');
    // Bringing the log over holds everything up for a moment: four times less often than usual.
    database.pragma('wal_autocheckpoint = 4000');
    migrate(database);
    return database;
  } catch (error) {
    database.close();
    throw error;
  }
}

/** The one database of an account profile. */
export class TimingDatabase {
  readonly #database: Database.Database;
  readonly #passingTokens: GrowingNumber;
  readonly #barrier: DiskBarrier;
  #log: number | null = null;
  readonly #stores = new Map<string, WeakRef<EventStore>>();
  #recent: EventStore[] = [];
  readonly #onSave: SaveListener | undefined;
  readonly #tellDamage: TellDamage;
  readonly #toldEvents = new Set<string>();

  constructor(
    dataFolder: string,
    onSave?: SaveListener,
    tellDamage: TellDamage = () => undefined,
    private readonly onOpen?: (store: EventStore) => void,
  ) {
    this.#onSave = onSave;
    this.#tellDamage = tellDamage;
    const file = databaseFile(dataFolder);
    mkdirSync(dirname(file), { recursive: true });
    try {
      this.#database = openDatabase(file);
    } catch (error) {
      if (!isDamage(error)) throw error;
      tellDamage({ file: setAside(file, ['-wal', '-shm']) });
      this.#database = openDatabase(file);
    }
    const newest = this.#database.prepare('SELECT newest FROM passing_tokens').pluck().get();
    this.#passingTokens = new GrowingNumber(newest as number);

    const changes = this.#database.prepare('SELECT total_changes()').pluck();
    this.#barrier = new DiskBarrier({
      written: () => changes.get() as number,
      sync: () => {
        // All commits stand in the database's log first; bringing them over from there is SQLite's care.
        this.#log ??= openSync(`${file}-wal`, 'r+');
        return flushFile(this.#log);
      },
    });
  }

  /** Resolves when everything that was stored until now is on the disk; nothing may be told before. */
  flushed(): Promise<void> {
    return this.#barrier.passed();
  }

  eventCount(): number {
    return this.#database.prepare('SELECT count(*) FROM events').pluck().get() as number;
  }

  /** The settings of the company's events, as stored, in the order of creation. */
  eventsOf(companyApiToken: string): StoredEvent[] {
    const rows = this.#database.prepare('SELECT event_token, record FROM events ORDER BY id').raw().all();
    return (rows as [string, string][]).flatMap(([eventToken, text]) => {
      const event = parsed(text) as StoredEvent | undefined;
      if (!event) this.#tellUnreadable(eventToken, 1, null);
      return event?.company_api_token === companyApiToken ? [event] : [];
    });
  }

  /** Always the same object while anyone holds it; undefined when there is no such event. */
  openEvent(eventToken: string): EventStore | undefined {
    const store = this.#stores.get(eventToken)?.deref() ?? this.#load(eventToken);
    if (!store || this.#recent[0] === store) return store;
    this.#recent = [store, ...this.#recent.filter((other) => other !== store)].slice(0, EVENTS_KEPT_OPEN);
    return store;
  }

  #load(eventToken: string): EventStore | undefined {
    const isKnown = this.#database.prepare('SELECT 1 FROM events WHERE event_token = ?').get(eventToken);
    if (!isKnown) return undefined;
    const store = new EventStore(
      new EventStatements(this.#database, eventToken, this.#passingTokens),
      this.#onSave,
    );
    this.#stores.set(eventToken, new WeakRef(store));
    this.#tellUnreadable(store.token, store.unreadable, store.event.name);
    this.onOpen?.(store);
    return store;
  }

  /** An event can be opened many times in a run. */
  #tellUnreadable(eventToken: string, records: number, event: string | null | undefined) {
    if (records === 0 || this.#toldEvents.has(eventToken)) return;
    this.#toldEvents.add(eventToken);
    this.#tellDamage({ file: this.#database.name, records, event: event ?? '' });
  }

  /** Stores a new event, with all that it has from the start or not at all. */
  createEvent(event: StoredEvent, changes: EventChanges = {}): EventStore {
    return this.#database.transaction(() => {
      this.#database
        .prepare('INSERT INTO events (event_token, record) VALUES (?, ?)')
        .run(event.event_token, JSON.stringify(event));
      new EventStatements(this.#database, event.event_token, this.#passingTokens).write(changes, null);
      // What cannot be opened is not kept.
      return this.openEvent(event.event_token) as EventStore;
    })();
  }

  /** Removes an event with all that it has. */
  deleteEvent(store: EventStore): void {
    this.#database.transaction(() => {
      for (const statement of [
        'DELETE FROM passings WHERE event_id = (SELECT id FROM events WHERE event_token = ?)',
        'DELETE FROM records WHERE event_token = ?',
        'DELETE FROM events WHERE event_token = ?',
      ]) {
        this.#database.prepare(statement).run(store.token);
      }
    })();
    store.isDeleted = true;
    this.#stores.delete(store.token);
    this.#recent = this.#recent.filter((other) => other !== store);
  }

  /** Records that a company keeps for all its events, in the order of their keys. */
  companyRecords<Kept>(companyApiToken: string, kind: string): Kept[] {
    const records = this.#database
      .prepare('SELECT record FROM company_records WHERE company_api_token = ? AND kind = ? ORDER BY key')
      .pluck()
      .all(companyApiToken, kind) as string[];
    return records.map(parsed).filter((record) => record !== undefined) as Kept[];
  }

  putCompanyRecord(companyApiToken: string, kind: string, key: string, record: unknown): void {
    this.#database
      .prepare('REPLACE INTO company_records (company_api_token, kind, key, record) VALUES (?, ?, ?, ?)')
      .run(companyApiToken, kind, key, JSON.stringify(record));
  }

  removeCompanyRecord(companyApiToken: string, kind: string, key: string): void {
    this.#database
      .prepare('DELETE FROM company_records WHERE company_api_token = ? AND kind = ? AND key = ?')
      .run(companyApiToken, kind, key);
  }

  nextPassingToken(): string {
    return String(this.#passingTokens.next());
  }

  close(): void {
    if (this.#log !== null) closeSync(this.#log);
    this.#database.pragma('wal_checkpoint');
    this.#database.close();
  }
}
