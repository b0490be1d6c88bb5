/*
 * Keeps the passings of an event in memory, newest first, together with a summary that is adjusted
 * with every change. Loaded lists rebuild the held passings, while live batches touch just the
 * records they contain. Both are first merged with what is held, and removed tokens are skipped.
 * Each change works on its own summary object and ends by publishing it, which drops the cached
 * lists and raises the version. The functions at the end share one store per event token and let
 * live passings in when a screen has registered.
 */
import type { Passing } from '../generated/records';
import {
  adjustPassingsSummary,
  copyPassingsSummary,
  emptyPassingsSummary,
  isSameClassification,
  type EventPassingsSummary,
} from '../rules/passingClassification';
import { HeldPassings, type HeldPassing } from './heldPassings';
import { normalizePassingToken } from './passingTokens';
import { perfNow, recordPerfMetric } from './rendererPerformance';
import { ObservableStore } from './storeProtocol';

/**
 * The store normally contains at most this many passings: each further live passing replaces the oldest one. If the
 * loaded list is already longer, the store keeps the whole list and up to this many live passings.
 */
const LIVE_PASSINGS_LIMIT = 50_000;

/**
 * The passings themselves are not part of the snapshot. A change of `passingsVersion` tells
 * listeners to read them again with `getPassingsByScope`. `clear` sets the version back to 0.
 */
export type PassingsStoreSnapshot = {
  passingsVersion: number;
  summary: EventPassingsSummary;
  loading: boolean;
  isRefreshing: boolean;
  isCatchupLoading: boolean;
  error: Error | null;
};

/**
 * A field that is missing, null or blank does not restrict the result.
 */
export type PassingScope = { raceToken?: string | null; checkpointToken?: string | null };

/**
 * Null and undefined count as an empty list. For `replacePassings` this means that nothing stays
 * held.
 */
type PassingList = readonly Passing[] | null | undefined;

function emptySnapshot(): PassingsStoreSnapshot {
  return {
    passingsVersion: 0,
    summary: emptyPassingsSummary(),
    loading: false,
    isRefreshing: false,
    isCatchupLoading: false,
    error: null,
  };
}

/** The page's only copy of an event's passings. */
export class EventPassingsStore extends ObservableStore<PassingsStoreSnapshot> {
  /**
   * Loading and clearing put a new object here, so a `HeldPassing` must not be kept across those
   * calls.
   */
  #held = new HeldPassings();
  /** Tokens of removed passings. A response that arrives after the removal must not add them again. */
  readonly #tombstones = new Set<string>();
  /**
   * Lists already selected, by scope. They must be dropped whenever `#held` changes, or callers
   * would get outdated passings.
   */
  readonly #passingsByScope = new Map<string, Passing[]>();
  #limit = LIVE_PASSINGS_LIMIT;
  #fullPassingsConsumerCount = 0;

  constructor(readonly eventToken: string | null = null) {
    super('EventPassingsStore', emptySnapshot());
  }

  /** The store stays empty while no screen is registered. Returns a function that unregisters the screen. */
  registerFullPassingsConsumer(): () => void {
    this.#fullPassingsConsumerCount += 1;
    let isRegistered = true;
    return () => {
      // The flag makes repeated calls harmless. Without it, a second call would take away another
      // screen's registration.
      if (isRegistered) this.#fullPassingsConsumerCount -= 1;
      isRegistered = false;
    };
  }

  hasFullPassingsConsumers(): boolean {
    return this.#fullPassingsConsumerCount > 0;
  }

  getRetainedPassingsCount(): number {
    return this.#held.size;
  }

  hasPassings(): boolean {
    return this.#held.size > 0;
  }

  getHeadPassingToken(): string | null {
    // This goes by position, not by the size of the token: after loading 1 and 3 in that order, it
    // is '1'.
    return this.#held.newest?.token ?? null;
  }

  setLoadingState(state: Partial<Omit<PassingsStoreSnapshot, 'passingsVersion' | 'summary'>>): void {
    this.write(state);
  }

  /**
   * Passings that are new to the store come first, and the others keep their order. If `areComplete` is true, null
   * means that a passing has no such value. Otherwise, null means that the value is unknown, and the store keeps its
   * own.
   */
  replacePassings(passings: PassingList, { areComplete = false }: { areComplete?: boolean } = {}): void {
    this.#measured('replacePassings', passings, () => {
      // The merge reads `#held`, so it has to happen before `#held` is replaced below.
      const merged = this.#mergeWithHeld(passings, areComplete);
      // With 9, 7, 8 held and 8, 10, 9 given, `added` is 10 and `kept` is 9, 8. The result is 10,
      // 9, 8, and 7 is dropped.
      const added = [...merged].filter(([, { held }]) => !held).map(([token]) => token);
      const kept = this.#held.tokens().filter((token) => merged.has(token));

      // Starts from zero, because every passing is added and counted anew.
      const summary = emptyPassingsSummary();
      this.#held = new HeldPassings();
      // Each added passing goes on top, so the list is walked from its oldest end.
      for (const token of [...added, ...kept].reverse()) {
        this.#add(token, merged.get(token)!.passing, summary);
      }

      const count = this.#held.size;
      // 60,000 loaded passings give a limit of 110,000, while 50,000 or fewer give 50,000.
      this.#limit = count > LIVE_PASSINGS_LIMIT ? count + LIVE_PASSINGS_LIMIT : LIVE_PASSINGS_LIMIT;
      this.#publish(summary);
    });
  }

  /** The time depends on the number of given passings, not on the size of the store. */
  prependPassings(passings: PassingList): void {
    if (!passings?.length) return;
    this.#measured('prependPassings', passings, () => {
      // Works on a copy, so the snapshot that listeners already have does not change under them.
      const summary = copyPassingsSummary(this.getSnapshot().summary);
      const added: [string, Passing][] = [];
      for (const [token, { held, passing }] of this.#mergeWithHeld(passings)) {
        // A known passing keeps its position. New ones are collected first, because they must be
        // added in reverse.
        if (held) this.#replace(held, passing, summary);
        else added.push([token, passing]);
      }
      for (const [token, passing] of added.reverse()) this.#add(token, passing, summary);
      // Runs after the additions, so if a batch alone exceeds the limit, its own oldest passings
      // are dropped too. `oldest` exists here because the size is above a positive limit.
      while (this.#held.size > this.#limit) this.#remove(this.#held.oldest!, summary);
      this.#publish(summary);
    });
  }

  /** Removed passings can only be added again after `clear`. */
  removePassings(passingTokens: readonly unknown[]): void {
    this.#changeEach(passingTokens, (token, summary) => {
      // The token is blocked even if it is not held, so a passing that is still on its way is kept
      // out as well.
      this.#tombstones.add(token);
      const held = this.#held.get(token);
      if (held) this.#remove(held, summary);
    });
  }

  updatePassings(passingTokens: readonly unknown[], updater: (passing: Passing) => Passing): void {
    this.#changeEach(passingTokens, (token, summary) => {
      const held = this.#held.get(token);
      if (!held) return;
      try {
        // The updater runs before `#replace` starts, so if it throws, the record and the summary
        // are unchanged and the loop goes on with the next token.
        this.#replace(held, updater(held.passing), summary);
      } catch (error) {
        console.error('[EventPassingsStore] failed to update passing', error);
      }
    });
  }

  /** Returns the same array until the passings change. */
  getPassingsByScope(scope?: PassingScope | null): Passing[] {
    const raceToken = normalizePassingToken(scope?.raceToken);
    const checkpointToken = normalizePassingToken(scope?.checkpointToken);
    // JSON keeps the two tokens apart and null distinct from the text 'null'. ' B ' and 'B' are
    // normalized first and share an entry.
    const key = JSON.stringify([raceToken, checkpointToken]);

    const passings = this.#passingsByScope.get(key) ?? this.#held.select(raceToken, checkpointToken);
    this.#passingsByScope.set(key, passings);
    // Callers share this array, so they must not modify it.
    return passings;
  }

  /**
   * Registered screens stay registered, so live passings continue to be accepted afterwards.
   */
  clear(): void {
    this.#held = new HeldPassings();
    this.#tombstones.clear();
    this.#passingsByScope.clear();
    this.#limit = LIVE_PASSINGS_LIMIT;
    this.write(emptySnapshot());
  }

  /** If no race is given, clears everything. */
  clearRace(raceToken: unknown): void {
    const race = normalizePassingToken(raceToken);
    // Clearing one race leaves its tokens blocked, because it goes through `removePassings`. A
    // full clear unblocks them.
    if (race === null) this.clear();
    else this.removePassings(this.#held.select(race, null).map((passing) => passing.passing_token));
  }

  protected override emit(): boolean {
    const start = perfNow();
    const succeeded = super.emit();
    this.#record('emit', start, this.listenerCount, !succeeded);
    return succeeded;
  }

  /** Omits removed passings. */
  #mergeWithHeld(
    passings: PassingList,
    areComplete = false,
  ): Map<string, { held?: HeldPassing; passing: Passing }> {
    const merged = new Map<string, { held?: HeldPassing; passing: Passing }>();
    for (const passing of passings ?? []) {
      const token = normalizePassingToken(passing.passing_token);
      if (token === null || this.#tombstones.has(token)) continue;

      const earlier = merged.get(token);
      // If the token occurred earlier in the same list, its merged record is the base, so the
      // values of both copies survive.
      const held = earlier ? earlier.held : this.#held.get(token);
      const known = earlier?.passing ?? held?.passing;
      merged.set(token, { held, passing: known ? mergePassingFields(known, passing, areComplete) : passing });
    }
    return merged;
  }

  #changeEach(
    passingTokens: readonly unknown[],
    change: (token: string, summary: EventPassingsSummary) => void,
  ) {
    // Tokens that are equal after trimming are handled once. Otherwise an updater would run twice
    // on the same passing.
    const tokens = new Set(passingTokens.map(normalizePassingToken).filter((token) => token !== null));
    if (tokens.size === 0) return;

    const summary = copyPassingsSummary(this.getSnapshot().summary);
    for (const token of tokens) change(token, summary);
    this.#publish(summary);
  }

  /**
   * The token must not be held yet, or the passing would be counted twice. Callers ensure this by
   * starting from an empty `#held` or by passing tokens for which the merge found nothing.
   */
  #add(token: string, passing: Passing, summary: EventPassingsSummary): void {
    adjustPassingsSummary(summary, this.#held.addNewest(token, passing).classification, 1);
  }

  #replace(held: HeldPassing, passing: Passing, summary: EventPassingsSummary): void {
    // Must be read before the replacement, which changes the classification of `held`.
    const before = held.classification;
    this.#held.replace(held, passing);
    if (isSameClassification(before, held.classification)) return;
    adjustPassingsSummary(summary, before, -1);
    adjustPassingsSummary(summary, held.classification, 1);
  }

  #remove(held: HeldPassing, summary: EventPassingsSummary): void {
    this.#held.remove(held);
    adjustPassingsSummary(summary, held.classification, -1);
  }

  #publish(summary: EventPassingsSummary): void {
    // The cache is dropped before the write, so a listener that reacts to the new version does not
    // get an old list.
    this.#passingsByScope.clear();
    this.write({ passingsVersion: this.getSnapshot().passingsVersion + 1, summary });
  }

  #measured(key: string, passings: PassingList, change: () => void): void {
    const start = perfNow();
    change();
    this.#record(key, start, passings?.length ?? 0);
  }

  #record(key: string, start: number, inputSize: number, error = false): void {
    const durationMs = perfNow() - start;
    recordPerfMetric({
      group: 'passingsStore',
      key,
      durationMs,
      inputSize,
      outputSize: this.#held.size,
      error,
    });
  }
}

/** Fields that are missing or unknown in the newer record keep their value. */
function mergePassingFields(known: Passing, incoming: Passing, isComplete: boolean): Passing {
  // Copies the known record, so arrays handed out earlier keep their contents.
  const merged: Record<string, unknown> = { ...known };
  for (const [field, value] of Object.entries(incoming)) {
    // If bib is '7', an incoming null leaves it alone, but erases it when the record is complete.
    // Undefined is skipped in both cases.
    const isUnknown = value === undefined || (value === null && !isComplete && merged[field] != null);
    if (!isUnknown) merged[field] = value;
  }
  return merged;
}

const stores = new Map<string, EventPassingsStore>();

export function getPassingsStore(eventToken: unknown): EventPassingsStore {
  const token = eventToken == null ? null : String(eventToken);
  // The number 42 and the text '42' share a store. A missing token has its own key, while the
  // store's `eventToken` stays null.
  const key = token ?? '__NO_EVENT__';
  const store = stores.get(key) ?? new EventPassingsStore(token);
  stores.set(key, store);
  return store;
}

export function clearPassingsStore(eventToken: unknown, raceToken: unknown = null): void {
  if (eventToken) getPassingsStore(eventToken).clearRace(raceToken);
}

/** Has no effect unless a screen needs all passings. */
export function ingestLivePassings(
  eventToken: unknown,
  passings: PassingList,
  { requireFullConsumer = true }: { requireFullConsumer?: boolean } = {},
): void {
  if (!eventToken || !passings?.length) return;
  const store = getPassingsStore(eventToken);
  // Without a registered screen the batch is not stored. Just its size is recorded below.
  if (!requireFullConsumer || store.hasFullPassingsConsumers()) return store.prependPassings(passings);

  recordPerfMetric({
    group: 'passingsStore',
    key: 'skipLiveIngestNoConsumer',
    durationMs: 0,
    inputSize: passings.length,
    outputSize: store.getRetainedPassingsCount(),
  });
}
