import type { Log } from '../log';
import type { Publisher } from '../messages/publisher';
import type { EventStore } from '../storage/eventStore';
import type { EventChanges } from '../storage/records';
import type { WorkThread } from '../threads';
import { changedRecords, mergeChanges, type ChangedRecords } from './changedRecords';
import type { QueryResult, ChangeNotice, OptionsOf, Query, QueryName, Reply } from './messages';

/** Sending a message to the thread takes as long as processing a reading, so changes are collected for this long. */
const CHANGES_DELAY_MS = 50;

interface PendingQuery {
  resolve(answer: QueryResult): void;
  reject(error: Error): void;
}

/** Runs queries about results in a worker thread, and sends its updates to open dashboards. */
export class ReadModels {
  readonly #start: () => WorkThread;
  readonly #publisher: Publisher;
  readonly #log: Log;
  readonly #pendingQueries = new Map<number, PendingQuery>();
  /** For each event, the revision at the last reset of the event or of one of its races. */
  readonly #resets = new Map<string, number>();
  readonly #pendingChanges = new Map<string, ChangedRecords>();
  #timer: NodeJS.Timeout | null = null;
  #thread: WorkThread | null = null;
  #lastId = 0;

  constructor(start: () => WorkThread, publisher: Publisher, log: Log) {
    this.#start = start;
    this.#publisher = publisher;
    this.#log = log;
  }

  /** The result includes everything stored before the call, except the latest readings. */
  async query<Name extends QueryName>(
    store: EventStore,
    query: Name,
    options: OptionsOf<Name>,
  ): Promise<string> {
    return (await this.queryWithRevision(store, query, options)).answer;
  }

  queryWithRevision<Name extends QueryName>(
    { token, revision }: EventStore,
    query: Name,
    options: OptionsOf<Name>,
  ): Promise<QueryResult> {
    const id = (this.#lastId += 1);
    return new Promise((resolve, reject) => {
      this.#pendingQueries.set(id, { resolve, reject });
      this.#sendChanges();
      this.#send({ id, event_token: token, revision, query, options });
    });
  }

  onSave = (store: EventStore, changes: EventChanges): void => {
    if (changes.values?.reset_generation !== undefined) this.#resets.set(store.token, store.revision);
    if (!this.#thread && !this.#isWatched) return;
    const earlier = this.#pendingChanges.get(store.token);
    this.#pendingChanges.set(store.token, mergeChanges(earlier, changedRecords(store, changes)));
    this.#timer ??= setTimeout(() => this.#sendChanges(), CHANGES_DELAY_MS);
  };

  async close(): Promise<void> {
    if (this.#timer) clearTimeout(this.#timer);
    await this.#thread?.terminate();
  }

  get #isWatched(): boolean {
    return this.#publisher.subscriberCount('raceDashboardStateUpdated') > 0;
  }

  #sendChanges() {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
    for (const [event_token, changes] of this.#pendingChanges) {
      this.#send({ event_token, changes, isWatched: this.#isWatched });
    }
    this.#pendingChanges.clear();
  }

  #send(message: Query | ChangeNotice) {
    this.#thread ??= this.#startThread();
    this.#thread.postMessage(message);
  }

  #startThread(): WorkThread {
    const thread = this.#start();
    thread.on('message', (reply: Reply) => this.#receive(reply));
    thread.on('error', (error) => this.#log.error('read models failed', error));
    thread.on('exit', () => {
      this.#thread = null;
      for (const pendingQuery of this.#pendingQueries.values())
        pendingQuery.reject(new Error('The read models have stopped.'));
      this.#pendingQueries.clear();
    });
    return thread;
  }

  #receive(reply: Reply) {
    if ('state' in reply) {
      const { event_token, race_token, revision, state } = reply;
      // A page that was notified of a reset must not receive an older state afterwards.
      if (revision < (this.#resets.get(event_token) ?? 0)) return;
      this.#publisher.publish('raceDashboardStateUpdated', state, { event_token, race_token });
      return;
    }
    const pendingQuery = this.#pendingQueries.get(reply.id ?? 0);
    this.#pendingQueries.delete(reply.id ?? 0);
    if ('answer' in reply) pendingQuery?.resolve(reply);
    else if (pendingQuery) pendingQuery.reject(new Error(reply.failure));
    else this.#log.error('read models failed', new Error(reply.failure));
  }
}
