/*
 * Plays the cloud with two version numbers that the test raises separately, and counts how often
 * the hook reads the state and the page. Time moves only through `pass`.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { emitPassingEvent } from '../../domain/stores/passingEvents';
import { useWebPolling } from './useWebPolling';

// The hook does no polling in the desktop application.
vi.mock('../runMode', () => ({ isDesktopApp: false }));
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('reloads the page until it includes the latest passing', async () => {
  const cloud = { state: 5, page: 5 };
  const refetchState = vi.fn(() => Promise.resolve({ read_model_version: cloud.state }));
  const refetchPage = vi.fn(() => Promise.resolve({ read_model_version: cloud.page }));
  const { unmount } = renderHook(() =>
    useWebPolling(
      { event_token: 'E', race_token: 'R' },
      {
        state: { read_model_version: 5 },
        refetchState,
        page: { read_model_version: 5 },
        refetchPage,
        pageKey: 'first page',
      },
    ),
  );
  // The async variant lets promises settle between ticks. Otherwise the first read would still
  // count as running and later ticks would be skipped.
  const pass = (seconds: number) => act(() => vi.advanceTimersByTimeAsync(seconds * 1000));
  emitPassingEvent({ event_token: 'E', race_token: 'other' });
  await pass(2);
  expect(refetchState).not.toHaveBeenCalled();

  emitPassingEvent({ event_token: 'E', race_token: 'R' });
  await pass(2);
  // One read at the passing itself, then one after each of the two seconds.
  expect(refetchState).toHaveBeenCalledTimes(3);
  expect(refetchPage).not.toHaveBeenCalled();

  // The cloud builds the page slightly later than the state.
  cloud.state = 7;
  await pass(3);
  // Three reads report version 7 while the page still answers 5.
  expect(refetchPage).toHaveBeenCalledTimes(3);
  cloud.page = 7;
  await pass(3);
  // One reload brings version 7, and the two later reads cause no more.
  expect(refetchPage).toHaveBeenCalledTimes(4);

  await pass(60);
  // The 60 quiet seconds since the passing are over by now, so the count must stay the same.
  const reads = refetchState.mock.calls.length;
  await pass(60);
  expect(refetchState).toHaveBeenCalledTimes(reads);
  unmount();
});
