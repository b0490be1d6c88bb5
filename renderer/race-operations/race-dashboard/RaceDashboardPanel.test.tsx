/*
 * Runs the whole dashboard panel against a fake backend and checks what an operator sees. Each
 * test changes the variables that the backend's answers are built from, then sends a message or
 * clicks, and waits for the page to follow. The event data store and the reachability variable
 * live outside the rendered page, so their state has to be set explicitly.
 */
import { act, cleanup, screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import { closeSnackbar } from 'notistack';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { AppConfigurationProvider } from '../../data/AppConfigurationProvider';
import { isBackendReachableVar } from '../../data/backendConnection';
import { createGraphqlCache } from '../../data/cache';
import { getEventDataStore } from '../../domain/stores/eventDataStore';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { RaceDashboardPanel } from './RaceDashboardPanel';

// The results grid is replaced by nothing, so the tests cover only the cards, notices and dialogs
// around it.
vi.mock('../race-control/ClassicalRaceControlGrid', () => ({ ClassicalRaceControlGrid: () => null }));

const scope = { event_token: 'E', race_token: 'R' };
const checkpoint = { checkpoint_token: 'gate', name: 'Bridge', process_passings: true };

/** The race in the fake backend. Tests change it as if another window had changed it. */
let race: Record<string, unknown> | null;
let version: number;
let finished: number;
let saved: string | Error;
let backend: FakeBackend;

/**
 * Built anew on each call, so an answer or message carries the values that `version` and
 * `finished` have at that moment. The counts always add up to 100.
 */
const figures = () => ({
  read_model_version: version,
  status_counts: {
    NOT_STARTED: 0,
    IN_RACE: 100 - finished,
    FINISH: finished,
    DNS: 0,
    DNF: 0,
    DSQ: 0,
    DNQ: 0,
  },
  checkpoint_progress_rows: [
    {
      id: 'R:gate:1:0',
      checkpointToken: 'gate',
      checkpointName: 'Bridge',
      processPassings: true,
      timingFormat: 'CLASSICAL',
      splitType: 'INTERMEDIATE',
      lapId: 1,
      expectedCount: 100,
      crossedCount: finished,
      notCrossedCount: 100 - finished,
    },
  ],
});
const sendState = (state: object) =>
  act(() => backend.send('RaceDashboardStateUpdated', { raceDashboardStateUpdated: JSON.stringify(state) }));
/**
 * The search is limited to one group, because the checkpoint row contains the same number as its
 * crossed count.
 */
const finishers = () => within(screen.getByRole('group', { name: 'Finish' }));
const shows = (count: number) => waitFor(() => finishers().getByText(String(count)));

beforeEach(async () => {
  race = { race_token: 'R', name: '10K', timing_format: 'CLASSICAL', process_passings: false };
  // Starts each test with version 5, 10 finishers and a backend that accepts changes.
  [version, finished, saved] = [5, 10, 'SUCCESS'];
  const store = getEventDataStore('E');
  store.setSlice('races', [race]);
  store.setSlice('checkpoints', [checkpoint]);
  backend = new FakeBackend(
    {
      getEventConfiguration: () => ({ event_token: 'E', races: [], checkpoints: [] }),
      getRaceInfo: () => race,
      getRaceDashboardCompactState: () => JSON.stringify(figures()),
      getClassicalRaceProgress: () => ({ ...figures(), items: [], total_count: 0 }),
      saveRace: () => saved,
      saveCheckpoint: () => saved,
      resetRace: () => saved,
    },
    createGraphqlCache(),
  );
  renderInPage(
    <AppConfigurationProvider company_api_token="" event_token="E">
      <RaceDashboardPanel event_token="E" raceToken="R" tabId="R" />
    </AppConfigurationProvider>,
    { backend },
  );
  // Waits for the first answer, so that a test can't mistake the initial load for a reaction to
  // its own change.
  await shows(10);
});
afterEach(() => {
  cleanup();
  vi.restoreAllMocks();
});

it('shows the newest state, even if responses and messages arrive out of order', async () => {
  finished = 30;
  sendState({ ...figures(), read_model_version: 7 });
  await shows(30);
  finished = 20;
  // Neither message may show its 20 finishers: version 6 is older than the 7 on screen, and
  // version 8 is marked dirty, so its figures are unusable.
  sendState({ ...figures(), read_model_version: 6 });
  sendState({ ...figures(), read_model_version: 8, dirty: true });
  // Longer than the live buffer, so a wrongly accepted state would have reached the screen by now.
  await new Promise((resolve) => setTimeout(resolve, 600));
  await shows(30);

  // The message above also triggers a refetch, which now returns the newest state.
  [version, finished] = [9, 40];
  await waitFor(() => finishers().getByText('40'));
});

it('reloads its data after another window has reset the race', async () => {
  [version, finished] = [6, 0];
  const requests = backend.requests.length;
  // A reset of another race must not cause a request. Only the second message names the race on
  // this page.
  act(() => backend.send('RaceReset', { raceReset: { event_token: 'E', race_token: 'other' } }));
  expect(backend.requests.length).toBe(requests);
  act(() => backend.send('RaceReset', { raceReset: scope }));
  await shows(0);
});

it('shows a notice if the backend does not respond or the race was deleted', async () => {
  act(() => void isBackendReachableVar(false));
  expect(screen.getByRole('alert').textContent).toContain('The timing backend is not responding');
  // The variable is shared by the whole module, so it must be true again before the next part and
  // the following tests.
  act(() => void isBackendReachableVar(true));
  expect(screen.queryByRole('alert')).toBeNull();

  // The race disappears from both the backend and the store before the message makes the page look
  // again.
  race = null;
  act(() => getEventDataStore('E').setSlice('races', []));
  act(() => backend.send('RaceUpdated', { raceUpdated: { race_token: 'R' } }));
  await screen.findByText('This race has been deleted.');
});

it.each([
  ['a result', 'Refused'],
  ['an error', new Error('Refused')],
])('turns a switch back if the backend refuses the change with %s', async (_way, refusal) => {
  saved = refusal;
  // The first switch belongs to the race and starts off; the second belongs to the checkpoint and
  // starts on. Each must return to that position after the refusal.
  const [raceSwitch, checkpointSwitch] = screen.getAllByRole('switch') as HTMLInputElement[];
  await userEvent.click(raceSwitch!);
  await waitFor(() => expect(raceSwitch!.checked).toBe(false));
  expect((await screen.findAllByText('Refused')).length).toBe(1);
  // The failed change must not leave the other race actions blocked.
  expect((screen.getByRole('button', { name: 'Reset race' }) as HTMLButtonElement).disabled).toBe(false);

  // The page never shows the same toast twice at the same time.
  act(() => closeSnackbar());
  await waitFor(() => expect(screen.queryByText('Refused')).toBeNull());
  await userEvent.click(checkpointSwitch!);
  await screen.findByText('Refused');
  expect(checkpointSwitch!.checked).toBe(true);
  // The store must still hold the original checkpoint too, since other views read from it.
  expect(getEventDataStore('E').getSnapshot().checkpoints).toMatchObject([checkpoint]);
  expect(screen.queryByText('Checkpoint status updated')).toBeNull();
});

it('keeps the reset dialog open after a connection error', async () => {
  saved = new Error('Connection lost');
  await userEvent.click(screen.getByRole('button', { name: 'Reset race' }));
  await userEvent.click(screen.getByRole('button', { name: 'Accept' }));
  await screen.findByText('Connection lost');
  saved = 'Refused';
  // This click finds its button only if the dialog is still open after the connection error.
  await userEvent.click(screen.getByRole('button', { name: 'Accept' }));
  await screen.findByText('Unable to reset race');
  // A refusal that arrives as a normal answer closes the dialog, unlike the lost connection
  // before.
  await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull());
});
