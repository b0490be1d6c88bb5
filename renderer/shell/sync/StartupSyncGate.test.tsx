/*
 * Checks when StartupSyncGate shows its children, using a fake backend and fake timers. The tests
 * choose the backend's answer through a replaceable function, move the clock forward, and then
 * compare what is on the page with the number of requests made.
 */
import { act, cleanup, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { isBackendReachableVar } from '../../data/backendConnection';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { StartupSyncGate } from './StartupSyncGate';

/**
 * The backend reaches this through an arrow function, so a test can change the answer while the
 * gate is already polling.
 */
let decision: () => unknown;
let backend: FakeBackend;

beforeEach(() => {
  vi.useFakeTimers();
  backend = new FakeBackend({ getStartupSyncDecision: () => decision() });
});
afterEach(() => {
  // Unmounts while the fake clock is still installed, so the gate clears its retry timer on the
  // same clock that created it.
  cleanup();
  vi.useRealTimers();
});

const page = (account: string, { enabled = true, isRestoring = false } = {}) => (
  <StartupSyncGate isRestoring={isRestoring} account={account} enabled={enabled}>
    events
  </StartupSyncGate>
);
/**
 * Advancing inside act lets the responses and the state updates they cause settle before the next
 * expectation.
 */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));
const isOpen = () => screen.queryByText('events') !== null;

it('shows the page immediately if nobody is signed in', () => {
  renderInPage(page('', { enabled: false }), { backend });
  expect(isOpen()).toBe(true);
  expect(backend.requests).toEqual([]);
});

it('waits until the stored sign-in is restored', async () => {
  decision = () => ({ local_ready: true });
  const { rerender } = renderInPage(page('', { enabled: false, isRestoring: true }), { backend });
  expect(isOpen()).toBe(false);
  // The account is known but not yet enabled, so the page is open while the check already runs.
  // When enabled turns true, the account is ready and the page stays open.
  rerender(page('ada', { enabled: false }));
  expect(isOpen()).toBe(true);
  await pass(1);
  rerender(page('ada'));
  expect(isOpen()).toBe(true);
});

it('checks every second until the data is ready', async () => {
  decision = () => ({ local_ready: false, status: 'PREPARING' });
  const { rerender } = renderInPage(page('C1'), { backend });
  // Requests at about 0, 1000 and 2000 ms make three. The fourth is due at about 3000 ms, which
  // the next 500 ms reach.
  await pass(2500);
  expect([isOpen(), backend.requests.length]).toEqual([false, 3]);

  decision = () => JSON.stringify({ local_ready: true });
  await pass(500);
  expect([isOpen(), backend.requests.length]).toEqual([true, 4]);
  await pass(60_000);
  expect(backend.requests).toHaveLength(4);

  decision = () => ({ local_ready: false, status: 'UNAVAILABLE' });
  // The readiness belongs to C1, so the new account closes the gate at once; the UNAVAILABLE
  // status then opens it.
  rerender(page('C2'));
  expect(isOpen()).toBe(false);
  await pass(1);
  expect(isOpen()).toBe(true);
});

it.each([
  [
    'an error',
    () => {
      throw new Error('NotAuthorized');
    },
  ],
  ['an invalid response', () => 'no record'],
])(
  'retries every two seconds after %s, without reporting the backend as unreachable',
  async (_case, response) => {
    decision = response;
    renderInPage(page('C1'), { backend });
    // Requests fall at about 0, 2000 and 4000 ms.
    await pass(4500);
    expect([isOpen(), backend.requests.length]).toEqual([false, 3]);
    expect(isBackendReachableVar()).toBe(true);
  },
);
