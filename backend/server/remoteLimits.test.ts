/*
 * Tests the limits for callers without a token against a running backend, over plain HTTP,
 * WebSockets and raw sockets. The tests share one backend with one event, one checkpoint and one
 * participant, whose custom field shows whether private data gets out. Helpers open the
 * connections and record them, and each test must leave no subscription behind, because later
 * tests count subscribers from zero.
 */
import { once } from 'node:events';
import { request } from 'node:http';
import { connect, type Socket } from 'node:net';
import { networkInterfaces } from 'node:os';
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import WebSocket from 'ws';
import { signTestToken, startTestBackend, type TestBackend } from '../testing/testBackend';
import { REMOTE_LIMITS } from './remoteLimits';

let backend: TestBackend;
let event_token: string;
let checkpoint_token: string;
const opened: (Socket | WebSocket)[] = [];

const SCREEN = 'http://localhost:3721';
/**
 * Undefined on a computer without an external IPv4 network, in which case the connection limit
 * test is skipped.
 */
const lanAddress = Object.values(networkInterfaces())
  .flat()
  .find((address) => address?.family === 'IPv4' && !address.internal)?.address;

beforeAll(async () => {
  backend = await startTestBackend();
  event_token = await backend.call('NewEvent', { event: { name: 'Spring run', start_date: '2025-06-01' } });
  await backend.call('NewCheckpoint', { event_token, checkpoint: { name: 'Finish' } });
  checkpoint_token = (await backend.call('GetCheckpointsList', { event_token }))[0]!.checkpoint_token;
  // The tests search answers for this value: it may appear for the owner's token and must be null
  // for others.
  const custom_fields = [{ field_name: 'emergency_phone', value: '555 0100' }];
  await backend.call('NewParticipant', {
    event_token,
    participant: { name: 'Ana', bib: '1', custom_fields },
  });
});
afterEach(async () => {
  // Taking the entries out with splice also empties the shared list for the next test.
  for (const each of opened.splice(0)) {
    if (each instanceof WebSocket) each.terminate();
    else each.destroy();
  }
  // The backend notices closed sockets a little later, so this waits until the subscriptions are
  // really gone.
  await expect.poll(subscribers).toBe(0);
});
afterAll(() => backend.stop());

const subscribers = () => backend.backend.publisher.subscriberCount('passingAdded');
const times = (count: number, text: (index: number) => string) =>
  Array.from({ length: count }, (_item, index) => text(index)).join(' ');
/**
 * The token exists only after the setup has run, while documents such as PASSINGS are built when
 * the module loads. They therefore carry the placeholder EVENT until they are sent.
 */
const inEvent = (document: string) => document.replaceAll('EVENT', `event_token: "${event_token}"`);
const addReading = (time = '10:00:00') =>
  backend.call('AddManualPassingV2', {
    event_token,
    checkpoint_token,
    passing: { bib: '1', timestamp: `2025-06-01T${time}.000` },
  });

/**
 * Without a second argument the header is empty, which makes the caller a remote client without a
 * token.
 */
function post(document: string, Authorization = ''): Promise<string> {
  return new Promise((resolve, reject) => {
    const headers = { 'Content-Type': 'application/json', Origin: SCREEN, Authorization };
    const { port } = backend.backend;
    request({ host: 'localhost', port, method: 'POST', path: '/graphql', headers }, (response) => {
      let text = '';
      response.on('data', (chunk: Buffer) => (text += chunk.toString()));
      response.on('end', () => resolve(text));
    })
      .on('error', reject)
      .end(JSON.stringify({ query: inEvent(document) }));
  });
}

async function openSocket(host = 'localhost', origin = SCREEN) {
  const address = `ws://${host}:${backend.backend.port}/subscriptions`;
  const socket = new WebSocket(address, 'graphql-transport-ws', { origin });
  opened.push(socket.on('error', () => {}));
  await once(socket, 'open');
  socket.send('{"type":"connection_init"}');
  // The protocol allows subscribing only after the server has acknowledged the connection. The
  // listener below is added after that message, so `received` holds nothing but answers.
  await once(socket, 'message');
  const received: string[] = [];
  socket.on('message', (data: Buffer) => received.push(data.toString()));
  let id = 0;
  const send = (document: string, Authorization?: string) => {
    // The token travels with each operation, not with the connection. If it is undefined, JSON
    // leaves it out.
    const payload = { query: inEvent(document), extensions: { Authorization } };
    socket.send(JSON.stringify({ type: 'subscribe', id: `${++id}`, payload }));
  };
  return { socket, received, send };
}

const PASSINGS = 'subscription { passingAdded(EVENT) { bib custom_fields } }';
/**
 * Each of F0 to F39 spreads the next fragment twice, so full expansion would give 2^40 `name`
 * fields from a short text.
 */
const DOUBLING_FRAGMENTS = `{ getRacesList(EVENT) { ...F0 } } fragment F40 on Race { name }
  ${times(40, (index) => `fragment F${index} on Race { ...F${index + 1} ...F${index + 1} }`)}`;

// Several rows sit just above a limit: four root fields where three are allowed, and 400 names
// plus their parent, which makes 401 selections. The row with filters has only two fields, so the
// field count cannot be what refuses it. The last row shows that an ordinary query still gets
// through.
test.each([
  ['introspection', '{ __schema { types { name } } }', 'NotAuthorized'],
  [
    'introspection in a fragment',
    '{ ...A } fragment A on Query { __type(name: "Race") { name } }',
    'NotAuthorized',
  ],
  [
    'one list requested many times',
    `{ ${times(50, (index) => `a${index}: getParticipantsList(EVENT) { bib }`)} }`,
    'NotAuthorized',
  ],
  ['many root fields', `{ ${times(4, () => 'getRacesList(EVENT) { name }')} }`, 'NotAuthorized'],
  [
    'many fields',
    `{ getRacesList(EVENT) { ${times(REMOTE_LIMITS.fields, () => 'name')} } }`,
    'NotAuthorized',
  ],
  ['nested fragments that multiply the fields', DOUBLING_FRAGMENTS, 'NotAuthorized'],
  ['a fragment that contains itself', '{ ...A } fragment A on Query { ...A }', 'NotAuthorized'],
  [
    'many filters',
    `{ getParticipantsList(EVENT, filter: [${times(11, () => '{ field_name: "club" }')}]) { bib } }`,
    'NotAuthorized',
  ],
  ['a request that is too long', `{ __typename }${' '.repeat(REMOTE_LIMITS.bytes)}`, 'too large'],
  ['a query that a display needs', '{ getParticipantsList(EVENT) { bib } }', '"bib":"1"'],
])('refuses large or complex queries from a remote client: %s', async (_what, document, answer) => {
  expect(await post(document)).toContain(answer);
});

// A token lifts the field limit, so this document is really executed. It can finish only because
// graphql visits a named fragment once per selection set instead of following all 2^40 paths.
test('expands a repeated fragment only once', async () => {
  expect(await post(DOUBLING_FRAGMENTS, await signTestToken())).toContain('"getRacesList":[');
});

test('answers all queries of a remote client that sends many at once', async () => {
  const answers = await Promise.all(
    Array.from({ length: 100 }, () => post('{ getParticipantsList(EVENT) { bib } }')),
  );
  // Equal answers collapse into one entry, so a single refusal among the 100 would add a second
  // one and fail the test.
  expect(new Set(answers)).toEqual(new Set(['{"data":{"getParticipantsList":[{"bib":"1"}]}}']));
});

test('sends the custom fields of live passings only to the owner of the profile', async () => {
  const listeners = [
    { token: '', expected: '"custom_fields":null' },
    { token: await signTestToken('other@example.org'), expected: '"custom_fields":null' },
    { token: await signTestToken(), expected: '555 0100' },
  ];
  const sockets = await Promise.all(listeners.map(() => openSocket('localhost', 'file://')));
  sockets.forEach(({ send }, index) => send(PASSINGS, listeners[index]!.token));
  // All three must be subscribed before the passing is added, or a late one could miss it.
  await expect.poll(subscribers).toBe(3);
  await addReading('09:00:00');
  for (const [index, { received }] of sockets.entries()) {
    await expect.poll(() => received.join()).toContain(listeners[index]!.expected);
  }
});

test('hides the custom fields of participants from remote clients', async () => {
  const { send, received } = await openSocket();
  send(PASSINGS);
  await expect.poll(subscribers).toBe(1);
  await addReading();
  await expect.poll(() => received.join()).toContain('"custom_fields":null');

  for (const document of [
    '{ getParticipantInfo(EVENT, bib: "1") { custom_fields { value } } }',
    '{ getPassingsFeed(EVENT) { custom_fields } }',
  ]) {
    // The answer with a token comes first to show that the value is there, so the null in the next
    // line means hidden and not absent.
    expect(await post(document, await signTestToken())).toContain('555 0100');
    expect(await post(document)).toContain('"custom_fields":null');
  }
});

test('limits the number of subscriptions of a remote client', async () => {
  const { received, send } = await openSocket();
  send('{ getPassingsFeed(EVENT) { bib } }');
  // Taking the message out with pop keeps this refusal from satisfying the second check below.
  // While the list is empty, the poll simply tries again.
  await expect.poll(() => received.pop()).toContain('NotAuthorized');

  for (let count = 0; count < REMOTE_LIMITS.subscriptions.ofSocket; count++) send(PASSINGS);
  await expect.poll(subscribers).toBe(REMOTE_LIMITS.subscriptions.ofSocket);
  send(PASSINGS);
  await expect.poll(() => received.pop()).toContain('NotAuthorized');
});

test('disconnects the client with the most subscriptions when all subscriptions are taken', async () => {
  const { ofSocket, ofAll } = REMOTE_LIMITS.subscriptions;
  const first = await openSocket();
  const closed = once(first.socket, 'close');
  for (let count = 0; count < ofSocket; count++) first.send(PASSINGS);
  await expect.poll(subscribers).toBe(ofSocket);
  // With 16 per socket and 1000 in all, the first socket leaves 984. That takes 61 full sockets
  // and one more with the remaining 8, hence the minimum in the inner loop.
  for (let count = ofSocket; count < ofAll; count += ofSocket) {
    const { send } = await openSocket();
    for (let more = 0; more < Math.min(ofSocket, ofAll - count); more++) send(PASSINGS);
  }
  await expect.poll(subscribers).toBe(ofAll);
  const last = await openSocket();
  last.send(PASSINGS);
  await closed;
  // The first socket loses all its 16 subscriptions and the newcomer gets one: 1000 - 16 + 1 =
  // 985.
  await expect.poll(subscribers).toBe(ofAll - ofSocket + 1);
});

test('disconnects a remote client that reads live passings too slowly', async () => {
  const { socket, send } = await openSocket();
  send(PASSINGS);
  await expect.poll(subscribers).toBe(1);
  const closed = once(socket, 'close');
  // The loop never awaits, so the messages pile up faster than the backend can send them, and two
  // more than the limit are published.
  for (let count = 0; count < REMOTE_LIMITS.unread + 2; count++) {
    backend.backend.publisher.publish('passingAdded', { passing_token: `${count}` }, { event_token });
  }
  await closed;
});

/** Unlike a browser, sends several requests without reading the responses. */
function sendWithoutReading(document: string, times = 1): Socket {
  // The length below counts characters but the header means bytes, so documents passed in here
  // must be plain ASCII.
  const body = JSON.stringify({ query: inEvent(document) });
  const head = `Host: localhost:${backend.backend.port}\r\nContent-Type: application/json`;
  const request = `POST /graphql HTTP/1.1\r\n${head}\r\nContent-Length: ${body.length}\r\n\r\n${body}`;
  const socket = connect(backend.backend.port, 'localhost').pause();
  opened.push(socket.on('error', () => {}));
  // Repeated requests go out in one write, without waiting for the first answer.
  socket.write(request.repeat(times));
  return socket;
}

/**
 * Returns the number of bytes that still arrive. It resolves only if the connection closes, so a
 * backend that keeps it open makes the test time out.
 */
async function readUntilClosed(socket: Socket): Promise<number> {
  let received = 0;
  socket.on('data', (data) => (received += data.length)).resume();
  await once(socket, 'close');
  return received;
}

test('disconnects a remote client that reads its response too slowly', async () => {
  expect(await readUntilClosed(sendWithoutReading('{ getParticipantsList(EVENT) { bib } }', 2))).toBe(0);

  // The teams alone make 3000 × 10,000 = 30,000,000 characters, too much for the socket buffers.
  // Receiving fewer bytes than that proves the answer was cut off.
  const participants = Array.from({ length: 3000 }, (_, index) => ({
    participant_token: `${index}`,
    team: 'x'.repeat(10_000),
  }));
  backend.backend.database.createEvent(
    { event_token: 'LARGE', company_api_token: '' },
    { put: { participants } },
  );
  const { responseMs } = REMOTE_LIMITS;
  // The limits are a shared mutable object, so the test can shorten the minute to two seconds and
  // must put the old value back for later tests.
  REMOTE_LIMITS.responseMs = 2000;
  const socket = sendWithoutReading('{ getParticipantsList(event_token: "LARGE") { team } }');
  // The backend starts the time limit before it sends the response.
  await once(socket, 'readable');
  // Nothing is read during this time, so the limit runs out while most of the answer is unsent.
  await new Promise((resolve) => setTimeout(resolve, REMOTE_LIMITS.responseMs));
  REMOTE_LIMITS.responseMs = responseMs;
  const received = await readUntilClosed(socket);
  // What was already in the buffers still arrives, so the count is above zero.
  expect(received).toBeGreaterThan(0);
  expect(received).toBeLessThan(30_000_000);
});

test.skipIf(!lanAddress)(
  'this computer can still connect when remote clients have reached the connection limit',
  async () => {
    let ended = 0;
    // Loopback connections are exempt, so the pool has to be filled through the network address.
    // Of 1520 connections, the 20 above the limit are expected to close.
    for (let count = 0; count < REMOTE_LIMITS.connections + 20; count++) {
      const connection = connect(backend.backend.port, lanAddress!);
      opened.push(connection.on('error', () => {}).on('close', () => ended++));
      // Resuming lets the socket notice the end of the connection. Left paused, it would not
      // report the close that is counted here.
      await once(connection.resume(), 'connect');
    }
    await expect.poll(() => ended).toBe(20);
    // This socket uses the network address too, so it has to get in while the pool is full.
    const { socket } = await openSocket(lanAddress);
    expect(socket.readyState).toBe(WebSocket.OPEN);
    expect(await addReading('11:00:00')).toBe('SUCCESS');
  },
);
