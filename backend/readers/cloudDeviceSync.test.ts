import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startTestCloud, type TestCloud } from '../../cloud/testing/testCloud';
import { lineOfReading } from '../../renderer/domain/formats/readingLine';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';
import { simulateCloudDevice } from './practice/practiceLines';
import { PracticeReader } from './practice/practiceReader';

const PATIENT = { timeout: 15_000 };
const SETTINGS = { checkpoints: ['F'], bounce_time: 10 };
const WINDOW = { start_timestamp: `${at('10:00:00')}Z`, end_timestamp: `${at('10:41:00')}Z` };

let cloud: TestCloud;
let backend: TestBackend;
let day: Awaited<ReturnType<typeof createRaceDay>>;
let device_token: string;
let key: string;

beforeEach(async () => {
  cloud = await startTestCloud();
  backend = await startTestBackend({ cloud });
  day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, { bib: '2' }]);
  ({ device_token, key } = cloud.addDevice('Drelix ONE', 'S1'));
  expect(await day.call('AddCloudDevice', { device_token, device: SETTINGS })).toBe('SUCCESS');
});
afterEach(async () => {
  await backend.stop();
  await cloud.stop();
  expect(backend.failures).toEqual([]);
});

const stored = () =>
  [...day.store.passings.values()]
    .filter((passing) => passing.device_token === device_token)
    .map(({ chip, status }) => `${chip} ${status}`);

const report = (chip: string, time: string, ownKey = key) =>
  fetch(`${cloud.url}/devices/report`, {
    method: 'POST',
    headers: { Authorization: `Bearer ${ownKey}` },
    body: `garbage\n${JSON.stringify(lineOfReading({ chip, timestamp: at(time) }))}`,
  });

const companyDevices = () =>
  backend.call('GetCompanyCloudDevicesList', { company_api_token: cloud.owner.company_api_token });

test('stores each reading of a cloud device once, even if it also arrives through the page', async () => {
  const messages = await cloud.listen(day.event_token);
  const box = new PracticeReader();
  onTestFinished(simulateCloudDevice(box, { cloudUrl: cloud.url, key }));
  const command = { systemID: 'S1', command: 'START', signature: 'NONE', piSerialNumber: 'NONE' };
  expect(await backend.call('SendIoTCommand', command)).toBe('SUCCESS');
  await expect
    .poll(() => backend.call('GetDrelixStatus', { serialNumbers: ['S1'] }), PATIENT)
    .toMatchObject([{ connected: true, startMode: true, batteryPercentage: null }]);

  box.read('E1', at('10:40:00'));
  box.read('E2', at('10:41:00'));
  await expect.poll(() => messages, PATIENT).toHaveLength(2);
  const { notification, ...passing } = messages[0]!;
  expect(notification).toBe('cloud_passing_processed');
  await backend.call('AddPassingExt', { passing });
  await expect.poll(stored, PATIENT).toEqual(['E1 VALID', 'E2 VALID']);
  expect(await day.results()).toEqual(['1 1 2400000', '2 2 2460000']);
});

test('restores purged readings only when the operator requests a rewind', async () => {
  const messages = await cloud.listen(day.event_token);
  const process = (process_passings: boolean) =>
    day.call('SaveCloudDevice', { device_token, device: { process_passings } });
  expect(await (await report('E1', '10:40:00')).json()).toEqual({ command: null, unreadable: 1 });
  await process(false);
  expect(stored()).toEqual(['E1 VALID']);
  await day.call('PurgeLocalDevicePassings', { device_token });
  await report('E2', '10:41:00.500');
  await report('E2', '11:00:00');
  await process(true);
  expect([stored(), messages.length]).toEqual([[], 1]);

  expect(await day.call('RewindCloudDeviceV2', { device_token, ...WINDOW })).toBe(2);
  await expect.poll(stored).toEqual(['E1 VALID', 'E2 VALID']);
});

test.each([
  [
    'refuses to store it',
    () =>
      vi.spyOn(day.store, 'save').mockImplementation(() => {
        throw new Error('full');
      }),
  ],
  [
    'does not confirm that it is stored',
    () => vi.spyOn(backend.backend.database, 'flushed').mockRejectedValue(new Error('full')),
  ],
])("keeps a reading in the cloud while this computer's disk %s", async (_, breakDisk) => {
  const broken = breakDisk();
  await report('E1', '10:40:00');
  await expect.poll(() => backend.failures, PATIENT).not.toEqual([]);
  broken.mockRestore();
  backend.failures.splice(0);
  await expect.poll(stored, PATIENT).toEqual(['E1 VALID']);
});

test('refuses a device that is in use or belongs to another company', async () => {
  const stranger = await cloud.signUp('other@example.org');
  const foreign = cloud.addDevice('Drelix ONE', 'S2', stranger.company_api_token);
  const otherDay = await createRaceDay(backend, CLASSICAL, []);
  const add = (to: typeof day, token: string) =>
    to.call('AddCloudDevice', { device_token: token, device: SETTINGS });
  expect(await add(day, device_token)).toBe('DeviceInUseInCurrentEvent');
  expect(await add(otherDay, device_token)).toBe('DeviceInUseInAnotherEvent');
  expect(await add(day, foreign.device_token)).toBe('DeviceNotFound');
  const command = { systemID: 'S2', command: 'STOP', signature: 'NONE', piSerialNumber: 'NONE' };
  await expect(backend.call('SendIoTCommand', command)).rejects.toThrow('DeviceNotFound');
  expect(await backend.call('GetDrelixStatus', { serialNumbers: ['S2'] })).toEqual([]);
  expect(await companyDevices()).toMatchObject([
    { device_token, event_token: day.event_token, in_use: true },
  ]);
  expect((await report('E1', '10:40:00', 'guessed')).status).toBe(401);
});

test('reports a removed device to the cloud after an outage', async () => {
  await cloud.goAway();
  expect(await companyDevices()).toEqual([]);
  await expect(day.call('RewindCloudDeviceV2', { device_token, ...WINDOW })).rejects.toThrow(
    'CloudUnavailable',
  );
  expect(await day.call('RemoveCloudDevice', { device_token })).toBe('SUCCESS');
  expect(await day.call('AddCloudDevice', { device_token, device: SETTINGS })).toBe(
    'CloudEventNotReadyForDeviceBinding',
  );

  const changes = await backend.subscribe('RealmChanged');
  await cloud.comeBack();
  await expect.poll(companyDevices, PATIENT).toMatchObject([{ event_token: null, in_use: false }]);
  expect(await changes.next()).toMatchObject({ changes: [{ table: 'devices' }] });
});
