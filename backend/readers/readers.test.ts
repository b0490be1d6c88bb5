import { once } from 'node:events';
import { connect, createServer, type AddressInfo, type Socket } from 'node:net';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { sparePort } from '../../settings/testPorts';
import { DAY, HOUR, MINUTE } from '../../renderer/domain/formats/calendar';
import { formatWallClock, wallClockMillis } from '../../renderer/domain/formats/wallClock';
import { addLocalReader } from '../testing/localReader';
import { at, CLASSICAL, createRaceDay } from '../testing/raceDay';
import { startTestBackend, type TestBackend } from '../testing/testBackend';
import { connectToBackend, serveReader } from './practice/practiceLines';
import { PracticeReader } from './practice/practiceReader';

const REWIND = 'REWIND;2025-06-01T10:00:00;2025-06-01T14:00:00';
const STATUS = '{"type":"status","reading":true,"battery":80,"voltage":1e9}\n';
const lineOf = (chip: string, time: string) => `{"tagStr":"${chip}","timestamp":"2025-06-01;${time}.000"}\n`;

let backend: TestBackend;
let day: Awaited<ReturnType<typeof createRaceDay>>;

beforeEach(async () => {
  backend = await startTestBackend();
  day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }, { bib: '2' }, { bib: '3' }]);
});
afterEach(async () => {
  await backend.stop();
  expect(backend.failures).toEqual([]);
});

const addReader = (port: number | null, settings = {}) => addLocalReader(backend, day, { port, ...settings });

async function startedPracticeReader() {
  const practice = new PracticeReader();
  const line = await serveReader(practice, sparePort());
  onTestFinished(() => line.close());
  const reader = await addReader(line.port);
  await expect(reader.send('START')).rejects.toThrow('The reader is not connected.');
  await reader.send('CONNECT');
  await reader.becomes('CONNECTED');
  await reader.send('START');
  await reader.becomes('READING');
  return { practice, line, reader };
}

async function lostReader(practice: PracticeReader) {
  practice.handleLine('{"command":"START"}');
  const line = await serveReader(practice, sparePort());
  const reader = await addReader(line.port);
  await reader.send('CONNECT');
  await reader.becomes('READING');
  await line.close();
  await reader.becomes('DISCONNECTED');
  return { reader, port: line.port };
}

async function scriptedDevice() {
  const server = createServer().listen(0, '127.0.0.1');
  await once(server, 'listening');
  const reader = await addReader((server.address() as AddressInfo).port);
  const nextCall = async () => {
    const [socket] = (await once(server, 'connection')) as [Socket];
    onTestFinished(() => void socket.destroy());
    return socket;
  };
  const called = nextCall();
  await reader.send('CONNECT');
  onTestFinished(() => void server.close());
  return { socket: await called, reader, nextCall };
}

const clockOfReader = (shift = 0) => formatWallClock(wallClockMillis(Date.now() + shift)!).replace('T', ';');
const statusNow = (shift = 0) => `{"type":"status","reading":true,"time":"${clockOfReader(shift)}"}\n`;

/** The start of the time range that the backend requests over a new connection, in wall-clock milliseconds. */
async function requestedSince(socket: Socket): Promise<number> {
  socket.write(statusNow());
  let received = '';
  for await (const packet of socket.iterator({ destroyOnReturn: false }) as AsyncIterable<Buffer>) {
    received += packet.toString();
    const [, from] = /REWIND;([^;]+);/.exec(received) ?? [];
    if (from) return wallClockMillis(from)!;
  }
  throw new Error('The line was closed.');
}

function advanceClocks(seconds: number) {
  const now = performance.now() + seconds * 1000;
  const steadyClock = vi.spyOn(performance, 'now').mockReturnValue(now);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + seconds * 1000 });
  onTestFinished(() => {
    steadyClock.mockRestore();
    vi.useRealTimers();
  });
}

test('stores each reading once, even if the reader sends it again after a rewind', async () => {
  const { practice, line, reader } = await startedPracticeReader();
  expect(backend.backend.isTimingActive()).toBe(true);
  practice.read('E1', at('10:40:00'));
  await expect.poll(reader.stored).toHaveLength(1);

  await line.close();
  await reader.becomes('DISCONNECTED');
  // A page may fetch the list of devices just before this change, and subscribe just after it.
  const late = await backend.subscribe('LocalDeviceUpdated');
  expect(await late.next()).toMatchObject({ device_status: 'DISCONNECTED' });
  late.close();
  await expect(reader.send(REWIND)).rejects.toThrow('The reader is not connected.');
  practice.read('E2', at('10:41:00'));
  const again = await serveReader(practice, line.port);
  onTestFinished(() => again.close());
  await reader.becomes('READING');
  expect(await reader.send(REWIND)).toBe('SUCCESS_REWIND');
  await expect.poll(reader.stored).toEqual(['E1 10:40:00.000', 'E2 10:41:00.000']);
  expect(await day.results()).toEqual(['1 1 2400000', '2 2 2460000']);

  await reader.send('DISCONNECT');
  await backend.restart();
  expect(await reader.row()).toMatchObject({ device_status: 'NOT_SET', error: null });
  expect(backend.backend.isTimingActive()).toBe(false);
});

test('never connects one reader for two devices, even if a page switched events without telling the backend', async () => {
  const { practice, line, reader } = await startedPracticeReader();
  const twin = await addReader(line.port);
  await expect(twin.send('CONNECT')).rejects.toThrow('already has this address. Disconnect it first.');
  await reader.send('DISCONNECT');
  await twin.send('CONNECT');
  await twin.becomes('READING');

  const left = twin;
  day = await createRaceDay(backend, CLASSICAL, [{ bib: '1' }]);
  const next = await addReader(line.port);
  await next.row();
  await next.send('CONNECT');
  await next.becomes('READING');
  practice.read('E1', at('10:40:00'));
  await expect.poll(next.stored).toEqual(['E1 10:40:00.000']);
  expect(practice.listeners.size).toBe(1);
  expect(left.stored()).toEqual([]);
});

/** A cable that can be pulled. Neither end notices this, and data is delivered only when it is plugged in again. */
async function cableTo(port: number) {
  const ends = new Set<Socket>();
  let isPulled = false;
  const server = createServer((near) => {
    const far = connect(port, '127.0.0.1');
    for (const [from, to] of [
      [near, far],
      [far, near],
    ] as const) {
      ends.add(from);
      if (isPulled) from.pause();
      from.on('data', (packet) => to.write(packet));
      from.on('error', () => from.destroy()).on('close', () => to.destroy());
    }
  }).listen(0, '127.0.0.1');
  await once(server, 'listening');
  const setPulled = (isNowPulled: boolean) => {
    isPulled = isNowPulled;
    for (const end of ends) end[isPulled ? 'pause' : 'resume']();
  };
  onTestFinished(() => {
    for (const end of ends) end.destroy();
    server.close();
  });
  return {
    port: (server.address() as AddressInfo).port,
    pull: () => setPulled(true),
    plugIn: () => setPulled(false),
  };
}

test('fetches the missed readings automatically after a cable was pulled', async () => {
  const practice = new PracticeReader();
  const line = await serveReader(practice);
  onTestFinished(() => line.close());
  const cable = await cableTo(line.port);
  const reader = await addReader(cable.port);
  await reader.send('CONNECT');
  await reader.becomes('CONNECTED');
  await reader.send('START');
  await reader.becomes('READING');
  const chips = () => reader.stored().map((reading) => reading.split(' ')[0]);
  practice.read('E1');
  practice.read('E9');
  await expect.poll(chips).toEqual(['E1', 'E9']);
  const deleted = [...day.store.passings.values()].find(({ chip }) => chip === 'E9')!;
  await day.call('DeletePassings', { participant_token: '-', passing_tokens: [deleted.passing_token] });

  cable.pull();
  expect(await reader.send('STOP')).toBe('SUCCESS');
  practice.read('E2');
  await reader.becomes('DISCONNECTED');
  expect(await reader.row()).toMatchObject({
    error: 'The connection to the reader was lost.',
    missing_since: expect.any(String) as string,
  });
  cable.plugIn();
  await reader.becomes('READING');
  await expect.poll(chips).toEqual(['E1', 'E2']);
  expect(await reader.row()).toMatchObject({ error: null, missing_since: null });

  await day.call('DisconnectLocalDevices');
  await expect.poll(() => practice.listeners.size).toBe(0);
  await backend.restart();
  day.store = backend.backend.database.openEvent(day.event_token)!;
  practice.read('E3');
  await reader.becomes('READING');
  await expect.poll(chips).toEqual(['E1', 'E2', 'E3']);

  const minute = (shift: number) => formatWallClock(wallClockMillis(Date.now())! + shift).slice(0, 19);
  await reader.send(`REWIND;${minute(-60_000)};${minute(60_000)}`);
  await expect.poll(chips).toContain('E9');
  expect(chips()).toHaveLength(4);
});

test.each([
  {
    changed: 'the clock of the reader was set back',
    aheadAtFirst: 3 * DAY,
    ahead: 0,
    setBack: 0,
  },
  { changed: 'this computer was set back', aheadAtFirst: 0, ahead: HOUR, setBack: HOUR },
  {
    changed: 'this computer was set ahead',
    aheadAtFirst: 2 * DAY,
    ahead: 0,
    setBack: -2 * DAY,
  },
])('fetches the missed readings even if $changed', async (clocks) => {
  const practice = new PracticeReader();
  const setClock = (millis: number) => {
    const time = formatWallClock(wallClockMillis(Date.now())! + millis);
    practice.handleLine(JSON.stringify({ command: 'SYNC_CLOCK', time: time.replace('T', ';') }));
  };
  setClock(clocks.aheadAtFirst);
  const { reader, port } = await lostReader(practice);
  practice.read('E1');
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() - clocks.setBack });
  onTestFinished(() => void vi.useRealTimers());
  setClock(clocks.ahead);
  practice.read('E2');
  const again = await serveReader(practice, port);
  onTestFinished(() => again.close());
  await expect.poll(() => reader.stored().map((reading) => reading.split(' ')[0])).toEqual(['E1', 'E2']);
});

test("fetches all missed readings, even if this computer's clock was set back", async () => {
  const practice = new PracticeReader();
  vi.spyOn(practice, 'statusLine', 'get').mockReturnValue('{"type":"status","reading":true}');
  const { reader, port } = await lostReader(practice);
  practice.read('E1', formatWallClock(wallClockMillis(Date.now())! + 10 * MINUTE));

  const passed = performance.now() + 20 * MINUTE;
  const steadyClock = vi.spyOn(performance, 'now').mockReturnValue(passed);
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 20 * MINUTE - HOUR });
  onTestFinished(() => {
    vi.useRealTimers();
    steadyClock.mockRestore();
  });
  const again = await serveReader(practice, port);
  onTestFinished(() => again.close());
  await expect.poll(reader.stored).toHaveLength(1);
});

test('restarts a reader that has lost power, unless the operator had stopped it', async () => {
  const { line, reader } = await startedPracticeReader();
  const lastRead = formatWallClock(wallClockMillis(Date.now())!);
  /** Without power, a reader forgets the time and whether it was started, but it keeps its readings. */
  const losePower = async (old: typeof line, meanwhile?: () => Promise<void>) => {
    await old.close();
    await reader.becomes('DISCONNECTED');
    await meanwhile?.();
    const practice = new PracticeReader();
    practice.handleLine('{"command":"START"}');
    practice.read('E1', lastRead);
    practice.handleLine('{"command":"STOP"}');
    practice.handleLine('{"command":"SYNC_CLOCK","time":"2000-01-01;00:00:00.000"}');
    // The reader's time server has not responded yet.
    const ownStatus = () => Reflect.get(PracticeReader.prototype, 'statusLine', practice);
    vi.spyOn(practice, 'statusLine', 'get').mockImplementation(() =>
      ownStatus().replace('{', '{"ntp":true,'),
    );
    const obeying = vi.spyOn(practice, 'handleLine');
    const next = await serveReader(practice, line.port);
    onTestFinished(() => next.close());
    return { ...next, obeying };
  };
  const second = await losePower(line);
  // The reader may not accept commands immediately after it was switched on.
  second.obeying.mockReturnValue();
  await reader.becomes('STAND_BY');
  expect(await reader.row()).toMatchObject({
    error: expect.stringContaining('is not reading') as string,
    missing_since: expect.any(String) as string,
  });
  second.obeying.mockRestore();
  await reader.becomes('READING');
  await expect.poll(reader.row).toMatchObject({ error: null, missing_since: null });
  await expect.poll(reader.stored).toHaveLength(1);

  const third = await losePower(second, backend.restart);
  await reader.becomes('READING');
  expect(third.obeying).toHaveBeenCalledWith(expect.stringContaining('SYNC_CLOCK'));
  await reader.send('STOP');
  await reader.becomes('CONNECTED');
  await losePower(third);
  await reader.becomes('CONNECTED');
});

test('stores all valid readings, even if the reader also sends a broken line', async () => {
  const { socket, reader } = await scriptedDevice();
  const { device_token } = reader;
  const spy = await backend.subscribe('DeviceSpyEvent', { device_token });
  const updates = await backend.subscribe('LocalDeviceUpdated');
  await backend.call('SetDeviceSpySession', { device_token, active: true });
  socket.write('220 ready\r\n');
  await reader.becomes('READER_ERROR');
  socket.write(STATUS);
  await reader.becomes('READING');

  const revision = day.store.revision;
  socket.write(`${lineOf('E1', '10:40:00')}${lineOf('E9', '25:00:00')}{"tagStr":"E8","time`);
  await expect.poll(reader.stored).toHaveLength(1);
  socket.write(lineOf('E2', '10:41:00') + lineOf('E3', '10:42:00'));
  await expect.poll(reader.stored).toHaveLength(3);
  expect(day.store.revision).toBe(revision + 2);
  socket.write(`${'x'.repeat(200_000)}${lineOf('E4', '10:43:00')}`);
  await expect.poll(reader.stored).toHaveLength(4);

  const told = await updates.next(({ device_status }) => device_status === 'READING');
  expect(told).toMatchObject({ error: null, battery_percentage: 80, voltage: null });
  await updates.next(({ error }) => error?.includes('cannot be used') ?? false);
  for (const text of ['220 ready', '25:00:00', '"E8"']) {
    expect(await spy.next(({ payload }) => payload!.includes(text))).toMatchObject({ protocol: 'unknown' });
  }
  await reader.send('SYNC_CLOCK');
  const sent = await spy.next(({ direction }) => direction === 'TX');
  const { time } = JSON.parse(sent.payload!) as { time: string };
  expect(wallClockMillis(time.replace(';', 'T'))! - wallClockMillis(Date.now())!).toBeGreaterThan(-60_000);
  await reader.set({ llrp_antennas: [1, 2], llrp_antenna_mux_ms: 150 });
  await reader.send('START');
  const { payload } = await spy.next(({ direction }) => direction === 'TX');
  expect(JSON.parse(payload!)).toEqual({ command: 'START', antennas: [1, 2], mux_ms: 150 });

  const notices = await backend.subscribe('SystemNotification');
  socket.write('{"type":"status","reading":false,"ntp":true}\n');
  await reader.becomes('CONNECTED');
  await reader.send('SYNC_CLOCK');
  expect(await notices.next()).toMatchObject({ message: 'NTPACTIVE' });
});

test('reports an error if a connected device sends nothing', async () => {
  const { reader } = await scriptedDevice();
  expect(await reader.row()).toMatchObject({ device_status: 'CONNECTING' });
  await expect(reader.send('START')).rejects.toThrow('The reader is not connected.');
  await reader.becomes('READER_ERROR');
});

test('disconnects a device that sends only unreadable data', async () => {
  const { socket, reader } = await scriptedDevice();
  socket.write(STATUS);
  await reader.becomes('READING');
  const now = performance.now.bind(performance);
  const steadyClock = vi.spyOn(performance, 'now').mockImplementation(() => now() + 15_000);
  const garbage = setInterval(() => socket.write(`${'x'.repeat(5000)}\n`), 20);
  onTestFinished(() => {
    clearInterval(garbage);
    steadyClock.mockRestore();
  });
  socket.on('error', () => clearInterval(garbage));
  await reader.becomes('DISCONNECTED');
});

test('accepts connections from readers until the event is closed', async () => {
  const port = sparePort();
  const other = createServer().listen(port, '0.0.0.0');
  await once(other, 'listening');
  const reader = await addReader(port, { ip_address: '0.0.0.0' });
  await reader.send('CONNECT');
  await reader.becomes('READER_ERROR');
  other.close();
  await reader.becomes('LISTENING');

  const practice = new PracticeReader();
  onTestFinished(connectToBackend(practice, port));
  await reader.becomes('CONNECTED');
  await reader.send('START_READER_2');
  await reader.becomes('READING');
  await day.call('DisconnectLocalDevices');
  await expect.poll(() => practice.listeners.size).toBe(0);
  expect(backend.backend.isTimingActive()).toBe(false);
});

/**
 * A reader that connects to this computer, and a way to connect from another address. On macOS, the only local address
 * is 127.0.0.1.
 */
async function listeningReader() {
  const port = sparePort();
  const reader = await addReader(port, { ip_address: '0.0.0.0' });
  await reader.send('CONNECT');
  await reader.becomes('LISTENING');
  const callFromElsewhere = (...lines: string[]) => {
    const socket = connect({ port, host: '127.0.0.1', localAddress: '127.0.0.2' });
    socket.on('error', () => socket.destroy()).write(lines.join(''));
    onTestFinished(() => void socket.destroy());
    return socket;
  };
  const tells = (error: string) => expect.poll(async () => (await reader.row())?.error).toContain(error);
  return { port, reader, callFromElsewhere, tells };
}

test.skipIf(process.platform === 'darwin')(
  'accepts only the first reader that connects to a port',
  async () => {
    const { port, reader, callFromElsewhere, tells } = await listeningReader();
    const isTurnedAway = async (...lines: string[]) => {
      const socket = callFromElsewhere(...lines);
      if (!socket.closed) await once(socket, 'close');
    };
    await isTurnedAway(lineOf('E1', '10:40:00'));
    await isTurnedAway('y\n'.repeat(30_000));

    const practice = new PracticeReader();
    const hangUp = connectToBackend(practice, port);
    onTestFinished(hangUp);
    await reader.becomes('CONNECTED');
    await reader.send('START');
    await reader.becomes('READING');
    await reader.send('CONNECT');
    await isTurnedAway(STATUS, lineOf('E1', '10:40:00'));
    await tells('"127.0.0.1, 127.0.0.2"');
    practice.read('E2', at('10:41:00'));
    await expect.poll(reader.stored).toEqual(['E2 10:41:00.000']);

    hangUp();
    await reader.becomes('DISCONNECTED');
    await reader.send('DISCONNECT');
    await reader.send('CONNECT');
    await isTurnedAway(STATUS, lineOf('E1', '10:40:00'));
    await backend.restart();
    day.store = backend.backend.database.openEvent(day.event_token)!;
    const now = performance.now.bind(performance);
    await reader.becomes('LISTENING');
    const steadyClock = vi.spyOn(performance, 'now').mockImplementation(() => now() + 10_000);
    onTestFinished(() => steadyClock.mockRestore());
    await tells('does not connect');
    await isTurnedAway(STATUS, lineOf('E1', '10:40:00'));
    await tells('"127.0.0.2". If the reader has a new address');
    await reader.send('CONNECT');
    await reader.becomes('LISTENING');
    callFromElsewhere(STATUS, lineOf('E3', '10:42:00'));
    await expect.poll(reader.stored).toEqual(['E2 10:41:00.000', 'E3 10:42:00.000']);
  },
);

test.skipIf(process.platform === 'darwin')(
  'fetches the readings that a reader made while another reader was connected in its place',
  async () => {
    const { port, reader, callFromElsewhere, tells } = await listeningReader();
    const stranger = callFromElsewhere(STATUS);
    await reader.becomes('READING');
    const practice = new PracticeReader();
    practice.handleLine('{"command":"START"}');
    onTestFinished(connectToBackend(practice, port));
    await tells('"127.0.0.2, 127.0.0.1"');
    practice.read('E1');

    vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + HOUR });
    onTestFinished(() => void vi.useRealTimers());
    stranger.write(STATUS + lineOf('E2', '10:41:00'));
    await expect.poll(reader.stored).toHaveLength(1);
    await reader.send('CONNECT');
    await expect.poll(() => reader.stored().map((reading) => reading.split(' ')[0])).toEqual(['E2', 'E1']);
  },
);

test('stores only a few readings of a chip that stays beside the mat', async () => {
  const { practice, reader } = await startedPracticeReader();
  const begin = wallClockMillis(at('10:30:30'))!;
  for (let read = 0; read < 5 * 3600; read += 1) practice.read('E3', formatWallClock(begin + read * 200));
  // All readings of the first and the last ten seconds, and one reading every 20 seconds in between.
  const stored = 50 + 179 + 50;
  await expect.poll(reader.stored).toHaveLength(stored);
  expect(reader.stored().at(-1)).toBe('E3 11:30:29.800');

  await reader.send(REWIND);
  await reader.send('STOP');
  await reader.becomes('CONNECTED');
  const { device_token } = reader;
  for (const otherKind of ['RemoveFileDevice', 'RemoveCloudDevice']) {
    await expect(day.call(otherKind, { device_token })).rejects.toThrow('DeviceNotFound');
  }
  await day.call('RemoveLocalDevice', { device_token });
  expect(reader.stored()).toHaveLength(stored);
  const counted = [...day.store.passings.values()].filter(({ status }) => status === 'VALID');
  expect(counted).toHaveLength(1);
  await expect.poll(() => practice.listeners.size).toBe(0);
});

test('participants who wait on the start mat start with their first reading after the gun', async () => {
  const start_timestamp = at('10:00:07');
  const secondsOnMat = { 1: 5, 2: 15, 3: 60 };
  const bibs = Object.keys(secondsOnMat);
  day = await createRaceDay(
    backend,
    { ...CLASSICAL, start_timestamp },
    bibs.map((bib) => ({ bib })),
  );
  const { practice, reader } = await startedPracticeReader();
  await reader.set({ checkpoints: ['S'] });
  const gun = wallClockMillis(start_timestamp)!;
  for (const [bib, seconds] of Object.entries(secondsOnMat))
    for (let read = -seconds * 1000; read < 3000; read += 250)
      practice.read(`E${bib}`, formatWallClock(gun + read + 100));
  const starts = () =>
    [...day.store.passings.values()].flatMap(({ status, timestamp }) =>
      status === 'VALID' ? timestamp : [],
    );
  await expect.poll(starts).toEqual(bibs.map(() => at('10:00:07.100')));
});

test('stores all readings once a full disk has space again', async () => {
  const { practice, reader } = await startedPracticeReader();
  const fullDisk = vi.spyOn(day.store, 'save').mockImplementation(() => {
    throw new Error('full');
  });
  practice.read('E1', at('10:40:00'));
  await expect.poll(async () => (await reader.row())?.error).toContain('cannot be stored');
  const rush = 21_000;
  for (let read = 0; read < rush; read += 1) practice.read(`X${read}`, at('10:41:00'));
  await new Promise((resolve) => setTimeout(resolve, 1500));
  fullDisk.mockRestore();
  await expect.poll(() => reader.stored().length).toBe(1 + rush);
  expect(backend.failures.splice(0)).toHaveLength(1);
});

test('reports the clock error of a reader', async () => {
  const { socket, reader } = await scriptedDevice();
  // The backend may read the line up to a second after it was sent.
  const timeIn = (millis: number) =>
    formatWallClock(wallClockMillis(Date.now() + millis + 400)!).replace('T', ';');
  const problem = async () => (await reader.row())?.error ?? null;
  const read = (millis: number) => `{"tagStr":"E1","timestamp":"${timeIn(millis)}"}\n`;
  const status = (millis: number) => `{"type":"status","reading":true,"time":"${timeIn(millis)}"}\n`;
  socket.write(STATUS);
  await reader.becomes('READING');
  for (const [millis, write, error] of [
    [-HOUR, read, "The reader's clock is 01:00:00 behind this computer's."],
    [-500, read, null],
    [3 * MINUTE, status, "The reader's clock is 00:03:00 ahead of this computer's."],
    [0, read, "The reader's clock is 00:03:00 ahead of this computer's."],
    [-1000, status, null],
    [2 * MINUTE, status, "The reader's clock is 00:02:00 ahead of this computer's."],
  ] as const) {
    socket.write(write(millis));
    await expect.poll(problem).toBe(error);
  }
  const notices = await backend.subscribe('SystemNotification');
  await reader.send('SYNC_CLOCK');
  expect(await notices.next()).toEqual({
    type: 'WARNING',
    message: `The clock of "${reader.device_token} (F)" was 00:02:00 ahead of this computer's until it was set.`,
  });
});

test('continues a rewind while old readings keep arriving', async () => {
  const { socket, reader, nextCall } = await scriptedDevice();
  socket.write(statusNow());
  await reader.becomes('READING');
  const begun = wallClockMillis(Date.now())!;
  await reader.send(REWIND);

  for (const time of ['10:40:00', '10:50:00']) {
    advanceClocks(25);
    socket.write(lineOf('E1', time) + statusNow(-20_000));
    await expect.poll(reader.stored).toContain(`E1 ${time}.000`);
    expect(await reader.row()).toMatchObject({ error: null });
  }
  const again = nextCall();
  socket.destroy();
  expect(await requestedSince(await again)).toBeLessThan(begun);
});

test('requests missed readings again if the connection breaks before they arrive', async () => {
  const { socket, reader, nextCall } = await scriptedDevice();
  socket.write(statusNow());
  await reader.becomes('READING');
  let again = nextCall();
  socket.destroy();
  const second = await again;
  const since = await requestedSince(second);

  advanceClocks(20);
  const delayed = `{"tagStr":"E1","timestamp":"${clockOfReader(-15_000)}"}\n`;
  second.write(statusNow() + delayed);
  await expect.poll(reader.stored).toHaveLength(1);
  advanceClocks(36);
  const lastHeard = formatWallClock(wallClockMillis(Date.now())!);
  second.write(statusNow());
  await reader.becomes('READING');
  again = nextCall();
  second.destroy();
  await reader.becomes('DISCONNECTED');
  expect(await reader.row()).toMatchObject({ missing_since: lastHeard });
  const third = await again;
  expect(await requestedSince(third)).toBe(since);

  await reader.send('DISCONNECT');
  again = nextCall();
  await reader.send('CONNECT');
  await again;
  expect(await reader.row()).toMatchObject({ missing_since: lastHeard });
});

test('refuses invalid settings and commands', async () => {
  const sound = { ip_address: '10.0.0.1', port: 1, checkpoints: ['F'] };
  for (const wrong of [
    { ip_address: 'example.org' },
    { checkpoints: ['?'] },
    { device_name: 'x'.repeat(999) },
  ]) {
    expect(await day.call('AddLocalDevice', { device: { ...sound, ...wrong } })).toBe('FailedToAddDevice');
  }
  const pending = await addReader(null);
  expect(await pending.row()).toMatchObject({ device_status: 'CONFIG_PENDING', process_passings: false });
  expect(await pending.send('CONNECT')).toBe('CONFIG_PENDING');
  const complete = { ip_address: '127.0.0.1', port: 1, device_status: 'NOT_SET' };
  await day.call('SaveLocalDevice', { device_token: pending.device_token, device: complete });
  expect(await pending.row()).toMatchObject({ device_status: 'NOT_SET', process_passings: true });

  const { practice, reader } = await startedPracticeReader();
  await expect(reader.send('START\n{"command":"STOP"}')).rejects.toThrow('does not support this command');
  const moved = await serveReader(new PracticeReader());
  onTestFinished(() => moved.close());
  await day.call('SaveLocalDevice', { device_token: reader.device_token, device: { port: moved.port } });
  await reader.becomes('READING');
  await expect.poll(() => practice.listeners.size).toBe(0);
});
