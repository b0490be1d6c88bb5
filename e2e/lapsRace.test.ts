/*
 * Runs a small laps race with a pause and checks that the pause is left out of the winner's time.
 * Event, checkpoints and participants are created through the backend, while the race itself is
 * designed and timed in the page by typing bibs. Each crossing is compared with the whole
 * standings, and the final time is recomputed from the stored timestamps. The order matters,
 * because designRace needs the checkpoints and the crossings need a started race.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import {
  button,
  dialogsClosed,
  openDialog,
  prepareEvent,
  signInAsNewOperator,
  type,
} from './support/operator';

let application: RunningApplication;
let page: Page;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
});
afterEach(() => application?.stop());

async function addSector(checkpoint: string, role: string): Promise<void> {
  await button(role).click();
  await page.getByLabel('Add sectors to the race').click();
  await type(`${checkpoint}[Enter][Enter]`);
}

async function designRace(): Promise<void> {
  await button('Races').click();
  await button('Add races').click();
  await openDialog('Create TT/Laps race');
  await type('Criterium');
  await page.getByLabel('Sport type').click();
  await type('Trail[Enter]');
  await button('Time Trial').click();
  await page.getByLabel('Target minutes').fill('30');
  await addSector('Bridge', 'Sector');
  await addSector('Line', 'Lap gate');
  await button('Save').click();
  await dialogsClosed();
}

/**
 * Returns "position bib laps" for each row. The strings are sorted, because the grid reorders rows without moving their
 * elements.
 */
async function readStandings(): Promise<string[]> {
  const rows = await page.locator('.ag-row').all();
  const lines = rows.map(async (row) => {
    const cells = ['position', 'bib', 'laps_progress'].map((field) =>
      row.locator(`[col-id="${field}"]`).innerText(),
    );
    // Cells may contain line breaks, so white space is collapsed to give strings such as "1 2 1".
    return (await Promise.all(cells)).join(' ').replace(/\s+/g, ' ');
  });
  return (await Promise.all(lines)).sort();
}

/**
 * Types wherever the focus is, so the field for bibs must have it. The expected rows are in the
 * format of readStandings and have to be sorted as well.
 */
async function cross(bib: string, expected: string[]): Promise<void> {
  await type(`${bib}[Enter]`);
  await expect.poll(readStandings).toEqual(expected);
}

/**
 * Waiting for the label with bib and name makes sure that the choice has reached the page before
 * the next step.
 */
async function setWinner(name: string, bib: string): Promise<void> {
  await page.locator('.ag-row').getByText(name).click({ button: 'right' });
  await page.getByRole('menuitem', { name: `Set participant #${bib} as winner` }).click();
  await page.getByText(`#${bib} - ${name}`).waitFor();
}

it("excludes a pause from the winner's time in a laps race", async () => {
  const call = await signInAsNewOperator(application);
  const event_token = await prepareEvent(call, { name: 'City Ride', start_date: '2026-05-01' });
  for (const name of ['Bridge', 'Line'])
    await call('NewCheckpoint', { event_token, checkpoint: { name, bounce_time: 0 } });
  // The checkpoints were added behind the page's back, so it is loaded again before the race is
  // designed.
  await page.reload();
  await page.getByText('City Ride').click();
  await designRace();
  const race_token = (await call('GetRacesList', { event_token }))[0]!.race_token!;
  // Ana gets bib 1 and Bia bib 2.
  const participants = ['Ana', 'Bia'].map((name, index) => ({ name, bib: String(index + 1) }));
  await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });

  await page.getByText('Criterium', { exact: true }).click();
  // The side menu closes when the pointer leaves it.
  await page.mouse.move(800, 400);
  // A pause cannot begin before the race has started.
  expect(await button('Start pause').isDisabled()).toBe(true);
  await page.getByRole('switch', { name: 'Process passings' }).click();
  await button('Now').click();
  await button('Set race start time').click();
  await page.getByText('Race start information saved').waitFor();
  await cross('2', ['1 2 1']);
  // Both have one lap, and Bia stays first because she crossed earlier.
  await cross('1', ['1 2 1', '2 1 1']);

  await button('Start pause').click();
  await page.getByText('Pause started.').waitFor();
  await page.getByText(/^00:00:0[1-9]$/).waitFor();
  // Read while the pause is under ten seconds old and compared once it is over ten, so a race
  // clock that kept running would differ.
  const clock = await page.getByRole('timer').innerText();
  // A bib that is typed again within ten seconds counts as the same crossing.
  await page.getByText(/^00:00:1\d$/).waitFor();
  expect(await page.getByRole('timer').innerText()).toBe(clock);
  await button('End pause').click();
  await page.getByText('Pause ended.').waitFor();
  // Ana's second lap puts her ahead of Bia, who still has one.
  await cross('1', ['1 1 2', '2 2 1']);

  // Bia is chosen and cleared first, which shows that a choice can be taken back before Ana
  // becomes the winner.
  await setWinner('Bia', '2');
  await page.getByText('#2 - Bia').hover();
  await button('Clear winner').click();
  await button('Accept').click();
  await dialogsClosed();
  await setWinner('Ana', '1');
  await page.getByText('Checkered on lap 2').waitFor();
  await button('Finish TT Race').click();
  const finishers = () => page.getByRole('group', { name: 'Finish' }).innerText();
  await expect.poll(async () => (await finishers()).split(/\n+/)[1]).toBe('2');
  expect(await readStandings()).toEqual(['1 1 2', '2 2 1']);

  // The winner's time does not include the pause.
  const race = (await call('GetRaceInfo', { event_token, race_token }))!;
  // Gives the milliseconds from the first time to the second. A missing timestamp becomes NaN,
  // which makes the comparison below fail.
  const between = (from?: string | null, to?: string | null) => Date.parse(to!) - Date.parse(from!);
  const { start_ts, end_ts } = race.pauses![0]!;
  const results = await call('GetResultsByRacePage', { event_token, race_token, kind: 'TIME_TRIAL' });
  // With 20 seconds from the start to the checkered flag and a pause of 12, the expected value
  // would be 8000.
  expect((JSON.parse(results) as { items: unknown[] }).items[0]).toMatchObject({
    bib: '1',
    total_elapsed_time_millis:
      between(race.start_timestamp, race.checkered_at_ts) - between(start_ts, end_ts),
  });
}, 120_000);
