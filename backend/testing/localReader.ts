import { expect } from 'vitest';
import type { createRaceDay } from './raceDay';
import type { TestBackend } from './testBackend';

type RaceDay = Awaited<ReturnType<typeof createRaceDay>>;

/** The reader is at the finish by default. */
export async function addLocalReader(backend: TestBackend, day: RaceDay, settings: object) {
  const device = {
    ip_address: '127.000.000.001',
    checkpoints: ['F'],
    bounce_time: 10,
    process_passings: true,
    ...settings,
  };
  expect(await day.call('AddLocalDevice', { device })).toBe('SUCCESS');
  const device_token = [...day.store.devices.keys()].at(-1)!;
  const row = async () =>
    (await backend.call('GetEventDevicesList', { event_token: day.event_token })).find(
      (listed) => listed.device_token === device_token,
    );
  return {
    device_token,
    row,
    set: (changes: object) => day.call('SaveLocalDevice', { device_token, device: changes }),
    send: (command: string) => day.call('HandleLocalDevice', { device: { device_token }, command }),
    becomes: (status: string) => expect.poll(async () => (await row())?.device_status).toBe(status),
    stored: () =>
      [...day.store.passings.values()]
        .filter((passing) => passing.device_token === device_token)
        .map(({ chip, timestamp }) => `${chip} ${timestamp.slice(11)}`),
  };
}
