/*
 * Walks through the whole first use of the application, from a new account to results that can be
 * read on the public page. The helpers are stages that must run in the order of the test, and
 * several begin by waiting until the guide names their step. Chips come from a separate reader
 * process and arrivals are watched in a second browser, so the data passes through the real
 * connections between them. The result is finally read with a plain request.
 */
import { spawn } from 'node:child_process';
import { chromium, type Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it, onTestFinished } from 'vitest';
import { findBrowser } from '../main/shell/findBrowser';
import { startApplication, type RunningApplication } from './support/application';
import {
  button,
  closeGuide,
  createEvent,
  dialogsClosed,
  fillRaceDialog,
  guideTab,
  openDialog,
  signInAsNewOperator,
  type,
} from './support/operator';
import { sparePort } from '../settings/testPorts';

/**
 * Only E7 and E12 are read later, so Carla takes part without ever arriving.
 */
const LIST = [
  'Bib,First name,Last name,Gender,Chip',
  '7,Ana,Silva,F,E7',
  '12,Bruno,Costa,M,E12',
  '30,Carla,Dias,F,E30',
];

let application: RunningApplication;
let page: Page;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
});
afterEach(() => application?.stop());

const panel = (name: string) => page.getByRole('region', { name, exact: true });
/**
 * Waits until the guide itself proposes the action, which also shows that it has noticed the
 * previous step.
 */
const expectNextStep = (action: string) =>
  panel('Race readiness').getByText(action, { exact: true }).waitFor();

async function designRace(): Promise<void> {
  await expectNextStep('Create your first checkpoint');
  for (const name of ['Start arch', 'Finish line']) {
    await openDialog('Create checkpoint');
    await type(`${name}[Enter]`);
    // The next dialog is opened by a button on the page, so the current one has to be gone first.
    await dialogsClosed();
  }
  await expectNextStep('Create your first race');
  await openDialog('Create race');
  await fillRaceDialog();
}

async function importList(): Promise<void> {
  await expectNextStep('Add participants');
  await button('Import list').click();
  const dialog = page.getByRole('dialog');
  await dialog.getByRole('combobox', { name: 'Assign race' }).click();
  await page.getByRole('option', { name: '10 K' }).click();
  await dialog
    .locator('input[type=file]')
    .setInputFiles({ name: 'list.csv', mimeType: 'text/csv', buffer: Buffer.from(LIST.join('\n')) });
  await dialog.getByText('list.csv').waitFor();
  await button('Next').click();
  // The second step needs no input, because the columns of this list are matched without help.
  await button('Next').click();
  await button('Import').click();
  await dialogsClosed();
  await panel('Participants').getByText('Current: 3').waitFor();
}

/** The returned function makes the practice reader read a chip. */
async function startPracticeReader(): Promise<(chip: string) => void> {
  const port = String(sparePort());
  // Runs the built program, so dist must exist before the test. Its standard input is a pipe,
  // through which the returned function sends one chip per line.
  const reader = spawn(process.execPath, ['dist/programs/reader.js', '--port', port]);
  onTestFinished(() => void reader.kill());

  await expectNextStep('Assign your first timing device');
  await button('local device').click();
  await page.getByRole('menuitem', { name: 'Drelix', exact: true }).click();
  await page.getByLabel('Configuration pending').click();
  await page.getByLabel('Ip address').fill('127.0.0.1');
  await page.getByLabel('Port number').fill(port);
  await page.getByLabel('Assign checkpoint/s').click();
  // Typing the beginning is enough to select "Finish line".
  await type('Finish[Enter]');
  await button('Save').click();
  await dialogsClosed();
  await page.getByText('Ready for timing').waitFor();

  await button('Devices').click();
  await page.keyboard.press('Escape');
  const card = page.getByRole('article');
  await card.getByRole('button', { name: 'More' }).click();
  await page.getByRole('menuitem', { name: 'Connect' }).click();
  await card.getByText('Connected', { exact: true }).waitFor();
  await button('Start').click();
  // Chips are written only after the card reports that it is reading.
  await card.getByText('Reading', { exact: true }).waitFor();
  // Returns to the guide, where the later stages look for their next step.
  await guideTab().click();
  return (chip) => void reader.stdin.write(`${chip}\n`);
}

async function openLiveScreen(): Promise<Page> {
  await button('Open screens manager').click();
  const manager = panel('Screens & kiosks manager');
  await manager.getByRole('combobox', { name: 'Races' }).click();
  await page.getByRole('option', { name: '10 K' }).click();
  await page.keyboard.press('Escape');
  await manager.getByRole('button', { name: 'Launch new screen' }).click();
  const entry = manager.getByRole('listitem');
  const link = await entry.getByRole('link').innerText();
  // The leading comma skips the full match and keeps the four digits.
  const [, code] = /Access code: (\d{4})/.exec(await entry.innerText())!;
  await manager.getByRole('button', { name: 'Close' }).click();

  // A browser of its own shares no storage with the operator's page, so the display has to unlock
  // with the access code. Since playwright-core brings no browser, an installed one is used.
  const browser = await chromium.launch({ executablePath: findBrowser()! });
  onTestFinished(() => browser.close());
  const display = await browser.newPage();
  await display.goto(link);
  await display.getByText(/to unlock [A-Z]/).waitFor();
  await display.getByLabel('Access code').fill(code!);
  await display.keyboard.press('Enter');
  // An empty list at this point means that later names come from the chips.
  await display.getByText('No arrivals yet').waitFor();
  return display;
}

async function startRace(): Promise<void> {
  await expectNextStep('Open the race dashboard');
  await button('race dashboard').click();
  await page.getByRole('switch', { name: 'Process passings' }).click();
  await button('Now').click();
  await button('Set race start time').click();
  await page.getByText('Race start information saved').waitFor();
}

/**
 * The event goes first because publishing it yields the link. The page is fetched after
 * participants and results have followed.
 */
async function publishResults(): Promise<string> {
  const step = (name: string) => panel('Cloud readiness').getByRole('button', { name });
  await step('Event').click();
  await button('Accept').click();
  const link = await page.getByRole('link', { name: /\/event\/city-run-/ }).innerText();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await step('Participants').click();
  await page.getByText('Participants list published to Cloud').waitFor();
  await step('Results').click();
  await page.getByText('Leaderboard results published to Cloud').waitFor();
  // Turns styles, tags and white space into single spaces, so "<td>1</td> <td>12</td>" becomes " 1
  // 12 " and a row can be matched as plain words.
  return (await (await fetch(link)).text()).replace(/(<style>[^<]*|<[^>]*>|\s)+/g, ' ');
}

it('guides a new operator from creating an account to publishing results', { timeout: 240_000 }, async () => {
  await signInAsNewOperator(application);
  await createEvent();
  await designRace();
  await importList();
  const read = await startPracticeReader();
  const display = await openLiveScreen();
  await startRace();

  // Bruno is read first although Ana has the lower bib. Waiting for each name before the next chip
  // fixes the order of arrival, which the published ranks 1 and 2 repeat.
  for (const [chip, name] of Object.entries({ E12: 'Bruno', E7: 'Ana' })) {
    read(chip);
    await display.getByRole('listitem').filter({ hasText: name }).waitFor();
  }

  await guideTab().click();
  expect(await publishResults()).toMatch(/1 12 Bruno Costa M .*2 7 Ana Silva F /);

  await closeGuide();
  await page.reload();
  await page.getByText('City Run').click();
  await page.getByText('PUBLISHED', { exact: true }).waitFor();
  // Checked after the event has loaded, so the closed guide is really absent and not just late.
  expect(await guideTab().count()).toBe(0);
});
