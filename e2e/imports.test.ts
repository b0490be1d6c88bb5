/*
 * Takes participants, chip numbers and timing readings through the import dialogs and ends with
 * the ranking they produce. The steps build on each other: the list creates the people, its own
 * export is imported again without changing them, the chip table links tags to bibs, and the
 * backup file supplies the times. The page is driven for the imports, while backend calls check
 * the stored outcome.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { afterEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { button, dialogsClosed, type } from './support/operator';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

let application: RunningApplication;
let page: Page;
afterEach(() => application?.stop());

/**
 * Hands the content to the input without a file on disk. The type is left empty, so the page has
 * just the name and the content to go by.
 */
const chooseFile = (name: string, content: string | Buffer) =>
  page
    .getByRole('dialog')
    .locator('input[type=file]')
    .setInputFiles({ name, mimeType: '', buffer: Buffer.from(content) });

async function choose(label: string, option: string) {
  await page.getByRole('dialog').getByRole('combobox', { name: label }).click();
  await page.getByRole('option', { name: option, exact: true }).click();
}

/**
 * Expects the import dialog to be ready for its last click. The results are read in a second
 * dialog, which is closed again so that the next step finds none open.
 */
async function importAndExpect(...results: string[]) {
  await button('Import').click();
  await dialogsClosed();
  await button('See more').click();
  for (const result of results) await page.getByText(result).waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await dialogsClosed();
}

/**
 * The same button opens the menu in openListImport, so call this only while the menu is open.
 */
const closeMenu = () => button('Participants').click();

async function openListImport() {
  await button('Participants').click();
  // The section may still be expanded from an earlier visit, and a click would then collapse it.
  if ((await button('Add participants').getAttribute('aria-expanded')) !== 'true')
    await button('Add participants').click();
  await button('Import list').click();
}

it('ranks participants by the readings of an imported backup file', async () => {
  application = await startApplication();
  page = application.page;
  const race = await openPreparedRace(application, 0);
  const { call, event_token, race_token } = race;
  await startWithFinish(race);

  await openListImport();
  await choose('Assign race', 'Get from file');
  // Five rows with awkward input: a quoted separator, day-first dates, a repeated bib 3, and a
  // chip that differs from OWN3 only in case. The repeated bib is skipped, which leaves four; bib
  // 4 is refused for its chip, which leaves three new participants.
  const list = [
    'Dorsal;First Name;Apellido;Sex;DOB;Nat;Race;Chip',
    '1;josé;Muñoz;m;13/02/1990;Spain;10 k;',
    '2;Zoë;"Smith; Jr";woman;01/02/1985;GB;10K;',
    '3;Ida;Berg;F;;SE;10K;OWN3',
    '3;Twice;;;;;10K;',
    '4;Ole;;;;;10K;own3',
  ];
  // In Latin-1 each accented letter is a single byte that is not valid UTF-8 here, so the names
  // below come out right only if the page detects the encoding.
  await chooseFile('list.csv', Buffer.from(list.join('\r\n'), 'latin1'));
  await page.getByText('list.csv').waitFor();
  await button('Next').click();
  await choose('Apellido', 'Lastname');
  await button('Next').click();
  await page.getByText('Unique BIBs ready: 4 | Duplicate BIB rows skipped: 1').waitFor();
  await importAndExpect('Imported new: 3', 'Their chip belongs to another participant: 4 (own3)');
  const people = async () =>
    (await call('GetParticipantsList', { event_token })).map(({ name, lastname, dob, group_ids }) => [
      name,
      lastname,
      dob,
      group_ids,
    ]);
  const { participant_token } = (await call('GetParticipantInfo', { event_token, bib: '3' }))!;
  // Changes made after the import, so the export and the second import must carry a new last name
  // and two groups without losing them.
  const byHand = { lastname: 'McBerg', group_id: 'B', group_ids: ['A', 'B'] };
  await call('SaveParticipantInfo', { event_token, participant: { participant_token, ...byHand } });
  const imported = [
    ['José', 'Muñoz', '1990-02-13', null],
    ['Zoë', 'Smith; Jr', '1985-02-01', null],
    ['Ida', 'McBerg', null, ['A', 'B']],
  ];
  expect(await people()).toEqual(imported);

  await page.getByText('All', { exact: true }).first().click();
  await page.getByRole('gridcell', { name: 'Muñoz' }).waitFor();
  await closeMenu();
  await button('Export').click();
  // The wait begins before the click, because a download event that fires earlier would be missed.
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('menuitem', { name: 'Download as CSV' }).click(),
  ]);
  await openListImport();
  await chooseFile('export.csv', await readFile(await download.path()));
  await page.getByText('export.csv').waitFor();
  await button('Next').click();
  await page.getByText('Columns matched automatically').waitFor();
  await button('Next').click();
  await importAndExpect('Updated: 3');
  expect(await people()).toEqual(imported);

  await closeMenu();
  await button('Settings').click();
  await button('Manage table').click();
  // Bib 9 belongs to nobody, so only A1 finds a participant until the row of A2 is edited.
  await chooseFile('chips.csv', 'Chip Number,Bib\nA1,1\nA2,9\n');
  await button('Upload table').click();
  await page.getByText('Chip columns were hidden automatically for this event').waitFor();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  await button('Chip-Bib reference table loaded (2 row(s))').click();
  const row = page.getByRole('row', { name: /A2/ });
  await row.getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('grid').getByRole('textbox', { name: 'Bib' }).click();
  // Deletes the last character of "9" and types 2, which gives the second match.
  await type('[End][Backspace]2');
  await page.getByRole('dialog').getByRole('button', { name: 'Save' }).click();
  await expect.poll(() => page.getByRole('img', { name: 'Participant bib matched' }).count()).toBe(2);
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();

  await button('Devices').click();
  await button('Backup file').click();
  await choose('Select file format', 'Drelix backup file');
  await choose('Assign checkpoint/s', 'Finish');
  const readings = [
    ['A1', '10:41:00'],
    ['A2', '10:40:00'],
    ['A2', '10:40:02'],
    ['OWN3', '10:45:30'],
  ];
  const lines = readings.map(([tagStr, time]) =>
    JSON.stringify({ tagStr, timestamp: `2026-05-01;${time}.000` }),
  );
  // The last line breaks off in the middle of its JSON and must be skipped without spoiling the
  // rows before it.
  await chooseFile('backup.txt', [...lines, '{"tagStr":"A'].join('\n'));
  await page.getByText('backup.txt').waitFor();
  await button('Next').click();
  await page.getByText('1 invalid backup row was skipped').waitFor();
  await button('Import').click();
  await dialogsClosed();

  const results = async () => {
    const answer = await call('GetResultsByRacePage', {
      event_token,
      race_token,
      kind: 'RANKING',
      offset: 0,
      limit: 10,
    });
    const { items } = JSON.parse(answer) as {
      items: { bib: string; segments: { name: string; segment_time_millis: number }[] }[];
    };
    return items.map(({ bib, segments }) => [
      bib,
      segments.find(({ name }) => name === 'Gun time')?.segment_time_millis,
    ]);
  };
  // Times count from 10:00:00, so 10:40:00 gives 2,400,000 ms. The second reading of A2, two
  // seconds later, changes nothing. OWN3 comes from the participant list, not from the chip table.
  await expect.poll(results).toEqual([
    ['2', 2_400_000],
    ['1', 2_460_000],
    ['3', 2_730_000],
  ]);
}, 180_000);
