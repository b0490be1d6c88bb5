import { afterAll, beforeAll, expect, test } from 'vitest';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
beforeAll(async () => {
  backend = await startTestBackend();
});
afterAll(() => backend.stop());

test('the gun starts only open races that have not started yet', async () => {
  const day = await createRaceDay(backend, CLASSICAL, []);
  const running = day.store.races.get('R')!;
  const waiting = { ...running, race_token: 'waiting', start_timestamp: null };
  const closed = { ...waiting, race_token: 'closed', process_passings: false };
  day.store.save({ put: { races: [waiting, closed] } });

  expect(await day.call('SetGunTimeNow', { start_timestamp: at('11:00:00') })).toBe('SUCCESS');
  expect([...day.store.races.values()].map((race) => race.start_timestamp)).toEqual([
    at('10:00:00'),
    at('11:00:00'),
    null,
  ]);
});

test('resetting a checkpoint for one race keeps the passings of the other races', async () => {
  const others = ['2', '3'].map((bib) => ({ bib, race_token: 'T' }));
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, ...others]);
  day.store.save({ put: { races: [{ ...day.store.races.get('R')!, race_token: 'T' }] } });
  await day.read('E1 F 10:40:00', 'E2 F 10:41:00');
  await day.call('SaveCheckpoint', { checkpoint_token: 'F', checkpoint: { process_passings: false } });
  expect(await day.control('ResetCheckpoint', { checkpoint_token: 'F' })).toBe('SUCCESS');

  await day.read('E3 F 10:42:00');
  const finishes = await Promise.all(['1', '2', '3'].map((bib) => day.classified(bib)));
  expect(finishes.map((lines) => lines.filter((line) => line.startsWith('F ')))).toEqual([
    [],
    ['F 10:41:00 VALID 9999 2460000'],
    ['F 10:42:00 VALID 9999 2520000'],
  ]);
});

test('each reset increases the number by which dashboards recognise old data', async () => {
  const day = await createRaceDay(backend, CLASSICAL, []);
  const read = async () => {
    const options = { include_participant_progress: true };
    const state = await backend.backend.readModels.query(day.store, 'eventCompactState', options);
    const { participant_progress_snapshot } = JSON.parse(state) as {
      participant_progress_snapshot: { reset_generation: number };
    };
    return participant_progress_snapshot.reset_generation;
  };
  const generations = [await read()];
  for (const reset of ['ResetRace', 'ResetEvent']) {
    await day.control(reset);
    generations.push(await read());
  }
  expect(generations).toEqual([0, 1, 2]);
});

test("a longer bounce time also applies to the reader's stored readings", async () => {
  const day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const { checkpoints, devices } = day.store;
  const line = { device_interface: 'TCPSocket', ip_address: '192.0.2.1', port: 10_000 };
  day.store.save({
    put: {
      checkpoints: [{ ...checkpoints.get('F')!, bounce_time: 0 }],
      devices: [{ ...devices.get('reader-F')!, ...line }],
    },
  });
  await day.read('E1 F 10:40:00', 'E1 F 10:40:15');
  const second = async () => (await day.classified('1')).at(-2);
  expect(await second()).not.toContain('BOUNCED');
  const change = { device_token: 'reader-F', device: { bounce_time: 30 } };
  expect(await day.call('SaveLocalDevice', change)).toBe('SUCCESS');
  expect(await second()).toContain('10:40:15 BOUNCED_BY_DEVICE');
});
