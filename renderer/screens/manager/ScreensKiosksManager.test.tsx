import { act, fireEvent, screen, within } from '@testing-library/react';
import { userEvent } from '@testing-library/user-event';
import { afterEach, expect, test, vi } from 'vitest';
import type { EventScreen } from '../../domain/generated/records';
import { getEventDataStore } from '../../domain/stores/eventDataStore';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { NEW_SCREEN_FORM, newScreenInput, withPinWinner } from './screenFormModel';
import { ScreensKiosksManager } from './ScreensKiosksManager';

const bridge = vi.hoisted(() => ({ getScreensServerInfo: vi.fn(async () => null as object | null) }));
vi.mock('../../data/desktopBridge', () => ({ desktopBridge: bridge }));

afterEach(() => vi.restoreAllMocks());

function openManager(records: EventScreen[] = [], accept: () => unknown = () => {}) {
  const stored = new Map(records.map((record) => [record.screen_token, record]));
  getEventDataStore('E').setSlice('races', [
    { race_token: 'A', name: '10K' },
    { race_token: 'B', name: '5K' },
  ]);
  const backend = new FakeBackend({
    getEventScreens: () => [...stored.values()],
    newEventScreen: async (args) => {
      await accept();
      const record = args.screen as EventScreen;
      stored.set(record.screen_token, record);
      return record;
    },
    deleteEventScreen: ({ screen_token }) => stored.delete(screen_token as string) && 'SUCCESS',
  });
  renderInPage(<ScreensKiosksManager open onClose={() => {}} eventToken="E" />, { backend });
  return { backend, stored: () => [...stored.values()] };
}

async function pick(field: string, ...options: string[]): Promise<void> {
  await userEvent.click(screen.getByRole('combobox', { name: field }));
  for (const name of options) await userEvent.click(await screen.findByRole('option', { name }));
  await userEvent.keyboard('{Escape}');
  await vi.waitFor(() => expect(screen.queryByRole('listbox', { hidden: true })).toBeNull());
}

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });

test('launches a single podiums screen even if the operator clicks the button twice', async () => {
  let accept = () => {};
  const accepted = new Promise<void>((resolve) => (accept = resolve));
  const { backend, stored } = openManager([], () => accepted);
  await pick('Screen or kiosk type', 'Screen - Podiums');
  await pick('Races', '5K', '10K');
  expect(button('Launch new screen').disabled).toBe(true);
  await pick('Podiums', '10K - Gender', '5K - Age Groups');
  await pick('Races', '10K');
  fireEvent.click(button('Launch new screen'));
  fireEvent.click(button('Launch new screen'));
  accept();

  await screen.findByText('Screen - Podiums - 5K');
  expect(backend.count('NewEventScreen')).toBe(1);
  expect(stored()).toMatchObject([
    {
      race_tokens: ['B'],
      podium_types: [{ race_token: 'B', podium_type: 'age-groups' }],
      top_limit: 10,
      exclude_winners: true,
      pin_winner: null,
      visible_rows: null,
    },
  ]);
});

test('chooses the typed races, even if the manager renders again in the meantime', async () => {
  const { stored } = openManager();
  await userEvent.type(screen.getByRole('combobox', { name: 'Races' }), '10{Enter}5');
  const races = [
    { race_token: 'C', name: '15K' },
    { race_token: 'A', name: '10K' },
    { race_token: 'B', name: '5K' },
  ];
  act(() => getEventDataStore('E').setSlice('races', races));
  await userEvent.keyboard('K{Enter}k{Enter}{Escape}');
  await userEvent.click(button('Launch new screen'));
  await vi.waitFor(() => expect(stored()).toMatchObject([{ race_tokens: ['A', 'B', 'C'] }]));
});

test('keeps the form if launching a kiosk fails, so that the operator can try again', async () => {
  const { stored } = openManager([], vi.fn().mockRejectedValueOnce(new Error('Disk full')));
  await userEvent.click(screen.getByLabelText('Low-res'));
  await pick('Screen or kiosk type', 'Kiosk - Bib check');
  await userEvent.click(button('Launch new kiosk'));
  await screen.findByText('Disk full');
  await userEvent.click(button('Launch new kiosk'));
  await screen.findByText('and 2 more');
  const kiosk_fields = ['bib', 'name', 'lastname', 'race', 'age_group', 'team'];
  expect(stored()).toMatchObject([{ race_tokens: [], kiosk_fields, low_res: false }]);
});

const PODIUMS = newScreenInput(
  { ...NEW_SCREEN_FORM, type: 'podiums', races: ['A'], podiums: ['A:gender'] },
  new Date(),
);

test('keeps the other settings of a screen when its cloud link is enabled', async () => {
  const { stored } = openManager([PODIUMS]);
  const entry = within(await screen.findByRole('listitem'));
  await userEvent.click(button('Enable cloud link'));
  await entry.findByRole('link', { name: new RegExp(`/E/screen/${PODIUMS.screen_token}$`) });
  expect(stored()).toEqual([{ ...PODIUMS, cloud_enabled: true }]);

  await userEvent.click(button('Delete'));
  expect(stored()).toHaveLength(1);
  button('Confirm').click();
  await screen.findByText('No screens or kiosks launched for this event yet.');
});

test('reports whether the links and the access code of a screen were copied', async () => {
  const write = vi.spyOn(navigator.clipboard, 'writeText').mockRejectedValueOnce(new Error('denied'));
  openManager([PODIUMS]);
  await userEvent.click(await screen.findByRole('listitem'));
  await screen.findByText('An error occurred');
  expect(screen.queryByText(/copied/)).toBeNull();

  await userEvent.click(screen.getByRole('listitem'));
  await screen.findByText('Screen or kiosk info copied to clipboard');
  expect(write).toHaveBeenLastCalledWith(
    `Screen: Screen - Podiums\nNot available\nAccess code: ${PODIUMS.access_code}`,
  );
});

test('shows a server link for each network of this computer', async () => {
  const lanUrls = ['http://192.168.1.5:3721', 'http://10.0.0.5:3721', 'http://172.17.0.1:3721'];
  const join = (count: number) =>
    bridge.getScreensServerInfo.mockResolvedValue({ running: true, lanUrls: lanUrls.slice(0, count) });
  const manager = (open: boolean) => <ScreensKiosksManager open={open} onClose={() => {}} eventToken="E" />;
  const links = () => screen.getAllByRole('link').map((link) => link.getAttribute('href'));
  const expected = lanUrls.map((url) => `${url}/E/`);

  join(1);
  const { rerender } = renderInPage(manager(true));
  await vi.waitFor(() => expect(links()).toEqual(expected.slice(0, 1)));
  join(3);
  rerender(manager(false));
  rerender(manager(true));
  await vi.waitFor(() => expect(links()).toEqual(expected));
});

test.each([
  [9, false, 8],
  [8, true, 9],
  [16, true, 15],
  [7, false, 8],
])(
  'adjusts the number of rows when "Pin winner" changes: %i rows, pinned: %s',
  (arrivalRows, isPinned, rows) => {
    expect(withPinWinner({ ...NEW_SCREEN_FORM, arrivalRows }, isPinned).arrivalRows).toBe(rows);
  },
);

test.each([
  [[0], '1000'],
  [[8999], '9999'],
  [[2 ** 32 - 1, 9001], '1001'],
])('creates a four-digit access code from the random numbers %j: %s', (draws, code) => {
  const numbers = [0, 1, 2, 33, 34, 35, ...draws];
  vi.spyOn(crypto, 'getRandomValues').mockImplementation(() => Uint32Array.of(numbers.shift()!));
  expect(newScreenInput(NEW_SCREEN_FORM, new Date(5))).toMatchObject({
    screen_token: 'scr-5-012xyz',
    access_code: code,
  });
});
