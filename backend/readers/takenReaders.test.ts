/*
 * Drives one practice reader through three events that all connect to the same port, and checks
 * which event stores each chip. Every stage creates an event, connects it and steps a frozen
 * clock, so takeovers and readings fall at distinct times. The steps build on each other: later
 * expectations depend on who took the reader before.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { MINUTE } from '../../renderer/domain/formats/calendar';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { addLocalReader } from '../testing/localReader';
import { CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend } from '../testing/testBackend';
import { serveReader } from './practice/practiceLines';
import { PracticeReader } from './practice/practiceReader';

test('stores readings in the event that is using the reader, even if another event is open', async () => {
  const backend = await startTestBackend();
  onTestFinished(() => backend.stop());
  onTestFinished(() => void vi.useRealTimers());
  // Only `Date` is faked, so real timers still run the polling and connections. Each call adds two
  // minutes to the time already faked.
  const advanceClock = () => void vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 2 * MINUTE });
  const practice = new PracticeReader();
  const { port, close } = await serveReader(practice);
  onTestFinished(close);
  practice.handleLine('{"command":"START"}');

  /** This clock advances only when `advanceClock` is called. */
  const now = () => formatWallClock(wallClockMillis(Date.now())!);
  /** Creates a new event with an open race. The page leaves the previous event. */
  const nextStage = async () => {
    const start_timestamp = now();
    const day = await createRaceDay(backend, { ...CLASSICAL, start_timestamp }, [{ bib: '1' }]);
    const reader = await addLocalReader(backend, day, { port });
    await reader.row();
    await reader.send('CONNECT');
    await reader.becomes('READING');
    advanceClock();
    const chips = () => reader.stored().map((reading) => reading.split(' ')[0]);
    return { day, ...reader, chips };
  };
  const taken = { error: expect.stringContaining('Another event is using') as string };

  const first = await nextStage();
  practice.read('E1');
  await expect.poll(first.chips).toEqual(['E1']);
  // Leaving drops the connection but does not release the reader, so E2 still falls in the first
  // event's time.
  await first.day.call('DisconnectLocalDevices');
  advanceClock();
  practice.read('E2');
  advanceClock();
  // The clock stands still until the end of `nextStage`, so this is exactly when the second event
  // takes the reader.
  const taken_since = now();
  const second = await nextStage();
  practice.read('E3');
  await expect.poll(second.chips).toEqual(['E3']);

  advanceClock();
  expect(await first.row()).toMatchObject(taken);
  practice.read('E4');
  await second.becomes('READING');
  await expect.poll(second.chips).toEqual(['E3', 'E4']);
  expect(first.chips()).toEqual(['E1']);

  advanceClock();
  await backend.restart();
  // The days still hold stores opened before the restart.
  for (const { day } of [first, second]) day.store = backend.backend.database.openEvent(day.event_token)!;
  const third = await nextStage();
  expect(await second.row()).toMatchObject(taken);
  await first.row();
  const updates = await backend.subscribe('LocalDeviceUpdated');
  await first.send('CONNECT');
  const news = { taken_since, missing_since: now() };
  expect(await updates.next((update) => Boolean(update.taken_since))).toMatchObject(news);
  expect(await updates.next(({ device_status }) => device_status === 'READING')).toMatchObject({
    taken_since: null,
  });
  // The takings now run first, second, third, first. E2 lies before the second taking and is
  // recovered, while E3 and E4 lie in the second event's span and are left out.
  await expect.poll(first.chips).toEqual(['E1', 'E2']);
  advanceClock();
  practice.read('E5');
  await expect.poll(first.chips).toEqual(['E1', 'E2', 'E5']);

  advanceClock();
  // Unlike leaving, this records a release, so the third event can reconnect without CONNECT and
  // own E6.
  await first.send('DISCONNECT');
  advanceClock();
  practice.read('E6');
  await third.becomes('READING');
  await expect.poll(third.chips).toEqual(['E6']);
  expect(first.chips()).toEqual(['E1', 'E2', 'E5']);
  expect(second.chips()).toEqual(['E3', 'E4']);
  expect(backend.failures).toEqual([]);
});
