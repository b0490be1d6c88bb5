import { act, screen } from '@testing-library/react';
import { closeSnackbar } from 'notistack';
import { beforeEach, expect, it, vi } from 'vitest';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderInPage } from '../../testing/renderInPage';
import { readerReturns } from './readerReturns';
import { SubscriptionProvider, useRealmChange, useSubscription } from './SubscriptionProvider';

// It would look for the internet.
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
  backend = new FakeBackend({});
});

const toasts = () => screen.queryAllByRole('alert').map((toast) => toast.textContent);

it('counts a completed first download once, until another begins', () => {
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

it('tells of a reader when its state changes or it fails, and of what the backend notices', () => {
  renderInPage(page(''), { backend });
  const tell = (device_status: string, error: string | null = null) =>
    act(() =>
      backend.send('LocalDeviceUpdated', {
        localDeviceUpdated: { device_token: 'R1', device_status, error },
      }),
    );
  tell('CONNECTED');
  tell('CONNECTED');
  expect(toasts()).toEqual(['Device R1 | Status changed to CONNECTED']);
  tell('CONNECTED', 'antenna 2 is silent');
  act(() => backend.send('SystemNotification', { systemNotification: { message: 'NTPACTIVE' } }));
  expect(toasts().sort()).toEqual([
    'Cannot sync clocks because NTP sync is active',
    'Device R1 | Status changed to CONNECTED',
    'Device R1 | antenna 2 is silent',
  ]);
  expect(shown.state?.localDeviceUpdated).toMatchObject({ error: 'antenna 2 is silent' });
});

it('never shows the loss of a reader as a success, and tells when it is back', () => {
  renderInPage(page(''), { backend });
  const tell = (update: object) =>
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
    error: 'The line to the reader was lost.',
    missing_since: '2025-06-01T10:41:07.250',
  };
  tell(lost);
  tell({ ...lost, voltage: 12 });
  expect(toasts()).toEqual(['Device Mat (Finish) | The line to the reader was lost.']);
  tell({ device_status: 'READING', error: null, missing_since: null });
  expect(toasts()).toContain('Mat (Finish) is back. What it read since 10:41:07 is being fetched.');
  expect(toasts()).toHaveLength(2);

  act(() => closeSnackbar());
  tell({ ...lost, device_status: 'STAND_BY' });
  tell({ device_status: 'READING', error: null, missing_since: null });
  // What another event got is fetched as little as what nobody read.
  tell({ ...lost, device_status: 'CONNECTING', error: null, taken_since: '2025-06-01T10:40:35.000' });
  tell({ device_status: 'READING', error: null, missing_since: null, taken_since: null });
  expect(readerReturns.getSnapshot()).toMatchObject([
    { event_token: 'E', device_token: 'R62E3', time: '10:41:07' },
    { event_token: 'E', device_token: 'R62E3', time: '10:40:35', until: '10:41:07' },
  ]);
});

it('forgets the latest change to the data with the event', () => {
  const { rerender } = renderInPage(page('E1'), { backend });
  act(() => backend.send('RealmChanged', { realmChanged: { type: 'row-added', collection: 'Races' } }));
  expect(shown.change).toMatchObject({ collection: 'Races' });
  rerender(page('E2'));
  expect(shown.change).toEqual({});
});
