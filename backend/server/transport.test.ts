/*
 * Exercises a running test backend over real HTTP and WebSocket connections: which clients may
 * read which fields, how malformed requests are answered, how subscriptions behave and how the
 * server stops. One backend starts before the tests and is shared with its owner token, one event
 * and one participant, so a change made by one test is visible to the next. Most data goes through
 * backend.call, while send and ask build raw requests where a header, host or body matters. Tests
 * that need another account state, or that stop the server, start a backend of their own.
 */
import { once } from 'node:events';
import { readdirSync, readFileSync } from 'node:fs';
import { request } from 'node:http';
import { connect } from 'node:net';
import { networkInterfaces } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import WebSocket from 'ws';
import { PROXY_HEADER } from '../../settings/settings';
import { signTestToken, startTestBackend, type TestBackend } from '../testing/testBackend';

let backend: TestBackend;
let idToken: string;
let event_token: string;

// The order matters: the token and the calls need a started backend, and the participant needs the
// token of the event. Later tests expect exactly these values, such as the name and date of the
// event and the e-mail address and date of birth of Ana.
beforeAll(async () => {
  backend = await startTestBackend();
  idToken = await signTestToken();
  event_token = await backend.call('NewEvent', { event: { name: 'Spring run', start_date: '2025-06-01' } });
  const participant = { name: 'Ana', bib: '1', email: 'ana@example.org', dob: '1990-01-01' };
  await backend.call('NewParticipant', { event_token, participant });
});
afterAll(() => backend.stop());

interface RequestOptions {
  host?: string;
  method?: string;
  path?: string;
  headers?: Record<string, string>;
  body?: string;
}

/**
 * Resolves for every HTTP status, so a test can check a 403 or 500 like a 200, and rejects if the
 * request itself emits an error, such as a refused connection.
 */
function send({
  host = 'localhost',
  method = 'POST',
  path = '/graphql',
  headers = {},
  body = '',
}: RequestOptions) {
  // Read for each request, so a request sent after restart() uses the port that the backend
  // reports then.
  const { port } = backend.backend;
  return new Promise<{ status: number; text: string; headers: Record<string, unknown> }>(
    (resolve, reject) => {
      // The caller's headers are spread last and can replace the JSON content type, as the 415
      // case below does.
      const pending = request({
        host,
        port,
        method,
        path,
        headers: { 'Content-Type': 'application/json', ...headers },
      });
      pending.on('response', (response) => {
        let text = '';
        response.on('data', (chunk) => (text += chunk));
        response.on('end', () => resolve({ status: response.statusCode!, text, headers: response.headers }));
      });
      pending.on('error', reject);
      pending.end(body);
    },
  );
}

/**
 * The body comes after the spread, so a body passed in the options is replaced by the query.
 */
const ask = (query: string, sent: RequestOptions = {}) => send({ ...sent, body: JSON.stringify({ query }) });
/**
 * GraphQL answers this field itself, without any application data, so it shows whether the server
 * responds at all.
 */
const heartbeat = '{ __typename }';

/**
 * Stays undefined on a computer with no external IPv4 address. Connecting to this address instead
 * of localhost makes the request arrive from a non-loopback address, although it comes from the
 * same computer.
 */
const lanAddress = Object.values(networkInterfaces())
  .flat()
  .find((address) => address?.family === 'IPv4' && !address.internal)?.address;

// The comparison is with a list of exactly one event, so nothing may create a second event for
// COMPANY1 on the shared backend before this test. Reading again after the restart shows that the
// event was stored and not just held in memory.
test('lists a new event immediately and after a restart', async () => {
  const expected = {
    event_token,
    name: 'Spring run',
    status: 'DRAFT',
    start_date: '2025-06-01',
    edition: null,
  };
  expect(await backend.call('GetCompanyEvents', { company_api_token: 'COMPANY1' })).toEqual([expected]);
  await backend.restart();
  expect(await backend.call('GetCompanyEvents', { company_api_token: 'COMPANY1' })).toEqual([expected]);
});

/**
 * No event "E" is created here. The test below looks only for NotAuthorized in the answer, so an
 * empty list or a different error also counts as allowed.
 */
const SCREEN_READ = 'getRacesList(event_token: "E") { name }';
const OWN_READ = 'getCompanyEvents(company_api_token: "COMPANY1") { name }';
const NEWS = 'getPublishedTvkNews { id }';

interface Caller {
  who: string;
  /**
   * A function, because the table is built when the module loads, before beforeAll has assigned
   * idToken.
   */
  token: () => string;
  host: string;
  origin?: string;
  allowed: string[];
  refused: string[];
}
const callers: Caller[] = [
  {
    who: 'a signed-in user on this computer',
    token: () => idToken,
    host: 'localhost',
    allowed: [SCREEN_READ, OWN_READ, NEWS],
    refused: [],
  },
  {
    who: 'a signed-out user on this computer',
    token: () => '',
    host: 'localhost',
    allowed: [SCREEN_READ, NEWS],
    refused: [OWN_READ],
  },
  {
    who: 'a screen on this computer',
    // The same token and host as in the first case, so it is the origin that causes the refusals
    // here.
    token: () => idToken,
    host: 'localhost',
    origin: 'http://localhost:3722',
    allowed: [SCREEN_READ],
    refused: [OWN_READ, NEWS],
  },
];
// Must run before test.each, which reads the table as soon as it is called. Without a network
// address the case is left out instead of failing.
if (lanAddress) {
  callers.push({
    who: 'another computer',
    token: () => idToken,
    host: lanAddress,
    origin: `http://${lanAddress}:3721`,
    allowed: [SCREEN_READ],
    refused: [OWN_READ, NEWS],
  });
}

test.each(callers)(
  '$who can read only the allowed fields',
  async ({ token, host, origin, allowed, refused }) => {
    // If origin is undefined, the spread adds nothing and the Origin header is absent, which is a
    // different case from an empty or undefined value.
    const headers = { Authorization: token(), ...(origin && { Origin: origin }) };
    // Each field gets its own request, so the refusal of one can't be mistaken for the refusal of
    // another. The second argument of expect names the field in a failure message.
    for (const field of allowed) {
      expect((await ask(`{ ${field} }`, { host, headers })).text, field).not.toContain('NotAuthorized');
    }
    for (const field of refused) {
      expect((await ask(`{ ${field} }`, { host, headers })).text, field).toContain('NotAuthorized');
    }
  },
);

test('hides personal data from clients without an account', async () => {
  const read = { event_token, bib: '1' };
  expect(await backend.call('GetParticipantInfo', read)).toMatchObject({ email: 'ana@example.org' });
  // An empty token means signed out. The participant is still returned, but with null in the
  // personal fields.
  expect(await backend.call('GetParticipantInfo', read, { idToken: '' })).toMatchObject({
    name: 'Ana',
    email: null,
    dob: null,
  });
  // The number of rows would reveal whether a guessed date of birth is right, even with the field
  // itself hidden. The signed-in call shows that the filter does match one row; the same filter is
  // then refused when signed out.
  const guess = { event_token, filter: [{ field_name: 'dob', value: '1990-01-01' }] };
  expect(await backend.call('GetParticipantsList', guess)).toHaveLength(1);
  for (const list of ['GetParticipantsList', 'GetParticipantsRegistrationSummary']) {
    await expect(backend.call(list, guess, { idToken: '' })).rejects.toThrow('NotAuthorized');
  }
  expect(
    (await backend.call('GetEventConfiguration', { event_token }, { idToken: '' })).company_api_token,
  ).toBeNull();
  // This token is for a different account. It gets a refusal, whereas the signed-out client above
  // gets the configuration with company_api_token set to null.
  const stranger = { idToken: await signTestToken('other@example.org') };
  await expect(backend.call('GetEventConfiguration', { event_token }, stranger)).rejects.toThrow(
    'NotAuthorized',
  );
  await expect(backend.call('GetCompanyEvents', { company_api_token: 'OTHER' })).rejects.toThrow(
    'NotAuthorized',
  );
});

test("the owner's expired token stays valid on this computer until they sign out", async () => {
  const read = { company_api_token: 'COMPANY1' };
  // Token times are in seconds while Date.now() returns milliseconds. The result is one hour ago.
  const expired = Math.floor(Date.now() / 1000) - 3600;
  // Both tokens expired at the same moment and differ only in the last argument: two hours ago for
  // owner, one and a half hours ago for later. The sign-out below must end the first and leave the
  // second usable.
  const owner = await signTestToken(undefined, expired, expired - 3600);
  const later = await signTestToken(undefined, expired, expired - 1800);
  expect(await backend.call('GetCompanyEvents', read, { idToken: owner })).toHaveLength(1);
  // Each header is tried alone, and either one is enough for the expired token to be refused.
  for (const [name, value] of [
    [PROXY_HEADER, 'web'],
    ['Origin', 'http://localhost:3721'],
  ] as const) {
    const headers = { Authorization: owner, [name]: value };
    expect((await ask(`{ ${OWN_READ} }`, { headers })).text).toContain('NotAuthorized');
  }

  await ask('mutation { signOut }', { headers: { Authorization: owner } });
  // The sign-out must survive a restart, so it can't be kept in memory only.
  await backend.restart();
  await expect(backend.call('GetCompanyEvents', read, { idToken: owner })).rejects.toThrow('NotAuthorized');
  expect(await backend.call('GetCompanyEvents', read, { idToken: later })).toHaveLength(1);

  // The pattern matches the part after the last dot, which is the signature. Reversing it keeps
  // its length and characters and leaves the payload unchanged, so only a check of the signature
  // can tell this token from the real one.
  const forged = owner.replace(/[^.]+$/, (signature) => signature.split('').reverse().join(''));
  for (const token of [await signTestToken('other@example.org', expired), forged, 'nonsense']) {
    await expect(backend.call('GetCompanyEvents', read, { idToken: token })).rejects.toThrow('NotAuthorized');
  }
});

// An http origin must match in both host and port: localhost:3721 passes, while localhost:3731 and
// example.org:3721 fail. The Host header needs the port too, so a bare "localhost" is refused.
test.each([
  [{}, 200],
  [{ Origin: 'null' }, 403],
  [{ Origin: 'file://' }, 200],
  [{ Origin: 'http://localhost:3721' }, 200],
  [{ Origin: 'http://localhost:3731' }, 403],
  [{ Origin: 'https://example.org' }, 403],
  [{ Origin: 'http://example.org:3721' }, 403],
  [{ Host: 'example.org:PORT' }, 403],
  [{ Host: '127.0.0.1:PORT' }, 200],
  [{ Host: 'localhost' }, 403],
])('a request with the headers %o gets status %i', async (sent, status) => {
  const headers = Object.fromEntries(
    Object.entries(sent).map(([name, value]) => [name, value.replace('PORT', String(backend.backend.port))]),
  );
  expect((await ask(heartbeat, { headers })).status).toBe(status);
});

test("allows cross-origin requests from the application's pages", async () => {
  // Browsers send such an OPTIONS request before a cross-origin call with a JSON body or an
  // Authorization header. They make the real call only if the answer repeats the origin and lists
  // the custom headers.
  const { status, headers } = await send({ method: 'OPTIONS', headers: { Origin: 'file://' } });
  expect([
    status,
    headers['access-control-allow-origin'],
    headers['access-control-allow-credentials'],
  ]).toEqual([204, 'file://', undefined]);
  expect(headers['access-control-allow-headers']).toContain('X-TVK-QA-Identity');
});

// Requests that never reach GraphQL get a 4xx status, while a query that GraphQL rejects gets 200
// with the errors in the body. The nested query is only about 12 KB long but 6000 levels deep, so
// it tests depth and not size.
test.each([
  ['broken JSON', { body: '{"query": ' }, 400],
  ['another content type', { body: 'query', headers: { 'Content-Type': 'text/plain' } }, 415],
  ['a GET request', { method: 'GET' }, 405],
  ['an unknown path', { path: '/other' }, 404],
  ['an unknown field', { body: '{"query": "{ getRaces }"}' }, 200],
  ['a wrong type', { body: '{"query": "{ getRacesList(event_token: [1]) { name } }"}' }, 200],
  ['a deeply nested query', { body: JSON.stringify({ query: `{ a(b: [${'[]'.repeat(6000)}]) }` }) }, 200],
  ['a huge body from a remote client', { body: `{"query": "${'#'.repeat(2_000_000)}"}` }, 413],
])('responds to %s with an error', async (_what, sent, status) => {
  const answer = await send(sent);
  expect(answer.status).toBe(status);
  // Error answers must be JSON in the GraphQL form too, whatever their status, so that a client
  // can read them all in one way.
  expect(JSON.parse(answer.text).errors[0].message).not.toBe('');
  // A normal query afterwards shows that the bad request has not brought the server down.
  expect(JSON.parse((await ask(heartbeat)).text)).toEqual({ data: { __typename: 'Query' } });
});

// SUCCESS must be the exact result, and the other texts are parts of the error message. The
// GraphQL type ID accepts the number 12 as well as a string, but not an object. The field
// device_metadata takes JSON as a string, so '{}' passes and 7 does not.
test.each([
  [{ timestamp: '2025-06-01T10:00:00', bib: 12, chip: null }, 'SUCCESS'],
  [{ timestamp: '2025-06-01T10:00:01' }, 'SUCCESS'],
  [{ bib: '12' }, '"timestamp" of required type "String!" was not provided'],
  [{ timestamp: null }, 'Expected non-nullable type "String!"'],
  [{ timestamp: 'soon' }, 'The time "soon" is not valid.'],
  [{ timestamp: '2025-06-01T10:00:00', time: '' }, '"time" is not defined by type "NewListPassingInput"'],
  [{ timestamp: '2025-06-01T10:00:00', bib: {} }, 'ID cannot represent value: {}'],
  [{ timestamp: '2025-06-01T10:00:00', device_metadata: 7 }, 'A value of the type "AWSJSON" is missing.'],
  [{ timestamp: '2025-06-01T10:00:00', device_metadata: '{}' }, 'SUCCESS'],
])('importing the passing %o returns: %s', async (passing, answer) => {
  // A valid passing comes first, so the tested one is at index 1 and a check of only the first
  // item would not be enough.
  const passings = [{ timestamp: '2025-06-01T09:00:00' }, passing];
  // Not awaited yet, because the expected outcome decides whether the promise should resolve or
  // reject.
  const imported = backend.call('AddPassingsFromListV2', { event_token, passings });
  if (answer === 'SUCCESS') expect(await imported).toBe(answer);
  else await expect(imported).rejects.toThrow(answer);
});

test('accepts a subscription before anyone has signed in', async () => {
  // The first message brings the current state without any change having happened. The second one
  // is caused by the new upload mode.
  const sync = await backend.subscribe('RealmUpdated', {}, { idToken: '' });
  expect(await sync.next()).toMatchObject({
    phase: 'local_only',
    upload_queue_count: 0,
    upload_gate_mode: 'LIVE',
  });
  await backend.call('SetPowerSyncUploadGateMode', { mode: 'PAUSED' });
  expect(await sync.next()).toMatchObject({ upload_gate_mode: 'PAUSED' });

  const url = `ws://localhost:${backend.backend.port}/subscriptions`;
  const foreign = new WebSocket(url, 'graphql-transport-ws', { headers: { Origin: 'https://example.org' } });
  // The origin is refused during the handshake, so the socket emits an error instead of opening.
  // If it did open, this promise would never settle and the test would time out.
  const error = await new Promise<Error>((resolve) => foreign.on('error', resolve));
  expect(error.message).toContain('403');
});

test('disconnects a client that no longer reads its messages', async () => {
  const reset = { event_token, race_token: null, reset_scope: 'event-reset' };
  // A second, well-behaved subscriber, which must still get its message after the other one has
  // been dropped.
  const listening = await backend.subscribe('RaceReset', { event_token });
  const stuck = new WebSocket(`ws://localhost:${backend.backend.port}/subscriptions`, 'graphql-transport-ws');
  await new Promise((resolve) => stuck.on('open', resolve));
  stuck.send(JSON.stringify({ type: 'connection_init' }));
  // The protocol requires the acknowledgement of connection_init before a subscribe message may be
  // sent. The first message is that acknowledgement.
  await new Promise((resolve) => stuck.once('message', resolve));
  const query = `subscription { passingsAdded(event_token: "${event_token}") { count } }`;
  stuck.send(JSON.stringify({ id: '1', type: 'subscribe', payload: { query } }));
  const { publisher } = backend.backend;
  // The protocol doesn't confirm a subscription, so the test polls until the server has registered
  // it. Otherwise the messages below could be published to nobody.
  while (publisher.subscriberCount('passingsAdded') === 0)
    await new Promise((resolve) => setTimeout(resolve, 5));

  // The listener is attached before publishing so that the close event can't be missed.
  const closed = new Promise((resolve) => stuck.on('close', resolve));
  // No await separates these calls, so the client, which runs in the same process, can't read
  // anything between them.
  for (let index = 0; index < 4; index += 1) {
    publisher.publish('passingsAdded', { event_token, count: 50_001, passings: [] }, { event_token });
  }
  publisher.publish('raceReset', reset, { event_token });
  await closed;
  expect(await listening.next()).toEqual(reset);
  // Closing the connection must also remove its subscription.
  expect(publisher.subscriberCount('passingsAdded')).toBe(0);
});

test('stops quickly even if a page no longer responds', async () => {
  const stopping = await startTestBackend();
  const { port } = stopping.backend;
  // A plain TCP connection that never sends a request.
  const unused = connect(port);
  const hanging = new WebSocket(`ws://localhost:${port}/subscriptions`, 'graphql-transport-ws');
  // Both connections must be open before the stop, or there would be nothing for the server to
  // wait for.
  await Promise.all([once(unused, 'connect'), once(hanging, 'open')]);
  // A paused socket no longer reads, so it never sees or answers a close message from the server.
  hanging.pause();

  // The check is that this resolves before the test times out. Both clients are closed only
  // afterwards, so they can't help the server to stop.
  await stopping.stop();
  unused.destroy();
  hanging.terminate();
});

test('requires a sign-in before an event can be created', async () => {
  const account = {
    email: 'timer@example.org',
    company_api_token: 'COMPANY1',
    api_token: 'secret',
    name: 'Ana',
  };
  // The stubbed account service reads this variable on each call: an Error makes it reject, an
  // object makes it resolve. The test changes the state of the service by assigning to it.
  let answer: object | Error = new Error('offline');
  const loadAccount = () => (answer instanceof Error ? Promise.reject(answer) : Promise.resolve(answer));
  const fresh = await startTestBackend({ hasOwner: false, loadAccount });
  const read = () => fresh.call('GetUserInfoByEmail', { email: ' Timer@example.org' });
  const filesOf = (folder = '') => readdirSync(join(fresh.dataFolder, folder)).sort();

  await expect(fresh.call('NewEvent', { event: { name: 'Early' } })).rejects.toThrow('NotAuthorized');
  await expect(fresh.call('GetUserInfoByEmail', { email: 'other@example.org' })).rejects.toThrow(
    'NotAuthorized',
  );
  const sync = await fresh.subscribe('RealmUpdated');
  // Takes the initial state off the queue, so the next message can only come from the failed read.
  await sync.next();
  await expect(read()).rejects.toThrow('CloudUnavailable');
  // This message makes the page repeat its request.
  expect(await sync.next()).toMatchObject({ phase: 'local_only' });
  answer = new Error('UserNotFound');
  await expect(read()).rejects.toThrow('UserNotFound');
  // A failed sign-in must leave nothing behind except the storage folder.
  expect(filesOf()).toEqual(['storage']);

  answer = account;
  expect(await read()).toMatchObject({ name: 'Ana', company_api_token: 'COMPANY1' });
  const stored = JSON.parse(readFileSync(join(fresh.dataFolder, 'storage', 'user_info.json'), 'utf8'));
  // Drops api_token from the expected value, so the comparison fails if that secret is ever
  // written to the file.
  const { api_token: _secret, ...expected } = account;
  expect(stored).toEqual({ key: 'user_info', value: expected });
  await fresh.call('NewEvent', { event: { name: 'First' } });

  // The same person now appears under another company, which must be refused while the data
  // belongs to COMPANY1.
  answer = { ...account, company_api_token: 'OTHER' };
  await expect(read()).rejects.toThrow('ACCOUNT_PROFILE_UNAVAILABLE');
  answer = new Error('offline');
  // With the service offline, the profile can only come from the stored file. It still names
  // COMPANY1, so the refused answer has not overwritten it.
  await fresh.restart();
  expect(await read()).toMatchObject({ name: 'Ana', company_api_token: 'COMPANY1' });
  expect(await fresh.call('GetCompanyEvents', { company_api_token: 'COMPANY1' })).toHaveLength(1);
  await fresh.stop();
});

test('reports a full disk to the client', async () => {
  const full = Object.assign(new Error('no space left'), { code: 'ENOSPC' });
  // Only the next call of flushed rejects. The query writes nothing itself, so the 500 shows that
  // even a read waits for the database to be flushed before it is answered.
  vi.spyOn(backend.backend.database, 'flushed').mockRejectedValueOnce(full);
  const { status, text } = await ask(heartbeat);
  expect({ status, text }).toMatchObject({ status: 500, text: expect.stringContaining('The disk is full.') });
});
