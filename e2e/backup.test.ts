import { readdirSync } from 'node:fs';
import { join } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { pressButton, startApplication, type RunningApplication } from './support/application';
import { button } from './support/operator';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

let application: RunningApplication;
afterEach(() => application?.stop());

it('restores an event from an exported file', async () => {
  application = await startApplication();
  const { page, profileFolder } = application;
  const race = await openPreparedRace(application, 3);
  await (
    await startWithFinish(race)
  )('2', '10:40:00');

  await button('Settings').click();
  await button('Export to file').click();
  await button('Export').click();
  const save = await application.dialog('Export event to file');
  const fileName = save.getByRole('textbox');
  const proposed = `city-run-exported-${race.event_token}.tar.gz`;
  expect(await fileName.inputValue()).toBe(proposed);
  await fileName.fill(profileFolder);
  await fileName.press('Enter');
  await expect.poll(() => save.getByRole('navigation').last().innerText()).toContain('tvk-test-');
  expect(await fileName.inputValue()).toBe(proposed);
  await pressButton(save, 'Save');
  await page.getByText('Export completed').waitFor();
  expect(readdirSync(profileFolder)).toContain(proposed);

  await button('Open menu').click();
  await page.getByRole('menuitem', { name: 'Select Event' }).click();
  await button('IMPORT FROM FILE').click();
  const open = await application.dialog('Import event from file');
  await open.getByRole('textbox').fill(join(profileFolder, proposed));
  await pressButton(open, 'Open');
  // The two passings are the finish and the start that TVK adds for it.
  await page.getByText('Participants: 3 | Passings: 2').waitFor();
  await button('Accept').click();
  await page.getByRole('heading', { name: 'City Run (exported)' }).waitFor();
});
