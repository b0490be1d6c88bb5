/*
 * Follows the manual cooldown of the publish-button hook under fake timers, both in the returned
 * state and in `localStorage`. Several renders act as separate buttons that share nothing but the
 * stored end time. Storage is cleared and the clock reset before each test, so no cooldown carries
 * over.
 */
import { act, cleanup } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { renderHookInPage } from '../../testing/renderInPage';
import { cooldownKey } from './publicationCooldown';
import { usePublicationActionState } from './usePublicationActionState';

const target = { eventToken: 'e1', raceToken: 'r1', domain: 'results' } as const;

function renderState(raceToken: string | null = 'r1') {
  return renderHookInPage((props) => usePublicationActionState({ ...target, ...props }), {
    initialProps: { raceToken },
  }).result;
}

beforeEach(() => {
  localStorage.clear();
  vi.useFakeTimers({ now: new Date('2026-05-03T12:00:00Z') });
  return () => {
    cleanup();
    vi.useRealTimers();
  };
});

it('disables a race’s publish button for 30 seconds on every screen', () => {
  const first = renderState();
  act(() => first.current.beginManualCooldown());
  expect(first.current).toMatchObject({ disabled: true, cooldownLabel: '30s' });

  act(() => void vi.advanceTimersByTime(10_200));
  // After 10.2 s, 19.8 s remain, which rounds up to 20s. This new render can know that only from
  // storage.
  expect(renderState().current.cooldownLabel).toBe('20s');
  expect(renderState('r2').current.disabled).toBe(false);
  expect(renderState(null).current.disabled).toBe(false);

  act(() => void vi.advanceTimersByTime(20_000));
  // The tick at 30 s brings the remainder to zero, after which an effect deletes the stored key.
  expect(first.current).toMatchObject({ disabled: false, cooldownLabel: null, disabledReason: null });
  expect(localStorage.getItem(cooldownKey(target))).toBeNull();
});

it('ignores a stored cooldown that is not a number', () => {
  localStorage.setItem(cooldownKey(target), 'soon');
  expect(renderState().current.disabled).toBe(false);
});
