/*
 * Checks when and for which events `useRefetchOnPassingEvents` refetches a view, and that a
 * failing listener doesn't stop the others. Fake timers replace the clock in each test, so a
 * minute of events passes at once and the expected seconds are exact. The timing tests go through
 * `refetchTimes`, which mounts the hook, emits events on a schedule and records the refetches,
 * while the other tests emit events directly.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  emitPassingEvent,
  subscribePassingEvents,
  useRefetchOnPassingEvents,
  type PassingEvent,
} from './passingEvents';

type Options = Parameters<typeof useRefetchOnPassingEvents>[0];

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** Emits events at the given seconds. Returns the seconds at which the view was refetched during the first minute. */
async function refetchTimes(
  options: Options,
  eventSeconds: number[],
  responseMs?: number,
): Promise<number[]> {
  const start = Date.now();
  const times: number[] = [];
  const onRefetch = () => {
    times.push((Date.now() - start) / 1000);
    // Without `responseMs` the refetch ends at once. Otherwise its promise stays pending for that
    // time, like a slow response.
    return responseMs === undefined ? undefined : new Promise((resolve) => setTimeout(resolve, responseMs));
  };
  const { unmount } = renderHook(() => useRefetchOnPassingEvents({ ...options, onRefetch }));
  // The hook is already mounted here, so even an event at second 0 finds its listener.
  for (const second of eventSeconds) setTimeout(() => emitPassingEvent({ race_token: 'A' }), second * 1000);
  // The asynchronous variant also lets promises settle between timers, which the cases with a
  // pending response need.
  await vi.advanceTimersByTimeAsync(60_000);
  unmount();
  return times;
}

describe('refetch timing', () => {
  const timing = { debounceMs: 1_000, minIntervalMs: 10_000 };

  // In the first case, the event at 0 is refetched at 1, after the debounce. The event at 2 would
  // be due at 3, but waits until 10 seconds after the last refetch, at 11. A settle time brings
  // this forward to 5.5, which is 3.5 seconds after the event. In the long burst, the maximum wait
  // ends at 10, the next wait runs from the event at 11 to 21, and the last event at 24 settles at
  // 27.5.
  it.each([
    ['a minimum interval', timing, [0, 2], [1, 11]],
    ['a settle time', { ...timing, settleMs: 3_500 }, [0, 2], [1, 5.5]],
    [
      'a settle time and no refetch during a burst',
      { ...timing, settleMs: 3_500, refreshDuringActivity: false },
      [0, 2, 4],
      [7.5],
    ],
    [
      'a maximum wait during a long burst',
      { settleMs: 3_500, refreshDuringActivity: false, maxWaitMs: 10_000 },
      Array.from({ length: 25 }, (_, second) => second),
      [10, 21, 27.5],
    ],
    ['only a debounce', {}, [0, 0.5, 5], [1, 6]],
    ['neither a settle time nor a refetch during a burst', { refreshDuringActivity: false }, [0, 0.5], [1]],
  ])('schedules refetches with %s', async (_case, options, events, expected) => {
    expect(await refetchTimes(options, events)).toEqual(expected);
  });

  it('never starts a refetch while another one is running', async () => {
    // The first refetch runs from 1 to 4, so the event at 1.5 has to wait, although its debounce
    // would end at 2.5.
    expect(await refetchTimes({ debounceMs: 1_000 }, [0, 1.5], 3_000)).toEqual([1, 4.5]);
    const afterBurst = { settleMs: 1_000, refreshDuringActivity: false };
    expect(await refetchTimes(afterBurst, [0, 1.5], 3_000)).toEqual([1, 5]);
  });
});

it('refetches a view as soon as it becomes active, if it missed events', () => {
  const onRefetch = vi.fn();
  const { rerender } = renderHook(
    ({ isActive }) => useRefetchOnPassingEvents({ isActive, onRefetch, debounceMs: 100 }),
    { initialProps: { isActive: false } },
  );
  emitPassingEvent({ event_token: 'E' });
  vi.advanceTimersByTime(1_000);
  expect(onRefetch).not.toHaveBeenCalled();
  // No timer is advanced after this, so the refetch has to happen during the rerender itself.
  act(() => rerender({ isActive: true }));
  expect(onRefetch).toHaveBeenCalledOnce();
});

describe('event filter', () => {
  // The spaces check that tokens are trimmed before they are compared.
  const update = { participant_token: ' P2 ' } as NonNullable<PassingEvent['participantUpdates']>[0];

  // A field that the event lacks doesn't exclude a view: an event without participants refetches
  // the view of P2. The last event is never emitted, because it has neither a race nor an event
  // token.
  it.each<[PassingEvent, Options, boolean]>([
    [{ race_token: 'A' }, { raceToken: 'A' }, true],
    [{ race_token: 'B' }, { raceToken: 'A' }, false],
    [{ event_token: 'E' }, { raceToken: 'A' }, true],
    [{ race_token: 'A', checkpoint_token: 'c' }, { raceToken: 'A', checkpointToken: 'd' }, false],
    [{ event_token: 'E', eventScopeOnly: true }, {}, true],
    [{ event_token: 'E', eventScopeOnly: true }, { raceToken: 'A' }, false],
    [
      { race_token: 'A', participant_tokens: ['P1'], participantUpdates: [update] },
      { participantToken: 'P2' },
      true,
    ],
    [{ race_token: 'A', participant_tokens: ['P1'] }, { participantToken: 'P2' }, false],
    [{ race_token: 'A' }, { participantToken: 'P2' }, true],
    [{ checkpoint_token: 'c' }, {}, false],
  ])(
    'decides whether the event %j refetches a view with the options %j: %s',
    (event, options, isRefetched) => {
      const onRefetch = vi.fn();
      const { unmount } = renderHook(() => useRefetchOnPassingEvents({ ...options, onRefetch }));
      emitPassingEvent(event);
      // Equals the default debounce, so a due refetch has happened by now.
      vi.advanceTimersByTime(1_000);
      expect(onRefetch).toHaveBeenCalledTimes(isRefetched ? 1 : 0);
      unmount();
    },
  );
});

it('notifies every listener, even if one of them fails', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const listener = vi.fn();
  const stops = [
    subscribePassingEvents(() => {
      throw new Error('broken');
    }),
    subscribePassingEvents(listener),
  ];
  emitPassingEvent({ race_token: 'A' });
  for (const stop of stops) stop();
  // Both listeners are removed by now, so the single call expected below also checks the
  // unsubscribing.
  emitPassingEvent({ race_token: 'A' });
  expect(listener).toHaveBeenCalledOnce();
  expect(logged).toHaveBeenCalledOnce();
  logged.mockRestore();
});
