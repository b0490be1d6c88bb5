import Database from 'better-sqlite3';
import { randomUUID } from 'node:crypto';
import { closeSync, fdatasync, mkdirSync, openSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { promisify } from 'node:util';
import { letReadingsIn } from '../turns';
import { isDamage, setAside, type TellDamage } from './damage';
import { DiskBarrier } from './diskBarrier';
import { EventReader, parsed } from './eventReader';
import { EventStatements } from './eventStatements';
import { EventStore, type SaveListener } from './eventStore';
import { GrowingNumber } from './growingNumber';
import { migrate } from './migrations';
import { rebuildTables } from './rebuildTables';
import type { EventChanges, StoredEvent } from './records';

const flushFile = promisify(fdatasync);

/** A new token for anything but a passing: letters and digits only. */
export const newToken = (): string => randomUUID().replaceAll('-', '');

/** Events used last stay in memory; an older one only while something still holds it. */
const EVENTS_KEPT_OPEN = 2;

/** Records that are deleted in one step. */
const STEP = 1000;

export const databaseFile = (dataFolder: string): string => join(dataFolder, 'events', 'events.sqlite');

function openDatabase(file: string): Database.Database {
  const database = new Database(file);
  try {
    database.pragma('journal_mode = WAL');
    // Commits don't wait for the disk; answers and messages do: see `flushed`.
    database.pragma('synchronous = NORMAL');
    // Bringing the log over holds everything up for a moment: four times less often than usual.
    database.pragma('wal_autocheckpoint = 4000');
    // In KB. The event itself is in memory, so that hardly anything is read twice.
    database.pragma('cache_size = -4000');
    migrate(database);
    return database;
  } catch (error) {
    database.close();
    throw error;
  }
}

/** An event that is being read from the disk. */
interface Opening {
  store: EventStore;
  /** What is left to do. */
  steps: Generator<undefined, void>;
}

/** The one database of an account profile. */
export class TimingDatabase {
  readonly #database: Database.Database;
  readonly #passingTokens: GrowingNumber;
  readonly #barrier: DiskBarrier;
  #log: number | null = null;
  readonly #stores = new Map<string, WeakRef<EventStore>>();
  readonly #openings = new Map<string, Opening>();
  #recent: EventStore[] = [];
  /** Stays in memory too, whatever guests ask about. */
  #operatorsEvent: EventStore | undefined;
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
    // Left by a run that ended in the middle of it.
    const broken = this.#mending(() =>
      this.#database.prepare('SELECT event_token FROM events WHERE NOT is_whole').pluck().all(),
    );
    for (const eventToken of broken as string[]) for (const _step of this.#removal(eventToken));
    const newest = this.#mending(() =>
      this.#database.prepare('SELECT newest FROM passing_tokens').pluck().get(),
    );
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
    return this.#database.prepare('SELECT count(*) FROM events WHERE is_whole').pluck().get() as number;
  }

  hasEvent(eventToken: string): boolean {
    return this.#recordOf(eventToken) !== undefined;
  }

  #recordOf(eventToken: string) {
    const records = this.#database
      .prepare('SELECT record FROM events WHERE event_token = ? AND is_whole')
      .pluck();
    return this.#mending(() => records.get(eventToken)) as string | undefined;
  }

  /** The settings of the company's events, as stored, in the order of creation. */
  eventsOf(companyApiToken: string): StoredEvent[] {
    const rows = this.#database
      .prepare('SELECT event_token, record FROM events WHERE is_whole ORDER BY id')
      .raw()
      .all();
    return (rows as [string, string][]).flatMap(([eventToken, text]) => {
      const event = parsed(text) as StoredEvent | undefined;
      if (!event) this.#tellUnreadable(eventToken, 1, null);
      return event?.company_api_token === companyApiToken ? [event] : [];
    });
  }

  /** Always the same object while anyone holds it; undefined when there is no such event. */
  openEvent(eventToken: string): EventStore | undefined {
    const store = this.#stores.get(eventToken)?.deref() ?? this.#readAtOnce(eventToken);
    if (!store || this.#recent[0] === store) return store;
    this.#recent = [store, ...this.#recent.filter((other) => other !== store)].slice(0, EVENTS_KEPT_OPEN);
    return store;
  }

  /** For an event that may be large: reads it in steps that let readings in, so that `openEvent` has it at once. */
  async prepareEvent(eventToken: string, isForGuest = false): Promise<void> {
    if (!this.#stores.get(eventToken)?.deref()) {
      const opening = this.#openingOf(eventToken);
      while (opening && !opening.steps.next().done) await letReadingsIn();
    }
    const store = this.openEvent(eventToken);
    if (!isForGuest) this.#operatorsEvent = store;
  }

  #readAtOnce(eventToken: string): EventStore | undefined {
    const opening = this.#openingOf(eventToken);
    while (opening && !opening.steps.next().done);
    return opening?.store;
  }

  /** Whoever opens an event that is being read goes on with the same steps, so that there is never a second object. */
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
    this.#tellUnreadable(store.token, store.unreadable, store.event.name);
    this.onOpen?.(store);
  }

  *#read(store: EventStore, eventToken: string): Generator<undefined, void> {
    // On a connection of its own: between the steps this one is written to.
    const file = new Database(this.#database.name, { readonly: true });
    try {
      yield* store.fill(new EventReader(file, eventToken));
    } finally {
      file.close();
    }
  }

  #rebuild(event?: string | null) {
    rebuildTables(this.#database);
    this.#tellDamage({ file: this.#database.name, records: 1, event: event ?? '' });
  }

  /** Does what a damaged page of the file has stopped once more, on tables that were made anew. */
  #mending = <Answer>(work: () => Answer): Answer => {
    try {
      return work();
    } catch (error) {
      if (!isDamage(error) || this.#database.inTransaction) throw error;
      this.#rebuild();
      return work();
    }
  };

  /** An event can be opened many times in a run. */
  #tellUnreadable(eventToken: string, records: number, event: string | null | undefined) {
    if (records === 0 || this.#toldEvents.has(eventToken)) return;
    this.#toldEvents.add(eventToken);
    this.#tellDamage({ file: this.#database.name, records, event: event ?? '' });
  }

  /** Stores a new event, with all that it has from the start or not at all. */
  createEvent(event: StoredEvent, changes: EventChanges = {}): EventStore {
    const create = this.#database.transaction(() => {
      this.#insert(event, true);
      this.#statementsOf(event).write(changes, null);
    });
    this.#mending(create);
    return this.openEvent(event.event_token) as EventStore;
  }

  /** The same for a large event, in steps that let readings in. Nobody sees it before it is whole. */
  async addEvent(
    event: StoredEvent,
    steps: Iterable<EventChanges> | AsyncIterable<EventChanges>,
  ): Promise<void> {
    const { event_token } = event;
    this.#mending(() => this.#insert(event, false));
    try {
      const statements = this.#statementsOf(event);
      for await (const changes of steps) {
        statements.write(changes, null);
        await letReadingsIn();
      }
      this.#setWhole(event_token, true);
    } catch (error) {
      await this.#remove(event_token);
      throw error;
    }
  }

  /** Removes an event with all that it has. It is gone at once, and its records in steps that let readings in. */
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
    return new EventStatements(this.#database, event_token, this.#passingTokens, this.#mending);
  }

  async #remove(eventToken: string): Promise<void> {
    for (const _step of this.#removal(eventToken)) await letReadingsIn();
  }

  *#removal(eventToken: string): Generator<undefined, void> {
    for (const statement of [
      `DELETE FROM passings WHERE event_id = (SELECT id FROM events WHERE event_token = ?) LIMIT ${STEP}`,
      `DELETE FROM records WHERE event_token = ? LIMIT ${STEP}`,
      'DELETE FROM events WHERE event_token = ?',
    ]) {
      const removing = this.#database.prepare(statement);
      while (this.#mending(() => removing.run(eventToken).changes) > 0) yield;
    }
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

  /** The first of so many tokens in a row that nobody else gets. */
  reservePassingTokens(count: number): number {
    const first = this.#passingTokens.value + 1;
    this.#passingTokens.skip(count);
    return first;
  }

  close(): void {
    if (this.#log !== null) closeSync(this.#log);
    this.#database.pragma('wal_checkpoint');
    this.#database.close();
  }
}
