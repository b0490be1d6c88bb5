/*
 * Edits one participant in the drawer while the same record also changes from elsewhere. Direct
 * backend calls play the other computer, and the test checks that the open drawer follows them and
 * that its own saves do not overwrite them. The steps share one participant and build on each
 * other, from status and name to note, swap and a separate tab.
 */
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { openPreparedRace } from './support/preparedRace';

let application: RunningApplication;
beforeEach(async () => {
  application = await startApplication();
});
afterEach(() => application?.stop());

it('edits a participant in the drawer next to the list', async () => {
  const { page } = application;
  const { call, event_token } = await openPreparedRace(application, 300);
  // Names match in part here, and a pattern is accepted too.
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const drawer = page.getByRole('complementary', { name: 'Participant', exact: true });
  const row = page.locator('.ag-row');

  await button('Participants').click();
  await button(/^All/).click();
  await page.keyboard.press('Escape');
  // Narrows the list to a single row. Later steps use the row locator without an index, so they
  // depend on this filter staying in place.
  await page.getByPlaceholder('Search').fill('117');
  await expect.poll(() => row.count()).toBe(1);
  await row.dblclick();
  await drawer.getByRole('heading', { name: 'Runner 117' }).waitFor();

  // Another computer adds a chip and a date of birth.
  const { participant_token = '' } = (await call('GetParticipantInfo', { event_token, bib: '117' }))!;
  await call('SaveParticipantInfo', {
    event_token,
    participant: { participant_token, chip: 'C117', dob: '1961-07-27' },
  });
  // The drawer was open before the chip was stored, so the value must arrive without opening it
  // again.
  await expect.poll(() => drawer.getByLabel('Chip code').inputValue()).toBe('C117');

  await drawer.getByRole('combobox', { name: 'Participant status' }).click();
  await page.getByRole('option', { name: 'DNF' }).click();
  await page.getByText('Participant status updated').waitFor();
  // The status was stored as soon as it was chosen, so nothing is unsaved and the drawer closes at
  // once.
  await page.keyboard.press('Escape');
  await drawer.waitFor({ state: 'detached' });
  await row.dblclick();
  await drawer.getByLabel('Name', { exact: true }).fill('Zoë Runner');
  await drawer.getByLabel('Year of birth').fill('1985');
  // Name and year are still unsaved, so this attempt to close is refused with a message.
  await button('Close').last().click();
  await page.getByText('Save or discard your changes before closing the participant.').waitFor();
  await page.keyboard.press('Escape');
  await drawer.getByRole('button', { name: 'Save' }).click();
  await drawer.getByText('All changes saved').waitFor();
  // Only the year was typed. Day and month come from the stored 1961-07-27, which gives
  // 27.07.1985.
  expect(await drawer.getByLabel('Date of birth').inputValue()).toBe('27.07.1985');
  await row.getByText('Zoë Runner').waitFor();
  const stored = await call('GetParticipantInfo', { event_token, bib: '117' });
  // The chip and the status were set outside this save and must survive it.
  expect(stored).toMatchObject({ name: 'Zoë Runner', status: 'DNF', chip: 'C117', gender: 'M' });
  await page.keyboard.press('Escape');
  await drawer.waitFor({ state: 'detached' });
  await row.dblclick();

  await row.getByText('Zoë Runner').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Set participant #117 as DNS' }).click();
  // The status was changed from the menu of the list, and the open drawer has to show it too.
  await expect
    .poll(() => drawer.getByRole('combobox', { name: 'Participant status' }).innerText())
    .toBe('DNS');

  // Another computer changes the status before the note is saved.
  const new_status = { status: 'DSQ' };
  await call('ChangeParticipantsStatus', {
    event_token,
    participants_tokens: [participant_token],
    new_status,
  });
  await drawer.getByText('Add note').click();
  await page.getByRole('textbox', { name: 'Participant note' }).fill('Cut the course');
  // The drawer has a Save button as well, so the search is limited to the popover.
  await page.locator('.MuiPopover-root').getByRole('button', { name: 'Save' }).click();
  await page.getByText('Participant note updated').waitFor();
  const noted = await call('GetParticipantInfo', { event_token, participant_token });
  // Saving the note must not write back DNS, the status that the drawer showed before.
  expect(noted).toMatchObject({ status: 'DSQ', status_reason: 'Cut the course' });

  await row.getByText('Zoë Runner').click({ button: 'right' });
  await page.getByRole('menuitem', { name: 'Swap participant #117' }).click();
  await page.getByLabel('Target bib').fill('118');
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').getByRole('button', { name: 'Swap', exact: true }).click();
  // The drawer stays with the person, who now wears bib 118.
  await drawer.getByText('Bib #118').waitFor();

  await drawer.getByRole('button', { name: 'Open in new tab' }).click();
  const tab = page.getByRole('tab', { name: '# 118. Zoë Runner' });
  await tab.waitFor();
  await drawer.waitFor({ state: 'detached' });
  // The focus should move to the new tab when the drawer disappears. The comparison runs inside
  // the page, because document exists only there.
  expect(await tab.evaluate((element) => element === document.activeElement)).toBe(true);
});
