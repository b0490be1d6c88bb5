import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { openPreparedRace } from './support/preparedRace';

let application: RunningApplication;
beforeEach(async () => void (application = await startApplication()));
afterEach(() => application?.stop());

/** How often each may come in ten seconds. */
const POLLS = { GetAutoPublicationStatus: 11, GetEventCompactPrewarmStatus: 6, TvkVistrels: 1 };
const HEARTBEAT = '{ __typename }';

it('asks for nothing but its polls while nothing happens', async () => {
  const { page } = application;
  await openPreparedRace(application, 20);
  await wait(5000);

  const requests: string[] = [];
  page.on('request', (request) => {
    const body = request.postDataJSON() as { operationName?: string; query: string } | null;
    requests.push(
      body ? (body.operationName ?? /^query (\w+)/.exec(body.query)?.[1] ?? body.query) : request.url(),
    );
  });
  await wait(10_000);
  for (const [poll, most] of Object.entries(POLLS)) {
    expect(requests.filter((name) => name === poll).length, poll).toBeLessThanOrEqual(most);
  }
  const others = requests.filter((name) => !(name in POLLS));
  // The heartbeat and the looks for the internet and the cloud come less often than that.
  expect(others).toEqual([...new Set(others)]);
  expect(others.filter((name) => name !== HEARTBEAT && !/\/(generate_204|alive)(\?|$)/.test(name))).toEqual(
    [],
  );
});
