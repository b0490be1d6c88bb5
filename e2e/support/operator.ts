/*
 * Drives the desktop page through role locators and the keyboard: sign-up, dialogs, checkpoints,
 * passes and the race form. The page is shared module state that signInAsNewOperator sets, so
 * sign-in must come before any helper that touches the page, and a second sign-in points them all
 * at the new application. Keystrokes go to whatever has focus, so the helpers wait for a labelled
 * field or a closed dialog between steps.
 */
import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { RunningApplication } from './application';
import { settings } from '../../settings/testPorts';
import { signUp, type BackendCall } from './signUp';

export { waitForCloud, prepareEvent, signIn, type BackendCall } from './signUp';

/** The page of the operator who signed in last. */
let page: Page;

export async function signInAsNewOperator(application: RunningApplication): Promise<BackendCall> {
  page = application.page;
  return (await signUp(application)).call;
}

export const button = (name: string) => page.getByRole('button', { name, exact: true });
export const dialogsClosed = () => page.getByRole('dialog').waitFor({ state: 'detached' });
/**
 * Gives the text of the focused element's first label, or undefined while nothing labelled has
 * focus, which openDialog polls as "not ready".
 */
export const focusedField = () =>
  page.evaluate(() => (document.activeElement as HTMLInputElement).labels?.[0]?.textContent);

/** A name in brackets is a key, such as "[Enter]". */
export async function type(keys: string): Promise<void> {
  // Splitting on a pattern with a group keeps the captured key names at the odd indexes: "City
  // Run[Enter]" gives "City Run", "Enter" and "", so the last step types nothing.
  for (const part of keys.split(/\[(\w+)\]/).entries()) {
    const [index, text] = part;
    if (index % 2 === 1) await page.keyboard.press(text);
    else await page.keyboard.type(text);
  }
}

export async function openDialog(opener: string): Promise<void> {
  await button(opener).first().click();
  await expect.poll(focusedField).toBeTruthy();
}

export async function createEvent(): Promise<void> {
  await openDialog('NEW EVENT');
  await type('City Run[Enter]');
  // Without this wait, the digits of the date could still land in the name field.
  await expect.poll(focusedField).toContain('Start date');
  await type('01052027[Enter]');
  await page.getByRole('heading', { name: 'City Run' }).waitFor();
  await page.getByRole('heading', { name: 'Welcome to your new event' }).waitFor();
}

export const guideTab = () => page.getByRole('tab', { name: 'Welcome Guide' });

export async function closeGuide(): Promise<void> {
  await guideTab().press('Delete');
  await button("Close guide, I'm experienced").click();
  await page.getByText('Welcome to your new event').waitFor({ state: 'detached' });
  await dialogsClosed();
}

export async function createCheckpoint(name: string): Promise<void> {
  await openDialog('Add New');
  await type(`${name}[Enter]`);
  await dialogsClosed();
}

export async function addPass(checkpoint: string, role: string): Promise<void> {
  await button(role).click();
  await page.getByLabel('Add checkpoints to the race').click();
  await type(`${checkpoint}[Enter][Enter]`);
}

export async function addCloudDevice(
  application: RunningApplication,
  name: string,
  model: string,
): Promise<string> {
  const post = async (form: Record<string, string>) =>
    (
      await fetch(`${settings.cloudAccountUrl}/devices`, { method: 'POST', body: new URLSearchParams(form) })
    ).text();
  // Collects the codes printed so far. Sign-up printed the first one, so the code for this request
  // is the second, and the poll expects exactly two.
  const codes = () => [...application.output().matchAll(/code is (\d{6})/g)].map(([, code]) => code!);
  await post({ email: 'ada@example.com' });
  await expect.poll(codes).toHaveLength(2);
  // The answer to the code is an HTML form whose hidden session value must accompany the next
  // request.
  const [, session] = /name="session" value="(\w+)"/.exec(
    await post({ email: 'ada@example.com', code: codes()[1]! }),
  )!;
  const added = await post({ session: session!, name, model, serial: 'S1' });
  return /id="key" readonly value="(\w+)"/.exec(added)![1]!;
}

export async function fillRaceDialog(): Promise<void> {
  await type('10 K[Enter]');
  await expect.poll(focusedField).toContain('Sport');
  await type('Trail[Enter]');
  await addPass('Start', 'Start');
  await addPass('Finish', 'Finish');
  await button('REVIEW SEGMENTS').click();
  await button('Create race').click();
  await dialogsClosed();
}
