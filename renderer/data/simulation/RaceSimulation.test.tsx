/*
 * Runs the simulation against a fake backend whose answers the tests control. Each `simulateRace`
 * request stays open and puts its resolver into `runs`, so a test decides when a run ends and with
 * which status. Cancelling goes through the replaceable `cancel`, while pausing succeeds and
 * resuming reports that nothing is running.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { credentialsVar, signedOutCredentials } from '../reactiveVars';
import { RaceSimulation } from './RaceSimulation';

// Outside the desktop app, `startSimulation` would refuse to start.
vi.mock('../runMode', () => ({ isDesktopApp: true }));

let runs: ((status: string) => void)[];
let cancel: (variables: object) => unknown;
let simulation: RaceSimulation;

beforeEach(() => {
  runs = [];
  cancel = () => ({ status: 'CANCELLED' });
  const backend = new FakeBackend({
    simulateRace: () =>
      new Promise((resolve) => runs.push((status) => resolve({ status, estimated_passings: 4 }))),
    // The extra function looks up `cancel` at each call, so a test can replace it after the
    // backend was created.
    cancelRaceSimulation: (variables) => cancel(variables),
    pauseRaceSimulation: () => ({ status: 'PAUSED', estimated_passings: 4, progress_count: 1 }),
    resumeRaceSimulation: () => ({ status: 'NOT_RUNNING' }),
  });
  credentialsVar({ ...signedOutCredentials, eventToken: 'E' });
  simulation = new RaceSimulation(backend.client);
  // Progress from passings is ignored while the dialog is closed.
  simulation.openDialog();
});

const state = () => simulation.getSnapshot();
async function start(): Promise<void> {
  const count = runs.length;
  simulation.updateConfig({ targetRaceTokens: ['R'] });
  // The start is not awaited, because it settles only when the run is answered. Waiting for a new
  // resolver shows that the request has arrived.
  void simulation.startSimulation();
  await vi.waitFor(() => expect(runs.length).toBe(count + 1));
}

it('starts only if a race is selected', async () => {
  await simulation.startSimulation();
  expect(state()).toMatchObject({ status: 'idle', lastError: 'raceSimulation.errors.selectRace' });
  await start();
  expect(state()).toMatchObject({ status: 'running', lastError: null });

  simulation.followPassings([{ progress_count: 1, total_passings: 4, race_duration_ms: 60_000 }]);
  expect(state()).toMatchObject({ progress: 0.25, raceDurationMs: 60_000 });
  // Any status but CANCELLED completes the run, and the estimate of 4 passings sets the progress
  // to 1.
  runs[0]!('AN_UNKNOWN_STATUS');
  await vi.waitFor(() => expect(state()).toMatchObject({ status: 'completed', progress: 1 }));
});

it('ignores a late response to a cancelled simulation', async () => {
  await start();
  await simulation.cancelSimulation();
  expect(state().status).toBe('cancelled');
  await start();
  runs[0]!('CANCELLED');
  // Gives the late answer time to arrive; without the wait, the check would pass before anything
  // could go wrong.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(state().status).toBe('running');
});

it('cancels the simulation even if another event is open', async () => {
  await start();
  cancel = vi.fn(cancel);
  credentialsVar({ ...signedOutCredentials, eventToken: 'another' });
  await simulation.cancelSimulation();
  expect(cancel).toHaveBeenCalledWith({ event_token: 'E' });
});

it('continues if the cancellation fails', async () => {
  await start();
  cancel = () => {
    throw new Error('Gone');
  };
  await simulation.cancelSimulation();
  expect(state()).toMatchObject({ status: 'running', lastError: 'Gone' });
  // The cancellation now gets an answer, and even NOT_RUNNING ends the run as cancelled.
  cancel = () => ({ status: 'NOT_RUNNING' });
  await simulation.cancelSimulation();
  expect(state().status).toBe('cancelled');
});

it('stops the race clock during a pause', async () => {
  const realTime = vi.spyOn(performance, 'now');
  let now = 1000;
  realTime.mockImplementation(() => now);
  const elapsed = async () => {
    // The mocked time stands still while real animation frames update the state.
    await new Promise((resolve) => setTimeout(resolve, 40));
    return state().simulationElapsedMs;
  };
  await start();
  now += 1000;
  // One second at the default speed of 5 gives 5000. The next second at speed 10 adds 10,000, and
  // the nine seconds of the pause add nothing.
  expect(await elapsed()).toBe(5000);
  simulation.updateConfig({ speedMultiplier: 10 });
  now += 1000;
  expect(await elapsed()).toBe(15_000);

  await simulation.pauseSimulation();
  now += 9000;
  expect(await elapsed()).toBe(15_000);
  expect(state()).toMatchObject({ status: 'paused', progressCount: 1 });
  await simulation.resumeSimulation();
  expect(state()).toMatchObject({ status: 'paused', lastError: 'No active simulation to resume.' });
  realTime.mockRestore();
});
