/*
 * Renders the whole guide against a fake backend and drives it the way an operator would, through
 * buttons, menus and dialogs. Each test calls showGuide, which fills the store of event E before
 * rendering, and then checks the visible text, the open tabs or the calls sent to the backend. The
 * backend reads the status and device list from module variables, so a test sets them before
 * rendering or changes them midway to simulate a server update.
 */
import { screen, waitFor, within } from '@testing-library/react';
import userEvent from '@testing-library/user-event';
import type { ReactNode } from 'react';
import { beforeEach, expect, it, vi } from 'vitest';
import { findHelpPage } from '../../../cloud/helpPages';
import { AppConfigurationProvider } from '../../data/AppConfigurationProvider';
import { uiStateVar } from '../../data/reactiveVars';
import { DevicesProvider } from '../../devices/provider/DevicesProvider';
import type { CompanyCloudDevice, Race } from '../../domain/generated/records';
import { getEventDataStore } from '../../domain/stores/eventDataStore';
import { uiOperations } from '../../tabs/uiState';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { WelcomeGuide } from './WelcomeGuide';

/**
 * A podium size of 25 and no exclude_winners, so the publishing test can check how a large value
 * and a missing one are sent.
 */
const road: Race = {
  race_token: 'R',
  name: '10K',
  timing_format: 'CLASSICAL',
  podium_top_n: 25,
  checkpoints: [{ checkpoint_token: 'F', lap_id: 9999 }],
};
/**
 * The race_order_segment flag makes the road race publishable, since a race that is not a time
 * trial needs such a segment. The end matches the checkpoint and lap listed in road.
 */
const gunTime = { checkpoint_from: 'GUNSHOT', checkpoint_to: 'F', lap_to: 9999, race_order_segment: true };
/**
 * Has no segment and no podium size. As a time trial it can be published without a segment.
 */
const laps: Race = { race_token: 'L', name: 'Laps', timing_format: 'TIME_TRIAL', exclude_winners: false };
/**
 * For example, counts('R', 'L') gives two entries, each with a count of 2.
 */
const counts = (...values: string[]) => values.map((value) => ({ value, count: 2 }));

/**
 * Read by the backend handlers at call time, so a value assigned during a test shows up in the
 * next answer.
 */
let status: string;
let cloudDevices: CompanyCloudDevice[];
const saveStatus = vi.fn<() => string>();
const publishResults = vi.fn((_variables: object) => 'SUCCESS');

beforeEach(() => {
  // Clears the recorded calls, so the check on publishResults sees only the calls of its own test.
  vi.clearAllMocks();
  // The tabs live in a global variable that outlasts the rendered page. Without this, a tab opened
  // by one test would appear in the exact lists that later tests expect.
  uiOperations.clearUi();
  [status, cloudDevices] = ['DRAFT', []];
});

function showGuide(races: Race[]) {
  const store = getEventDataStore('E');
  store.setSlice('checkpoints', [{ checkpoint_token: 'F', name: 'Finish' }]);
  // The first entry stands for all races and must not count as a race. Otherwise the single-race
  // test would find two races and show the event dashboard button.
  store.setSlice('races', [{ race_token: 'all', name: 'All' }, ...races]);
  store.setSlice('segments', [{ race_token: 'R', ...gunTime }]);
  // The races summary assigns participants to both R and L, and the FINISH count gives the event
  // results, which publishing requires. L is counted even in tests that leave the race out.
  store.setSlice('participantSummary', {
    total_participants: counts('total'),
    races_summary: counts('R', 'L'),
    status_summary: counts('FINISH'),
  });
  const backend = new FakeBackend({
    getEventConfiguration: () => ({ event_token: 'E', status }),
    getCompanyCloudDevicesList: () => cloudDevices,
    publishEvent: () => JSON.stringify({ description: 'SUCCESS' }),
    saveEventConfiguration: saveStatus,
    makeAthletesPublicationWithCore: () => 'NoParticipantsToPublish',
    makeResultsPublicationWithCore: publishResults,
  });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <AppConfigurationProvider company_api_token="" event_token="E">
      <DevicesProvider event_token="E">{children}</DevicesProvider>
    </AppConfigurationProvider>
  );
  renderInPage(<WelcomeGuide event_token="E" company_api_token="C" />, { backend, wrapper });
}

/**
 * A string name has to match the full accessible name, so 'Event' does not find 'Event Dashboard'
 * and 'Results' does not find 'Open results'.
 */
const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });
const choose = (name: string | RegExp) => userEvent.click(screen.getByRole('menuitem', { name }));
const openTabs = () => uiStateVar().activeTabs.map(({ tabType, tabId }) => `${tabType} ${tabId}`);

async function press(name: string): Promise<void> {
  // Retries while the button is disabled and also while it is absent, because the failed lookup
  // throws inside waitFor.
  await waitFor(() => expect(button(name).disabled).toBe(false));
  await userEvent.click(button(name));
}

it('opens the race dashboard directly if the event has only one race', async () => {
  showGuide([road]);
  expect(screen.queryByText('Event Dashboard')).toBeNull();
  await press('race dashboard');
  expect(openTabs()).toEqual(['race-dashboard R']);
  // getByText throws if nothing matches, so this line is a check without expect.
  within(screen.getByRole('region', { name: 'Run the race' })).getByText('Done');

  const asked = screen.getAllByRole<HTMLAnchorElement>('link', { name: 'Help' });
  // The exact count keeps the next check from passing on an empty list. It changes when a card
  // with a help link is added or removed.
  expect(asked).toHaveLength(15);
  // Collects the links that have no help page, so a failure prints the broken ones.
  expect(asked.filter(({ pathname }) => findHelpPage(pathname) === undefined)).toEqual([]);
});

it.each([
  ['2020-05-01T10:00:00', true],
  ['2999-05-01T10:00:00', false],
])("offers the results only after the race's start time (%s): %s", (start_timestamp, isOffered) => {
  // The road race has no start time, so the date of the second race decides alone: one race that
  // has started is enough to offer the results.
  showGuide([road, { ...laps, start_timestamp }]);
  expect(button('Open results').disabled).toBe(!isOffered);
});

it('asks the operator to choose a race if the event has several races', async () => {
  showGuide([road, laps]);
  await press('race dashboard');
  // The menu's title has the menuitem role too, so it comes first in the list, followed by the
  // races in store order.
  expect(screen.getAllByRole('menuitem').map((item) => item.textContent)).toEqual([
    'Choose a race dashboard',
    '10K',
    'Laps',
  ]);
  await choose('Laps');
  // A time trial opens its own type of dashboard tab, not the one used for the 10K race.
  expect(openTabs()).toEqual(['tt-race-dashboard L']);
});

it('lets the operator retry if the published status could not be saved', async () => {
  // The first save fails and later ones succeed. The assignment to status matters, because the
  // next configuration request then reports the event as published.
  saveStatus.mockReturnValueOnce('FailedToSave').mockImplementation(() => {
    status = 'PUBLISHED';
    return 'SUCCESS';
  });
  showGuide([road]);
  await press('Event');
  await press('Accept');
  await screen.findByText('FailedToSave');
  // Works only if the failed attempt left the button enabled, since press waits for that.
  await press('Event');
  // One of three publication steps: 100 / 3 rounds to 33. The failed save has therefore not moved
  // the progress.
  screen.getByText('33%');
  await press('Accept');
  await screen.findByText('Available 3 of 3 publication steps');
  await waitFor(() => expect(button('Event').disabled).toBe(true));
});

it('publishes the results of a race with the podium settings of that race', async () => {
  status = 'PUBLISHED';
  showGuide([road, laps]);
  // The races are published one after the other, because press waits for the button to be enabled
  // before each round.
  for (const name of ['10K', 'Laps']) {
    await press('Results');
    await choose(name);
  }
  await screen.findByText('Leaderboard results published to Cloud');
  // The podium size of 25 is sent as 10 and the missing one as 3. A missing exclude_winners is
  // sent as true, while the explicit false of Laps is kept.
  expect(publishResults.mock.calls.map(([variables]) => variables)).toEqual([
    { event_token: 'E', race_token: 'R', exclude_winners: true, podium_top_n: 10 },
    { event_token: 'E', race_token: 'L', exclude_winners: false, podium_top_n: 3 },
  ]);

  await press('Participants');
  await screen.findByText('There are no participants to publish yet.');
});

it('opens the device dialog only if no other event uses the cloud device', async () => {
  // The first device is assigned to another event. The second is shared by another owner but has
  // no event, so it can be chosen.
  cloudDevices = [
    { device_token: 'a', device_name: 'Busy box', event_token: 'other' },
    { device_token: 'b', device_name: 'Lent box', access_mode: 'SHARED_IN', shared_owner_name: 'Ada' },
  ];
  showGuide([road]);
  await press('cloud device');
  await choose(/Busy box.*In use/);
  await screen.findByText('Selected device is in use in another event (In use).');
  // Checked after the notice has appeared, when the guide has already handled the choice.
  expect(screen.queryByRole('dialog')).toBeNull();

  await press('cloud device');
  await choose(/Lent box.*Shared by Ada/);
  // Allows ten seconds in place of the library's default of one second.
  await screen.findByLabelText(/Assign checkpoint/, {}, { timeout: 10_000 });
});
