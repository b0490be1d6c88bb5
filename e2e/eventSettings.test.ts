/*
 * Changes event settings, age groups, waves and custom fields through the grids and forms, and
 * checks their effect on assignments, race times and rankings. Each test starts its own
 * application with a prepared race, feeds participants and finish times through backend calls, and
 * edits the rest on the page. The helpers read the shared application variable when they are
 * called, so it must be assigned first.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { button, type } from './support/operator';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

let application: RunningApplication;
afterEach(() => application?.stop());

/**
 * AG Grid numbers rows by their displayed position, so row 0 is whatever currently stands on top,
 * not a fixed record.
 */
const cell = (row: number, field: string) =>
  application.page.locator(`.ag-row[row-index="${row}"] [col-id="${field}"]`);
const rail = (name: string) =>
  application.page.getByRole('navigation').getByRole('button', { name, exact: true }).click();
const showTab = (name: string) => application.page.getByRole('tab', { name }).click();

async function openFromGroupsMenu(name: string) {
  await rail('Groups');
  // The menu entry carries a count after its name. The anchored pattern for "Groups" matches
  // "Groups 0" but not "Age groups 2".
  await application.page.getByRole('button', { name: new RegExp(`^${name} \\d`) }).click();
  await application.page.keyboard.press('Escape');
}

it('ranks participants in age groups with custom gender values', async () => {
  application = await startApplication();
  const { page } = application;
  const race = await openPreparedRace(application, 0);
  const { call, event_token, race_token } = race;
  // Every four runners repeat the pattern H 2000, M 2000, H 1980, M 1980. That gives 500 H runners
  // for each birth year and 1000 M runners, the last of whom has no date of birth.
  const participants = Array.from({ length: 2000 }, (_, index) => ({
    bib: String(index + 1),
    name: `Runner ${index + 1}`,
    gender: index % 2 ? 'M' : 'H',
    dob: index === 1999 ? null : index % 4 < 2 ? '2000-01-01' : '1980-01-01',
  }));
  await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });
  // In this list M stands for men, while the event is about to use M for women and H for men. The
  // assignment has to translate between the two.
  const age_groups = [
    { code: 'M18', label: 'Men', gender: 'M', min_age: 18, max_age: 39 },
    { code: 'M40', label: 'Masters', gender: 'M', min_age: 40, max_age: 99 },
  ];
  const lists = [
    { country_english_short_name: 'Peru', age_groups_groups: [{ group_label: 'Our club', age_groups }] },
  ];
  writeFileSync(join(application.profileFolder, 'cloud', 'age-groups.json'), JSON.stringify(lists));

  await rail('Settings');
  // Waits until the stored settings have filled the form; a value typed earlier could be
  // overwritten when they arrive.
  await expect.poll(() => page.getByLabel('Value for male').inputValue()).not.toBe('');
  await page.getByLabel('Value for male').fill('H');
  await page.getByLabel('Value for female').fill('M');
  await button('Save').click();
  await page.getByText('Event settings saved').waitFor();

  await openFromGroupsMenu('Age groups');
  await button('Predefined').click();
  for (const name of ['Predefined age groups', 'Peru', 'Our club'])
    await page.getByRole('menuitem', { name }).click();
  await page.getByText('Age groups loaded').waitFor();
  await page.getByRole('img', { name: 'Gap: 18 - 39' }).waitFor();

  await button('Add blank').click();
  await cell(0, 'code').click();
  await type('F18[Enter][ArrowRight]Women[Enter][ArrowRight][Enter]');
  await page.getByRole('option', { name: 'FEMALE' }).press('Enter');
  // The choice in the list must hand the focus back to the cell, or the arrow key that follows
  // would not move through the grid.
  await page.locator('[col-id=gender]:focus').waitFor();
  await type('[ArrowRight]18[Enter][ArrowRight][ArrowRight]99[Enter]');
  await expect.poll(() => cell(0, 'birthDateFrom').innerText()).toBe('02/05/1926');
  // The date follows the typed age before Enter is pressed: going from 99 to 35 moves it 64 years,
  // from 1926 to 1990. Escape then has to restore both.
  await type('35');
  await expect.poll(() => cell(0, 'birthDateFrom').innerText()).toBe('02/05/1990');
  await type('[Escape]');
  await expect.poll(() => cell(0, 'birthDateFrom').innerText()).toBe('02/05/1926');

  await button('Apply to participants').click();
  await page.getByText('Age group assignment finished · 1 needs attention').waitFor();
  await button('See report').click();
  // M18 and M40 get the 500 H runners of each birth year. F18 spans 18 to 99 and takes the M
  // runners of both years, 1000 less the one without a date of birth.
  await expect
    .poll(() => page.getByRole('dialog').innerText())
    .toMatch(/M18: 500\s+F18: 999\s+M40: 500[^]*Missing date of birth/);

  const finish = await startWithFinish(race);
  // Bibs 1 to 5 finish a minute apart, from 10:41 to 10:45. Their groups are M18, F18, M40, F18
  // and M18, so bib 4 comes second among the women and bib 5 second in M18.
  for (const bib of [1, 2, 3, 4, 5]) await finish(String(bib), `10:4${bib}:00`);
  const ranks = async () => {
    const variables = { event_token, race_token, kind: 'CLASSICAL', offset: 0, limit: 10 };
    const { items } = JSON.parse(await call('GetResultsByRacePage', variables));
    return items.map(
      (row: { age_group: string; rankings: { age_group_rank: number } }) =>
        `${row.age_group} ${row.rankings.age_group_rank}`,
    );
  };
  await expect.poll(ranks).toEqual(['M18 1', 'F18 1', 'M40 1', 'F18 2', 'M18 2']);
});

it("measures race times from the start of the participant's wave", async () => {
  application = await startApplication();
  const { page } = application;
  const race = await openPreparedRace(application, 2);
  const { call, event_token } = race;
  await (
    await startWithFinish(race)
  )('1', '10:40:00');
  const firstRow = async () => (await page.locator('.ag-row[row-index="0"]').allInnerTexts()).join(' ');
  await expect.poll(firstRow).toContain('40:00');

  await openFromGroupsMenu('Groups');
  await button('Add blank').click();
  await cell(0, 'label').click();
  await type('Wave 2[Enter]');
  // The group must be stored before the participant is assigned to it, because the assignment
  // refers to it by its label.
  await expect.poll(() => call('GetGroupsList', { event_token })).toHaveLength(1);
  const { participant_token } = await call('GetParticipantInfo', { event_token, bib: '1' });
  await call('SaveParticipantInfo', {
    event_token,
    participant: { participant_token, group_id: 'Wave 2', group_ids: ['Wave 2'] },
  });
  // Works through the new row by keyboard: the time difference, the ranking switch and the
  // excluded rankings. The poll below confirms that all three were stored.
  await type('[ArrowRight]-600[Enter][ArrowRight][Enter] [Enter][ArrowRight][Enter]');
  await page.getByRole('option', { name: 'Age group' }).press('Enter');
  await type('[Escape]');
  await expect
    .poll(() => call('GetGroupsList', { event_token }))
    .toMatchObject([{ time_difference: -600, is_rankable: true, ranking_exclusions: ['AGE_GROUP'] }]);
  await showTab('10K');
  // The finish at 10:40:00 first gave 40:00, or 2400 seconds. The wave's difference of -600 leaves
  // 1800 seconds, shown as 30:00.
  await expect.poll(firstRow).toContain('30:00');

  await rail('Settings');
  await page.getByLabel('Custom Field Label').fill('Shirt size');
  await type('[Enter]');
  await page.getByText('Custom field added').waitFor();
  await rail('Participants');
  await page.getByText('All', { exact: true }).click();
  await type('[Escape]');
  await cell(0, 'bib').dblclick();
  await page.getByRole('tab', { name: 'Details' }).click();
  await page.getByRole('textbox', { name: 'Shirt size' }).fill('XL');
  await button('Save').click();
  await page.getByText('Participant information saved').waitFor();
  // AG Grid renders only the columns in view, so the new field's column has no text on the page
  // until the grid is scrolled to its right end.
  await page
    .locator('.ag-body-horizontal-scroll-viewport')
    .first()
    .evaluate((bar) => bar.scrollTo(bar.scrollWidth, 0));
  await expect.poll(firstRow).toContain('XL');
});
