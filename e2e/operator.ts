import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { createTestClient } from '../backend/testing/testClient';
import type { RunningApplication } from './application';
import { settings } from './ports';

const PASSWORD = 'correct horse';

/** Where the operator who signed in last works: the steps below happen there. */
let page: Page;

/** The stand-in for the cloud may need a moment longer than the page, and a test types faster than anybody. */
export async function cloudStarted(): Promise<void> {
  const isCloudThere = () => fetch(`${settings.cloudAccountUrl}/forgot`).then(Boolean, () => false);
  await expect.poll(isCloudThere).toBe(true);
}

/** Sends an operation to the local backend as the operator who is signed in. */
export type BackendCall = ReturnType<typeof createTestClient>['call'];

/** Sends the operator's e-mail and password in the form that a page shows. */
export async function signIn(form: Page): Promise<void> {
  await form.getByLabel('Email').fill('ada@example.com');
  await form.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await form.keyboard.press('Enter');
}

/** Makes an account of the stand-in cloud and signs in with it, as a newcomer does. */
export async function signInAsNewOperator({
  page: ownPage,
  output,
}: RunningApplication): Promise<BackendCall> {
  page = ownPage;
  await cloudStarted();
  const codeSent = () => /code is (\d{6})/.exec(output())?.[1] ?? '';

  await page.getByRole('button', { name: 'Create new account', exact: true }).first().click();
  await signIn(page);
  await expect.poll(codeSent).not.toBe('');
  await page.getByLabel('Verification code').fill(codeSent());
  await page.keyboard.press('Enter');
  await page.getByText('Email verified successfully').waitFor();
  await signIn(page);
  await page.getByText('No events found').waitFor();

  const ownToken = await page.evaluate(() => {
    const key = Object.keys(localStorage).find((name) => name.endsWith('.idToken'))!;
    return localStorage.getItem(key)!;
  });
  return createTestClient({ port: () => settings.backendPort, ownToken, failures: [] }).call;
}

export const button = (name: string) => page.getByRole('button', { name, exact: true });
export const dialogsClosed = () => page.getByRole('dialog').waitFor({ state: 'detached' });
export const focusedField = () =>
  page.evaluate(() => (document.activeElement as HTMLInputElement).labels?.[0]?.textContent);

/** Types and presses keys as they come, wherever the focus is: "[Enter]" is a key. */
export async function type(keys: string): Promise<void> {
  for (const part of keys.split(/\[(\w+)\]/).entries()) {
    const [index, text] = part;
    if (index % 2 === 1) await page.keyboard.press(text);
    else await page.keyboard.type(text);
  }
}

/** Opens a dialog whose first field takes the focus, so that typing can begin. */
export async function openDialog(opener: string): Promise<void> {
  await button(opener).first().click();
  await expect.poll(focusedField).toBeTruthy();
}

export async function createEvent(): Promise<void> {
  await openDialog('NEW EVENT');
  await type('City Run[Enter]');
  await expect.poll(focusedField).toContain('Start date');
  await type('01052027[Enter]');
  await page.getByRole('heading', { name: 'City Run' }).waitFor();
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
