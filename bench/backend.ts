// Measures how fast the timing backend stores, classifies and publishes the readings of a large event.
import Database from 'better-sqlite3';
import { execFileSync } from 'node:child_process';
import { mkdtempSync, rmSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
import { Worker } from 'node:worker_threads';
import { serveReader } from '../backend/readers/practice/practiceLines';
import { PracticeReader } from '../backend/readers/practice/practiceReader';
import { startBackendProcess } from '../backend/testing/backendProcess';
import { createTestProfile } from '../backend/testing/testBackend';
import { formatWallClock } from '../renderer/domain/formats/wallClock';
import { chipOf } from './dashboard-page/raceDay';
import { allReadings, EVENT, GUN, LIVE_CHECKPOINTS, PARTICIPANTS, RACE, seed } from './tools/marathon';
import { median, percentile, reportResult } from './tools/measuring';

const SINGLE_READINGS = 1600;
const SENDERS = 8;
const LIVE_SECONDS = Number(process.argv[2] ?? 60);
const LIVE_PER_SECOND = 500;
const IDLE_CHIPS = 50;
const IDLE_PER_SECOND = 5;

const text = (value: number) => Math.round(value).toLocaleString('en');

/** In rows per second. */
function measureSqliteAlone(rows: number, rowsPerTransaction: number): number {
  const folder = mkdtempSync(join(tmpdir(), 'tvk-bare-'));
  const database = new Database(join(folder, 'bare.sqlite'));
  database.pragma('journal_mode = WAL');
  database.pragma('synchronous = FULL');
  database.exec('CREATE TABLE readings (id INTEGER PRIMARY KEY, record TEXT)');
  const insert = database.prepare('INSERT INTO readings (record) VALUES (?)');
  const record = JSON.stringify(allReadings()[0]).padEnd(350);
  const insertRows = database.transaction(() => {
    for (let row = 0; row < rowsPerTransaction; row += 1) insert.run(record);
  });
  const begin = performance.now();
  for (let row = 0; row < rows; row += rowsPerTransaction) insertRows();
  const perSecond = rows / ((performance.now() - begin) / 1000);
  database.close();
  rmSync(folder, { recursive: true });
  return perSecond;
}

/** Compares a speed with SQLite alone in the same run, so that the requirement also suits slower computers. */
function reportShare(what: string, perSecond: number, bare: number, required: number) {
  const percent = (perSecond / bare) * 100;
  const figures = `${text(perSecond)} per second, ${percent.toFixed(1)} % of the ${text(bare)} of SQLite alone`;
  reportResult(what, figures, percent >= required, `at least ${required} %`);
}

const memoryOf = (pid: number): number =>
  Number(execFileSync('ps', ['-o', 'rss=', '-p', String(pid)])) / 1024;

const dataFolder = await createTestProfile();
seed(dataFolder);
const backend = await startBackendProcess(dataFolder);
let peakMemory = 0;
const watch = setInterval(() => (peakMemory = Math.max(peakMemory, memoryOf(backend.pid))), 1000);

/** By the reading's bib and timestamp. */
const arrivals = new Map<string, number>();
const single = await backend.subscribe('PassingAdded', { event_token: EVENT });
const several = await backend.subscribe('PassingsAdded', { event_token: EVENT });
const dashboard = await backend.subscribe('RaceDashboardStateUpdated', { event_token: EVENT });
function collectArrivals() {
  dashboard.received.length = 0;
  const now = performance.now();
  const passings = [
    ...single.received.splice(0),
    ...several.received.splice(0).flatMap((message) => message.passings ?? []),
  ];
  for (const { bib, timestamp } of passings) arrivals.set(`${bib} ${timestamp}`, now);
}

async function measureImport() {
  const passings = allReadings();
  const { length } = passings;
  const bare = median(Array.from({ length: 9 }, () => measureSqliteAlone(length, length)));
  // Loads the participants, as the page does when the operator opens the event.
  await backend.call('GetParticipantsPage', { event_token: EVENT, offset: 0, limit: 100 });
  const begin = performance.now();
  await backend.call('AddPassingsFromListV2', { event_token: EVENT, passings });
  const answered = performance.now() - begin;
  while (arrivals.size < length && performance.now() - begin < 120_000) {
    collectArrivals();
    await pause(5);
  }
  const seconds = (performance.now() - begin) / 1000;
  console.log(
    `      import: response after ${text(answered)} ms, published after ${text(seconds * 1000)} ms`,
  );
  reportShare('imported readings', length / seconds, bare, 4);
}

const keptConnections = new Agent({ keepAlive: true });

/** Does not use `fetch`, because `fetch` is slower than the backend and would limit the result. */
const sendReading = (bib: string, timestamp: string): Promise<void> =>
  new Promise((resolve, reject) => {
    const variables = { event_token: EVENT, checkpoint_token: 'F', passing: { bib, timestamp } };
    const { url, init } = backend.requestOf('AddManualPassingV2', variables);
    const { method, headers, body } = init;
    const sent = request(url, { method, headers, agent: keptConnections }, (response) => {
      let answer = '';
      response.setEncoding('utf8').on('data', (part: string) => (answer += part));
      response.on('end', () => (answer.includes('"SUCCESS"') ? resolve() : reject(new Error(answer))));
    });
    sent.on('error', reject).end(body);
  });

/**
 * Returns how many readings were stored per second. Each sender waits for the response before it sends the next
 * reading.
 */
async function sendSingleReadings(senders: number, begin: number): Promise<number> {
  const each = SINGLE_READINGS / senders;
  const start = performance.now();
  const send = async (sender: number) => {
    for (let index = 0; index < each; index += 1) {
      const bib = String(begin + sender * each + index + 1);
      await sendReading(bib, formatWallClock(GUN + 20_000_000 + index * 1000));
    }
  };
  await Promise.all(Array.from({ length: senders }, (_, sender) => send(sender)));
  return SINGLE_READINGS / ((performance.now() - start) / 1000);
}

/** Returns the number of empty requests per second, which is the limit for a single sender. */
async function emptyRequests(): Promise<number> {
  const begin = performance.now();
  for (let index = 0; index < 500; index += 1) await backend.call('GetLocalUserInfo');
  return 500 / ((performance.now() - begin) / 1000);
}

async function measureSingleReadings() {
  const bare = measureSqliteAlone(SINGLE_READINGS, 1);
  const [alone, empty] = [await sendSingleReadings(1, 0), await emptyRequests()];
  console.log(
    `      one sender, per second: ${text(alone)} readings, or ${text(empty)} requests that do no work`,
  );
  const perSecond = await sendSingleReadings(SENDERS, SINGLE_READINGS);
  reportShare(`single readings from ${SENDERS} senders`, perSecond, bare, 33);
}

/** The median for a page of results. */
async function timeOfResultsPages(count: number, between: number): Promise<number> {
  const variables = { event_token: EVENT, race_token: RACE, kind: 'RANKING', offset: 0, limit: 100 };
  const times = [];
  for (let index = 0; index < count; index += 1) {
    const begin = performance.now();
    await backend.call('GetResultsByRacePage', variables);
    times.push(performance.now() - begin);
    await pause(between);
  }
  return percentile(times, 0.5);
}

/** One reader for each of the live checkpoints. */
async function startReaders(): Promise<PracticeReader[]> {
  const readers = [];
  for (const checkpoint of LIVE_CHECKPOINTS) {
    const reader = new PracticeReader();
    const line = await serveReader(reader);
    readerServers.push(line);
    const device_token = `reader-${checkpoint}`;
    const address = { ip_address: '127.0.0.1', port: line.port, process_passings: true };
    await backend.call('SaveLocalDevice', { event_token: EVENT, device_token, device: address });
    const send = (command: string) =>
      backend.call('HandleLocalDevice', { event_token: EVENT, device: { device_token }, command });
    await send('CONNECT');
    await pause(1000);
    await send('START');
    await pause(200);
    readers.push(reader);
  }
  return readers;
}

const readerServers: { close(): Promise<void> }[] = [];
let liveReaders: PracticeReader[] = [];
let liveReadings = 0;

/** Returns the delays within which 95 % and half of the readings reached the subscriber. */
async function sendLiveReadings(seconds: number) {
  const sent = new Map<string, number>();
  const collecting = setInterval(collectArrivals, 2);
  const begin = performance.now();
  const first = liveReadings;
  const end = first + seconds * LIVE_PER_SECOND;
  for (let index = first; index < end; liveReadings = index) {
    const due = first + Math.floor(((performance.now() - begin) / 1000) * LIVE_PER_SECOND);
    for (; index < Math.min(due, end); index += 1) {
      // In mixed order, so that most readings change the ranks of other participants.
      const participant = (index * 7919) % PARTICIPANTS;
      const reader = liveReaders[Math.floor(index / PARTICIPANTS) % LIVE_CHECKPOINTS.length]!;
      const timestamp = formatWallClock(GUN + 40_000_000 + index * 2);
      sent.set(`${participant + 1} ${timestamp}`, performance.now());
      reader.read(chipOf(participant), timestamp);
    }
    await pause(2);
  }
  await pause(500);
  clearInterval(collecting);
  const delays = [...sent].map(([reading, at]) => (arrivals.get(reading) ?? Infinity) - at);
  return { slow: percentile(delays, 0.95), usual: percentile(delays, 0.5) };
}

function reportDelays(what: string, { slow, usual }: Awaited<ReturnType<typeof sendLiveReadings>>) {
  const figures = `95 % within ${slow.toFixed(0)} ms, half within ${usual.toFixed(0)} ms`;
  reportResult(what, figures, slow <= 100, '95 % within 100 ms');
}

/** Measures for half of `LIVE_SECONDS`. `measureIdleChips` uses the other half. */
async function measureLiveReadings(idleTime: number, circumstance = '') {
  const seconds = LIVE_SECONDS / 2;
  const busyPages = timeOfResultsPages(seconds * 2, 400);
  const delays = await sendLiveReadings(seconds);
  const busy = await busyPages;
  reportDelays(`${LIVE_PER_SECOND} live readings per second for ${seconds} s${circumstance}`, delays);
  const pages = `${text(busy)} ms, on an idle backend ${text(idleTime)} ms`;
  reportResult(`results page${circumstance}`, pages, busy <= idleTime * 2, 'at most twice as long');
}

/** A reader constantly reads a box of unused bibs next to its mat. */
async function measureIdleChips(idleTime: number) {
  const begin = performance.now();
  const readBox = () => {
    const timestamp = formatWallClock(GUN + 50_000_000 + Math.round(performance.now() - begin));
    for (let index = 0; index < IDLE_CHIPS; index += 1) liveReaders[0]!.read(chipOf(index), timestamp);
  };
  const reading = setInterval(readBox, 1000 / IDLE_PER_SECOND);
  await measureLiveReadings(idleTime, `, with ${IDLE_CHIPS} chips next to the mat`);
  clearInterval(reading);
}

const FETCH_THREE_TIMES = `
  const { url, init } = require('node:worker_threads').workerData;
  const read = async () => (await fetch(url, init)).arrayBuffer();
  read().then(read).then(read);
`;

/** A client fetches every passing of the event, as a live screen does when it opens. */
async function measureWholeFeeds() {
  const delays = sendLiveReadings(5);
  // In a separate thread, so that the client's work does not delay the measurement.
  const client = new Worker(FETCH_THREE_TIMES, {
    eval: true,
    workerData: backend.requestOf('GetPassingsFeed', { event_token: EVENT }),
  });
  await new Promise((resolve) => client.on('exit', resolve));
  reportDelays('live readings while a client fetches all passings', await delays);
}

const UNTRUSTED_CLIENT = `
  const WebSocket = require('ws');
  const { port, event } = require('node:worker_threads').workerData;
  const fields = '{ bib name lastname gender status }';
  const ask = (query) => fetch('http://localhost:' + port + '/graphql', {
    method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify({ query }),
  });
  for (let index = 0; index < 300; index += 1) {
    const list = ['getParticipantsList', 'getPassingsFeed'][index % 2];
    // Leaves every tenth response unread.
    ask('{ ' + list + '(event_token: "' + event + '") ' + fields + ' }')
      .then((answer) => index % 10 && answer.arrayBuffer()).catch(() => {});
  }
  for (let index = 0; index < 100; index += 1) {
    const socket = new WebSocket('ws://localhost:' + port + '/subscriptions', 'graphql-transport-ws');
    const query = 'subscription { passingAdded(event_token: "' + event + '") ' + fields + ' }';
    socket.on('error', () => {}).on('open', () => socket.send('{"type":"connection_init"}'));
    socket.once('message', () => {
      for (let id = 1; id <= 16; id += 1) socket.send(JSON.stringify({ type: 'subscribe', id: String(id), payload: { query } }));
      socket.pause();
    });
  }
`;

/** A client without a token requests all data that it may see, and leaves some responses unread. */
async function measureUntrustedClient() {
  const stranger = new Worker(UNTRUSTED_CLIENT, {
    eval: true,
    workerData: { port: backend.port, event: EVENT },
  });
  reportDelays('live readings during requests without a token', await sendLiveReadings(10));
  await stranger.terminate();
}

try {
  await measureImport();
  await measureSingleReadings();
  liveReaders = await startReaders();
  const idleTime = await timeOfResultsPages(20, 50);
  await measureLiveReadings(idleTime);
  await measureIdleChips(idleTime);
  await measureWholeFeeds();
  await measureUntrustedClient();
  reportResult('peak memory', `${text(peakMemory)} MB`, peakMemory < 550, 'under 550 MB');
} finally {
  clearInterval(watch);
  await Promise.all(readerServers.map((line) => line.close()));
  await backend.stop();
}
