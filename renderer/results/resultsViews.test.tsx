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

// The grid and the charts library are tried elsewhere; here the grid only tells what it was given.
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

function podiumsOf(scope: unknown) {
  const groups = [{ key: 'Porto', rows: Array.from({ length: Math.min(held.total, 3) }, () => runner) }];
  return {
    availableScopes: ['OVERALL', 'CITY'],
    scopes: { OVERALL: { groups }, [String(scope)]: { groups } },
  };
}

/** What the backend holds and answers; a test changes it. */
let held: { total: number; isDown: boolean; isRanked: boolean; answer: string; readModel: object };
let asked: Record<string, unknown>[];
let backend: FakeBackend;
let tab: { event_token: string; raceToken: string; tabId: string };

function answer(content: object): string {
  if (held.isDown) throw new Error('Down');
  return JSON.stringify({ ...content, ...held.readModel, demographics });
}

function page(request: Record<string, unknown>): string {
  asked.push(request);
  const total_count = request.demographics_value === 'MALE' ? 0 : held.total;
  const items = Array.from({ length: Math.min(total_count, Number(request.limit)) }, () => runner);
  return answer({ ...request, items, total_count });
}

function change(request: Record<string, unknown>): string {
  asked.push(request);
  return held.answer;
}

beforeEach((test) => {
  held = { total: 1, isDown: false, isRanked: true, answer: 'SUCCESS', readModel: {} };
  asked = [];
  tab = { event_token: 'E', raceToken: 'R', tabId: test.task.id };
  localStorage.clear();
  getEventDataStore('E').setSlice('races', [{ race_token: 'R', name: '10K', timing_format: 'CLASSICAL' }]);
  backend = new FakeBackend({
    getEventConfiguration: () => ({ event_token: 'E', status: 'PUBLISHED' }),
    getSegmentsByRaceList: () => [{ segment_token: 'S', name: 'Run', race_order_segment: held.isRanked }],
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
const gridSays = (label: string, text: string) =>
  waitFor(() => expect(screen.getByLabelText(label, { selector: 'p' }).textContent).toBe(text));
const click = async (role: string, name: string | RegExp) =>
  userEvent.click(await screen.findByRole(role, { name }));
const keepFilter = (mode: string, value: string) =>
  uiOperations.setActiveTabsData({
    tabId: tab.tabId,
    values: { participantDemographicsMode: mode, participantDemographicsFilter: { mode, value } },
  });

it('never lets results that could not be read look like a race without finishers', async () => {
  held.isDown = true;
  show(<RaceResultsPanel {...tab} />);
  await gridSays('Results', 'Could not refresh results');
  expect(screen.queryByText(/^No finishers/)).toBeNull();

  held.isDown = false;
  await click('button', 'Retry');
  await gridSays('Podiums', '1');
  await gridSays('Results', '1');

  held.isDown = true;
  act(() => emitPassingEvent({ race_token: 'R' }));
  await screen.findByText('Could not refresh results');
  await gridSays('Podiums', '1');
  await gridSays('Results', '1');
});

it('counts no rows of a segment that could not be read', async () => {
  held.isDown = true;
  show(<RaceSegmentView {...tab} segmentToken="S" segmentName="Run" raceOrder />);
  await gridSays('Segment', 'Unable to load segments');
  expect(screen.queryByText('0')).toBeNull();

  held.isDown = false;
  held.total = 0;
  act(() => emitPassingEvent({ race_token: 'R' }));
  await screen.findByText('0');
});

it('reads the podiums of a scope when it is opened, and never shows those of its last opening', async () => {
  show(<RaceResultsPanel {...tab} />);
  await click('tab', 'City');
  await screen.findByRole('tab', { name: 'Porto' });
  held.total = 2;
  await click('tab', 'Overall');
  await gridSays('Podiums', '2');

  held.isDown = true;
  await click('tab', 'City');
  await screen.findByText('Unable to load podiums');
  expect(screen.queryByRole('tab', { name: 'Porto' })).toBeNull();
  expect(screen.queryByText(/^No finishers/)).toBeNull();

  held.isDown = false;
  await click('button', 'Retry');
  await screen.findByRole('tab', { name: 'Porto' });
  await gridSays('Podiums', '2');
  await click('tab', 'Overall');
});

it('asks for a race order segment before it shows or publishes results', async () => {
  held.isRanked = false;
  show(<RaceResultsPanel {...tab} />);
  await screen.findByText('No race order segment defined for this race');
  expect(screen.queryByRole('button', { name: 'Publish' })).toBeNull();
});

it('drops a filter that the race does not offer, and tells when one matches nobody', async () => {
  keepFilter('group', 'Elite');
  show(<RaceResultsPanel {...tab} />);
  await waitFor(() => expect(asked.at(-1)).toMatchObject({ demographics_value: null }));
  await click('button', /^Male/);
  await screen.findByText('No participants match the selected demographics filter');
  screen.getByText('Gender: Male');
});

it('takes back a podium size that was refused, and publishes the one that was saved', async () => {
  show(<RaceResultsPanel {...tab} />);
  const choose = async (size: string) => {
    await click('combobox', 'Top');
    await click('option', size);
  };
  held.answer = 'RaceNotFound';
  await choose('5');
  await screen.findByText('The podium settings could not be saved.');
  expect(asked.at(-1)?.race).toEqual({ podium_top_n: 5 });
  expect((await screen.findByRole('combobox', { name: 'Top' })).textContent).toBe('3');

  held.answer = 'NothingToSave';
  await choose('7');
  await click('button', 'Publish');
  await waitFor(() => expect(asked.at(-1)).toMatchObject({ podium_top_n: 7, exclude_winners: true }));
});

it('shows a failed read of the times with "Retry", not as a race or a filter without anybody', async () => {
  keepFilter('gender', 'FEMALE');
  held.isDown = true;
  show(<TimeVisualizationView {...tab} />);
  await screen.findByText('Unable to load segments');
  expect(screen.queryByText(/^No pa/)).toBeNull();

  held.isDown = false;
  await click('button', 'Retry');
  await screen.findByRole('figure');
  await click('button', 'Run');
  screen.getByText('Enable at least one segment label to display the chart');
});

it('loads more of the chart only when its end comes into sight, and no more than there is', async () => {
  held.total = 320;
  show(<TimeVisualizationView {...tab} />);
  const list = (await screen.findByRole('figure')).parentElement!;
  const limits = () => asked.map(({ limit }) => limit);
  expect(limits()).toEqual([150]);

  list.getBoundingClientRect = () => ({ top: -10_000 }) as DOMRect;
  act(() => void document.dispatchEvent(new Event('scroll')));
  await waitFor(() => expect(limits()).toEqual([150, 300, 320]));
  expect(list.isConnected).toBe(true);
});

it.each([
  ['building', 2],
  ['ready', 0],
])('leaves no notice behind of a cloud that is %s when the view goes', async (read_model_status, notices) => {
  const told: EventDataPreparationLocalStatus[] = [];
  const listen = (event: Event) => told.push((event as CustomEvent<EventDataPreparationLocalStatus>).detail);
  window.addEventListener(LOCAL_STATUS_EVENT, listen);
  held.readModel = { source: 'cloud-read-model', read_model_status };
  const { unmount } = show(<RaceSegmentView {...tab} segmentToken="S" segmentName="Run" raceOrder />);
  await gridSays('Segment', '1');
  unmount();
  window.removeEventListener(LOCAL_STATUS_EVENT, listen);
  expect(told).toHaveLength(notices);
});
