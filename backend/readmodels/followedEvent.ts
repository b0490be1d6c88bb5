import type Database from 'better-sqlite3';
import { joinChanges, type ChangedRecords } from './changedRecords';
import { EventCopy } from './eventCopy';
import { summarySnapshot } from './eventDashboard';
import { EventModel } from './eventModel';
import type { ChangeNotice, QuestionName } from './messages';
import { QUESTIONS } from './questions';
import { raceState } from './raceDashboard';
import type { RaceModel } from './raceModel';

/**
 * During a rush results are brought up to date so often, and those of a large race seldom enough that questions find
 * the thread idle. Screens read their last state three seconds after the rush.
 */
const SHORTEST_REST_MS = 500;
const LONGEST_REST_MS = 2000;
const REST_FOR_WORK = 10;

interface Listener {
  /** How a race stands now; with an empty token only the event's counters. */
  tell(news: { race_token: string; revision: number; state: string }): void;
  fail(error: unknown): void;
}

/** One event, kept up to date with what the backend stores. */
export class FollowedEvent {
  readonly #model: EventModel;
  readonly #listener: Listener;
  /** What the model doesn't know yet. */
  #missing: ChangedRecords | null = null;
  #isWatched = false;
  #timer: NodeJS.Timeout | null = null;
  /** On a clock that nobody sets: an hour put back must not stop the news for an hour. */
  #restsUntil = 0;
  /** The versions that the dashboards know. */
  readonly #told = new WeakMap<RaceModel, number>();
  #toldVersion = -1;

  constructor(database: Database.Database, token: string, revision: number, listener: Listener) {
    this.#model = new EventModel(new EventCopy(database, token, revision));
    this.#listener = listener;
  }

  note({ changes, isWatched }: ChangeNotice): void {
    this.#missing = joinChanges(this.#missing, changes);
    this.#isWatched = isWatched;
    this.#timer ??= setTimeout(() => this.#renew(), Math.max(0, this.#restsUntil - performance.now()));
  }

  answer(question: QuestionName, options: unknown): unknown {
    // Nobody asks again for a public list that has left out the last reading.
    if (this.#missing?.isUrgent || question === 'publicLists' || question === 'publicStandings')
      this.#update();
    const answer = QUESTIONS[question] as (event: EventModel, options: unknown) => unknown;
    return answer(this.#model, options);
  }

  /** As the answers show it. */
  get revision(): number {
    return this.#model.data.revision;
  }

  close(): void {
    if (this.#timer) clearTimeout(this.#timer);
  }

  #update() {
    if (this.#missing) this.#model.update(this.#missing);
    this.#missing = null;
  }

  #renew() {
    const begin = performance.now();
    this.#timer = null;
    try {
      this.#update();
      if (this.#isWatched) this.#tellDashboards();
      for (const race of this.#model.races) race.renew();
    } catch (error) {
      this.#listener.fail(error);
    }
    const rest = REST_FOR_WORK * (performance.now() - begin);
    this.#restsUntil = performance.now() + Math.min(LONGEST_REST_MS, Math.max(SHORTEST_REST_MS, rest));
  }

  #tellDashboards() {
    const { data, races } = this.#model;
    // Dashboards read everything again, and what is stored of a connected reader changes every few seconds.
    if (data.version === this.#toldVersion) return;
    this.#toldVersion = data.version;
    const event_summary_snapshot = summarySnapshot(data);
    const changed = races.filter((race) => race.version !== this.#told.get(race));
    for (const race of changed) {
      this.#told.set(race, race.version);
      const state = JSON.stringify({ ...raceState(this.#model, race), event_summary_snapshot });
      this.#listener.tell({ race_token: race.token, revision: data.revision, state });
    }
    if (changed.length > 0) return;
    // Readings that count for no race are news only to those who follow the whole event.
    const state = JSON.stringify({ event_token: data.token, event_summary_snapshot });
    this.#listener.tell({ race_token: '', revision: data.revision, state });
  }
}
