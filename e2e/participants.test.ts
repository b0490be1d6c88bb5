/*
 * Drives the participant list of one marathon through the real interface: keyboard entry, a status
 * change, filtering, focus movement and CSV export. The setup creates the event and race through
 * backend calls, then reloads the page and opens the event by clicking its name. The single test
 * runs as one chain, so the five people typed at the start are the rows that the later steps
 * filter, focus and compare with the exported file.
 */
import { readFile } from 'node:fs/promises';
import { parse } from 'papaparse';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { prepareEvent, signInAsNewOperator } from './support/operator';

let application: RunningApplication;
let page: Page;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  const call = await signInAsNewOperator(application);
  const event_token = await prepareEvent(call, { name: 'City Run', edition: '2026' });
  const race = { name: 'Marathon', type: 'RUN', timing_format: 'CLASSICAL' };
  await call('NewRace', { event_token, race });
  await page.reload();
  await page.getByText('City Run').click();
  await page.getByRole('heading', { name: 'City Run 2026' }).waitFor();
});
afterEach(() => application?.stop());

const button = (name: string | RegExp) => page.getByRole('button', { name });
const menuEntry = (name: string) => page.getByRole('menuitem', { name });
/**
 * Finds a cell by the grid's own row index, so row 0 is the top row on display whatever its
 * position in the document.
 */
const gridCell = (row: number, field: string) =>
  page.locator(`.ag-row[row-index="${row}"] [col-id="${field}"]`);

/**
 * Expects focus to be in the name field already. It tabs forward until the focused element is
 * named "bib", so fields may be added between the two without changing the test. The limit of 20
 * ends the loop if no such field takes focus.
 */
async function typeParticipant(name: string, bib: string): Promise<void> {
  await page.keyboard.type(name);
  for (let field = 0; field < 20; field++) {
    await page.keyboard.press('Tab');
    if (await page.evaluate(() => (document.activeElement as HTMLInputElement).name === 'bib')) break;
  }
  await page.keyboard.type(bib);
  await page.keyboard.press('Enter');
}

it('adds participants by keyboard', async () => {
  // The names hold characters that are easy to damage: quotes, the CSV delimiter, a leading equals
  // sign, markup and an emoji. The bib 0042 shows whether leading zeros survive.
  const people = [
    ['Łukasz "lucky" Wójcik', '7'],
    ['=1+1; Ana', '12'],
    ['<b>zoë</b>', '3'],
    ['María José 🏃', '0042'],
    ["O'brien", 'A1'],
  ];
  await button('Participants').click();
  await button('Add participants').click();
  await button('Add New').click();
  await button('Choose what happens after saving').click();
  await menuEntry('Save and reset').click();
  await page.getByLabel('Name *').focus();
  for (const [name, bib] of people) {
    await typeParticipant(name!, bib!);
    // An emptied name field shows that the save has reset the form. Typing the next person earlier
    // could mix two entries.
    await expect.poll(() => page.getByLabel('Name *').inputValue()).toBe('');
  }
  await page.keyboard.press('Escape');

  // The menu closes with the dialog.
  await page.getByRole('button', { name: 'Participants', expanded: false }).click();
  await button(/^All/).click();
  await page.keyboard.press('Escape');
  // Waiting for bib 3 in the top row makes sure that the right click below hits the participant
  // named in the menu entry.
  await gridCell(0, 'bib').getByText('3', { exact: true }).waitFor();
  await gridCell(0, 'bib').click({ button: 'right' });
  await menuEntry('Set participant #3 as DNS').click();
  await page.getByText('Participant status updated').waitFor();
  await button(/^Excluded/).click();
  await expect.poll(() => page.locator('.ag-row').count()).toBe(1);
  // The second click on the same button takes the filter off again, so the count goes from the one
  // DNS participant back to five.
  await button(/^Excluded/).click();
  await expect.poll(() => page.locator('.ag-row').count()).toBe(5);

  // Tab leaves the grid, however many rows it has, and Shift+Tab returns to the same row.
  const focusedRow = () =>
    page.evaluate(() => document.activeElement?.closest('.ag-row')?.getAttribute('row-index') ?? null);
  // The click focuses row 1 and the arrow key moves to row 2, which is the row that Shift+Tab must
  // return to.
  await gridCell(1, 'bib').click();
  await page.keyboard.press('ArrowDown');
  await page.keyboard.press('Tab');
  expect(await focusedRow()).toBeNull();
  await page.keyboard.press('Shift+Tab');
  expect(await focusedRow()).toBe('2');

  await button('Export').click();
  // The download listener is set up before the click, because an event that fires earlier would be
  // missed.
  const [download] = await Promise.all([page.waitForEvent('download'), menuEntry('Download as CSV').click()]);
  const text = await readFile(await download.path(), 'utf8');
  const { data } = parse<Record<string, string>>(text, { header: true, delimiter: ';' });
  const exported = data.map((row) => [row.Name?.trim(), row.BIB]);
  // The apostrophe keeps a spreadsheet from running the name as a formula.
  const written = people.map(([name, bib]) => [name!.replace(/^=/, "'="), bib]);
  // Both lists are sorted, so the row order of the export does not matter here.
  expect(exported.sort()).toEqual(written.sort());
});
