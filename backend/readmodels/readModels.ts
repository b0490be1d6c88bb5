import type { Log } from '../log';
import type { Publisher } from '../messages/publisher';
import type { EventStore } from '../storage/eventStore';
import type { EventChanges } from '../storage/records';
import type { WorkThread } from '../threads';
import { changedRecords, joinChanges, type ChangedRecords } from './changedRecords';
import type { Answer, ChangeNotice, OptionsOf, Question, QuestionName, Reply } from './messages';

/** A message costs as much as a reading: changes are told together, before a question at the latest. */
const TOGETHER_MS = 50;

interface Asker {
  resolve(answer: Answer): void;
  reject(error: Error): void;
}

/** Answers that are computed from the results, each as JSON text, and news for open dashboards. */
export class ReadModels {
  readonly #start: () => WorkThread;
  readonly #publisher: Publisher;
  readonly #log: Log;
  readonly #askers = new Map<number, Asker>();
  /** The revisions with which events or their races were reset last. */
  readonly #resets = new Map<string, number>();
  /** By event. */
  readonly #untold = new Map<string, ChangedRecords>();
  #timer: NodeJS.Timeout | null = null;
  #thread: WorkThread | null = null;
  #lastId = 0;

  constructor(start: () => WorkThread, publisher: Publisher, log: Log) {
    this.#start = start;
    this.#publisher = publisher;
    this.#log = log;
  }

  /** The answer holds everything that was stored before, but for readings that came by themselves just now. */
  async ask<Name extends QuestionName>(
    store: EventStore,
    question: Name,
    options: OptionsOf<Name>,
  ): Promise<string> {
    return (await this.answerTo(store, question, options)).answer;
  }

  answerTo<Name extends QuestionName>(
    { token, revision }: EventStore,
    question: Name,
    options: OptionsOf<Name>,
  ): Promise<Answer> {
    const id = (this.#lastId += 1);
    return new Promise((resolve, reject) => {
      this.#askers.set(id, { resolve, reject });
      this.#tellChanges();
      this.#send({ id, event_token: token, revision, question, options });
    });
  }

  /** Call it after every stored change. */
  onSave = (store: EventStore, changes: EventChanges): void => {
    if (changes.values?.reset_generation !== undefined) this.#resets.set(store.token, store.revision);
    if (!this.#thread && !this.#isWatched) return;
    const untold = this.#untold.get(store.token);
    this.#untold.set(store.token, joinChanges(untold, changedRecords(store, changes)));
    this.#timer ??= setTimeout(() => this.#tellChanges(), TOGETHER_MS);
  };

  async close(): Promise<void> {
    if (this.#timer) clearTimeout(this.#timer);
    await this.#thread?.terminate();
  }

  get #isWatched(): boolean {
    return this.#publisher.subscriberCount('raceDashboardStateUpdated') > 0;
  }

  #tellChanges() {
    if (this.#timer) clearTimeout(this.#timer);
    this.#timer = null;
    for (const [event_token, changes] of this.#untold) {
      this.#send({ event_token, changes, isWatched: this.#isWatched });
    }
    this.#untold.clear();
  }

  #send(message: Question | ChangeNotice) {
    this.#thread ??= this.#open();
    this.#thread.postMessage(message);
  }

  #open(): WorkThread {
    const thread = this.#start();
    thread.on('message', (reply: Reply) => this.#receive(reply));
    thread.on('error', (error) => this.#log.error('read models failed', error));
    // The next question starts a new one, which reads everything from the disk again.
    thread.on('exit', () => {
      this.#thread = null;
      for (const asker of this.#askers.values()) asker.reject(new Error('The read models have stopped.'));
      this.#askers.clear();
    });
    return thread;
  }

  #receive(reply: Reply) {
    if ('state' in reply) {
      const { event_token, race_token, revision, state } = reply;
      // A page that heard of the reset must not see again what was before.
      if (revision < (this.#resets.get(event_token) ?? 0)) return;
      this.#publisher.publish('raceDashboardStateUpdated', state, { event_token, race_token });
      return;
    }
    const asker = this.#askers.get(reply.id ?? 0);
    this.#askers.delete(reply.id ?? 0);
    if ('answer' in reply) asker?.resolve(reply);
    else if (asker) asker.reject(new Error(reply.failure));
    else this.#log.error('read models failed', new Error(reply.failure));
  }
}
