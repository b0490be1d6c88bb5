import { act, screen, waitFor } from '@testing-library/react';
import { beforeEach, expect, it, vi } from 'vitest';
import { PassingsProvider } from '../../data/event/PassingsProvider';
import { credentialsVar, signedOutCredentials } from '../../data/reactiveVars';
import { DEFAULT_RACE_SIMULATION_CONFIG } from '../../data/simulation/RaceSimulation';
import { RaceSimulationProvider, useRaceSimulation } from '../../data/simulation/RaceSimulationProvider';
import { getEventDataStore } from '../../domain/stores/eventDataStore';
import { RaceStores } from '../../domain/stores/raceStores';
import { uiOperations } from '../../tabs/uiState';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { restorableConfig } from './simulationDialogModel';
import { useSimulationDialog } from './useSimulationDialog';

vi.mock('../../data/runMode', () => ({ isDesktopApp: true }));

const races = [
  { race_token: 'A', timing_format: 'TIME_TRIAL', duration_limit_ms: 3_600_000 },
  { race_token: 'B', timing_format: 'TIME_TRIAL', duration_limit_ms: 7_200_000 },
];

beforeEach(() => {
  uiOperations.clearUi();
  credentialsVar({ ...signedOutCredentials, eventToken: 'E' });
  getEventDataStore('E').setSlice('races', races);
});

/** The number of real passings, in addition to the simulated passings. */
let realPassings = 0;

function openDialog() {
  realPassings = 0;
  const backend = new FakeBackend({
    simulateRace: () => new Promise(() => {}),
    pauseRaceSimulation: () => ({ status: 'PAUSED' }),
    cancelRaceSimulation: () => ({ status: 'CANCELLED' }),
    getPassingsCount: () => ({ passings: 9 + realPassings, simulated: 9, participants: 1 }),
    resetRace: ({ race_token }) => (race_token === 'A' ? 'Refused' : 'SUCCESS'),
  });
  const { result } = renderHookInPage(
    () => ({ ...useSimulationDialog('E'), limit: useRaceSimulation((state) => state.countdownLimitMs) }),
    {
      backend,
      wrapper: ({ children }) => (
        <RaceSimulationProvider>
          <PassingsProvider event_token="E">{children}</PassingsProvider>
        </RaceSimulationProvider>
      ),
    },
  );
  act(() => result.current.updateConfig({ targetRaceTokens: ['A', 'B'] }));
  return { dialog: result, backend };
}

it('cancels a paused simulation before it resets the races', async () => {
  const stores = new RaceStores(() => ({ clear: vi.fn() }));
  const [a, b] = [stores.get('E', 'A'), stores.get('E', 'B')];
  const { dialog, backend } = openDialog();
  act(() => dialog.current.runMainAction());
  await waitFor(() => expect(dialog.current.status).toBe('running'));
  act(() => dialog.current.runMainAction());
  await waitFor(() => expect(dialog.current.status).toBe('paused'));

  await act(() => dialog.current.reset());
  expect(backend.requests.slice(4)).toEqual(['CancelRaceSimulation', 'ResetRace', 'ResetRace']);
  expect([dialog.current.status, a.clear.mock.calls.length, b.clear.mock.calls.length]).toEqual([
    'idle',
    0,
    1,
  ]);
  expect(screen.getAllByText('Unable to reset race')).toHaveLength(1);
});

it('asks for confirmation before it simulates or resets races that have real passings', async () => {
  const { dialog, backend } = openDialog();
  realPassings = 33;
  await act(async () => dialog.current.runMainAction());
  await waitFor(() => expect(dialog.current.question).toEqual({ step: 'start', realPassings: 33 }));
  expect([dialog.current.status, backend.count('SimulateRace')]).toEqual(['idle', 0]);
  await act(async () => dialog.current.confirm());
  await act(() => dialog.current.cancel());

  act(() => dialog.current.updateConfig({ targetRaceTokens: ['B'] }));
  await act(() => dialog.current.reset());
  expect(dialog.current.question).toEqual({ step: 'reset', realPassings: 33 });
  act(() => dialog.current.dismiss());
  expect([dialog.current.status, backend.count('ResetRace')]).toEqual(['cancelled', 0]);

  await act(() => dialog.current.reset());
  await act(async () => dialog.current.confirm());
  await waitFor(() => expect(backend.count('ResetRace')).toBe(2));
});

it('counts down from the longest time limit of the selected races', async () => {
  const { dialog } = openDialog();
  expect(dialog.current.limit).toBe(7_200_000);
  act(() => getEventDataStore('E').setSlice('races', races.slice(0, 1)));
  await waitFor(() =>
    expect(dialog.current).toMatchObject({ limit: 3_600_000, config: { targetRaceTokens: ['A'] } }),
  );
});

it('restores only valid settings', () => {
  const stored = {
    speedMultiplier: 7,
    participantLimit: 30,
    missingReadingsPct: 40.6,
    targetRaceTokens: ['A'],
  };
  const current = DEFAULT_RACE_SIMULATION_CONFIG;
  expect(restorableConfig(stored, current)).toEqual({ missingReadingsPct: 25, targetRaceTokens: ['A'] });
  expect(restorableConfig(stored, { ...current, targetRaceTokens: ['B'] })).toEqual({
    missingReadingsPct: 25,
  });
});
