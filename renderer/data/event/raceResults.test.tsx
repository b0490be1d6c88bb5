/*
 * Tests the race results at two levels. The first group feeds records straight into a
 * RaceResultsStore and checks the rows it derives, the objects it reuses and the effect of
 * clearing. The second group renders the hooks inside the configuration and passings providers
 * against a fake backend. Its resolvers read the `passings` and `participants` variables at each
 * request, so a test changes the backend's answer by reassigning them. The shared race starts at
 * 09:00:00, so a finish at 10:00:00 gives 3,600,000 ms.
 */
import { act, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import type { Participant, Passing, Race } from '../../domain/generated/records';
import { clearPassingsStore, ingestLivePassings } from '../../domain/stores/passingsStore';
import { getRaceResultsStore, RaceResultsStore } from '../../domain/stores/raceResultsStore';
import { clearRaceResultsStores } from '../../domain/stores/raceStores';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { AppConfigurationProvider } from '../AppConfigurationProvider';
import { clearPassingsFeedCursors } from './passingsFeed';
import { PassingsProvider } from './PassingsProvider';
import { useRaceResults, useTimeTrialRaceDetails } from './raceResults';

const race: Race = {
  race_token: 'A',
  name: '10K',
  timing_format: 'CLASSICAL',
  start_timestamp: '2024-05-01T09:00:00.000',
};
/**
 * Ends at the same checkpoint and lap, `finish` and 9999, that the `finish` builder puts on its
 * passings. The two must stay equal for those passings to count as finishes.
 */
const segment = {
  segment_token: 's',
  race_token: 'A',
  order: 1,
  checkpoint_from: 'GUNSHOT',
  lap_from: 0,
  checkpoint_to: 'finish',
  lap_to: 9999,
  race_order_segment: true,
};
/**
 * A higher `token` makes a newer passing, since the feed continues from the greatest token it has
 * seen. `time` is a clock time on the day of the race.
 */
const finish = (token: number, participant_token: string, time: string): Passing => ({
  passing_token: String(token),
  participant_token,
  race_token: 'A',
  checkpoint_token: 'finish',
  lap_id: 9999,
  timestamp: `2024-05-01T${time}.000`,
  status: 'VALID',
  participant_status: 'FINISH',
});
const participant = (participant_token: string, status = 'IN_RACE'): Participant => ({
  participant_token,
  race_token: 'A',
  status,
});
/**
 * Keeps the row order, so one comparison checks both the ranking and the times.
 */
const times = (rows: { participant_token?: string | null; race_time_millis: number | null }[]) =>
  rows.map((row) => [row.participant_token, row.race_time_millis]);

describe('RaceResultsStore', () => {
  const inputs = {
    raceToken: 'A',
    passings: [finish(1, 'P', '10:00:00')],
    participants: [participant('P', 'FINISH')],
    raceInfo: race,
    eventForRace: { races: [race], segments: [segment] },
    loading: false,
    error: null,
  };

  it('builds the results once for all callers', () => {
    const store = new RaceResultsStore('A');
    const listener = vi.fn();
    store.subscribe(listener);
    store.syncInputs(inputs);
    // A new wrapper object with the same field values is not a change, so the listener stays at
    // one call.
    store.syncInputs({ ...inputs });
    expect(listener).toHaveBeenCalledOnce();

    const { results } = store.getDerivedResults();
    expect(times(results)).toEqual([['P', 3_600_000]]);
    // The new race object raises its version, but the results array keeps its identity because the
    // name does not affect the rows.
    store.syncInputs({ ...inputs, raceInfo: { ...race, name: 'new' } });
    expect(store.getDerivedResults().results).toBe(results);
    // Copying the array is enough to rebuild the results: inputs are compared by identity, not by
    // content.
    store.syncInputs({ ...inputs, passings: [...inputs.passings] });
    expect(store.getDerivedResults().results).not.toBe(results);
    // The race info reaches version 3 because the last sync passes the original `race` again,
    // after the renamed one. The passings changed twice, on the first sync and with the copy, and
    // the participants only on the first.
    expect(store.getSnapshot()).toMatchObject({
      passingsVersion: 2,
      participantsVersion: 1,
      raceInfoVersion: 3,
    });
  });

  it('reuses the row objects of unchanged participants', () => {
    const store = new RaceResultsStore('A');
    const participants = [participant('P', 'FINISH'), participant('Q', 'FINISH')];
    store.syncInputs({ ...inputs, participants });
    const [first] = store.getDerivedResults().results;
    expect(first).toMatchObject({ status_reason: null });
    store.syncInputs({ ...inputs, participants, passings: [finish(2, 'Q', '10:05:00'), ...inputs.passings] });
    const { results } = store.getDerivedResults();
    expect(times(results)).toEqual([
      ['P', 3_600_000],
      ['Q', 3_900_000],
    ]);
    // The array was rebuilt for Q's passing, but P's passing and participant record are the same
    // objects as before, so P's row is too.
    expect(results[0]).toBe(first);

    const late = { ...participant('P', 'FINISH'), status_reason: 'late' };
    // Passes only the participants. The store keeps the inputs that a call leaves out, so P still
    // has the earlier passing and only the changed record leads to a new row.
    store.syncInputs({ participants: [late, participants[1]!] });
    expect(store.getDerivedResults().results[0]).toMatchObject({ status_reason: 'late' });
  });

  it('leaves the ordinary results empty for a time trial', () => {
    const store = new RaceResultsStore('A');
    store.syncInputs({ ...inputs, raceInfo: { ...race, timing_format: 'time_trial' } });
    expect(store.isTimeTrial()).toBe(true);
    expect(store.getDerivedResults()).toMatchObject({ results: [], classicalProgress: [] });
    // A store that has received no inputs gives empty results instead of failing.
    expect(new RaceResultsStore('A').getDerivedResults().results).toEqual([]);
  });

  it('is cleared when its race or event is cleared', () => {
    const stores = [
      getRaceResultsStore('E', 'A'),
      getRaceResultsStore('E', 'B'),
      getRaceResultsStore('F', 'A'),
    ];
    // Clearing sets a version back to 0, so 0 marks a cleared store and 1 a store that still holds
    // its first sync.
    const versions = () => stores.map((store) => store.getSnapshot().passingsVersion);
    for (const store of stores) store.syncInputs(inputs);
    clearRaceResultsStores('E', 'A');
    expect(versions()).toEqual([0, 1, 1]);
    expect(stores[0]!.getDerivedResults().results).toEqual([]);
    // Without a race token, all stores of event E are cleared. Race A of event F keeps its data,
    // although its race token is the same.
    clearRaceResultsStores('E');
    expect(versions()).toEqual([0, 0, 1]);
  });
});

describe('useRaceResults', () => {
  let passings: Passing[];
  let participants: Participant[];
  let backend: FakeBackend;
  beforeEach(() => {
    // The cursors live at module level and outlast each rendered page, so they are cleared here to
    // keep one test from continuing where another stopped.
    clearPassingsFeedCursors();
    clearPassingsStore('E');
    clearRaceResultsStores('E');
    passings = [finish(2, 'P', '10:00:00')];
    participants = [participant('P'), participant('Q'), participant('R', 'NOT_STARTED')];
    backend = new FakeBackend({
      getEventConfiguration: () => ({ event_token: 'E', races: [race] }),
      getPassingsFeed: () => passings,
      getParticipantsList: () => participants,
      getRaceInfo: () => race,
      getSegmentsByRaceList: () => [segment],
    });
  });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AppConfigurationProvider company_api_token="" event_token="E">
      <PassingsProvider event_token="E">{children}</PassingsProvider>
    </AppConfigurationProvider>
  );

  it('shows live results until the backend corrects them', async () => {
    const { result } = renderHookInPage(() => useRaceResults('A'), { backend, wrapper });
    await waitFor(() => expect(result.current.loading).toBe(false));
    await waitFor(() =>
      expect(times(result.current.results)).toEqual([
        ['P', 3_600_000],
        ['Q', null],
      ]),
    );
    // P is listed as IN_RACE but counts as FINISH, because the status of the passing is merged
    // into the participant. R is counted but has no row, since participants who have not started
    // are left out of the results.
    expect(result.current.classical_status_counts).toMatchObject({
      total: 3,
      NOT_STARTED: 1,
      FINISH: 1,
      IN_RACE: 1,
    });

    // Q finishes after 50 minutes, 3,000,000 ms, and moves ahead of P without any request to the
    // backend.
    act(() => ingestLivePassings('E', [finish(3, 'Q', '09:50:00')]));
    await waitFor(() =>
      expect(times(result.current.results)).toEqual([
        ['Q', 3_000_000],
        ['P', 3_600_000],
      ]),
    );

    // Q's live passing says FINISH, but the reloaded list says DSQ and wins. Q drops behind P
    // despite the faster time, and P takes rank 1.
    participants = [participant('P'), participant('Q', 'DSQ'), participant('R', 'NOT_STARTED')];
    await act(() => result.current.refetch());
    await waitFor(() => expect(result.current.results[1]).toMatchObject({ participant_status: 'DSQ' }));
    expect(result.current.results[0]).toMatchObject({ participant_token: 'P', rankings: { global_rank: 1 } });
  });

  it('requests the participants once for all screens of the race', async () => {
    const { result } = renderHookInPage(
      () => [
        useRaceResults('A'),
        useRaceResults('A', { consumerName: 'Podium' }),
        useRaceResults('A', { includePassings: false, includeResults: false }),
      ],
      { backend, wrapper },
    );
    await waitFor(() => expect(result.current[0]?.results).toHaveLength(2));
    // Both screens get the same array, not just equal rows, because they read one store.
    expect(result.current[1]?.results).toBe(result.current[0]?.results);
    // The screen without passings still gets the race details, and its sync must not empty the
    // store for the other two.
    expect(result.current[2]?.race_info).toMatchObject(race);
    expect(backend.count('GetParticipantsList')).toBe(1);
  });

  it('reloads passings and participants after a reset', async () => {
    const { result } = renderHookInPage(() => useRaceResults('A'), { backend, wrapper });
    await waitFor(() => expect(result.current.results).toHaveLength(2));
    // The answers change before the clearing, because clearing the cursors starts a full load of
    // each open feed at once.
    passings = [];
    participants = participants.map((record) => ({ ...record, status: 'NOT_STARTED' }));
    act(() => {
      clearPassingsFeedCursors();
      clearPassingsStore('E', 'A');
      clearRaceResultsStores('E', 'A');
    });
    await waitFor(() =>
      expect(result.current.classical_status_counts).toMatchObject({ total: 3, NOT_STARTED: 3 }),
    );
    expect(result.current.results).toEqual([]);
  });

  it('returns the details of a time trial', async () => {
    const { result } = renderHookInPage(
      () => ({
        shown: useRaceResults('A'),
        details: useTimeTrialRaceDetails('A', { ...race, target_laps: 5 }),
      }),
      { backend, wrapper },
    );
    // The details come from the store that `useRaceResults` fills, so both hooks are rendered
    // together and the test waits for the race info first.
    await waitFor(() => expect(result.current.shown.race_info).not.toBeNull());
    // `target_laps` comes from the argument, as the backend's race has none. Without time trial
    // rows the leader has 0 laps.
    expect(result.current.details).toMatchObject({
      leaderLaps: 0,
      showCheckered: false,
      raceDetails: { target_laps: 5, checkered_by: null },
    });
  });
});
