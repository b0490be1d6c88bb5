/*
 * Measures what the page sends while nobody touches it. After a prepared race has opened and five
 * seconds have passed, requests are recorded for ten seconds. Named polls are held to upper
 * limits, and anything else must be unique and belong to a short list of checks.
 */
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { openPreparedRace } from './support/preparedRace';

let application: RunningApplication;
beforeEach(async () => void (application = await startApplication()));
afterEach(() => application?.stop());

/** In ten seconds, for each operation. */
const ALLOWED_REQUESTS = { GetAutoPublicationStatus: 11, GetEventCompactPrewarmStatus: 6, TvkVistrels: 1 };
/**
 * This query has no operation name, so it is recorded by its whole text.
 */
const HEARTBEAT = '{ __typename }';

it('sends only its regular requests while the event is idle', async () => {
  const { page } = application;
  await openPreparedRace(application, 20);
  await wait(5000);

  const requests: string[] = [];
  page.on('request', (request) => {
    const body = request.postDataJSON() as { operationName?: string; query: string } | null;
    // A body is recorded by operation name, then by the name after "query", then by its text; a
    // request without a body by its address.
    requests.push(
      body ? (body.operationName ?? /^query (\w+)/.exec(body.query)?.[1] ?? body.query) : request.url(),
    );
  });
  await wait(10_000);
  for (const [poll, allowed] of Object.entries(ALLOWED_REQUESTS)) {
    expect(requests.filter((name) => name === poll).length, poll).toBeLessThanOrEqual(allowed);
  }
  const others = requests.filter((name) => !(name in ALLOWED_REQUESTS));
  // The heartbeat and the checks of the internet and the cloud may each be sent once in ten seconds.
  expect(others).toEqual([...new Set(others)]);
  expect(others.filter((name) => name !== HEARTBEAT && !/\/(generate_204|alive)(\?|$)/.test(name))).toEqual(
    [],
  );
});
