import { act, screen } from '@testing-library/react';
import { closeSnackbar } from 'notistack';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { readerOutages } from './readerOutages';
import { SubscriptionProvider, useRealmChange, useSubscription } from './SubscriptionProvider';

// Prevents requests to the internet.
vi.mock('../useConnectivity', () => ({ useConnectivity: () => 'offline' }));
vi.mock('../cloudOnline', () => ({ useCloudOnline: () => false }));

let backend: FakeBackend;
const shown: { state?: ReturnType<typeof useSubscription>; change?: ReturnType<typeof useRealmChange> } = {};

function Screen() {
  shown.state = useSubscription();
  shown.change = useRealmChange();
  return null;
}

const page = (event_token: string) => (
  <SubscriptionProvider event_token={event_token}>
    <Screen />
  </SubscriptionProvider>
);

beforeEach(() => {
  vi.useFakeTimers();
  backend = new FakeBackend({});
});
afterEach(() => void vi.useRealTimers());

const toasts = () => screen.queryAllByRole('alert').map((toast) => toast.textContent);

/** Waits until old toasts have disappeared. Returns the toasts that appear from then on. */
function collectNextToasts() {
  // Advances the time in small steps, because each timer of the toast library starts the next.
  const wait = () => act(() => void vi.advanceTimersByTime(50));
  for (let passed = 0; passed < 1000; passed += 50) wait();
  const seen = new Set(toasts());
  while (toasts().length > 0) {
    wait();
    for (const toast of toasts()) seen.add(toast);
  }
  return [...seen];
}

it('counts each completed initial download only once', () => {
  renderInPage(page(''), { backend });
  const counts = [
    { phase: 'initializing' },
    { download_status: 'FIRST_SYNC_COMPLETED' },
    { phase: 'initial_sync_completed' },
    { download_status: 'DOWNLOAD_UP_TO_DATE' },
    { download_status: 'FIRST_SYNC_STARTED' },
    { download_status: 'FIRST_SYNC_COMPLETED' },
  ].map((realmUpdated) => {
    act(() => backend.send('RealmUpdated', { realmUpdated }));
    return shown.state?.initialSyncCompletion;
  });
  expect(counts).toEqual([0, 1, 1, 1, 1, 2]);
});

it('shows reader errors and backend notifications', () => {
  renderInPage(page(''), { backend });
  const sendUpdate = (device_status: string, error: string | null = null) =>
    act(() =>
      backend.send('LocalDeviceUpdated', {
        localDeviceUpdated: { device_token: 'R1', device_status, error },
      }),
    );
  sendUpdate('CONNECTED');
  sendUpdate('CONNECTED');
  expect(toasts()).toEqual(['Device R1 | Status changed to CONNECTED']);
  sendUpdate('CONNECTED', 'antenna 2 is silent');
  act(() => backend.send('SystemNotification', { systemNotification: { message: 'NTPACTIVE' } }));
  expect(collectNextToasts().sort()).toEqual([
    'Cannot sync clocks because NTP sync is active',
    'Device R1 | antenna 2 is silent',
  ]);
  expect(shown.state?.localDeviceUpdated).toMatchObject({ error: 'antenna 2 is silent' });
});

it('notifies the operator when a reader disconnects or reconnects', () => {
  renderInPage(page(''), { backend });
  const sendUpdate = (update: object) =>
    act(() =>
      backend.send('LocalDeviceUpdated', {
        localDeviceUpdated: {
          event_token: 'E',
          device_token: 'R62E3',
          device_name: 'Mat',
          checkpoint_names: ['Finish'],
          ...update,
        },
      }),
    );
  const lost = {
    device_status: 'DISCONNECTED',
    error: 'The connection to the reader was lost.',
    missing_since: '2025-06-01T10:41:07.250',
  };
  sendUpdate(lost);
  sendUpdate({ ...lost, voltage: 12 });
  expect(toasts()).toEqual(['Device Mat (Finish) | The connection to the reader was lost.']);
  sendUpdate({ device_status: 'READING', error: null, missing_since: null });
  expect(collectNextToasts()).toEqual([
    'Mat (Finish) is back. Its readings since 10:41:07 are being fetched.',
  ]);

  act(() => closeSnackbar());
  sendUpdate({ ...lost, device_status: 'STAND_BY' });
  sendUpdate({ device_status: 'READING', error: null, missing_since: null });
  // Readings that the reader sent to another event are not fetched automatically.
  sendUpdate({ ...lost, device_status: 'CONNECTING', error: null, taken_since: '2025-06-01T10:40:35.000' });
  sendUpdate({ device_status: 'READING', error: null, missing_since: null, taken_since: null });
  expect(readerOutages.getSnapshot()).toMatchObject([
    { event_token: 'E', device_token: 'R62E3', time: '10:41:07' },
    { event_token: 'E', device_token: 'R62E3', time: '10:40:35', until: '10:41:07' },
  ]);
});

it('shows only the latest state of each reader', () => {
  renderInPage(page(''), { backend });
  const missing_since = '2025-06-01T10:41:07.250';
  const connecting = { device_status: 'CONNECTING' };
  const reading = { device_status: 'READING' };
  const lost = { device_status: 'DISCONNECTED', error: 'lost', missing_since };
  const standing = { device_status: 'STAND_BY', error: 'stands still', missing_since };
  const histories = {
    dies: [connecting, reading, lost],
    staysAway: [reading, lost, { ...lost, device_status: 'CONNECTING' }],
    hadNoPower: [reading, lost, standing, reading],
    hasWrongClock: [reading, lost, { ...reading, error: 'wrong clock' }],
    getsRightClock: [{ ...reading, error: 'wrong clock' }, reading],
    starts: [connecting, { device_status: 'CONNECTED' }, reading],
  };
  for (const [device_token, updates] of Object.entries(histories)) {
    for (const update of updates) {
      const localDeviceUpdated = { device_token, error: null, missing_since: null, ...update };
      act(() => backend.send('LocalDeviceUpdated', { localDeviceUpdated }));
    }
  }
  expect(collectNextToasts().sort()).toEqual([
    'Device dies | lost',
    'Device hasWrongClock | wrong clock',
    'Device starts | Status changed to READING',
    'Device staysAway | lost',
  ]);
});

it('clears the latest data change when another event is opened', () => {
  const { rerender } = renderInPage(page('E1'), { backend });
  act(() => backend.send('RealmChanged', { realmChanged: { type: 'row-added', collection: 'Races' } }));
  expect(shown.change).toMatchObject({ collection: 'Races' });
  rerender(page('E2'));
  expect(shown.change).toEqual({});
});
