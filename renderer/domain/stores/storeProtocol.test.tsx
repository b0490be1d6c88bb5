/*
 * Checks how snapshots travel from a store to components: a store notifies its listeners, the dock
 * state pauses readers inside a provider, and useDeferredSnapshot holds back values during a pause
 * or a delay. The timing tests use fake timers, so time passes only through wait.
 */
import { act, render, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import {
  DockInteractionProvider,
  setDockDragging,
  useDockInteraction,
  useIsDockDragging,
} from './dockInteraction';
import { ObservableStore } from './storeProtocol';
import { useDeferredSnapshot } from './useDeferredSnapshot';

/**
 * write is protected, so the test needs a subclass to change the snapshot.
 */
class Counter extends ObservableStore<{ count: number }> {
  add() {
    this.write({ count: this.getSnapshot().count + 1 });
  }
}

it('notifies every listener once, even if another listener fails', () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const counter = new Counter('Counter', { count: 0 });
  const seen: number[] = [];
  const listener = () => void seen.push(counter.getSnapshot().count);
  counter.subscribe(() => {
    throw new Error('broken');
  });
  // The failing listener is subscribed first, so this one runs only if the error is caught. It is
  // added twice, but the set keeps it once, so one unsubscribe removes it and the second add is
  // not seen.
  const unsubscribe = counter.subscribe(listener);
  counter.subscribe(listener);

  counter.add();
  unsubscribe();
  counter.add();
  expect(seen).toEqual([1]);
  expect(logged).toHaveBeenCalledWith('[Counter] listener error', new Error('broken'));
  logged.mockRestore();
});

describe('dock interaction', () => {
  it('continues until no dock is being dragged', () => {
    const { result } = renderHook(useDockInteraction);
    const idle = result.current;
    // Blank and null ids are ignored, and ending a drag that never started changes nothing, so the
    // snapshot stays the same object.
    act(() => setDockDragging('  ', true));
    act(() => setDockDragging(null, true));
    act(() => setDockDragging('clocks', false));
    expect(result.current).toBe(idle);

    act(() => setDockDragging(' videos ', true));
    act(() => setDockDragging('clocks', true));
    expect(result.current).toEqual({ isDragging: true, activeDockIds: ['videos', 'clocks'] });
    act(() => setDockDragging('videos', false));
    expect(result.current.isDragging).toBe(true);
    act(() => setDockDragging('clocks', false));
    expect(result.current).toEqual({ isDragging: false, activeDockIds: [] });
  });

  it('pauses only components inside a DockInteractionProvider', () => {
    const Reader = () => <>{useIsDockDragging() ? 'paused' : 'live'}</>;
    const { container } = render(
      <>
        <Reader />
        <DockInteractionProvider>
          <Reader />
        </DockInteractionProvider>
      </>,
    );
    act(() => setDockDragging('videos', true));
    expect(container.textContent).toBe('livepaused');
    // The drag state is shared outside the components, so it has to be ended here for later tests.
    act(() => setDockDragging('videos', false));
    expect(container.textContent).toBe('livelive');
  });
});

describe('useDeferredSnapshot', () => {
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const renderDeferred = (delayMs: number) => {
    const hook = renderHook(
      ({ value, pause }: { value: string; pause?: boolean }) =>
        useDeferredSnapshot(value, delayMs, { pause }),
      { initialProps: { value: 'a' } as { value: string; pause?: boolean } },
    );
    return { ...hook, wait: (ms: number) => act(() => void vi.advanceTimersByTime(ms)) };
  };

  it('keeps its value during a pause', () => {
    const { result, rerender } = renderDeferred(0);
    rerender({ value: 'b' });
    expect(result.current).toBe('b');
    rerender({ value: 'c', pause: true });
    expect(result.current).toBe('b');
    rerender({ value: 'd', pause: false });
    expect(result.current).toBe('d');
  });

  it('changes at most once per delay', () => {
    const { result, rerender, wait } = renderDeferred(200);
    // The timer starts here and runs for 200 ms. The values at 50 and 150 ms do not extend it, so
    // at 200 ms the result goes straight from a to d.
    rerender({ value: 'b' });
    wait(50);
    rerender({ value: 'c' });
    wait(100);
    rerender({ value: 'd' });
    expect(result.current).toBe('a');
    wait(50);
    expect(result.current).toBe('d');
    expect(vi.getTimerCount()).toBe(0);
  });

  it('returns the newest value immediately after a pause', () => {
    const { result, rerender, wait } = renderDeferred(200);
    rerender({ value: 'b' });
    // The pause stops the timer that b started, so nothing changes during the next 1000 ms. The
    // resume shows c without any wait.
    rerender({ value: 'c', pause: true });
    wait(1000);
    expect(result.current).toBe('a');
    rerender({ value: 'c', pause: false });
    expect(result.current).toBe('c');
  });
});
