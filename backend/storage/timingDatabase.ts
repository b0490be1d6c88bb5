import Database from 'better-sqlite3';
import { randomUUID } from 'node:crypto';
import { closeSync, fdatasync, mkdirSync, openSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { yieldToReadings } from '../yieldToReadings';
import { isDamage, setAside, type DamageListener } from './damage';
import { DiskBarrier } from './diskBarrier';
import { EventReader, parsed } from './eventReader';
import { EventStatements } from './eventStatements';
import { EventStore, type SaveListener } from './eventStore';
import { GrowingNumber } from './growingNumber';
import { migrate } from './migrations';
import { rebuildTables } from './rebuildTables';
import type { EventChanges, StoredEvent } from './records';

const flushFile = promisify(fdatasync);

/** For any record except a passing. Contains only letters and digits. */
export const newToken = (): string => randomUUID().replaceAll('-', '');

/** Other events stay in memory only while something refers to them. */
const EVENTS_KEPT_OPEN = 2;

/** Records per step. */
const STEP = 1000;

export const databaseFile = (dataFolder: string): string => join(dataFolder, 'events', 'events.sqlite');

function openDatabase(file: string): Database.Database {
  const database = new Database(file);
  try {
    database.pragma('journal_mode = WAL');
    // Commits do not wait until the data is on disk, but responses and messages do: see `flushed`.
    database.pragma('synchronous = NORMAL');
    // Everything has to wait while the log is copied into the database. This value makes that four times rarer than by
    // default.
    database.pragma('wal_autocheckpoint = 4000');
    // In KB. The events are in memory, so hardly anything is read from the database twice.
    database.pragma('cache_size = -4000');
    migrate(database);
    return database;
  } catch (error) {
    database.close();
    throw error;
  }
}

interface Opening {
  store: EventStore;
  steps: Generator<undefined, void>;
}

/** The database of an account profile. */
export class TimingDatabase {
  readonly #database: Database.Database;
  readonly #passingTokens: GrowingNumber;
  readonly #barrier: DiskBarrier;
  #logFile: number | null = null;
  readonly #stores = new Map<string, WeakRef<EventStore>>();
  readonly #openings = new Map<string, Opening>();
  #recent: EventStore[] = [];
  /** Always stays in memory, whichever events remote clients request. */
  #operatorsEvent: EventStore | undefined;
  readonly #onSave: SaveListener | undefined;
  readonly #onDamage: DamageListener;
  readonly #reportedEvents = new Set<string>();

  constructor(
    dataFolder: string,
    onSave?: SaveListener,
    onDamage: DamageListener = () => undefined,
    private readonly onOpen?: (store: EventStore) => void,
  ) {
    this.#onSave = onSave;
    this.#onDamage = onDamage;
    const file = databaseFile(dataFolder);
    mkdirSync(dirname(file), { recursive: true });
    try {
      this.#database = openDatabase(file);
    } catch (error) {
      if (!isDamage(error)) throw error;
      onDamage({ file: setAside(file, ['-wal', '-shm']) });
      this.#database = openDatabase(file);
    }
    // The previous run of TVK ended while it was storing or deleting these events.
    const broken = this.#withRepair(() =>
      this.#database.prepare('SELECT event_token FROM events WHERE NOT is_whole').pluck().all(),
    );
    for (const eventToken of broken as string[]) for (const _step of this.#removal(eventToken));
    const newest = this.#withRepair(() =>
      this.#database.prepare('SELECT newest FROM passing_tokens').pluck().get(),
    );
    this.#passingTokens = new GrowingNumber(newest as number);

    const changes = this.#database.prepare('SELECT total_changes()').pluck();
    this.#barrier = new DiskBarrier({
      written: () => changes.get() as number,
      sync: () => {
        // Commits are first written to this log. SQLite copies them into the database later.
        this.#logFile ??= openSync(`${file}-wal`, 'r+');
        return flushFile(this.#logFile);
      },
    });
  }

  /** Resolves when everything stored so far is on disk. Changes must not be reported to anyone before that. */
  flushed(): Promise<void> {
    return this.#barrier.passed();
  }

  eventCount(): number {
    return this.#database.prepare('SELECT count(*) FROM events WHERE is_whole').pluck().get() as number;
  }

  hasEvent(eventToken: string): boolean {
    return this.#recordOf(eventToken) !== undefined;
  }

  #recordOf(eventToken: string) {
    const records = this.#database
      .prepare('SELECT record FROM events WHERE event_token = ? AND is_whole')
      .pluck();
    return this.#withRepair(() => records.get(eventToken)) as string | undefined;
  }

  /** In the order in which the events were created. */
  eventsOf(companyApiToken: string): StoredEvent[] {
    const rows = this.#database
      .prepare('SELECT event_token, record FROM events WHERE is_whole ORDER BY id')
      .raw()
      .all();
    return (rows as [string, string][]).flatMap(([eventToken, text]) => {
      const event = parsed(text) as StoredEvent | undefined;
      if (!event) this.#reportUnreadable(eventToken, 1, null);
      return event?.company_api_token === companyApiToken ? [event] : [];
    });
  }

  /** Returns the same object for as long as it is in use. */
  openEvent(eventToken: string): EventStore | undefined {
    const store = this.#stores.get(eventToken)?.deref() ?? this.#loadNow(eventToken);
    if (!store || this.#recent[0] === store) return store;
    this.#recent = [store, ...this.#recent.filter((other) => other !== store)].slice(0, EVENTS_KEPT_OPEN);
    return store;
  }

  /**
   * Loads an event in steps, so that readings can be stored in between. Afterwards, `openEvent` returns the event
   * immediately.
   */
  async prepareEvent(eventToken: string, isForRemoteClient = false): Promise<void> {
    if (!this.#stores.get(eventToken)?.deref()) {
      const opening = this.#openingOf(eventToken);
      while (opening && !opening.steps.next().done) await yieldToReadings();
    }
    const store = this.openEvent(eventToken);
    if (!isForRemoteClient) this.#operatorsEvent = store;
  }

  #loadNow(eventToken: string): EventStore | undefined {
    const opening = this.#openingOf(eventToken);
    while (opening && !opening.steps.next().done);
    return opening?.store;
  }

  /**
   * Callers share the steps of an event that is already being loaded, so that there is never a second object for it.
   */
  #openingOf(eventToken: string): Opening | undefined {
    const known = this.#openings.get(eventToken);
    if (known) return known;
    const record = this.#recordOf(eventToken);
    if (record === undefined) return undefined;
    const event = JSON.parse(record) as StoredEvent;
    const store = new EventStore(event, this.#statementsOf(event), this.#onSave);
    const opening = { store, steps: this.#fill(store, eventToken) };
    this.#openings.set(eventToken, opening);
    return opening;
  }

  *#fill(store: EventStore, eventToken: string): Generator<undefined, void> {
    try {
      yield* this.#read(store, eventToken);
    } catch (error) {
      if (!isDamage(error)) throw error;
      this.#rebuild(store.event.name);
      yield* this.#read(store, eventToken);
    } finally {
      this.#openings.delete(eventToken);
    }
    this.#stores.set(eventToken, new WeakRef(store));
    this.#reportUnreadable(store.token, store.unreadable, store.event.name);
    this.onOpen?.(store);
  }

  *#read(store: EventStore, eventToken: string): Generator<undefined, void> {
    // Needs its own connection, because the main connection writes between the steps.
    const file = new Database(this.#database.name, { readonly: true });
    try {
      yield* store.fill(new EventReader(file, eventToken));
    } finally {
      file.close();
    }
  }

  #rebuild(event?: string | null) {
    rebuildTables(this.#database);
    this.#onDamage({ file: this.#database.name, records: 1, event: event ?? '' });
  }

  /** If a damaged page stops the work, the tables are rebuilt and the work runs again. */
  #withRepair = <Answer>(work: () => Answer): Answer => {
    try {
      return work();
    } catch (error) {
      if (!isDamage(error) || this.#database.inTransaction) throw error;
      this.#rebuild();
      return work();
    }
  };

  #reportUnreadable(eventToken: string, records: number, event: string | null | undefined) {
    if (records === 0 || this.#reportedEvents.has(eventToken)) return;
    this.#reportedEvents.add(eventToken);
    this.#onDamage({ file: this.#database.name, records, event: event ?? '' });
  }

  createEvent(event: StoredEvent, changes: EventChanges = {}): EventStore {
    const create = this.#database.transaction(() => {
      this.#insert(event, true);
      this.#statementsOf(event).write(changes, null);
    });
    this.#withRepair(create);
    return this.openEvent(event.event_token) as EventStore;
  }

  /**
   * Stores a large new event in steps, so that readings can be stored in between. The event becomes visible only when
   * it is complete.
   */
  async addEvent(
    event: StoredEvent,
    steps: Iterable<EventChanges> | AsyncIterable<EventChanges>,
  ): Promise<void> {
    const { event_token } = event;
    this.#withRepair(() => this.#insert(event, false));
    try {
      const statements = this.#statementsOf(event);
      for await (const changes of steps) {
        statements.write(changes, null);
        await yieldToReadings();
      }
      this.#setWhole(event_token, true);
    } catch (error) {
      await this.#remove(event_token);
      throw error;
    }
  }

  /**
   * The event disappears immediately. Its records are then removed in steps, so that readings can be stored in between.
   */
  deleteEvent(store: EventStore): Promise<void> {
    this.#setWhole(store.token, false);
    store.isDeleted = true;
    this.#stores.delete(store.token);
    this.#recent = this.#recent.filter((other) => other !== store);
    if (this.#operatorsEvent === store) this.#operatorsEvent = undefined;
    return this.#remove(store.token);
  }

  #insert(event: StoredEvent, isWhole: boolean) {
    this.#database
      .prepare('INSERT INTO events (event_token, record, is_whole) VALUES (?, ?, ?)')
      .run(event.event_token, JSON.stringify(event), Number(isWhole));
  }

  #setWhole(eventToken: string, isWhole: boolean) {
    this.#database
      .prepare('UPDATE events SET is_whole = ? WHERE event_token = ?')
      .run(Number(isWhole), eventToken);
  }

  #statementsOf({ event_token }: StoredEvent): EventStatements {
    return new EventStatements(this.#database, event_token, this.#passingTokens, this.#withRepair);
  }

  async #remove(eventToken: string): Promise<void> {
    for (const _step of this.#removal(eventToken)) await yieldToReadings();
  }

  *#removal(eventToken: string): Generator<undefined, void> {
    for (const statement of [
      `DELETE FROM passings WHERE event_id = (SELECT id FROM events WHERE event_token = ?) LIMIT ${STEP}`,
      `DELETE FROM records WHERE event_token = ? LIMIT ${STEP}`,
      'DELETE FROM events WHERE event_token = ?',
    ]) {
      const removing = this.#database.prepare(statement);
      while (this.#withRepair(() => removing.run(eventToken).changes) > 0) yield;
    }
  }

  /** Returns the records that a company shares between its events, in the order of their keys. */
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

  reservePassingTokens(count: number): number {
    const first = this.#passingTokens.value + 1;
    this.#passingTokens.skip(count);
    return first;
  }

  close(): void {
    if (this.#logFile !== null) closeSync(this.#logFile);
    this.#database.pragma('wal_checkpoint');
    this.#database.close();
  }
}
