/*
 * Tests the event store on its own and then together with the provider that fills it. The store
 * tests fix when a write raises a version or notifies listeners. The provider tests run real hooks
 * against a fake backend, change its answers and send live messages, to show that one request
 * serves several components and that a failed reload keeps the data. Each test uses its own store
 * or event token, because getEventDataStore shares stores by token.
 */
import { act, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { describe, expect, it, vi } from 'vitest';
import { EventDataStore, getEventDataStore, patchEventCheckpoint } from '../../domain/stores/eventDataStore';
import {
  useEventCheckpoints,
  useEventParticipantSummary,
  useEventRaces,
} from '../../domain/stores/useEventData';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { EventDataProvider } from './EventDataProvider';

describe('EventDataStore', () => {
  it("increases a list's version with every write, even if the list is unchanged", () => {
    const store = new EventDataStore();
    store.setSlice('races', [{ race_token: 'A' }]);
    store.setSlice('races', [{ race_token: 'A' }]);
    expect(store.getSnapshot()).toMatchObject({ racesVersion: 2, segmentsVersion: 0 });
  });

  it('notifies listeners only when the loading state changes', () => {
    const store = new EventDataStore();
    const listener = vi.fn();
    store.subscribe(listener);
    const error = new Error('offline');
    // Equals the initial state and notifies nobody. The next call brings in the error, and the
    // third repeats the same error object, so one notification remains.
    store.setLoadingState('groups', false, null);
    store.setLoadingState('groups', false, error);
    store.setLoadingState('groups', false, error);
    expect(listener).toHaveBeenCalledOnce();
  });

  it('changes every checkpoint that has the given token', () => {
    const store = getEventDataStore('patched');
    // The spaces around the second token are deliberate: the patch below must find it by its
    // trimmed form.
    const [start, finish] = [{ checkpoint_token: 'start' }, { checkpoint_token: ' finish ' }];
    store.setSlice('checkpoints', [start, finish, finish]);
    patchEventCheckpoint('patched', 'finish', { process_passings: false });
    const { checkpoints, checkpointsVersion } = store.getSnapshot();
    // An untouched checkpoint keeps its object, not just its content.
    expect(checkpoints[0]).toBe(start);
    expect(checkpoints.map(({ process_passings }) => process_passings)).toEqual([undefined, false, false]);

    // Neither an unknown nor a blank token may count as a write, so the version stays the same.
    patchEventCheckpoint('patched', 'unknown', { process_passings: false });
    store.patchCheckpoint(' ', {});
    expect(store.getSnapshot().checkpointsVersion).toBe(checkpointsVersion);
  });
});

describe('EventDataProvider', () => {
  it('loads each list once for all components', async () => {
    const races = [{ race_token: 'A' }];
    // Read at each request, so the test can take the backend down later.
    let isDown = false;
    const backend = new FakeBackend({
      getRacesList: () => (isDown ? new Error('offline') : races),
      getGroupsList: () => null,
    });
    const wrapper = ({ children }: { children: ReactNode }) => (
      <EventDataProvider event_token="loaded">{children}</EventDataProvider>
    );
    // Both hooks read the same event, which is why a single request is expected below.
    const { result } = renderHookInPage(() => [useEventRaces('loaded'), useEventRaces('loaded')], {
      backend,
      wrapper,
    });
    await waitFor(() => expect(result.current[0]?.races).toMatchObject([{ race_token: 'A' }]));
    expect(result.current[1]).toEqual(result.current[0]);
    expect(backend.count('GetRacesList')).toBe(1);

    // The message carries no race, so the second one can only come from the reload that the
    // message starts.
    races.push({ race_token: 'B' });
    act(() => backend.send('RaceUpdated', { raceUpdated: null }));
    await waitFor(() => expect(result.current[0]?.races).toHaveLength(2));

    isDown = true;
    act(() => backend.send('RaceReset', { raceReset: null }));
    await waitFor(() => expect(result.current[0]?.error?.message).toBe('offline'));
    // The failed reload ends the loading state and leaves both races in place.
    expect(result.current[0]).toMatchObject({
      loading: false,
      races: [{ race_token: 'A' }, { race_token: 'B' }],
    });
  });

  it('returns empty lists if no event is open', () => {
    const { result } = renderHookInPage(() => [
      useEventCheckpoints(null),
      useEventParticipantSummary(undefined),
    ]);
    expect(result.current).toEqual([
      { checkpoints: [], loading: false, error: null },
      { summary: null, loading: false, error: null },
    ]);
  });
});
