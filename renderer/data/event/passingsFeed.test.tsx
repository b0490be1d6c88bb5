/*
 * Tests the passings feed against a fake backend and a fake clock, first alone and then through
 * the provider and its hooks. The backend answers one second after each request and logs the
 * cursor and the second of sending, so tests can check both what was requested and when. A null
 * cursor asks for the full list, any other for newer passings only. Most tests start the feed,
 * change what the backend holds, let time pass and then compare the tokens in the store.
 */
import { ApolloLink, Observable } from '@apollo/client';
import { act } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Passing } from '../../domain/generated/records';
import { EventPassingsStore, getPassingsStore } from '../../domain/stores/passingsStore';
import { renderHookInPage, renderInPage } from '../../testing/renderInPage';
import { graphqlCache } from '../cache';
import { PageClient } from '../PageClient';
import { clearPassingsFeedCursors, PassingsFeed } from './passingsFeed';
import { PassingsProvider, usePassingsActions, usePassingsScope } from './PassingsProvider';

const passing = (token: number, fields: Partial<Passing> = {}): Passing => ({
  passing_token: String(token),
  race_token: 'A',
  ...fields,
});

/** Returns its passings after one second, newest first. */
class FakeBackend {
  passings: Passing[] = [];
  isDown = false;
  readonly requests: { cursor: string | null; second: number }[] = [];
  readonly #start = Date.now();

  readonly client = new PageClient({
    cache: graphqlCache,
    link: new ApolloLink(
      ({ variables }) =>
        new Observable((observer) => {
          this.requests.push({ cursor: variables.cursor, second: (Date.now() - this.#start) / 1000 });
          // Chosen when the request is sent, so a later call of hold does not change a response
          // that is already on its way.
          const newer = this.passings.filter(
            (held) => Number(held.passing_token) > Number(variables.cursor ?? 0),
          );
          setTimeout(() => {
            // Unlike the passings, this is read when the response is due, so a test can let a
            // running request fail.
            if (this.isDown) return observer.error(new Error('backend is down'));
            observer.next({ data: { getPassingsFeed: newer } });
            observer.complete();
          }, 1_000);
        }),
    ),
  });

  hold(...tokens: number[]): void {
    this.passings = tokens.map((token) => passing(token));
  }
}

const tokens = (store: EventPassingsStore) =>
  store.getPassingsByScope().map(({ passing_token }) => Number(passing_token));
/**
 * The async variant lets promise callbacks run between the timers, and act applies the resulting
 * React updates.
 */
const seconds = (count: number) => act(() => vi.advanceTimersByTimeAsync(count * 1000));

let backend: FakeBackend;
let store: EventPassingsStore;
let feed: PassingsFeed;
beforeEach(() => {
  // Must come before the backend is created, because the backend reads the clock for its start
  // time.
  vi.useFakeTimers();
  // Cursors outlive a feed, so one left by an earlier test would add a request for newer passings.
  clearPassingsFeedCursors();
  backend = new FakeBackend();
  store = new EventPassingsStore('event');
  feed = new PassingsFeed(backend.client, 'event', store);
});
afterEach(() => {
  feed.stop();
  vi.useRealTimers();
});

describe('loading', () => {
  it('keeps live passings that arrive before the response', async () => {
    backend.hold(6, 5, 4);
    feed.start();
    // Passing 8 is missing from the coming response and must survive it. Passing 5 is in both and
    // must appear once.
    store.prependPassings([passing(8), passing(5, { status: 'VALID' })]);
    expect(store.getSnapshot()).toMatchObject({ loading: true, isRefreshing: false });
    await seconds(1);
    expect(tokens(store)).toEqual([8, 6, 4, 5]);
    expect(store.getSnapshot()).toMatchObject({ loading: false, error: null });
  });

  it('removes passings that the backend has deleted', async () => {
    backend.hold(3, 2, 1);
    feed.start();
    await seconds(1);
    backend.hold(1);
    const refresh = feed.refreshAllPassings();
    // Arrives while the request is running. The response lacks it just as it lacks 2 and 3, but
    // only those two may be removed.
    store.prependPassings([passing(4)]);
    expect(store.getSnapshot()).toMatchObject({ loading: false, isRefreshing: true });
    await seconds(1);
    await refresh;
    expect(tokens(store)).toEqual([4, 1]);

    backend.hold();
    // Not awaited, so the handler keeps a rejection from failing the test run as unhandled.
    feed.refreshAllPassings().catch(() => undefined);
    await seconds(1);
    expect(tokens(store)).toEqual([]);
  });

  it('removes deleted passings once the backend is reachable again', async () => {
    backend.hold(2, 1);
    feed.start();
    await seconds(1);
    backend.hold();
    backend.isDown = true;
    feed.refreshAllPassings().catch(() => undefined);
    await seconds(1);
    // A failed reload says nothing about deletions, so the passings stay.
    expect(tokens(store)).toEqual([2, 1]);
    backend.isDown = false;
    // Only a full load can reveal the deletion, because a request for newer passings would merely
    // return an empty list.
    await seconds(15);
    expect(tokens(store)).toEqual([]);
  });

  it('updates a passing that was removed from its race', async () => {
    backend.hold(1);
    feed.start();
    await seconds(1);
    // The same passing without a race: the reload must also take it out of the list of race A.
    backend.passings = [passing(1, { race_token: null })];
    feed.refreshAllPassings().catch(() => undefined);
    await seconds(1);
    expect(store.getPassingsByScope({ raceToken: 'A' })).toEqual([]);
  });

  it('ignores the response to a request that was sent before a reset', async () => {
    backend.hold(2, 1);
    feed.start();
    // The request already carries passings 2 and 1. They must not appear in the store after the
    // reset below.
    backend.hold();
    clearPassingsFeedCursors();
    store.clear();
    await seconds(1);
    expect(tokens(store)).toEqual([]);
  });

  it('reports an error until the passings have loaded', async () => {
    backend.hold(1);
    backend.isDown = true;
    feed.start();
    await seconds(1);
    // The failure ends the loading state, so a screen can show the error instead of waiting.
    expect(store.getSnapshot()).toMatchObject({ loading: false, error: new Error('backend is down') });
    backend.isDown = false;
    await seconds(15);
    expect(store.getSnapshot().error).toBeNull();
    expect(tokens(store)).toEqual([1]);
  });
});

it('requests new passings every 15 seconds', async () => {
  backend.hold(1);
  feed.start();
  await seconds(2);
  backend.hold(2, 1);
  // The clock now stands at second 32. The request at second 15 brought passing 2, so the one at
  // second 30 starts from cursor 2.
  await seconds(30);
  expect(tokens(store)).toEqual([2, 1]);
  expect(backend.requests).toEqual([
    { cursor: null, second: 0 },
    { cursor: '1', second: 15 },
    { cursor: '2', second: 30 },
  ]);
  await seconds(1_500);
  const fullLoads = backend.requests.filter(({ cursor }) => cursor === null).map(({ second }) => second);
  // Between these full loads lie 300, 600 and 600 seconds. The other requests carry a cursor.
  expect(fullLoads).toEqual([0, 300, 900, 1_500]);
});

it('after a restart, requests newer passings as well as the full list', async () => {
  backend.hold(10, 9);
  feed.start();
  await seconds(1);
  feed.stop();
  // Stopping empties the store, but the cursor 10 is kept and used by the second start.
  expect(tokens(store)).toEqual([]);
  feed.start();
  expect(backend.requests.map(({ cursor }) => cursor)).toEqual([null, null, '10']);
});

describe('PassingsProvider', () => {
  const Screen = ({ registers }: { registers: boolean }) => {
    const { passings, eventSummary } = usePassingsScope(
      { raceToken: 'A' },
      { registerFullConsumer: registers },
    );
    return `${passings.length}/${eventSummary.totalPassings}`;
  };
  const page = (...screens: boolean[]) => (
    <PassingsProvider event_token="open event">
      {screens.map((registers) => (
        <Screen key={String(registers)} registers={registers} />
      ))}
    </PassingsProvider>
  );

  it('loads passings only while a screen needs all of them', async () => {
    // Only passing 2 belongs to race A, so a screen shows one of two passings.
    backend.passings = [passing(2), passing(1, { race_token: 'B' })];
    const { container, rerender, unmount } = renderInPage(page(false), { backend });
    await seconds(60);
    expect(backend.requests).toEqual([]);

    rerender(page(false, true));
    await seconds(1);
    // The texts of the two screens, "1/2" and "1/2", in a row. The screen that does not register
    // sees the loaded passings too.
    expect(container.textContent).toBe('1/21/2');
    rerender(page(false));
    // The last consumer is gone, so the feed has stopped and emptied the store.
    expect(container.textContent).toBe('0/0');
    unmount();
  });

  it('keeps edited passings when the list is reloaded', async () => {
    backend.hold(2, 1);
    const wrapper = ({ children }: { children: React.ReactNode }) => (
      <PassingsProvider event_token="edited event">{children}</PassingsProvider>
    );
    const { result, unmount } = renderHookInPage(() => ({ ...usePassingsScope(), ...usePassingsActions() }), {
      backend,
      wrapper,
    });
    await seconds(1);
    act(() => result.current.updatePassingsStatusLocally(['1'], 'INVALIDATED_BY_USER'));
    // Passing 2 was created without a status and is counted as UNKNOWN.
    expect(result.current.eventSummary.statusCounts).toEqual({ UNKNOWN: 1, INVALIDATED_BY_USER: 1 });
    act(() => void result.current.removePassingsLocally(['2']));
    // Checked before the response, so the removal must have happened locally.
    expect(tokens(getPassingsStore('edited event'))).toEqual([1]);
    await seconds(1);
    // The backend still holds passing 2 and returns it, yet the reload must not bring it back.
    expect(tokens(getPassingsStore('edited event'))).toEqual([1]);
    unmount();
  });
});
