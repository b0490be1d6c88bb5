import { GraphQLError } from 'graphql';
import type { PublicationRuntime } from '../../../renderer/domain/generated/records';

/** The minimum time between the first change and the publication. */
const DEBOUNCE_MS = 5000;
/** A publication waits until nothing has changed for this long. */
const QUIET_PERIOD_MS = 3000;
/**
 * The maximum time between the first change and the publication. During a rush at the finish, there may be no quiet
 * period.
 */
const MAX_WAIT_MS = 30_000;
const RETRY_MS = 5000;

export type PublicationSource = 'AUTO' | 'MANUAL';

type History = Pick<
  PublicationRuntime,
  | 'last_publish_started_at'
  | 'last_publish_completed_at'
  | 'last_publish_result'
  | 'last_publish_source'
  | 'last_publish_error'
  | 'last_published_count'
> & { auto_publish_count: number; manual_publish_count: number };

export interface KeptPublicationState {
  races: string[];
  history: History;
  public?: string[];
  owed?: string[];
}

/** The changes since the start of the last publication. All times are in monotonic milliseconds. */
interface Burst {
  since: number;
  lastAt: number;
  marks: number;
  affected: number;
  reasons: Set<string>;
}

interface Running {
  source: PublicationSource;
  subjects: readonly string[];
  /** The races and team cups to mark as changed again if this publication fails. */
  wereDirty: string[];
  wereOwed: string[];
}

/** The state of one kind of public list in an event. */
export class PublicationState {
  /** Races and team cups whose lists may be public, because they were sent and have not been withdrawn since. */
  readonly public: Set<string>;
  readonly #dirty = new Set<string>();
  /** Lists that the next publication must include, even if this kind of list is only published manually. */
  readonly #owed: Set<string>;
  #burst: Burst | null = null;
  #notBefore = 0;
  #running: Running | null = null;
  #history: History;
  #queue: Promise<unknown> = Promise.resolve();
  #queued = 0;

  constructor(kept?: KeptPublicationState) {
    this.public = new Set(kept?.public);
    this.#owed = new Set(kept?.owed);
    this.#history = kept?.history ?? { auto_publish_count: 0, manual_publish_count: 0 };
    this.mark(kept?.races ?? [], 'restart', 0);
  }

  get dirtyRaces(): string[] {
    return [...this.#dirty];
  }

  /** Lists that are being sent count as unpublished until the cloud has responded. */
  get kept(): KeptPublicationState {
    const { wereDirty = [], wereOwed = [] } = this.#running ?? {};
    return {
      races: [...new Set([...this.#dirty, ...wereDirty])],
      history: this.#history,
      public: [...this.public],
      owed: [...new Set([...this.#owed, ...wereOwed])],
    };
  }

  due(isAutomatic: boolean): string[] {
    if (this.#queued > 0 || performance.now() < this.#notBefore) return [];
    if (!isAutomatic) return [...this.#owed];
    return this.countdown ? [] : [...new Set([...this.#owed, ...this.#dirty])];
  }

  /** Nothing is published automatically for the next few seconds. */
  postpone(): void {
    this.#notBefore = performance.now() + DEBOUNCE_MS;
  }

  /** Includes lists that are just being prepared for sending. */
  mayBePublic(subject: string): boolean {
    return this.public.has(subject) || this.#running?.subjects.includes(subject) === true;
  }

  /** In milliseconds. Null if no changes are waiting. */
  get countdown(): number | null {
    if (!this.#burst) return null;
    const { since, lastAt } = this.#burst;
    const rested = Math.max(since + DEBOUNCE_MS, lastAt + QUIET_PERIOD_MS);
    const due = Math.max(Math.min(rested, since + MAX_WAIT_MS), this.#notBefore);
    return Math.max(0, Math.ceil(due - performance.now()));
  }

  /** Returns whether at least one of the races was not marked before. */
  mark(races: readonly string[], reason: string, count: number): boolean {
    if (races.length === 0) return false;
    const now = performance.now();
    const burst = (this.#burst ??= { since: now, lastAt: now, marks: 0, affected: 0, reasons: new Set() });
    burst.lastAt = now;
    burst.marks += 1;
    burst.affected += count;
    burst.reasons.add(reason);
    const known = this.#dirty.size;
    for (const race of races) this.#dirty.add(race);
    return this.#dirty.size > known;
  }

  owe(subjects: readonly string[]): void {
    for (const subject of subjects) this.#owed.add(subject);
  }

  /**
   * Publications run one after another, so that an older list never replaces a newer one. `send` returns how many
   * people it published, or null if there was nothing to send.
   */
  run(source: PublicationSource, subjects: readonly string[], send: () => Promise<number | null>) {
    this.#queued += 1;
    const done = this.#queue
      .then(() => this.#publish(source, subjects, send))
      .finally(() => (this.#queued -= 1));
    this.#queue = done.catch(() => null);
    return done;
  }

  /** Resolves when all publications that were requested so far have ended. */
  get idle(): Promise<unknown> {
    return this.#queue;
  }

  /** Publications that are requested from now on only start when `work` has ended. */
  waitFor(work: Promise<unknown>): void {
    this.#queued += 1;
    this.#queue = Promise.allSettled([this.#queue, work]).finally(() => (this.#queued -= 1));
  }

  /** Must be called before the cloud deletes all public lists. The lists of these races then have to be sent again. */
  withdraw(races: readonly string[]): void {
    this.public.clear();
    this.#owed.clear();
    this.mark(races, 'races', races.length);
    // Otherwise, the cloud might delete the new lists.
    this.postpone();
  }

  async #publish(source: PublicationSource, subjects: readonly string[], send: () => Promise<number | null>) {
    const last_publish_started_at = new Date().toISOString();
    const end = (outcome: Partial<History>) => {
      const times = { last_publish_started_at, last_publish_completed_at: new Date().toISOString() };
      this.#history = { ...this.#history, ...times, last_publish_source: source, ...outcome };
    };
    // The marks are removed before sending, because changes made during sending have to mark their race again.
    const wereDirty = subjects.filter((subject) => this.#dirty.delete(subject));
    const wereOwed = subjects.filter((subject) => this.#owed.delete(subject));
    if (this.#dirty.size === 0) this.#burst = null;
    this.#running = { source, subjects, wereDirty, wereOwed };
    try {
      const count = await send();
      if (count === null) {
        this.mark(wereDirty, 'retry', 0);
        return null;
      }
      const counter = source === 'AUTO' ? 'auto_publish_count' : 'manual_publish_count';
      const outcome = {
        last_publish_result: 'SUCCESS',
        last_publish_error: null,
        last_published_count: count,
      };
      end({ ...outcome, [counter]: this.#history[counter] + 1 });
      return count;
    } catch (error) {
      const reason = error instanceof GraphQLError ? error.message : 'The timing backend could not do this.';
      end({ last_publish_result: 'ERROR', last_publish_error: reason });
      this.mark(wereDirty, 'retry', 0);
      this.owe(wereOwed);
      this.#notBefore = performance.now() + RETRY_MS;
      throw error;
    } finally {
      this.#running = null;
    }
  }

  /** There is a countdown only if this kind of list is published automatically. */
  runtime(isAutomatic: boolean): PublicationRuntime {
    const burst = this.#burst;
    const now = performance.now();
    const instant = (time: number) => new Date(Date.now() + time - now).toISOString();
    const countdown = isAutomatic ? this.countdown : null;
    return {
      ...this.#history,
      publish_count: this.#history.auto_publish_count + this.#history.manual_publish_count,
      dirty: burst !== null,
      dirty_since: burst && instant(burst.since),
      last_dirty_at: burst && instant(burst.lastAt),
      burst_age_ms: burst && Math.round(now - burst.since),
      dirty_mark_count: burst?.marks ?? 0,
      dirty_reasons: [...(burst?.reasons ?? [])],
      affected_count: burst?.affected ?? 0,
      affected_race_tokens: this.dirtyRaces,
      is_publishing: this.#running !== null,
      has_pending_publication: this.#queued > 1,
      current_publish_source: this.#running?.source,
      countdown_ms: countdown,
      next_publish_at: countdown === null ? null : instant(now + countdown),
      debounce_ms: DEBOUNCE_MS,
      quiet_period_ms: QUIET_PERIOD_MS,
      max_wait_ms: MAX_WAIT_MS,
    };
  }
}
