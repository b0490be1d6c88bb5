import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { sparePort } from '../../settings/testPorts';
import { MINUTE } from '../../renderer/domain/formats/calendar';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { addLocalReader } from '../testing/localReader';
import { CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';
import { serveReader } from './practice/practiceLines';
import { PracticeReader } from './practice/practiceReader';

let backend: TestBackend;

beforeEach(async () => {
  backend = await startTestBackend();
});
afterEach(async () => {
  vi.useRealTimers();
  await backend.stop();
  expect(backend.failures).toEqual([]);
});

const advanceClock = (minutes: number) =>
  void vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + minutes * MINUTE });

const wallClockAt = (shift: number) => formatWallClock(wallClockMillis(Date.now())! + shift);

async function raceWithReaders() {
  const start_timestamp = wallClockAt(0);
  const runners = ['1', '2', '3', '4'].map((bib) => ({ bib }));
  const day = await createRaceDay(backend, { ...CLASSICAL, start_timestamp }, runners);

  const addReader = async (checkpoint: string) => {
    const practice = new PracticeReader();
    const line = await serveReader(practice, sparePort());
    onTestFinished(() => line.close());
    practice.handleLine('{"command":"START"}');
    const reader = await addLocalReader(backend, day, { port: line.port, checkpoints: [checkpoint] });
    await reader.send('CONNECT');
    await reader.becomes('READING');
    return { practice, line, ...reader };
  };
  const split = await addReader('M');
  const finish = await addReader('F');
  const plugIn = async (practice: PracticeReader, port: number) => {
    const line = await serveReader(practice, port);
    onTestFinished(() => line.close());
  };
  /** Each valid passing as participant, checkpoint and minute of the race, for example "1 M 9". */
  const counted = () =>
    [...day.store.passings.values()]
      .filter(({ status, type }) => status === 'VALID' && type !== 'SYSTEM')
      .map(({ participant_token, checkpoint_token, timestamp }) => {
        const minutes = (wallClockMillis(timestamp)! - wallClockMillis(start_timestamp)!) / MINUTE;
        return `${participant_token} ${checkpoint_token} ${Math.round(minutes)}`;
      })
      .sort();
  return { day, split, finish, plugIn, counted };
}

type Race = Awaited<ReturnType<typeof raceWithReaders>>;

test.each<[string, (race: Race) => Promise<void>]>([
  [
    "the finish's device gets the address of the split's reader",
    async ({ split, finish }) => {
      await split.send('DISCONNECT');
      split.practice.read('E3');
      advanceClock(10);
      await finish.set({ process_passings: false });
      await finish.set({ port: split.line.port });
      await finish.set({ process_passings: true });
    },
  ],
  [
    "the split's reader gets the address of the broken reader",
    async ({ split, finish, plugIn }) => {
      await split.line.close();
      split.practice.read('E3');
      advanceClock(10);
      await plugIn(split.practice, finish.line.port);
    },
  ],
  [
    "the split's device is set to the finish",
    async ({ split, plugIn }) => {
      await split.line.close();
      split.practice.read('E3');
      advanceClock(10);
      await split.set({ checkpoints: ['F'] });
      await plugIn(split.practice, split.line.port);
    },
  ],
  [
    "the split's device is set to the finish before it has sent all its readings",
    async ({ split, plugIn }) => {
      await split.line.close();
      await split.becomes('DISCONNECTED');
      split.practice.read('E3');
      advanceClock(10);
      const commands: string[] = [];
      const obeys = vi.spyOn(split.practice, 'handleLine').mockImplementation((line) => commands.push(line));
      await plugIn(split.practice, split.line.port);
      await split.becomes('READING');
      await split.set({ checkpoints: ['F'] });
      obeys.mockRestore();
      for (const command of commands) split.practice.handleLine(command);
    },
  ],
])(
  'stores each reading at the right checkpoint after a reader replaces a broken one: %s',
  async (_, carry) => {
    const race = await raceWithReaders();
    const { split, finish, counted } = race;
    advanceClock(10);
    // Participant 1 stays beside the mat, so only a few of their readings are stored.
    for (let rest = -20_000; rest <= 0; rest += 250) split.practice.read('E1', wallClockAt(rest));
    await expect.poll(counted).toHaveLength(1);
    await finish.line.close();
    advanceClock(10);
    split.practice.read('E2');
    await expect.poll(counted).toHaveLength(2);
    await carry(race);
    const chips = () => [...race.day.store.passings.values()].map(({ chip }) => chip);
    await expect.poll(chips, { timeout: 4000 }).toContain('E3');
    advanceClock(10);
    for (const chip of ['E1', 'E2', 'E3', 'E4']) split.practice.read(chip);
    await expect
      .poll(counted, { timeout: 4000 })
      .toEqual(['1 F 40', '1 M 10', '2 F 40', '2 M 20', '3 F 40', '3 M 20', '4 F 40']);
  },
);

test('keeps all readings of a reader that returns to its checkpoint', async () => {
  const { day, split, finish, plugIn, counted } = await raceWithReaders();
  advanceClock(10);
  await finish.line.close();
  advanceClock(10);
  const times = [0, 10, 20, 30].map((seconds) => wallClockAt(seconds * 1000));
  for (const [index, time] of times.entries()) finish.practice.read(`E${index + 1}`, time);
  split.practice.read('E2', times[1]);
  await expect.poll(counted).toEqual(['2 M 20']);
  advanceClock(1);
  await split.send('DISCONNECT');
  await plugIn(finish.practice, finish.line.port);
  await expect.poll(finish.stored, { timeout: 4000 }).toHaveLength(4);
  expect(day.store.devices.get(finish.device_token)!.stood).toBeUndefined();
});

test('moves readings to the right checkpoint after a purge and a rewind', async () => {
  const { day, split, counted } = await raceWithReaders();
  advanceClock(10);
  const from = wallClockAt(0).slice(0, 19);
  split.practice.read('E1');
  await expect.poll(counted).toEqual(['1 M 10']);
  advanceClock(1);
  await split.set({ checkpoints: ['F'] });
  await day.call('PurgeLocalDevicePassings', { device_token: split.device_token });
  await split.send(`REWIND;${from};${wallClockAt(0).slice(0, 19)}`);
  await expect.poll(counted, { timeout: 4000 }).toEqual(['1 F 10']);
});

test('treats a new checkpoint as a correction, not a move, once the readings of a short break have arrived', async () => {
  const { day, split, plugIn, counted } = await raceWithReaders();
  await split.line.close();
  split.practice.read('E1');
  advanceClock(12 / 60);
  await plugIn(split.practice, split.line.port);
  await expect.poll(counted, { timeout: 4000 }).toEqual(['1 M 0']);

  const now = performance.now.bind(performance);
  const steadyClock = vi.spyOn(performance, 'now').mockImplementation(() => now() + MINUTE);
  onTestFinished(() => steadyClock.mockRestore());
  await split.set({ checkpoints: ['F'] });
  expect(day.store.devices.get(split.device_token)!.stood).toBeUndefined();
});
