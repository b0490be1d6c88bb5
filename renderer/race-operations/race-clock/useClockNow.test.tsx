/*
 * Checks with fake timers that the clock shows each second of the race in turn.
 */
import { act, renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { useClockNow } from './useClockNow';

it('updates the clock at every full second of the race, even if timers run late', () => {
  vi.useFakeTimers({ now: 10_000 });
  // At 10,000 ms the race is 6,750 ms old, so the first reading is 6 and the next tick is due 250
  // ms later.
  const start = 3_250;
  const { result, unmount } = renderHook(() => useClockNow(start));
  const seconds = () => Math.floor((result.current - start) / 1000);
  const shown = [seconds()];
  for (const delay of [0, 0, 400, 30, 0]) {
    act(() => void vi.advanceTimersToNextTimer());
    // Simulates a busy page, where timers run late.
    vi.setSystemTime(Date.now() + delay);
    shown.push(seconds());
  }
  expect(shown).toEqual([6, 7, 8, 9, 10, 11]);
  unmount();
  vi.useRealTimers();
});
