/*
 * Builds a race with checkpoints, passes and segments through the dialogs, then has a second
 * client change a checkpoint while that race is open for editing. The page plays the operator,
 * while call reaches the backend directly and plays the other computer; both work on the account
 * created before each test. Most input is typed, so the focus has to be in the expected field
 * before the next keys are sent.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import {
  addPass,
  button,
  createCheckpoint,
  createEvent,
  dialogsClosed,
  focusedField,
  openDialog,
  signInAsNewOperator,
  type,
  type BackendCall,
} from './support/operator';

let application: RunningApplication;
let page: Page;
let call: BackendCall;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  call = await signInAsNewOperator(application);
});
afterEach(() => application?.stop());

const focusedName = () => page.evaluate(() => document.activeElement?.getAttribute('aria-label'));

async function addSegment(): Promise<void> {
  await button('Segments').click();
  await openDialog('Add New');
  await type('10 K[ArrowDown][Enter][Tab]Sprint[Tab]Bridge[ArrowDown][Enter][Tab]Finish[ArrowDown][Enter]');
  await type('[Tab]Running[ArrowDown][Enter][Tab]400[Tab]Meters[ArrowDown][Enter][Enter]');
  await dialogsClosed();
}

/**
 * Reduces each row of the open dialog to one line of text without the header row. Cells split by
 * tabs or line breaks are joined by single spaces, as in "0 Start arch START".
 */
const courseRows = async () =>
  (await page.getByRole('dialog').getByRole('row').allInnerTexts())
    .slice(1)
    .map((row) => row.trim().split(/\s+/).join(' '));

it('keeps unsaved edits of a race when another computer changes one of its checkpoints', async () => {
  await createEvent();
  await button('Checkpoints').click();
  for (const name of ['Start arch', 'Bridge', 'Finish line']) await createCheckpoint(name);

  await button('Races').click();
  await button('Add races').click();
  await openDialog('Create classical race');
  await type('10 K[Enter]');
  // Keys go to whichever field has the focus, so the sport may be typed only after the form has
  // moved there.
  await expect.poll(focusedField).toContain('Sport');
  await type('Trail[Enter]');
  await addPass('Start', 'Start');
  await addPass('Bridge', 'Intermediate');
  await addPass('Finish', 'Finish');
  await button('REVIEW SEGMENTS').click();

  // An empty segment name must not be accepted: the dialog stays open with the focus on the name
  // field, and only the second Enter, after a name is typed, closes it.
  await page.getByLabel('Segment name chip-time').fill('');
  await type('[Enter]');
  await expect.poll(focusedName).toBe('Segment name ');
  await type('Whole race[Enter]');
  await dialogsClosed();

  await addSegment();
  await button('Segments: 10 K').click();
  await button('Edit Sprint').waitFor();
  await button('Races').click();

  // Another computer renames and closes a checkpoint while the race is being edited here.
  await button('Edit 10 K').click();
  // Three edits stay unsaved from here: the finish is removed, Bridge is passed a second time and
  // the lap switch is flipped.
  await button('Delete Finish line').click();
  await addPass('Bridge', 'Intermediate');
  await page.getByRole('switch', { name: 'Auto-create lap 0' }).click();
  await closeBridgeOnAnotherComputer();
  // Both passes through Bridge take the new name, while the removed finish stays away and the
  // extra pass remains. A form that simply reloaded the race would show Finish line again and
  // Bridge once.
  await expect
    .poll(courseRows)
    .toEqual(['0 Start arch START', '1 Old bridge INTERMEDIATE', '2 Old bridge INTERMEDIATE']);
  await addPass('Finish', 'Finish');
  await button('SAVE').click();
  await dialogsClosed();

  // Opening the race again shows what was really saved, not what the form still remembered.
  await button('Edit 10 K').click();
  await expect
    .poll(courseRows)
    .toEqual([
      '0 Start arch START',
      '1 Old bridge INTERMEDIATE',
      '2 Old bridge INTERMEDIATE',
      'Finish line FINISH',
    ]);
  expect(await page.getByRole('switch', { name: 'Auto-create lap 0' }).isChecked()).toBe(false);
  await type('[Escape]');
  await dialogsClosed();
  await button('Checkpoints').click();
  await page.getByRole('img', { name: 'Checkpoint is closed' }).waitFor();
});

/**
 * Finds the checkpoint by its current name, so it works only while one is still called Bridge.
 * Turning process_passings off is what the checkpoint list later shows as closed.
 */
async function closeBridgeOnAnotherComputer(): Promise<void> {
  const [event] = await call('GetCompanyEvents', { company_api_token: '' });
  const { event_token } = event!;
  const checkpoints = await call('GetCheckpointsList', { event_token });
  const { checkpoint_token } = checkpoints.find(({ name }) => name === 'Bridge')!;
  const checkpoint = { name: 'Old bridge', process_passings: false };
  expect(await call('SaveCheckpoint', { event_token, checkpoint_token, checkpoint })).toBe('SUCCESS');
}
