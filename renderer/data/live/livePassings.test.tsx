/*
 * Checks the path of live passings from the backend's subscription messages through the batch
 * queue to the passings store, the passing events and the toasts. The first tests run the queue
 * and the grouping alone; the others render a page on a fake backend and share its state, which is
 * built anew before each of them. The clock is faked, so batches and notices move on when a test
 * advances it, and messages sent without a pause end up in one batch.
 */
import { act, cleanup, renderHook, screen } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type { Passing } from '../../domain/generated/records';
import { subscribePassingEvents, type PassingEvent } from '../../domain/stores/passingEvents';
import { getPassingsStore } from '../../domain/stores/passingsStore';
import { SubscriptionsWithNotices } from '../../shell/passing-notices/SubscriptionsWithNotices';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { showErrorToast } from '../../ui/toasts/toasts';
import { AppConfigurationProvider } from '../AppConfigurationProvider';
import { reportMissedMessages } from '../links/missedMessages';
import { groupPassingEvents, useBatchQueue } from './batchQueue';
import { subscribeSimulatedPassings } from './simulatedPassings';

// Prevents requests to the internet.
vi.mock('../useConnectivity', () => ({ useConnectivity: () => 'offline' }));
// Without the cloud, the passings in these tests come from the fake local backend alone.
vi.mock('../cloudOnline', () => ({ useCloudOnline: () => false }));

// Runs before the nested `beforeEach`, so the page is rendered when the clock is already fake.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  // Unmounts before the real clock returns, so that timers started on the fake clock are also
  // cleared on it.
  cleanup();
  vi.useRealTimers();
});

/** Advances the time in small steps, so that a render caused by one timer can start the next. */
async function pass(ms: number): Promise<void> {
  // Rounds up to whole steps of 50 ms: `pass(250)` takes five steps, and `pass(10)` would still
  // advance by 50.
  for (let passed = 0; passed < ms; passed += 50) await act(() => vi.advanceTimersByTimeAsync(50));
}

describe('useBatchQueue', () => {
  const options = { batchWindowMs: 250, maxBatchSize: 250 };

  it('delivers items together after the batch window', () => {
    const onFlush = vi.fn();
    const { result } = renderHook(() => useBatchQueue<number>({ ...options, onFlush }));
    const { enqueue, enqueueMany, flush } = result.current;

    // The first item starts the window, and later ones do not extend it. With items at 0 ms and
    // 200 ms, nothing is delivered at 249 ms and everything at 250 ms, without the null.
    enqueue(1);
    vi.advanceTimersByTime(200);
    enqueueMany([2, null, 3]);
    vi.advanceTimersByTime(49);
    expect(onFlush).not.toHaveBeenCalled();
    vi.advanceTimersByTime(1);
    expect(onFlush.mock.lastCall).toEqual([[1, 2, 3]]);

    // The clock stands still here, so it is the 250th item that fills the batch and delivers it at
    // once. Item 251 starts a new batch, which `flush` delivers early.
    for (let item = 1; item <= 251; item += 1) enqueue(item);
    expect(onFlush.mock.lastCall![0]).toHaveLength(250);
    flush();
    expect(onFlush.mock.lastCall).toEqual([[251]]);

    // Empty items neither start a timer nor cause a delivery. The three calls are those of the
    // elapsed window, the full batch and the explicit flush.
    enqueueMany([null, undefined]);
    flush();
    expect(vi.getTimerCount()).toBe(0);
    expect(onFlush).toHaveBeenCalledTimes(3);
  });

  it('drops waiting items when the component unmounts', () => {
    const onFlush = vi.fn();
    const { result, unmount } = renderHook(() => useBatchQueue<number>({ ...options, onFlush }));
    result.current.enqueue(1);
    unmount();
    // Four times the window, so a timer that survived the unmount would have fired.
    vi.advanceTimersByTime(1000);
    expect(onFlush).not.toHaveBeenCalled();
  });
});

it('groups passings by race and checkpoint', () => {
  const status = { participant_status: 'IN_RACE' };
  const events = groupPassingEvents([
    { passing_token: '1', race_token: 'A', checkpoint_token: 'C1', participant_token: ' P1 ', ...status },
    { passing_token: '2', race_token: 'B', checkpoint_token: '', participant_token: 'P2' },
    { passing_token: '3', race_token: 'A', checkpoint_token: 'C1', participant_token: 'P1', ...status },
    { passing_token: '4', race_token: 'B', timestamp: '10:00' },
    { passing_token: '5', event_token: 'E', race_token: '' },
    { event_token: 'E', checkpoint_token: 'C1' },
    {},
  ]);
  // Passings 1 and 3 share a group that keeps the last passing token and lists the trimmed
  // participant once. Passings 2 and 4 belong together because an empty checkpoint counts like a
  // missing one. Without a race, passings are grouped by event and counted as orphans, which gives
  // 2 for event E and 1 for the empty object.
  expect(
    events.map(({ race_token, checkpoint_token, passing_token, participant_tokens, orphanCount }) => [
      race_token,
      checkpoint_token,
      passing_token,
      participant_tokens,
      orphanCount,
    ]),
  ).toEqual([
    ['A', 'C1', '3', ['P1'], undefined],
    ['B', '', '4', ['P2'], undefined],
    [null, null, '5', [], 2],
    [null, null, null, [], 1],
  ]);
  // Updates are kept per passing and not per participant, so P1 has two. The passings of race B
  // carry no status and yield none.
  expect(events.map(({ participantUpdates }) => participantUpdates!.length)).toEqual([2, 0, 0, 0]);
});

describe('a live passing', () => {
  // Passings at C2 still reach the store and the events, but cause no toast.
  const checkpoints = [
    { checkpoint_token: 'C1', show_notifications: true },
    { checkpoint_token: 'C2', show_notifications: false },
  ];
  const eventConfiguration = {
    event_token: 'E1',
    checkpoints,
    notifications: { valid_passings: true, bounced_passings: false },
    gender_mapping: { value_for_male: 'M', value_for_female: 'F' },
  };
  const passing = (token: number, fields: Partial<Passing> = {}): Passing => ({
    event_token: 'E1',
    race_token: 'A',
    checkpoint_token: 'C1',
    checkpoint_name: 'Finish line',
    passing_token: String(token),
    bib: String(token),
    status: 'VALID',
    ...fields,
  });
  const toasts = () => screen.queryAllByRole('alert').map((toast) => toast.textContent);

  let backend: FakeBackend;
  let events: PassingEvent[];
  let stopListening: () => void;
  beforeEach(async () => {
    events = [];
    // Listens before the page is rendered, so that no event of the page is missed.
    stopListening = subscribePassingEvents((event) => events.push(event));
    backend = new FakeBackend({ getEventConfiguration: () => eventConfiguration });
    renderInPage(
      <AppConfigurationProvider company_api_token="" event_token="E1">
        <SubscriptionsWithNotices event_token="E1">{null}</SubscriptionsWithNotices>
      </AppConfigurationProvider>,
      { backend },
    );
    // Gives the page time to load the configuration and to subscribe before a test sends
    // something.
    await pass(50);
  });
  afterEach(() => {
    stopListening();
    // The store is looked up by event and outlives the page, so passings left in it would show up
    // in the next test.
    getPassingsStore('E1').clear();
  });

  const sendMany = (passings: Passing[]) =>
    backend.send('PassingsAdded', {
      passingsAdded: { event_token: 'E1', count: passings.length, passings },
    });

  it('reaches notices, store and views within the batch window', async () => {
    // The store keeps passings only while a consumer is registered, so without this the count
    // below would be 0.
    const release = getPassingsStore('E1').registerFullPassingsConsumer();
    backend.send('PassingAdded', { passingAdded: passing(7, { lap_id: 2 }) });
    sendMany([passing(8, { checkpoint_token: 'C2' }), passing(9, { status: 'VALIDATED_BY_USER' })]);
    expect(events).toEqual([]);

    await pass(250);
    // Three passings make two events, because 7 and 9 share race and checkpoint. Only 7 has a
    // toast: notices are off at C2, and 9 has a status other than `VALID`.
    expect(events.map(({ checkpoint_token }) => checkpoint_token)).toEqual(['C1', 'C2']);
    expect(getPassingsStore('E1').getRetainedPassingsCount()).toBe(3);
    expect(toasts()).toEqual(['7VALIDFinish line • Lap:2']);
    release();
  });

  it('is not stored if no screen needs the passings', async () => {
    sendMany([passing(1)]);
    await pass(250);
    expect(events).toHaveLength(1);
    expect(toasts()).toHaveLength(1);
    expect(getPassingsStore('E1').hasPassings()).toBe(false);
  });

  it('causes no notice if it was imported from a large file', async () => {
    sendMany([]);
    await pass(250);
    // The event names no race or checkpoint, so it concerns the whole event. It does not come from
    // the queue, which received nothing.
    expect(events).toEqual([{ source: 'local', event_token: 'E1' }]);
    expect(toasts()).toEqual([]);
  });

  it('makes the views reload if it was missed during a disconnect', async () => {
    reportMissedMessages();
    await pass(500);
    expect(events).toEqual([{ source: 'local', event_token: 'E1' }]);
  });

  it('updates the progress of a simulation', async () => {
    const onSimulated = vi.fn();
    const stop = subscribeSimulatedPassings(onSimulated);
    const simulated = passing(2, { progress_count: 2, total_passings: 9 });
    sendMany([passing(1), simulated]);
    await pass(250);
    sendMany([passing(3)]);
    await pass(250);
    // One call with one batch: passing 1 is filtered out for lack of progress fields, and the
    // second batch, which has none at all, causes no call.
    expect(onSimulated.mock.calls).toEqual([[[simulated]]]);
    stop();
  });

  it('has its own notice unless four or more passings arrive within a second', async () => {
    sendMany([passing(1), passing(2), passing(3)]);
    await pass(250);
    // The first character of a toast is the bib, which has one digit here.
    expect(toasts().map((text) => text![0])).toEqual(['1', '2', '3']);

    sendMany([4, 5, 6, 7].map((token) => passing(token)));
    sendMany([passing(8, { checkpoint_name: null })]);
    await pass(250);
    // The five new passings are held back for a summary, so the three earlier toasts are still the
    // only ones.
    expect(toasts()).toHaveLength(3);

    await pass(1500);
    // The summary combines both messages, 4 + 1 passings, and counts the missing checkpoint name
    // as unassigned. The earlier toasts have expired by now.
    expect(toasts()).toEqual([
      '5 passings processedTop checkpoints: Finish line (4), Unassigned checkpoint (1)Status summary:VALID • 5',
    ]);
    await pass(3000);
    expect(toasts()).toEqual([]);
  });

  it('has a notice that disappears within seconds, even if more passings arrive', async () => {
    // Two passings per second for 20 seconds stay below the limit for a summary.
    for (let token = 0; token < 40; token++) {
      sendMany([passing(token)]);
      await pass(500);
    }
    await pass(6000);
    expect(toasts()).toEqual([]);
  });

  it('always has its own notice if it is invalid and was entered by hand', async () => {
    const typed = passing(99, { device_token: 'MANUAL', status: 'TIME_INVALID' });
    sendMany([...[1, 2, 3, 4].map((token) => passing(token)), typed]);
    await pass(250);
    // The passing entered by hand is left out of the summary, which therefore counts 4 and not 5.
    expect(toasts()).toEqual([expect.stringMatching(/^99/), expect.stringMatching(/^4 passings/)]);
  });

  it('does not push error messages off the screen', async () => {
    for (let token = 0; token < 20; token++) {
      // Fifteen more passings follow the error within 3750 ms, so their notices compete with it
      // for space.
      if (token === 5) act(() => showErrorToast('Refused'));
      sendMany([passing(token)]);
      await pass(250);
    }
    expect(toasts()).toContain('Refused');
  });
});
