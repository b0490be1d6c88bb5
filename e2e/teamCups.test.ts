/*
 * Follows one team cup from its creation to the exclusion of a team, with the page for the
 * operator's steps and backend calls for runners and finishes. The finishes are spaced so that a
 * second team enters the standings only after the cup is on screen, which tests the live update.
 * The same numbers are then checked in the diagnostics, the team dialog and the exported PDF.
 */
import { afterEach, beforeEach, expect } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { createReportsFolder, itWithReports } from './support/exportedFiles';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

/**
 * The index sets the bib from 11 on: Owls have 11 to 13, Foxes 14 to 16, and Solo has only 17, too
 * few for the cup. Bib 1 is already taken by the prepared runner.
 */
const TEAMS = ['Owls', 'Owls', 'Owls', 'Foxes', 'Foxes', 'Foxes', 'Solo'];

let application: RunningApplication;
let reports: ReturnType<typeof createReportsFolder>;

beforeEach(async () => {
  reports = createReportsFolder();
  application = await startApplication({ env: reports.env });
});
afterEach(async () => {
  await application?.stop();
  reports.remove();
});

itWithReports('creates a cup, updates its standings, exports the details and excludes a team', async () => {
  const { page } = application;
  const race = await openPreparedRace(application, 1);
  const { call, event_token, race_token } = race;
  const participants = TEAMS.map((team, index) => ({
    bib: String(11 + index),
    name: `Runner ${11 + index}`,
    gender: index % 3 === 0 ? 'F' : 'M',
    team,
  }));
  await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });
  const finish = await startWithFinish(race);
  // The index becomes the last digit of the minute, so bib 14 finishes at 10:40, 15 at 10:41, 11
  // at 10:42, 12 at 10:43 and 13 at 10:44.
  for (const [place, bib] of ['14', '15', '11', '12', '13'].entries()) await finish(bib, `10:4${place}:00`);

  await page.getByRole('button', { name: 'Team Cups' }).click();
  await page.getByRole('button', { name: 'Add New' }).click();
  await page.getByLabel('Team cup name').fill('Club Cup');
  await page.getByLabel('Select race/s').click();
  await page.getByRole('option', { name: '10K' }).click();
  await page.getByRole('button', { name: 'Save Team Cup' }).click();
  await page.getByText('Team cup saved').waitFor();
  await page.getByText('2 teams eligible').click();
  await page.keyboard.press('Escape');

  // Collapses the whitespace between cells and sorts the rows by their text, so the order of the
  // elements in the page does not matter.
  const standings = async () => {
    const rows = await page.getByRole('tabpanel').locator('[role="row"][row-index]').allInnerTexts();
    return rows.map((row) => row.trim().split(/\s+/).join(' ')).sort();
  };
  // Owls hold places 3, 4 and 5, which add up to 12. Foxes have only two finishers and are not
  // listed yet.
  await expect.poll(standings).toEqual(['1 Owls 12']);
  // Switched on before the next finish, so that the update it causes is recorded.
  await page.evaluate('__tvkCupDiag.enable()');
  await finish('16', '10:50:00');
  // Bib 16 takes place 6, so Foxes get 1 + 2 + 6 = 9 and lead, as the lower total wins.
  await expect.poll(standings).toEqual(['1 Foxes 9', '2 Owls 12']);
  const seen = { classified: 2, rows: 2, firstPoints: [9, 12] };
  await expect
    .poll(() => page.evaluate('__tvkCupDiag.snapshot().flows.at(-1)'))
    .toMatchObject({ response: seen, props: seen, dom: seen });

  await page.getByRole('gridcell', { name: 'Foxes' }).click();
  await page.getByRole('dialog').getByText('#16 Runner 16').waitFor();
  await page.getByRole('button', { name: 'Close', exact: true }).click();

  await page.getByRole('button', { name: 'Export' }).last().click();
  const report = await reports.pdfOf(() =>
    page.getByRole('menuitem', { name: 'Download detailed PDF' }).click(),
  );
  expect(report.fileName).toBe('TeamCup_Club Cup_detailed.pdf');
  expect(report.texts.filter(Boolean).join()).toContain(
    '16,Runner 16,10K,M,6,00:50:00,6,2,Owls,12,11,Runner 11',
  );

  await page.getByRole('tab', { name: 'Eligible (2)' }).click();
  await page.getByRole('listitem').filter({ hasText: 'Foxes' }).getByRole('switch').click();
  // Owls keep 12 points: the places of the excluded Foxes still count, otherwise the total would
  // be 1 + 2 + 3.
  await expect.poll(standings).toEqual(['1 Owls 12']);
  const notEligible = page.getByRole('list', { name: 'Not eligible' });
  await notEligible.getByRole('img', { name: 'Excluded manually' }).waitFor();
  await notEligible.getByRole('img', { name: 'Below minimum roster size' }).waitFor();
});
