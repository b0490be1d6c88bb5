import type { Log } from '../server/log';
import type { Publisher } from '../server/publisher';
import type { EventStore } from '../storage/eventStore';
import type { AnswerOf, ReadModels } from './readModels';

/** Dashboards hear of a change at once, then at most this often. */
const INTERVAL_MS = 500;

/** Tells open dashboards how the races of an event stand after each change. */
export class DashboardUpdates {
  readonly #publisher: Publisher;
  readonly #readModels: ReadModels;
  readonly #log: Log;
  /** Events with a change that isn't told yet, or told less than an interval ago. */
  readonly #resting = new Map<string, { hasNews: boolean }>();
  readonly #toldVersions = new WeakMap<EventStore, Map<string, number>>();

  constructor(publisher: Publisher, readModels: ReadModels, log: Log) {
    this.#publisher = publisher;
    this.#readModels = readModels;
    this.#log = log;
  }

  onChange = (store: EventStore): void => {
    if (this.#publisher.subscriberCount('raceDashboardStateUpdated') === 0) return;
    const rest = this.#resting.get(store.token);
    if (rest) {
      rest.hasNews = true;
      return;
    }
    this.#resting.set(store.token, { hasNews: false });
    // After the step of work that made the change: several often belong together.
    setImmediate(() => void this.#tell(store));
  };

  async #tell(store: EventStore) {
    try {
      await this.#publishStates(store);
    } catch (error) {
      this.#log.error('dashboard update failed', error);
    }
    setTimeout(() => {
      const rest = this.#resting.get(store.token);
      this.#resting.delete(store.token);
      if (rest?.hasNews) this.onChange(store);
    }, INTERVAL_MS).unref();
  }

  async #publishStates(store: EventStore) {
    const answer = await this.#readModels.ask(store, 'eventCompactState', {});
    const { states, event_summary_snapshot } = JSON.parse(answer) as AnswerOf<'eventCompactState'>;
    const told = this.#toldVersions.get(store) ?? new Map<string, number>();
    this.#toldVersions.set(store, told);
    const changed = states.filter((state) => told.get(state.race_token) !== state.read_model_version);
    for (const state of changed) {
      told.set(state.race_token, state.read_model_version);
      this.#publisher.publish(
        'raceDashboardStateUpdated',
        JSON.stringify({ ...state, event_summary_snapshot }),
        {
          event_token: store.token,
          race_token: state.race_token,
        },
      );
    }
    if (changed.length > 0) return;
    // Readings that count for no race are news only to those who follow the whole event.
    this.#publisher.publish(
      'raceDashboardStateUpdated',
      JSON.stringify({ event_token: store.token, event_summary_snapshot }),
      { event_token: store.token, race_token: '' },
    );
  }
}
