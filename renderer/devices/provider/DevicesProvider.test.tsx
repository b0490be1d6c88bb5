// @vitest-environment happy-dom
import { act, waitFor } from '@testing-library/react';
import type { ReactNode } from 'react';
import { expect, onTestFinished, test, vi } from 'vitest';
import { GetEventDevicesListDocument } from '../../data/generated/graphql';
import type { Device, DrelixStatus } from '../../domain/generated/records';
import { FakeBackend } from '../../testing/fakeBackend';
import { renderHookInPage } from '../../testing/renderInPage';
import { DevicesProvider, useDevices } from './DevicesProvider';

/**
 * The battery level is never sent in a message, so the first test can check that updates leave
 * other fields alone.
 */
const reader = { device_token: 'R1', device_status: 'CONNECTED', battery_percentage: 80 };
const box = {
  device_token: 'B1',
  device_interface: 'CLOUD',
  device_model: 'Drelix ONE',
  device_serial_number: 'S1',
  device_status: 'ONLINE',
};

/**
 * Mounts the hook for event E1 and returns when the first list request has ended, whether it
 * succeeded or failed. `list` is a function, so that a test can change the answers to later
 * requests.
 */
async function open(list: () => Device[] | Promise<Device[]>, statuses: DrelixStatus[] = []) {
  const backend = new FakeBackend({
    getEventDevicesList: list,
    // Returns the caller's own array, so a test can change later reports by editing it.
    getDrelixStatus: () => statuses,
    saveCloudDevice: () => 'SUCCESS',
  });
  const wrapper = ({ children }: { children: ReactNode }) => (
    <DevicesProvider event_token="E1">{children}</DevicesProvider>
  );
  const page = renderHookInPage(useDevices, { backend, wrapper });
  await waitFor(() => expect(page.result.current.initialLoadingDevices).toBe(false));
  return { backend, ...page };
}

// Two reloads overlap, and messages arrive before either is answered. The answer to the newer
// reload must be combined with the messages, and the older answer must be ignored.
test('keeps device updates that arrive while the list is loading', async () => {
  const reads: ((devices: Device[]) => void)[] = [];
  let isFirst = true;
  const { backend, result, unmount } = await open(() =>
    isFirst ? [reader] : new Promise((answer) => reads.push(answer)),
  );
  isFirst = false;
  act(() => void result.current.getEventDevices());
  // A refetch by query name has to follow the same rules as a direct reload.
  act(() => void backend.client.refetchQueries({ include: [GetEventDevicesListDocument] }));
  await waitFor(() => expect(reads).toHaveLength(2));

  const sendUpdate = (message: object) =>
    backend.send('LocalDeviceUpdated', { localDeviceUpdated: { device_token: 'R1', ...message } });
  act(() => {
    sendUpdate({ event_token: 'E1', device_status: 'READING' });
    sendUpdate({ event_token: 'E1', voltage: 24 });
    // This message belongs to another event, so the status must stay READING.
    sendUpdate({ event_token: 'E2', device_status: 'READER_ERROR' });
  });
  const updated = { device_status: 'READING', voltage: 24, battery_percentage: 80 };
  await waitFor(() => expect(result.current.devices).toMatchObject([updated]));

  // The newer request is answered first. Its row still says CONNECTED, but the message received
  // during the load wins.
  reads[1]!([{ ...reader, device_name: 'Finish' }]);
  await waitFor(() => expect(result.current.loadingDevices).toBe(false));
  reads[0]!([]);
  // Gives the outdated empty answer time to take effect, so that the check below would notice it.
  await act(() => new Promise((done) => setTimeout(done, 20)));
  expect(result.current.devices).toMatchObject([{ ...updated, device_name: 'Finish' }]);

  unmount();
  await waitFor(() => expect(backend.count('DisconnectLocalDevices')).toBe(1));
});

test('updates the list immediately when a cloud device is added or removed', async () => {
  let list: Device[] = [];
  const { result } = await open(() => list);
  await act(async () => result.current.addOptimisticCloudDevice(box));
  expect(result.current.devices).toMatchObject([{ device_token: 'B1', isOptimistic: true }]);

  // Once the backend lists the device, its row replaces the optimistic one, which is why
  // `isOptimistic` is gone.
  list = [box];
  await act(() => result.current.getEventDevices());
  expect(result.current.devices.map((device) => device.isOptimistic)).toEqual([undefined]);

  // The backend still lists B1 here, so only the removal mark hides it.
  await act(async () => result.current.addOptimisticRemovedCloudDevice('B1'));
  expect(result.current.devices).toEqual([]);
  // Adding the device again drops that mark. The row must appear once, although it is both listed
  // and added.
  await act(async () => result.current.addOptimisticCloudDevice(box));
  expect(result.current.devices).toMatchObject([{ device_token: 'B1' }]);
});

// S1 is connected but not started, which gives ONLINE, the status it already has. S2 changes to
// READING with 71.6 cut to 71, so exactly one save is expected.
test('saves the status of a cloud device only if it has changed', async () => {
  const other = { ...box, device_token: 'B2', device_serial_number: 'S2' };
  const { backend, result } = await open(
    () => [box, other],
    [
      { serialNumber: 'S1', connected: true, startMode: false },
      { serialNumber: 'S2', connected: true, startMode: true, batteryPercentage: 71.6 },
    ],
  );
  await waitFor(() =>
    expect(result.current.devices[1]).toMatchObject({ device_status: 'READING', battery_percentage: 71 }),
  );
  expect(backend.count('SaveCloudDevice')).toBe(1);
});

test('shows a cloud device as unavailable when the cloud no longer reports it', async () => {
  // The fake clock also advances with real time, so that `waitFor` can keep polling.
  vi.useFakeTimers({ shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  const statuses: DrelixStatus[] = [{ serialNumber: 'S1', connected: true, startMode: true }];
  const { result } = await open(() => [box], statuses);
  const status = () => result.current.devices[0]?.device_status;
  await waitFor(() => expect(status()).toBe('READING'));
  statuses.pop();
  // One missing report is not enough at once: the old status must survive 15 seconds and be gone
  // after 35 seconds in total.
  await act(() => vi.advanceTimersByTimeAsync(15_000));
  expect(status()).toBe('READING');
  await act(() => vi.advanceTimersByTimeAsync(20_000));
  expect(status()).toBe('NOT_AVAILABLE');
});

// An event without devices also has an empty list, so the flag is what tells a failure apart.
test('reports the devices as unavailable if the first request fails', async () => {
  const { result } = await open(() => Promise.reject(new Error('away')));
  expect(result.current).toMatchObject({ devices: [], loadingDevices: false, devicesUnavailable: true });
});
