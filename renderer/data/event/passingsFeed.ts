import type { ApolloClient } from '@apollo/client';
import { type Passing, type Query } from '../../domain/generated/records';
import type { EventPassingsStore } from '../../domain/stores/passingsStore';
import {
  comparePassingTokens,
  greatestPassingToken,
  normalizePassingToken,
} from '../../domain/stores/passingTokens';
import { perfNow } from '../../domain/stores/rendererPerformance';
import { graphqlCache } from '../cache';
import { GetPassingsFeedDocument } from '../generated/graphql';

const PASSINGS_FULL_REFRESH_MS = 300_000;
const CATCH_UP_INTERVAL_MS = 15_000;

/**
 * The highest known passing token of each event. Kept when the screens close, so that a new feed can continue from it.
 */
const cursors = new Map<string, string>();
const openFeeds = new Set<PassingsFeed>();

/** Makes every open feed reload its event. */
export function clearPassingsFeedCursors(): void {
  cursors.clear();
  graphqlCache.evict({ id: 'ROOT_QUERY', fieldName: 'getPassingsFeed' satisfies keyof Query });
  for (const feed of openFeeds) feed.refreshAllPassings().catch(() => undefined);
}

/**
 * Keeps an event's store in sync with the backend. Loads all passings at long intervals, and new passings every few
 * seconds. Bypasses the client cache, which takes seconds to process a large event.
 */
export class PassingsFeed {
  /** Increases with each load, so that responses to earlier requests are ignored. */
  #generation = 0;
  #hasLoaded = false;
  #timers: ReturnType<typeof setInterval>[] = [];
  #isCatchUpRunning = false;
  #isFullRefreshRunning = false;
  #lastFullRefresh = -Infinity;

  constructor(
    readonly client: ApolloClient,
    readonly eventToken: string,
    readonly store: EventPassingsStore,
    readonly limit: number | null = null,
  ) {}

  start(): void {
    const rememberedCursor = cursors.get(this.eventToken);
    openFeeds.add(this);
    this.#load(null).catch(() => undefined);
    if (rememberedCursor) this.refreshFromCursor(rememberedCursor).catch(() => undefined);
    this.#timers = [
      setInterval(() => this.#runCatchUp(), CATCH_UP_INTERVAL_MS),
      setInterval(() => this.#runFullRefresh(), PASSINGS_FULL_REFRESH_MS),
    ];
  }

  stop(): void {
    openFeeds.delete(this);
    for (const timer of this.#timers) clearInterval(timer);
    this.#generation += 1;
    this.#hasLoaded = false;
    this.store.clear();
  }

  /** By default, requests the passings after the newest known passing. */
  async refreshFromCursor(cursor = cursors.get(this.eventToken)): Promise<Passing[]> {
    if (!cursor) return this.refreshAllPassings();

    const generation = this.#generation;
    this.store.setLoadingState({ isCatchupLoading: true });
    try {
      const passings = await this.#request(cursor);
      if (generation === this.#generation) {
        this.store.prependPassings(passings);
        this.#rememberCursor(passings);
      }
      return passings;
    } finally {
      this.store.setLoadingState({ isCatchupLoading: false });
    }
  }

  /** Also removes passings that the backend no longer has. */
  refreshAllPassings(): Promise<Passing[]> {
    cursors.delete(this.eventToken);
    return this.#load(greatestPassingToken(this.store.getPassingsByScope()));
  }

  async #load(greatestHeldToken: string | null): Promise<Passing[]> {
    this.#generation += 1;
    const generation = this.#generation;
    const finish = (error: Error | null) => {
      if (generation === this.#generation) {
        this.store.setLoadingState({ loading: false, isRefreshing: false, error });
      }
    };

    this.store.setLoadingState({ loading: !this.#hasLoaded, isRefreshing: this.#hasLoaded });
    try {
      const passings = await this.#request(null);
      if (generation === this.#generation) this.#replaceAll(passings, greatestHeldToken);
      finish(null);
      return passings;
    } catch (error) {
      finish(error as Error);
      throw error;
    }
  }

  /** Keeps passings that are newer than the response, because live passings can arrive before it. */
  #replaceAll(passings: Passing[], greatestHeldToken: string | null): void {
    const limits = [greatestPassingToken(passings), greatestHeldToken].filter((token) => token !== null);
    const newer = this.store.getPassingsByScope().filter((passing) => {
      const token = normalizePassingToken(passing.passing_token) ?? '';
      return limits.every((limit) => comparePassingTokens(token, limit) > 0);
    });
    this.store.replacePassings(passings, { areComplete: true });
    this.store.prependPassings(newer);
    this.#rememberCursor(passings);
    this.#hasLoaded = true;
  }

  async #request(cursor: string | null): Promise<Passing[]> {
    const { data } = await this.client.query({
      query: GetPassingsFeedDocument,
      variables: {
        event_token: this.eventToken,
        cursor,
        before: null,
        ...(this.limit !== null && { limit: this.limit }),
        race_token: null,
        checkpoint_token: null,
      },
      fetchPolicy: 'no-cache',
    });
    return data?.getPassingsFeed ?? [];
  }

  #rememberCursor(passings: Passing[]): void {
    const greatest = greatestPassingToken(passings);
    if (greatest !== null) cursors.set(this.eventToken, greatest);
  }

  #runCatchUp(): void {
    if (this.#isCatchUpRunning) return;
    this.#isCatchUpRunning = true;
    const finish = () => void (this.#isCatchUpRunning = false);
    this.refreshFromCursor().then(finish, finish);
  }

  #runFullRefresh(): void {
    if (this.#isFullRefreshRunning || perfNow() - this.#lastFullRefresh < PASSINGS_FULL_REFRESH_MS) return;
    this.#isFullRefreshRunning = true;
    const finish = () => {
      this.#isFullRefreshRunning = false;
      this.#lastFullRefresh = perfNow();
    };
    this.refreshAllPassings().then(finish, finish);
  }
}
