import type Database from 'better-sqlite3';
import { mergeChanges, type ChangedRecords } from './changedRecords';
import { EventCopy } from './eventCopy';
import { summarySnapshot } from './eventDashboard';
import { EventModel } from './eventModel';
import type { ChangeNotice, QueryName } from './messages';
import { QUERIES } from './queries';
import { raceState } from './raceDashboard';
import type { RaceModel } from './raceModel';

/**
 * The pause between two updates of an event, which is longer for a large race. The maximum is less than three seconds,
 * because screens refetch their data about three seconds after a burst of changes.
 */
const MIN_PAUSE_MS = 500;
const MAX_PAUSE_MS = 2000;
const PAUSE_PER_WORK = 10;

interface Listener {
  /** An empty race token means that the state contains only the event's counters. */
  tell(news: { race_token: string; revision: number; state: string }): void;
  fail(error: unknown): void;
}

/** Keeps the model of one event up to date with the database. */
export class LiveEvent {
  readonly #model: EventModel;
  readonly #listener: Listener;
  #pendingChanges: ChangedRecords | null = null;
  #isWatched = false;
  #timer: NodeJS.Timeout | null = null;
  /** In monotonic time, so that setting the clock back does not stop the updates. */
  #pausedUntil = 0;
  readonly #sentVersions = new WeakMap<RaceModel, number>();
  #sentVersion = -1;

  constructor(database: Database.Database, token: string, revision: number, listener: Listener) {
    this.#model = new EventModel(new EventCopy(database, token, revision));
    this.#listener = listener;
  }

  addChanges({ changes, isWatched }: ChangeNotice): void {
    this.#pendingChanges = mergeChanges(this.#pendingChanges, changes);
    this.#isWatched = isWatched;
    this.#timer ??= setTimeout(() => this.#refresh(), Math.max(0, this.#pausedUntil - performance.now()));
  }

  query(query: QueryName, options: unknown): unknown {
    // Public lists are not requested again until the next change, so they must include the latest readings.
    if (this.#pendingChanges?.isUrgent || query === 'publicLists' || query === 'publicStandings')
      this.#update();
    const answer = QUERIES[query] as (event: EventModel, options: unknown) => unknown;
    return answer(this.#model, options);
  }

  get revision(): number {
    return this.#model.data.revision;
  }

  close(): void {
    if (this.#timer) clearTimeout(this.#timer);
  }

  #update() {
    if (this.#pendingChanges) this.#model.update(this.#pendingChanges);
    this.#pendingChanges = null;
  }

  #refresh() {
    const startedAt = performance.now();
    this.#timer = null;
    try {
      this.#update();
      if (this.#isWatched) this.#notifyDashboards();
      for (const race of this.#model.races) race.refresh();
    } catch (error) {
      this.#listener.fail(error);
    }
    const pause = PAUSE_PER_WORK * (performance.now() - startedAt);
    this.#pausedUntil = performance.now() + Math.min(MAX_PAUSE_MS, Math.max(MIN_PAUSE_MS, pause));
  }

  #notifyDashboards() {
    const { data, races } = this.#model;
    // The stored state of a connected reader changes every few seconds. This must not cause an update, because
    // dashboards refetch everything on each one.
    if (data.version === this.#sentVersion) return;
    this.#sentVersion = data.version;
    const event_summary_snapshot = summarySnapshot(data);
    const changed = races.filter((race) => race.version !== this.#sentVersions.get(race));
    for (const race of changed) {
      this.#sentVersions.set(race, race.version);
      const state = JSON.stringify({ ...raceState(this.#model, race), event_summary_snapshot });
      this.#listener.tell({ race_token: race.token, revision: data.revision, state });
    }
    if (changed.length > 0) return;
    // If no race has changed, for example after a reading of an unknown chip, only the event's counters are sent.
    const state = JSON.stringify({ event_token: data.token, event_summary_snapshot });
    this.#listener.tell({ race_token: '', revision: data.revision, state });
  }
}
