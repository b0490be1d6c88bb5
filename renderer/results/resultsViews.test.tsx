import { act, screen, waitFor } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { AppConfigurationProvider } from '../data/AppConfigurationProvider';
import { LOCAL_STATUS_EVENT, type EventDataPreparationLocalStatus } from '../data/live/eventDataPreparation';
import { getEventDataStore } from '../domain/stores/eventDataStore';
import { emitPassingEvent } from '../domain/stores/passingEvents';
import { uiOperations } from '../tabs/uiState';
import { FakeBackend } from '../testing/fakeBackend';
import { renderInPage } from '../testing/renderInPage';
import { RaceResultsPanel } from './race-results/RaceResultsPanel';
import { RaceSegmentView } from './race-segment/RaceSegmentView';
import { TimeVisualizationView } from './time-visualization/TimeVisualizationView';

// The grid and the charts have their own tests. The mocked grid shows only its number of rows or its message.
vi.mock('../grids/DataGrid', () => ({
  DataGrid: (grid: {
    label: string;
    rows: unknown[];
    loading?: boolean;
    error?: string;
    noRowsLabel?: string;
  }) => (
    <p aria-label={grid.label}>
      {grid.error ?? (grid.loading ? 'loading' : grid.rows.length || grid.noRowsLabel)}
    </p>
  ),
}));
vi.mock('./shared/Chart', () => ({ Chart: ({ label }: { label: string }) => <figure aria-label={label} /> }));
vi.mock('../grids/statistics/donutChart', () => ({ createDonut: () => ({ show() {}, dispose() {} }) }));

const demographics = {
  participantsCount: 2,
  genderRows: [
    { value: 'F', count: 1 },
    { value: 'M', count: 1 },
  ],
};
const runner = { participant_token: 'A', participant_status: 'FINISH', rank: 1, race_time_millis: 60_000 };

const RACE_ORDER_SEGMENT = {
  segment_token: 'S',
  name: 'Run',
  race_order_segment: true,
  checkpoint_from: 'GUNSHOT',
  checkpoint_to: 'F',
  lap_to: 9999,
};

function podiumsOf(scope: unknown) {
  const groups = [
    { key: 'Porto', rows: Array.from({ length: Math.min(backendState.total, 3) }, () => runner) },
  ];
  return {
    availableScopes: ['OVERALL', 'CITY'],
    scopes: { OVERALL: { groups }, [String(scope)]: { groups } },
  };
}

let backendState: { total: number; isDown: boolean; segment: object; answer: string; readModel: object };
let requests: Record<string, unknown>[];
let backend: FakeBackend;
let tab: { event_token: string; raceToken: string; tabId: string };

function answer(content: object): string {
  if (backendState.isDown) throw new Error('Down');
  return JSON.stringify({ ...content, ...backendState.readModel, demographics });
}

function page(request: Record<string, unknown>): string {
  requests.push(request);
  const total_count = request.demographics_value === 'MALE' ? 0 : backendState.total;
  const items = Array.from({ length: Math.min(total_count, Number(request.limit)) }, () => runner);
  return answer({ ...request, items, total_count });
}

function change(request: Record<string, unknown>): string {
  requests.push(request);
  return backendState.answer;
}

beforeEach((test) => {
  backendState = { total: 1, isDown: false, segment: {}, answer: 'SUCCESS', readModel: {} };
  requests = [];
  tab = { event_token: 'E', raceToken: 'R', tabId: test.task.id };
  localStorage.clear();
  const checkpoints = [{ checkpoint_token: 'F', lap_id: 9999 }];
  const race = { race_token: 'R', name: '10K', timing_format: 'CLASSICAL', checkpoints };
  getEventDataStore('E').setSlice('races', [race]);
  backend = new FakeBackend({
    getEventConfiguration: () => ({ event_token: 'E', status: 'PUBLISHED' }),
    getSegmentsByRaceList: () => [{ ...RACE_ORDER_SEGMENT, ...backendState.segment }],
    getResultsPanelState: ({ podium_scope }) =>
      answer({ finishers_count: 1, grid_count: 1, total_count: 2, podiums: podiumsOf(podium_scope) }),
    getResultsByRacePage: page,
    getTimeVisualizationByRacePage: page,
    getPassingsByRaceSegmentPage: page,
    saveRace: change,
    makeResultsPublicationWithCore: change,
  });
});

const show = (view: ReactNode) =>
  renderInPage(
    <AppConfigurationProvider company_api_token="" event_token="E">
      {view}
    </AppConfigurationProvider>,
    { backend },
  );
const expectGridText = (label: string, text: string) =>
  waitFor(() => expect(screen.getByLabelText(label, { selector: 'p' }).textContent).toBe(text));
const click = async (role: string, name: string | RegExp) =>
  userEvent.click(await screen.findByRole(role, { name }));
const storeFilter = (mode: string, value: string) =>
  uiOperations.setActiveTabsData({
    tabId: tab.tabId,
    values: { participantDemographicsMode: mode, participantDemographicsFilter: { mode, value } },
  });

it('shows an error instead of "No finishers" if the results cannot be loaded', async () => {
  backendState.isDown = true;
  show(<RaceResultsPanel {...tab} />);
  await expectGridText('Results', 'Could not refresh results');
  expect(screen.queryByText(/^No finishers/)).toBeNull();

  backendState.isDown = false;
  await click('button', 'Retry');
  await expectGridText('Podiums', '1');
  await expectGridText('Results', '1');

  backendState.isDown = true;
  act(() => emitPassingEvent({ race_token: 'R' }));
  await screen.findByText('Could not refresh results');
  await expectGridText('Podiums', '1');
  await expectGridText('Results', '1');
});

it('shows an error instead of "0" rows if a segment cannot be loaded', async () => {
  backendState.isDown = true;
  show(<RaceSegmentView {...tab} segmentToken="S" segmentName="Run" raceOrder />);
  await expectGridText('Segment', 'Unable to load segments');
  expect(screen.queryByText('0')).toBeNull();

  backendState.isDown = false;
  backendState.total = 0;
  act(() => emitPassingEvent({ race_token: 'R' }));
  await screen.findByText('0');
});

it('reloads the podiums each time the operator selects another scope, such as "City"', async () => {
  show(<RaceResultsPanel {...tab} />);
  await click('tab', 'City');
  await screen.findByRole('tab', { name: 'Porto' });
  backendState.total = 2;
  await click('tab', 'Overall');
  await expectGridText('Podiums', '2');

  backendState.isDown = true;
  await click('tab', 'City');
  await screen.findByText('Unable to load podiums');
  expect(screen.queryByRole('tab', { name: 'Porto' })).toBeNull();
  expect(screen.queryByText(/^No finishers/)).toBeNull();

  backendState.isDown = false;
  await click('button', 'Retry');
  await screen.findByRole('tab', { name: 'Porto' });
  await expectGridText('Podiums', '2');
  await click('tab', 'Overall');
});

it.each([
  ['the race has no race order segment', { race_order_segment: false }],
  ['the race no longer passes the start of its race order segment', { checkpoint_from: 'S', lap_from: 0 }],
])('explains why there are no results, and does not offer to publish them, if %s', async (_, segment) => {
  backendState.segment = segment;
  show(<RaceResultsPanel {...tab} />);
  await screen.findByText('No race order segment defined for this race');
  expect(screen.queryByRole('button', { name: 'Publish' })).toBeNull();
});

it('removes a stored filter for a group that does not exist in the race', async () => {
  storeFilter('group', 'Elite');
  show(<RaceResultsPanel {...tab} />);
  await waitFor(() => expect(requests.at(-1)).toMatchObject({ demographics_value: null }));
  await click('button', /^Male/);
  await screen.findByText('No participants match the selected demographics filter');
  screen.getByText('Gender: Male');
});

it('publishes the last podium size that the backend accepted', async () => {
  show(<RaceResultsPanel {...tab} />);
  const choose = async (size: string) => {
    await click('combobox', 'Top');
    await click('option', size);
  };
  backendState.answer = 'RaceNotFound';
  await choose('5');
  await screen.findByText('The podium settings could not be saved.');
  expect(requests.at(-1)?.race).toEqual({ podium_top_n: 5 });
  expect((await screen.findByRole('combobox', { name: 'Top' })).textContent).toBe('3');

  backendState.answer = 'NothingToSave';
  await choose('7');
  await click('button', 'Publish');
  await waitFor(() => expect(requests.at(-1)).toMatchObject({ podium_top_n: 7, exclude_winners: true }));
});

it('shows a "Retry" button if the times cannot be loaded', async () => {
  storeFilter('gender', 'FEMALE');
  backendState.isDown = true;
  show(<TimeVisualizationView {...tab} />);
  await screen.findByText('Unable to load segments');
  expect(screen.queryByText(/^No pa/)).toBeNull();

  backendState.isDown = false;
  await click('button', 'Retry');
  await screen.findByRole('figure');
  await click('button', 'Run');
  screen.getByText('Enable at least one segment label to display the chart');
});

it('loads more chart rows only when the operator scrolls to the end of the chart', async () => {
  backendState.total = 320;
  show(<TimeVisualizationView {...tab} />);
  const list = (await screen.findByRole('figure')).parentElement!;
  const limits = () => requests.map(({ limit }) => limit);
  expect(limits()).toEqual([150]);

  list.getBoundingClientRect = () => ({ top: -10_000 }) as DOMRect;
  act(() => void document.dispatchEvent(new Event('scroll')));
  await waitFor(() => expect(limits()).toEqual([150, 300, 320]));
  expect(list.isConnected).toBe(true);
});

it.each([
  ['building', 2],
  ['ready', 0],
])(
  'removes its notice about cloud processing when the tab closes (read model: %s)',
  async (read_model_status, notices) => {
    const statuses: EventDataPreparationLocalStatus[] = [];
    const listen = (event: Event) =>
      statuses.push((event as CustomEvent<EventDataPreparationLocalStatus>).detail);
    window.addEventListener(LOCAL_STATUS_EVENT, listen);
    backendState.readModel = { source: 'cloud-read-model', read_model_status };
    const { unmount } = show(<RaceSegmentView {...tab} segmentToken="S" segmentName="Run" raceOrder />);
    await expectGridText('Segment', '1');
    unmount();
    window.removeEventListener(LOCAL_STATUS_EVENT, listen);
    expect(statuses).toHaveLength(notices);
  },
);
