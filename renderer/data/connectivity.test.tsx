/*
 * Tests the connectivity monitor with a fake clock, a fake link state and a fake `fetch`. Each
 * test loads a new copy of the module, because the monitor, its state and the running probe live
 * at module level. Tests change `hasLink` and `answerProbe` to play a network, then move the clock
 * to let probes run.
 */
import { act, cleanup, renderHook } from '@testing-library/react';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import type * as Connectivity from './connectivity';

let connectivity: typeof Connectivity;
let hasLink: boolean;
let answerProbe: (url: string) => Promise<unknown>;

beforeEach(async () => {
  vi.useFakeTimers();
  vi.resetModules();
  hasLink = true;
  answerProbe = () => Promise.resolve({});
  vi.spyOn(navigator, 'onLine', 'get').mockImplementation(() => hasLink);
  vi.stubGlobal('fetch', (url: string) => answerProbe(url));
  // Imported after the fakes are set, because the module reads `navigator.onLine` while loading.
  connectivity = await import('./connectivity');
});

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/**
 * Moving the clock by zero still lets pending promises finish, so a probe's result gets published.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);
const refuse = () => Promise.reject(new TypeError('Failed to fetch'));

describe('connectivity', () => {
  it('reports the loss of the internet even if the local network is connected', async () => {
    connectivity.subscribeConnectivity(() => {});
    expect(connectivity.getConnectivity()).toMatchObject({ online: true, internetStatus: 'checking' });
    await settle();
    expect(connectivity.getConnectivity()).toMatchObject({ online: true, internetStatus: 'online' });
    expect(connectivity.getConnectivity().since).toBeUndefined();

    answerProbe = refuse;
    await vi.advanceTimersByTimeAsync(15_000);
    const lost = connectivity.getConnectivity();
    expect(lost).toMatchObject({ online: false, internetStatus: 'local-only', linkOnline: true });
    expect(lost.since).toBeTruthy();
    await vi.advanceTimersByTimeAsync(15_000);
    // A second failed probe does not change `online`, so the time of the loss must stay the same.
    expect(connectivity.getConnectivity().since).toBe(lost.since);
  });

  it('reports a connection if at least one test address responds', async () => {
    const requested: string[] = [];
    // `push` returns the new length, so just the first address is refused and the second one
    // answers.
    answerProbe = (url) => (requested.push(url) === 1 ? refuse() : Promise.resolve({}));
    expect(await connectivity.probeConnectivity()).toBe(true);
    expect(new Set(requested).size).toBe(2);
  });

  it('ignores the result of a probe that ends after the network was disconnected', async () => {
    let answerLate: (answer: unknown) => void = () => {};
    answerProbe = () => new Promise((resolve) => (answerLate = resolve));
    connectivity.subscribeConnectivity(() => {});
    hasLink = false;
    window.dispatchEvent(new Event('offline'));
    // This answers the probe started by the subscription, which the "offline" event has made
    // outdated.
    answerLate({});
    await settle();
    expect(connectivity.getConnectivity()).toMatchObject({ online: false, internetStatus: 'offline' });

    hasLink = true;
    window.dispatchEvent(new Event('online'));
    // A restored link alone is no proof of internet access, so `online` stays false until the new
    // probe succeeds.
    expect(connectivity.getConnectivity()).toMatchObject({ online: false, internetStatus: 'checking' });
    answerLate({});
    await settle();
    expect(connectivity.getConnectivity()).toMatchObject({ online: true, internetStatus: 'online' });
  });

  it('renders a component only when the field that it uses changes', async () => {
    const { useConnectivity } = await import('./useConnectivity');
    const readings: boolean[] = [];
    renderHook(() => readings.push(useConnectivity('online')));
    await act(() => vi.advanceTimersByTimeAsync(60_000));
    // Several probes publish new states in this minute, but `online` stays true, so there is no
    // second render.
    expect(readings).toEqual([true]);

    answerProbe = refuse;
    await act(() => vi.advanceTimersByTimeAsync(60_000));
    expect(readings).toEqual([true, false]);
    cleanup();
  });
});
