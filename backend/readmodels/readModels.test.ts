import { afterAll, beforeAll, expect, test } from 'vitest';
import { buildRaceResults } from '../../renderer/domain/results/classicalResults';
import { createExampleEvent } from '../exampleEvent';
import { startTestBackend, TEST_ACCOUNT, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
let event_token: string;
let race_token: string;

const read = async (name: string, options = {}) =>
  JSON.parse((await backend.call(name, { event_token, race_token, ...options })) as string);

beforeAll(async () => {
  backend = await startTestBackend();
  const { company_api_token } = TEST_ACCOUNT;
  await createExampleEvent(backend.backend, company_api_token);
  const [event] = await backend.call('GetCompanyEvents', { company_api_token });
  event_token = event!.event_token!;
  const races = await backend.call('GetRacesList', { event_token });
  race_token = races.find((race) => race!.timing_format === 'CLASSICAL')!.race_token!;
});
afterAll(() => backend.stop());

test('a page of results holds what the results builder says of the stored passings', async () => {
  const store = backend.backend.database.openEvent(event_token)!;
  const inputs = {
    event: {
      ...store.event,
      races: [...store.races.values()],
      segments: [...store.segments.values()],
    },
    race_token,
    participants: [...store.participants.values()].filter((each) => each.race_token === race_token),
    passings: [...store.passings.values()],
  };
  const finishers = buildRaceResults(inputs).filter((row) => row.participant_status === 'FINISH');

  const page = await read('GetResultsByRacePage', { kind: 'CLASSICAL', offset: 10, limit: 5 });
  expect(page).toMatchObject({ total_count: finishers.length, offset: 10, limit: 5 });
  expect(page.items).toMatchObject(JSON.parse(JSON.stringify(finishers.slice(10, 15))));
});

test('open dashboards hear how a race stands after a reading', async () => {
  const updates = await backend.subscribe('RaceDashboardStateUpdated', { event_token, race_token });
  const before = await read('GetRaceDashboardCompactState');
  const { items } = await backend.call('GetClassicalRaceProgress', {
    event_token,
    race_token,
    order: 'LAST_ARRIVALS',
  });
  const finish = before.checkpoint_progress_rows.at(-1);
  const running = items!.find((row) => row.participant_status === 'IN_RACE')!;
  const timestamp = finish.lastCrossingTimestamp.replace(/\.\d+$/, '.999');
  await backend.call('AddManualPassingV2', {
    event_token,
    checkpoint_token: finish.checkpointToken,
    passing: { bib: running.bib, timestamp },
  });

  const after = JSON.parse(await updates.next());
  expect(after.status_counts.FINISH).toBe(before.status_counts.FINISH + 1);
  expect(after.checkpoint_progress_rows.at(-1).crossedCount).toBe(finish.crossedCount + 1);
  expect(after.read_model_version).toBeGreaterThan(before.read_model_version);
});
