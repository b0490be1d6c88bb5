/*
 * Checks that edits in a participant's tab are lost only if the operator agrees, whether the tab,
 * the event or the window is being closed. The helpers open and close tabs and answer the
 * question, while the stored last name is read from the backend to tell what was really saved. The
 * steps build on each other: the name saved in one decides which row the next one opens.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { closeWindow, startApplication, type RunningApplication } from './support/application';
import { openPreparedRace } from './support/preparedRace';

let application: RunningApplication;
let page: Page;
beforeEach(async () => {
  application = await startApplication();
  page = application.page;
});
afterEach(() => application?.stop());

const button = (name: string | RegExp) => page.getByRole('button', { name });
const tab = (name: string) => page.getByRole('tab', { name });
const lastname = () => page.getByLabel('Lastname');
const question = () => page.getByRole('dialog', { name: 'Unsaved participant changes' });

async function openInTab(name: string): Promise<void> {
  // The rows are in the tab "All", so it must be in front before one can be opened.
  await tab('All').click();
  await page.locator('.ag-row').getByText(name, { exact: true }).dblclick();
  await button('Open in new tab').click();
  await lastname().waitFor();
}

async function closeTab(name: string): Promise<void> {
  // Does not wait for the tab to go, because unsaved edits bring up the question first.
  await tab(name).press('Delete');
}

async function answer(choice: 'Cancel' | 'Discard' | 'Save'): Promise<void> {
  await question().getByRole('button', { name: choice }).click();
  await question().waitFor({ state: 'detached' });
}

it('asks before it discards unsaved edits of a participant', async () => {
  const { call, event_token } = await openPreparedRace(application, 3);
  const stored = async () => (await call('GetParticipantInfo', { event_token, bib: '2' }))!.lastname ?? '';
  await button('Participants').click();
  await button(/^All/).click();
  await page.keyboard.press('Escape');

  await openInTab('Runner 2');
  await closeTab('Runner 2');
  await tab('Runner 2').waitFor({ state: 'detached' });

  await openInTab('Runner 2');
  await lastname().fill('Silva');
  // Leaving the tab removes its form from the page, so the edit has to survive without the field
  // that held it.
  await tab('All').click();
  await lastname().waitFor({ state: 'detached' });
  await closeTab('Runner 2');
  await answer('Cancel');
  expect(await lastname().inputValue()).toBe('Silva');

  await closeTab('Runner 2');
  await answer('Discard');
  await tab('Runner 2').waitFor({ state: 'detached' });
  await openInTab('Runner 2');
  expect(await lastname().inputValue()).toBe('');
  expect(await stored()).toBe('');

  await lastname().fill('Silva');
  await closeTab('Runner 2');
  await answer('Save');
  await tab('Runner 2').waitFor({ state: 'detached' });
  expect(await stored()).toBe('Silva');
  // The row is matched by its exact text, which now includes the saved last name.
  await openInTab('Runner 2 Silva');
  expect(await lastname().inputValue()).toBe('Silva');

  await lastname().fill('Souza');
  await openInTab('Runner 3');
  await lastname().fill('Costa');
  const selectEvent = async () => {
    await button('Open menu').click();
    await page.getByRole('menuitem', { name: 'Select Event' }).click();
  };
  await selectEvent();
  await answer('Cancel');
  // Runner 3 was in front, so finding "Souza" here shows that the question has brought the tab of
  // Runner 2 forward.
  expect(await lastname().inputValue()).toBe('Souza');

  closeWindow(page);
  await answer('Cancel');
  expect(await lastname().inputValue()).toBe('Souza');

  await selectEvent();
  // The helper answer() would wait for the question to vanish, but Runner 3 has unsaved edits too
  // and raises one with the same title. The closing tab of Runner 2 marks the step instead.
  await question().getByRole('button', { name: 'Save' }).click();
  await tab('Runner 2').waitFor({ state: 'detached' });
  await answer('Discard');
  await page.getByRole('heading', { name: 'Your events' }).waitFor();
  expect(await stored()).toBe('Souza');
});
