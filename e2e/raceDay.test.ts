/*
 * Follows an operator through a race day: building an event by hand, timing finishers by typing
 * bibs, working on while the backend hangs, and correcting a finish. The first test creates
 * everything through dialogs, and the other two open a prepared race to get to their subject
 * sooner. Since key presses happen in real time, the first two tests compare recorded times with
 * measured intervals instead of exact values.
 */
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import {
  button,
  closeGuide,
  createCheckpoint,
  createEvent,
  dialogsClosed,
  fillRaceDialog,
  openDialog,
  signInAsNewOperator,
  type,
} from './support/operator';
import { openPreparedRace } from './support/preparedRace';

let application: RunningApplication;
let page: Page;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
});
afterEach(() => application?.stop());

async function createRace(): Promise<void> {
  await button('Races').click();
  await button('Add races').click();
  await openDialog('Create classical race');
  await fillRaceDialog();
}

/**
 * The race is chosen by filtering the list, then moving to the first match and confirming it. The
 * wait at the end keeps the next call from opening its dialog while this one is still closing.
 */
async function addParticipant(name: string, bib: string): Promise<void> {
  await openDialog('Add New');
  await type(name);
  await page.getByLabel('Race', { exact: true }).fill('10 K');
  await type('[ArrowDown][Enter]');
  await page.getByLabel('Bib number *').fill(bib);
  await type('[Enter]');
  await dialogsClosed();
}

/**
 * The page of the race must be open. Waiting for the saved message means that the start time is
 * set when this returns, so spanOf encloses the whole action.
 */
async function startRace(): Promise<void> {
  // The side menu closes when the pointer leaves it.
  await page.mouse.move(800, 400);
  await page.getByRole('switch', { name: 'Process passings' }).click();
  await button('Now').click();
  await button('Set race start time').click();
  await page.getByText('Race start information saved').waitFor();
}

/**
 * An interval in epoch milliseconds, with both ends included.
 */
interface Span {
  from: number;
  to: number;
}

/** The browser's clock for key presses may differ this much from the test's clock. */
const CLOCK_SLACK_MS = 100;

/** On a busy computer, the exact time of a key press within the step is unknown. */
async function spanOf(step: () => Promise<void>): Promise<Span> {
  // A step that runs from 5000 to 5080 gives the span 4900 to 5180.
  const from = Date.now() - CLOCK_SLACK_MS;
  await step();
  return { from, to: Date.now() + CLOCK_SLACK_MS };
}

function expectWithin(value: number, { from, to }: Span): void {
  expect(value).toBeGreaterThanOrEqual(from);
  expect(value).toBeLessThanOrEqual(to);
}

const rows = () => page.locator('.ag-row');
const column = (field: string) => rows().locator(`[col-id="${field}"]`).allInnerTexts();

it('times a small race from the empty home screen to the last finisher', async () => {
  await signInAsNewOperator(application);
  await createEvent();
  await closeGuide();
  await button('Checkpoints').click();
  for (const name of ['Start arch', 'Finish line']) await createCheckpoint(name);
  await createRace();
  await button('Participants').click();
  await button('Add participants').click();
  for (const [name, bib] of [
    ['Ana', '7'],
    ['Bia', '12'],
    ['Carla', 'A3'],
  ])
    await addParticipant(name!, bib!);
  await button('Races').click();
  await page.getByText('10 K', { exact: true }).click();

  // The start is measured as a span too, because the moment at which Now is read inside the step
  // is unknown.
  const start = await spanOf(startRace);
  const finishes: Span[] = [];
  for (const bib of ['12', 'A3', '7']) {
    // More than a second between finishers keeps their times apart even when they are cut to whole
    // seconds.
    await wait(1200);
    finishes.push(await spanOf(() => type(`${bib}[Enter]`)));
  }

  await expect.poll(() => page.getByRole('group', { name: 'Finish' }).innerText()).toContain('3');
  // The rows must follow the order of the typed bibs, not the order in which the participants were
  // added.
  await expect.poll(() => column('bib')).toEqual(['12', 'A3', '7']);
  expect(await column('position')).toEqual(['1', '2', '3']);
  // The check below reads the leading number of each text as seconds, which fits because the race
  // lasts just a few seconds.
  const times = await column('race_time_millis');
  // The start and the displayed times may be truncated to whole seconds.
  finishes.forEach(({ from, to }, index) =>
    expectWithin(parseInt(times[index]!) * 1000, {
      from: from - start.to - 1000,
      to: to - start.from + 1000,
    }),
  );
});

// Windows has no signal that suspends a process.
it.skipIf(process.platform === 'win32')(
  'keeps the time of each key press while the backend hangs',
  async () => {
    const RUNNERS = 25;
    const { call, event_token } = await openPreparedRace(application, RUNNERS);
    await startRace();
    const pressedAt = new Map<string, Span>();
    // The bib is typed before the measurement starts, so the span covers the Enter key alone and
    // stays narrow.
    const enter = async (bib: string) => {
      await type(bib);
      pressedAt.set(bib, await spanOf(() => type('[Enter]')));
    };
    await enter('1');
    // The first row proves that entries work from end to end before the backend is suspended.
    await rows().first().waitFor();

    const session = readFileSync(join(application.profileFolder, 'diagnostics/session-state.json'), 'utf8');
    // The application writes the process id of its backend into this file in the profile folder.
    const { pid } = JSON.parse(session).context.backend;
    // The process stays alive but does nothing until SIGCONT arrives, so the next 24 entries are
    // made without an answer from it.
    process.kill(pid, 'SIGSTOP');
    for (let bib = 2; bib <= RUNNERS; bib++) {
      await enter(String(bib));
      // The pauses add up to more than nine seconds. A time taken when the backend resumes would
      // therefore lie far outside the span of the early bibs.
      await wait(400);
    }
    process.kill(pid, 'SIGCONT');

    await expect.poll(() => page.getByRole('group', { name: 'In race' }).innerText()).toContain(`${RUNNERS}`);
    const passings = await call('GetPassingsFeed', { event_token, limit: 100 });
    expect(passings).toHaveLength(RUNNERS);
    for (const { bib, timestamp } of passings) {
      expectWithin(new Date(timestamp!).getTime(), pressedAt.get(bib!)!);
    }
  },
);

it('shows a corrected finish in every view of the participant', async () => {
  const { call, event_token, race_token } = await openPreparedRace(application, 2);
  const start_timestamp = '2026-05-01T10:00:00.000';
  await call('SaveRace', { event_token, race_token, race: { start_timestamp, process_passings: true } });
  // The prepared race has a checkpoint between start and finish, which this test skips.
  const [start, , finish] = await call('GetCheckpointsList', { event_token });
  const read = (point: typeof start, bib: string, time: string) =>
    call('AddManualPassingV2', {
      event_token,
      checkpoint_token: point!.checkpoint_token!,
      passing: { bib, timestamp: `2026-05-01T${time}.000` },
    });
  // Both runners start but just runner 2 finishes here, so the finish share is 50% until runner 1
  // gets a finish.
  for (const bib of ['1', '2']) await read(start, bib, '10:00:00');
  await read(finish, '2', '10:40:00');

  // The side menu closes when the pointer leaves it.
  await page.mouse.move(800, 400);
  const runner = rows().filter({ hasText: 'Runner 1' });
  await runner.dblclick();
  const drawer = page.getByRole('complementary', { name: 'Participant', exact: true });
  await drawer.getByRole('tab', { name: 'Passings' }).click();
  const passings = drawer.getByRole('region', { name: 'Passings', exact: true }).locator('.ag-row');
  // Checks three places that show the same fact: the drawer, the runner's row in the grid and the
  // finish group. They are polled, because the views may update at different moments.
  const expectEverywhere = async (status: string, raceTime: string, finished: string) => {
    await expect.poll(() => drawer.innerText()).toContain(status);
    await expect.poll(() => runner.locator('[col-id=race_time_millis]').innerText()).toBe(raceTime);
    await expect.poll(() => page.getByRole('group', { name: 'Finish' }).innerText()).toContain(finished);
  };

  await read(finish, '1', '10:39:00');
  await expect.poll(() => passings.count()).toBe(2);
  await expectEverywhere('FINISH', '39:00', '100%');
  // The text 39:00 picks the finish passing rather than the one at the start.
  await passings.filter({ hasText: '39:00' }).click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Set passing as Invalidated by user' }).click();
  // Without a valid finish the runner is back in the race, and one finisher out of two makes 50%.
  await expectEverywhere('IN RACE', '--:--', '50%');

  await drawer.getByRole('button', { name: 'Add passing' }).click();
  await page.getByLabel('Race time').fill('00:41:30');
  await page.getByLabel('Checkpoint & lap *').click();
  await page.getByRole('option', { name: /Finish/ }).click();
  // More than one Save button can be on the page; the last one belongs to the form opened last.
  await button('Save').last().click();
  await expectEverywhere('FINISH', '41:30', '100%');
});
