/*
 * Takes the hook through three lives of a view: one that ends ready, one that fails and one that
 * closes midway. The window events are collected in a single list, whose order shows that each
 * start is matched by exactly one end.
 */
import { renderHook } from '@testing-library/react';
import { expect, it, vi } from 'vitest';
import { LOCAL_STATUS_EVENT, type EventDataPreparationLocalStatus } from '../live/eventDataPreparation';
import { useRecalculation } from './useRecalculation';

it('reports the end of every recalculation', () => {
  const reported: unknown[] = [];
  window.addEventListener(LOCAL_STATUS_EVENT, (event) => {
    const { status } = (event as CustomEvent<EventDataPreparationLocalStatus>).detail;
    reported.push([status.stage, status.status]);
  });
  const state = { startPolling: vi.fn(), stopPolling: vi.fn() };
  const onReady = vi.fn();
  const follow = () =>
    renderHook(
      (status: string | null) => useRecalculation({ eventToken: 'E', status, error: null, state, onReady }),
      { initialProps: 'building' as string | null },
    );

  const ready = follow();
  // Both statuses count as rebuilding, so this change neither restarts polling nor reports a
  // second start.
  ready.rerender('dirty');
  expect(state.startPolling).toHaveBeenCalledExactlyOnceWith(1500);
  ready.rerender('ready');
  ready.unmount();
  expect(onReady).toHaveBeenCalledOnce();
  expect(state.stopPolling).toHaveBeenCalledOnce();

  const failed = follow();
  failed.rerender('failed');
  // Adds no event, because the failure has already cleared the flag that the unmount cleanup
  // checks.
  failed.unmount();
  follow().unmount();
  expect(reported).toEqual([
    ['action_recalculating', 'running'],
    ['action_ready', 'ready'],
    ['action_recalculating', 'running'],
    ['action_recalculating', 'failed'],
    ['action_recalculating', 'running'],
    ['action_reprocess_queued', 'ready'],
  ]);
});
