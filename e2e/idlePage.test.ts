import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './application';
import { openPreparedRace } from './preparedRace';

let application: RunningApplication;
beforeEach(async () => void (application = await startApplication()));
afterEach(() => application?.stop());

const POLL = 'GetAutoPublicationStatus';
const HEARTBEAT = '{ __typename }';

it('asks for nothing but its polls while nothing happens', async () => {
  const { page } = application;
  await openPreparedRace(application, 20);
  await wait(5000);

  const requests: string[] = [];
  page.on('request', (request) => {
    const body = request.postDataJSON() as { operationName?: string; query: string } | null;
    requests.push(body ? (body.operationName ?? body.query) : request.url());
  });
  await wait(10_000);
  const [polls, others] = [true, false].map((isPoll) =>
    requests.filter((name) => (name === POLL) === isPoll),
  );
  expect(polls!.length).toBeLessThanOrEqual(11);
  // The heartbeat and the looks for the internet and the cloud come less often than that.
  expect(others).toEqual([...new Set(others)]);
  expect(others!.filter((name) => name !== HEARTBEAT && !/\/(generate_204|alive)$/.test(name))).toEqual([]);
});
