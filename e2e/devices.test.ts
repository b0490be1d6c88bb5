/*
 * Drives the running application through its Devices screen against practice readers and checks
 * which passings and finishers the backend ends up with. Before each test a fresh application gets
 * a race that started an hour ago, with three runners whose chips are E1 to E3. The tests then
 * break the path from reader to screen at different places: the reader's connection, its process,
 * the whole application, or the page's WebSocket. The helpers act on the page held in the shared
 * variables, so a test that restarts the application must reassign both application and page
 * before it uses them again.
 */
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import type { Page, WebSocketRoute } from 'playwright-core';
import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import { serveReader } from '../backend/readers/practice/practiceLines';
import { PracticeReader } from '../backend/readers/practice/practiceReader';
import { formatDateValue } from '../renderer/domain/formats/dates';
import { formatWallClock, wallClockMillis } from '../renderer/domain/formats/wallClock';
import { startApplication, type RunningApplication } from './support/application';
import { addCloudDevice, button, dialogsClosed, type } from './support/operator';
import { portsEnvironment, sparePort } from '../settings/testPorts';
import { openPreparedRace, type PreparedRace } from './support/preparedRace';

const HOUR = 3_600_000;

let application: RunningApplication;
let page: Page;
let race: PreparedRace;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  race = await openPreparedRace(application, 0);
  const { call, event_token, race_token } = race;
  // Bib 1 wears chip E1, bib 2 wears E2 and bib 3 wears E3, so a reading of E2 can finish only the
  // second runner.
  const participants = ['1', '2', '3'].map((bib) => ({ bib, chip: `E${bib}`, name: `Runner ${bib}` }));
  await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });
  const started = {
    process_passings: true,
    start_timestamp: timeIn(-HOUR),
    allow_finish_without_start: true,
  };
  // The start lies an hour back so that readings made now fall after it. No start passings are
  // sent, so finishing without one has to be allowed, or the finished counts would stay at 0.
  expect(await call('SaveRace', { event_token, race_token, race: started })).toBe('SUCCESS');
});
// The variable is still undefined if the first start failed, hence the optional call.
afterEach(() => application?.stop());

const timeIn = (millis: number) => formatWallClock(wallClockMillis(Date.now() + millis)!);
/**
 * Playwright locators are strict: the helpers built on this one work only while the page shows a
 * single device card.
 */
const card = () => page.getByRole('article');
/**
 * The exact match matters because a loose search for "Connected" would also be satisfied by
 * "Disconnected".
 */
const shows = (text: string) => card().getByText(text, { exact: true }).waitFor();

async function choose(entry: string) {
  // With the keyboard, because the Device Spy may cover the button.
  await card().getByRole('button', { name: 'More' }).press('Enter');
  await page.getByRole('menuitem', { name: entry }).click();
}

async function saveAtFinish() {
  await page.getByLabel('Assign checkpoint/s').click();
  await type('Finish[Enter]');
  await button('Save').click();
  await dialogsClosed();
  await page.keyboard.press('Escape');
}

async function rewind() {
  await choose('Rewind');
  await page.getByLabel('Initial date').click();
  // Gives both ends of a window around now. At 14:30:05 the times are 13:30:05 and 15:30:05, cut
  // from characters 11 to 18 of the formatted text. Each end takes its own date, so the window
  // also holds across midnight.
  const [from, to] = [-HOUR, HOUR].map(
    (shift) => `${formatDateValue(timeIn(shift), 'DDMMYYYY')}[Tab]${timeIn(shift).slice(11, 19)}`,
  );
  await type(`${from}[Tab]${to}`);
  await type('[Enter]');
  await dialogsClosed();
}

/**
 * Asks the backend rather than the screen. Chips are sorted so that arrival order doesn't matter,
 * but duplicates are kept: a reading stored twice would give ['E1', 'E1'] and fail the comparison.
 * Passings of type SYSTEM are left out because no chip reading caused them.
 */
async function timingState() {
  const { call, event_token } = race;
  const passings = await call('GetPassingsFeed', { event_token });
  const participants = await call('GetParticipantsList', { event_token });
  return {
    read: passings
      .filter((passing) => passing.type !== 'SYSTEM')
      .map(({ chip }) => chip)
      .sort(),
    finished: participants.filter(({ status }) => status === 'FINISH').length,
  };
}

it('fetches the readings that a reader made while it was disconnected', async () => {
  const reader = new PracticeReader();
  let readerServer = await serveReader(reader, sparePort());
  // The closure looks the variable up when the test ends, so it closes the second server once
  // readerServer has been reassigned.
  onTestFinished(() => readerServer.close());

  await button('Devices').click();
  await page.getByText('No devices assigned to the event').waitFor();
  await button('Local devices').click();
  await button('Drelix').click();
  await page.getByLabel('Configuration pending').click();
  await page.getByLabel('Ip address').fill('127.0.0.1');
  await page.getByLabel('Port number').fill(String(readerServer.port));
  await saveAtFinish();
  await choose('Connect');
  await shows('Connected');
  await button('Start').click();
  await shows('Reading');

  await choose('Device Spy');
  const spy = page.getByRole('log');
  // The console shows only messages that arrive after it has subscribed, so this command is repeated.
  const afterStatusLine = () => {
    reader.handleLine('{"command":"START"}');
    return spy.innerText();
  };
  // Seeing a status line proves that the console has subscribed. Reading E1 before that could lose
  // its message and leave the next wait hanging.
  await expect.poll(afterStatusLine).toContain('"status"');
  reader.read('E1');
  await spy.getByText('"tagStr":"E1"').waitFor();
  await page.getByRole('region', { name: 'Device Spy' }).getByRole('button', { name: 'Close' }).click();
  expect(await timingState()).toEqual({ read: ['E1'], finished: 1 });

  await readerServer.close();
  await shows('Disconnected');
  // Nobody is connected at this moment, so E2 can reach the backend only if it is fetched after
  // the reconnection.
  reader.read('E2');
  // The same port is used again because the device was saved with it. The reader object also stays
  // the same, so it still knows about E2.
  readerServer = await serveReader(reader, readerServer.port);
  await shows('Reading');
  await expect.poll(timingState).toEqual({ read: ['E1', 'E2'], finished: 2 });
  // Rewinding asks for readings that are already stored; the state must stay the same, without
  // duplicates.
  await rewind();
  expect(await timingState()).toEqual({ read: ['E1', 'E2'], finished: 2 });
  await shows('2');

  await choose('Purge passings');
  await button('Accept').click();
  await shows('0');
  // Questions appear above the Device Spy.
  await choose('Device Spy');
  await choose('Remove from race');
  await button('Accept').click();
  await page.getByText('No devices assigned to the event').waitFor();
  // The reader outlives its device, so a connection left open after the removal would still show
  // up among its listeners.
  await expect.poll(() => reader.listeners.size).toBe(0);
});

it('reconnects automatically to a reader that lost power', async () => {
  const port = sparePort();
  // The reader runs as a separate process so that it can be killed outright, with no chance to run
  // its own shutdown code.
  const turnOn = () => {
    const reader = spawn(process.execPath, ['dist/programs/reader.js', '--port', String(port)]);
    onTestFinished(() => void reader.kill());
    return reader;
  };
  const turnOff = async (reader: ChildProcess) => {
    reader.kill('SIGKILL');
    // Waiting for the exit makes sure the port is released before the next turnOn binds it again.
    await once(reader, 'exit');
  };
  let reader = turnOn();
  const { call, event_token } = race;
  const finish = (await call('GetCheckpointsList', { event_token })).find(({ name }) => name === 'Finish')!;
  const device = {
    device_name: 'Finish mat',
    device_model: 'Drelix ONE',
    device_interface: 'TCPSOCKET',
    ip_address: '127.0.0.1',
    port,
    checkpoints: [finish.checkpoint_token],
    bounce_time: 10,
    process_passings: true,
  };
  expect(await call('AddLocalDevice', { event_token, device })).toBe('SUCCESS');
  await button('Devices').click();
  await page.keyboard.press('Escape');
  await choose('Connect');
  await shows('Connected');
  await button('Start').click();
  await shows('Reading');

  await turnOff(reader);
  await page.getByText('Finish mat (Finish): The connection to the reader was lost.').waitFor();
  reader = turnOn();
  await page.getByText('Finish mat (Finish) is reading again.').waitFor();
  await shows('Reading');
  reader.stdin.write('E1\n');
  await expect.poll(timingState).toEqual({ read: ['E1'], finished: 1 });

  await turnOff(reader);
  // Both sides go down here. The reader comes back first, and the application must have ended
  // before another one starts on the same profile folder.
  application.kill();
  await application.ended;
  reader = turnOn();
  const { profileFolder, stop } = application;
  // The variable is about to point to the second application, which is the one afterEach will
  // stop, so the first one's stop is registered separately.
  onTestFinished(stop);
  application = await startApplication({ profileFolder });
  page = application.page;
  await page.getByText('City Run').click();
  await page.getByRole('button', { name: 'Devices', exact: true }).click();
  // Neither Connect nor Start is pressed after the restart: the application has to resume reading
  // by itself.
  await shows('Reading');
  reader.stdin.write('E2\n');
  await expect.poll(timingState).toEqual({ read: ['E1', 'E2'], finished: 2 });
});

it('receives readings from a cloud device even while notifications are unavailable', async () => {
  const box = spawn(
    process.execPath,
    ['dist/programs/reader.js', '--key', await addCloudDevice(application, 'Finish box', 'Drelix ONE')],
    {
      env: { ...process.env, ...portsEnvironment },
    },
  );
  onTestFinished(() => void box.kill());
  const sockets: WebSocketRoute[] = [];
  const receivedMessages: string[] = [];
  let isSocketDown = false;
  // A route affects only sockets opened after it is set, which is why the page is reloaded below.
  // Once onMessage handles the server's messages, Playwright no longer forwards them, so each one
  // is passed on by hand after it is recorded.
  await page.routeWebSocket(/\/dev\?/, (socket) => {
    if (isSocketDown) return socket.close();
    sockets.push(socket);
    socket.connectToServer().onMessage((message) => {
      receivedMessages.push(String(message));
      socket.send(message);
    });
  });
  await page.reload();
  await page.getByText('City Run').click();

  await button('Devices').click();
  await button('Cloud devices').click();
  await page.getByText('Finish box').click();
  await saveAtFinish();
  await shows('Online');
  await button('Start').click();
  await shows('Reading');
  box.stdin.write('E1\n');
  await expect.poll(timingState).toEqual({ read: ['E1'], finished: 1 });
  // Shows that the recording works; without this the later check that E2 is absent could pass for
  // the wrong reason.
  await expect.poll(() => receivedMessages.join()).toContain('"chip":"E1"');

  // The flag is set before the sockets close, so that an immediate reconnection attempt is already
  // turned away.
  isSocketDown = true;
  await Promise.all(sockets.map((socket) => socket.close()));
  box.stdin.write('E2\nE3\n');
  const everyone = { read: ['E1', 'E2', 'E3'], finished: 3 };
  await expect.poll(timingState).toEqual(everyone);
  // E2 was stored although the page got no notification of it.
  expect(receivedMessages.join()).not.toContain('"chip":"E2"');

  isSocketDown = false;
  await rewind();
  await page.getByText('Found 3 passings to rewind').waitFor();
  await shows('3');
  expect(await timingState()).toEqual(everyone);
});
