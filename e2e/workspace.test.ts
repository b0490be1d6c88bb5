/*
 * Checks when the application asks before the operator leaves an event or closes the window. Each
 * test starts with a new operator and one event made through the backend; goLive then publishes
 * it, which is what makes leaving raise a question. The promise application.ended tells whether
 * the window really closed, by resolving to the exit code.
 */
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { closeWindow, startApplication, type RunningApplication } from './support/application';
import { prepareEvent, signInAsNewOperator, type BackendCall } from './support/operator';

let application: RunningApplication;
let page: Page;
let call: BackendCall;
let event_token: string;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  call = await signInAsNewOperator(application);
  event_token = await prepareEvent(call, { name: 'City Run', edition: '2026' });
});
afterEach(() => application?.stop());

async function openEvent(): Promise<void> {
  // The event was created behind the page's back, so the list must be loaded again.
  await page.reload();
  await page.getByText('City Run').click();
  await page.getByRole('heading', { name: 'City Run 2026' }).waitFor();
}

/**
 * Publishes the event with automatic updates of participants and results. The result is checked
 * here, so that a refused change does not show up later as a missing question.
 */
async function goLive(): Promise<void> {
  const publication_auto_update = { enabled: true, participants: true, results: true, progress: false };
  const event_info = { status: 'PUBLISHED', publication_auto_update };
  expect(await call('SaveEventConfiguration', { event_token, event_info })).toBe('SUCCESS');
}

const button = (name: string) => page.getByRole('button', { name });

/** The button "Open menu" appears once the menu of the opened event has closed. */
async function chooseQuickAction(name: string): Promise<void> {
  await button('Open menu').click();
  await page.getByRole('menuitem', { name }).click();
}

it('closes the window without a question when no event is live', async () => {
  await openEvent();
  await chooseQuickAction('Select Event');
  await page.getByRole('heading', { name: 'Your events' }).waitFor();

  await page.getByText('City Run').click();
  await page.getByRole('heading', { name: 'City Run 2026' }).waitFor();
  closeWindow(page);
  // Leaving the event and closing the window both went through with no answer given, and the
  // process ended normally.
  expect(await application.ended).toBe(0);
});

it('asks before the operator leaves a live event', async () => {
  await openEvent();
  await goLive();
  await page.getByText('PUBLISHED').waitFor();

  await chooseQuickAction('Select Event');
  await button('Stay in event').click();
  // Waits until the question is gone, so that the next one cannot be mistaken for it.
  await button('Stay in event').waitFor({ state: 'detached' });

  closeWindow(page);
  await page.getByText('Ready to finish timing?').waitFor();
  // Escape counts as staying: the event must still be open afterwards.
  await page.keyboard.press('Escape');
  await button('Leave anyway').waitFor({ state: 'detached' });
  await page.getByRole('heading', { name: 'City Run 2026' }).waitFor();

  closeWindow(page);
  await button('Leave anyway').click();
  expect(await application.ended).toBe(0);
});
