/*
 * Runs the race simulator through the backend's API and checks its progress messages, pause and
 * cancel commands, start waves and behaviour when the client disconnects. The first and last test
 * share the two races of the example event, while the start wave test creates its own race day. A
 * run lasts as long as its SimulateRace call, so the tests keep that promise and send commands
 * while it is pending.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { createExampleEvent } from '../exampleEvent';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
let event_token: string;
let race_tokens: string[];

beforeAll(async () => {
  backend = await startTestBackend();
  await createExampleEvent(backend.backend, 'COMPANY1');
  const [event] = await backend.call('GetCompanyEvents', { company_api_token: 'COMPANY1' });
  event_token = event!.event_token!;
  race_tokens = (await backend.call('GetRacesList', { event_token })).map((race) => race.race_token!);
  // Clears the example results and switches processing off, so the first test can show that the
  // simulator opens the races by itself.
  for (const race_token of race_tokens) {
    await backend.call('ResetRace', { event_token, race_token });
    await backend.call('SaveRace', { event_token, race_token, race: { process_passings: false } });
  }
});
afterAll(() => backend.stop());

const simulate = (speed_multiplier: number, missing_readings_pct = 0) =>
  backend.call('SimulateRace', {
    input: { event_token, race_tokens, participant_limit: 3, speed_multiplier, missing_readings_pct },
  });

test('simulates two races until all participants have finished', async () => {
  const command = (name: string) => backend.call(name, { event_token }) as Promise<{ status: string }>;
  expect(await command('PauseRaceSimulation')).toMatchObject({ status: 'NOT_RUNNING' });
  const live = await backend.subscribe('PassingsAdded', { event_token });

  // Not awaited, because it resolves only when the run ends. At this speed one real second covers
  // 50 simulated minutes.
  const run = simulate(3000);
  // The first message proves that the run is active, so the commands below can't come too early.
  const { passings } = await live.next();
  expect(passings![0]).toMatchObject({ type: 'AUTOMATIC', status: 'VALID', device_name: 'Simulator' });
  expect(passings![0]!.race_clocks).toHaveLength(2);
  expect(passings![0]!.progress_count).toBeLessThanOrEqual(passings![0]!.total_passings!);
  await expect(simulate(10)).rejects.toThrow('already running');

  expect(await command('PauseRaceSimulation')).toMatchObject({ status: 'PAUSED' });
  const paused = await command('PauseRaceSimulation');
  expect(paused).toMatchObject({ status: 'ALREADY_PAUSED' });
  // Longer than two steps of the simulator. The unchanged figures after resuming show that nothing
  // was played meanwhile.
  await new Promise((resolve) => setTimeout(resolve, 250));
  expect(await command('ResumeRaceSimulation')).toEqual({ ...paused, status: 'RESUMED' });
  expect(await command('ResumeRaceSimulation')).toMatchObject({ status: 'NOT_PAUSED' });

  // Three runners pass three checkpoints each, and three riders complete eight laps each.
  const end = await run;
  expect(end).toMatchObject({ status: 'COMPLETED', estimated_passings: 33, progress_count: 33 });
  const races = await backend.call('GetRacesList', { event_token });
  expect(races.map((race) => [race.process_passings, race.start_timestamp !== null])).toEqual([
    [true, true],
    [true, true],
  ]);
  const summary = await backend.call('GetParticipantsRegistrationSummary', { event_token });
  expect(summary.status_summary).toContainEqual({ value: 'FINISH', count: 6 });

  // Removes the results of the first run before a new one.
  for (const race_token of race_tokens) await backend.call('ResetRace', { event_token, race_token });
  const cancelled = simulate(1, 25);
  // A cancel that arrives before the run is registered would have no effect, and at real-time
  // speed the test would then time out.
  while (!backend.backend.simulator.isRunning) await new Promise((resolve) => setTimeout(resolve, 5));
  await command('CancelRaceSimulation');
  expect((await cancelled).status).toBe('CANCELLED');
});

test('starts each start wave at its own time', async () => {
  const day = await createRaceDay(backend, CLASSICAL, [
    { bib: '1' },
    { bib: '2', group_id: 'W2' },
    // This group gets extra time added to its results, but must still not start before the gun.
    { bib: '3', group_id: 'LATE' },
    { bib: '4', group_id: 'W2', individual_start_time: '10:01:00' },
  ]);
  // The only reading in this test that doesn't come from the simulator. The count below must keep
  // it apart from the simulated ones.
  await day.read('E1 S 09:59:59');
  const input = { event_token: day.event_token, race_tokens: ['R'], speed_multiplier: 100_000 };
  await backend.call('SimulateRace', { input });

  // Everyone crosses the start line within 30 seconds.
  const wave = (bib: string) => {
    const starts = [...day.store.passingsOf(bib).values()].filter(
      ({ checkpoint_token }) => checkpoint_token === 'S',
    );
    // Takes the latest start crossing of each participant and rounds down to whole minutes after
    // 10:00. A crossing at 10:10:25 gives 10.
    return Math.floor(
      Math.max(...starts.map(({ timestamp }) => Date.parse(timestamp) - Date.parse(at('10:00:00')))) / 60_000,
    );
  };
  // Bibs 2 and 4 are both in W2, but the individual start time of bib 4 takes precedence over the
  // 10 minutes of the group.
  expect(['1', '2', '3', '4'].map(wave)).toEqual([0, 10, 0, 1]);
  const { event_token } = day;
  const { passings, simulated } = await backend.call('GetPassingsCount', {
    event_token,
    race_tokens: ['R', 'other'],
  });
  expect(passings - simulated).toBe(1);
  expect(simulated).toBeGreaterThan(4);
  // The unknown token is not counted, so three tokens give two participants.
  const atStake = { event_token, participant_tokens: ['1', '4', 'nobody'] };
  expect((await backend.call('GetPassingsCount', atStake)).participants).toBe(2);
});

test('cancels the simulation when the page that started it is closed', async () => {
  const input = { event_token, race_tokens, speed_multiplier: 1 };
  // The raw request is needed because the test must abort it while it is still open.
  const { url, init } = backend.requestOf('SimulateRace', { input });
  const page = new AbortController();
  const request = fetch(url, { ...init, signal: page.signal });
  // Aborting earlier could end the request before any simulation exists.
  await expect.poll(() => backend.backend.simulator.isRunning).toBe(true);

  page.abort();
  await expect(request).rejects.toThrow();
  // No cancel command is sent, so the closed connection alone must end the run.
  await expect.poll(() => backend.backend.simulator.isRunning).toBe(false);
});
