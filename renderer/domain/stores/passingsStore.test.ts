/*
 * Builds stores from small passing records, applies loads, live batches, removals and updates, and
 * compares the resulting token order, scoped lists and summary counts. Passings are mostly told
 * apart by token, and lists are written newest first, as the store returns them. One test applies
 * random changes and checks the running counts against a full recount. The last test goes through
 * the shared registry, so it clears its store when it is done.
 */
import { describe, expect, it, vi } from 'vitest';
import type { Passing } from '../generated/records';
import { summarizePassings } from '../rules/passingClassification';
import {
  clearPassingsStore,
  EventPassingsStore,
  getPassingsStore,
  ingestLivePassings,
  type PassingScope,
} from './passingsStore';

/**
 * `fields` is spread last, so a test can override a default, even with null.
 */
const passing = (token: number | string, fields: Partial<Passing> = {}): Passing => ({
  passing_token: String(token),
  race_token: 'A',
  checkpoint_token: 'finish',
  status: 'VALID',
  ...fields,
});
/**
 * Counts down, because the store takes the first element as the newest: `series(1, 3)` gives the
 * tokens 3, 2, 1.
 */
const series = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => passing(to - index));
const tokens = (store: EventPassingsStore, scope?: PassingScope) =>
  store.getPassingsByScope(scope).map(({ passing_token }) => passing_token);

/**
 * Fills the store through the load path, so the number of passings given here also decides the
 * limit that later live passings meet.
 */
function storeWith(...passings: Passing[]): EventPassingsStore {
  const store = new EventPassingsStore('event');
  store.replacePassings(passings);
  return store;
}

describe('order', () => {
  it('adds new passings above the initial list', () => {
    // Nothing is held yet, so the given order is kept as it is. The store does not sort by token.
    const store = storeWith(passing(3), passing(1), passing(2));
    expect(tokens(store)).toEqual(['3', '1', '2']);

    // 5 and 4 are new and go on top in the order of the response. 3 and 2 keep their held order,
    // although the response has them the other way round, and 1 is dropped because the response
    // lacks it.
    store.replacePassings([passing(2), passing(5), passing(3), passing(4)]);
    expect(tokens(store)).toEqual(['5', '4', '3', '2']);
    expect(store.getHeadPassingToken()).toBe('5');
  });

  it('adds live passings at the top, without duplicates', () => {
    const store = storeWith(passing(1));
    // 3 occurs twice in the batch. Both copies are merged into one record at the place of the
    // first, so bib comes from one copy and chip from the other.
    store.prependPassings([passing(3, { bib: '7' }), passing(2), passing(1), passing(3, { chip: 'c' })]);
    expect(tokens(store)).toEqual(['3', '2', '1']);
    expect(tokens(store, { raceToken: 'A' })).toEqual(['3', '2', '1']);
    expect(store.getPassingsByScope()[0]).toMatchObject({ bib: '7', chip: 'c' });
    expect(store.getSnapshot().summary.totalPassings).toBe(3);
  });
});

it('keeps a known value if an update contains null for it', () => {
  const store = storeWith(passing(1, { bib: '7', chip: null }));
  // The null bib loses to the known '7', and chip is filled in. The null name is stored, because
  // there is no known value that it could erase.
  store.prependPassings([{ passing_token: '1', bib: null, chip: 'c', name: null }]);
  expect(store.getPassingsByScope()).toEqual([passing(1, { bib: '7', chip: 'c', name: null })]);
});

describe('removal', () => {
  it('ignores removed passings until the store is cleared', () => {
    const store = storeWith(passing(1), passing(2));
    // ' 2 ' and '2' are trimmed to the same token, and null is skipped.
    store.removePassings([' 2 ', '2', null]);
    store.prependPassings([passing(2)]);
    store.replacePassings([passing(2), passing(1)]);
    expect(tokens(store)).toEqual(['1']);

    store.clear();
    store.prependPassings([passing(2)]);
    expect(tokens(store)).toEqual(['2']);
  });

  it('clears the passings of one race, or all passings if no race is given', () => {
    const store = storeWith(passing(1), passing(2, { race_token: 'B' }));
    // This goes through `removePassings`, so the passings of race B stay blocked afterwards,
    // unlike after a full clear.
    store.clearRace('B');
    expect(tokens(store)).toEqual(['1']);
    // A blank race token counts as no race, so the whole store is reset and the version returns to
    // 0.
    store.clearRace('  ');
    expect(store.getSnapshot()).toMatchObject({ passingsVersion: 0, summary: { totalPassings: 0 } });
  });
});

describe('limit of live passings', () => {
  it('drops the oldest passings when there are more than 50,000', () => {
    // 49,990 loaded and 40 live passings make 50,030. The 30 oldest are dropped, so the last one
    // left is 31.
    const store = storeWith(...series(1, 49_990));
    store.prependPassings(series(49_991, 50_030));
    expect(store.getRetainedPassingsCount()).toBe(50_000);
    expect(store.getSnapshot().summary.statusCounts).toEqual({ VALID: 50_000 });
    expect(tokens(store, { raceToken: 'A', checkpointToken: 'finish' })).toHaveLength(50_000);
    expect(tokens(store).at(-1)).toBe('31');
  });

  it('keeps a loaded list of more than 50,000 passings when live passings arrive', () => {
    // Loading 60,000 passings raises the limit to 110,000, so one more live passing pushes nothing
    // out.
    const store = storeWith(...series(1, 60_000));
    store.prependPassings([passing(60_001)]);
    expect(store.getRetainedPassingsCount()).toBe(60_001);

    // A list of exactly 50,000 does not raise the limit, so it falls back to 50,000 and the next
    // live passing replaces the oldest one.
    store.replacePassings(series(1, 50_000));
    store.prependPassings([passing(60_001)]);
    expect(store.getRetainedPassingsCount()).toBe(50_000);
  });
});

describe('getPassingsByScope', () => {
  it('returns a passing under its new race after its race has changed', () => {
    const store = storeWith(passing(3), passing(2), passing(1, { race_token: ' B ' }));
    // Passing 2 must leave the lists of race A and join those of race B, whose own passing was
    // stored with spaces around its token. The unknown token is skipped.
    store.updatePassings(['2', 'unknown'], (record) => ({ ...record, race_token: 'B', type: 'MANUAL' }));
    expect(tokens(store, { raceToken: 'A' })).toEqual(['3']);
    expect(tokens(store, { raceToken: 'B ' })).toEqual(['2', '1']);
    expect(tokens(store, { raceToken: 'B', checkpointToken: 'finish' })).toEqual(['2', '1']);
    expect(tokens(store, { checkpointToken: 'start' })).toEqual([]);
    expect(store.getSnapshot().summary.sourceCounts).toEqual({ OTHER: 2, MANUAL: 1 });
  });

  it('returns the same array until the passings change', () => {
    const store = storeWith(passing(1));
    const list = store.getPassingsByScope({ raceToken: 'A' });
    // Loading flags do not touch the passings, so the cached array must survive. Screens can then
    // compare lists by identity.
    store.setLoadingState({ loading: true });
    expect(store.getPassingsByScope({ raceToken: 'A' })).toBe(list);
    store.prependPassings([passing(2)]);
    expect(store.getPassingsByScope({ raceToken: 'A' })).not.toBe(list);
  });
});

it('updates the remaining passings if one update fails', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const store = storeWith(passing(1), passing(2));
  // The updater throws for passing 1, which must keep its old record and its place in the counts,
  // while passing 2 is still updated.
  store.updatePassings(['1', '2'], (record) => {
    if (record.passing_token === '1') throw new Error('broken');
    return { ...record, status: 'INVALIDATED_BY_USER' };
  });
  expect(store.getSnapshot().summary.statusCounts).toEqual({ VALID: 1, INVALIDATED_BY_USER: 1 });
  expect(logged).toHaveBeenCalledOnce();
  logged.mockRestore();
});

it('does not notify listeners if nothing changes', () => {
  const store = storeWith(passing(1));
  const listener = vi.fn();
  store.subscribe(listener);
  // None of these calls contains a usable token, since a blank one is normalized to null. They
  // return before a new version is published.
  store.prependPassings([]);
  store.removePassings([' ']);
  store.updatePassings([], (record) => record);
  expect(listener).not.toHaveBeenCalled();
});

it('keeps its lists and counts consistent during random changes', () => {
  const random = randomNumbers(7);
  const pick = (count: number) => Math.floor(random() * count);
  // With 300 possible tokens and batches of up to 20, many passings hit one that is already held,
  // so merges and changes of race are exercised as well as additions.
  const randomPassing = () =>
    passing(pick(300), {
      race_token: [null, 'A', 'B', 'C'][pick(4)],
      checkpoint_token: [null, 'start', 'finish'][pick(3)],
      status: ['VALID', 'ORPHAN', null][pick(3)],
      device_name: [null, 'Reader 1', 'Reader 2'][pick(3)],
    });
  const store = new EventPassingsStore('event');

  for (let round = 0; round < 400; round++) {
    const batch = Array.from({ length: 1 + pick(20) }, randomPassing);
    const batchTokens = batch.map(({ passing_token }) => passing_token);
    // Out of 20 draws, on average one clears, one replaces, one removes, three update and fourteen
    // prepend. Clearing also makes removed tokens usable again.
    const change = pick(20);
    if (change === 0) store.clear();
    else if (change === 1) store.replacePassings(batch);
    else if (change === 2) store.removePassings(batchTokens.slice(0, 3));
    else if (change < 6) store.updatePassings(batchTokens, (record) => ({ ...record, race_token: 'C' }));
    else store.prependPassings(batch);

    const all = store.getPassingsByScope();
    // The store adjusts its summary by differences. A full recount shows whether an adjustment was
    // missed or made twice.
    expect(store.getSnapshot().summary).toEqual(summarizePassings(all));
    expect(new Set(all.map(({ passing_token }) => passing_token)).size).toBe(
      store.getRetainedPassingsCount(),
    );
    for (const raceToken of ['A', 'B', 'C']) {
      const ofRace = all.filter(({ race_token }) => race_token === raceToken);
      // Sets are compared, so this checks which passings belong to the race, not their order.
      expect(new Set(store.getPassingsByScope({ raceToken }))).toEqual(new Set(ofRace));
      expect(new Set(store.getPassingsByScope({ raceToken, checkpointToken: 'finish' }))).toEqual(
        new Set(ofRace.filter(({ checkpoint_token }) => checkpoint_token === 'finish')),
      );
    }
  }
});

/** Returns the same sequence of numbers in every run. */
function randomNumbers(seed: number): () => number {
  let state = seed;
  return () => {
    // The product stays far below 2^53, so the arithmetic is exact. From a seed of 7 the first
    // state is 337,897.
    state = (state * 48_271) % 2_147_483_647;
    // The state stays between 0 and the divisor, so the result is below 1 and `pick(count)` stays
    // below `count`.
    return state / 2_147_483_647;
  };
}

it('accepts live passings only while a screen needs them', () => {
  const store = getPassingsStore('live');
  // No screen is registered yet, so the batch is dropped and not kept for later.
  ingestLivePassings('live', [passing(1)]);
  expect(store.hasPassings()).toBe(false);

  const release = store.registerFullPassingsConsumer();
  const releaseOther = store.registerFullPassingsConsumer();
  release();
  // A second call of the same function must not count again. Otherwise the other screen's
  // registration would be lost and the next batch dropped.
  release();
  ingestLivePassings('live', [passing(1)]);
  expect(store.hasPassings()).toBe(true);
  releaseOther();
  expect(store.hasFullPassingsConsumers()).toBe(false);

  clearPassingsStore('live');
  expect(getPassingsStore('live').hasPassings()).toBe(false);
});
