/*
 * Creates an operator account through the page's own form and returns a client for the local
 * backend that carries the operator's token. signUp waits for the cloud, submits the form, picks
 * the verification code out of the application's output, signs in and reads the token from the
 * browser storage. prepareEvent then takes the call function of that client.
 */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { createTestClient } from '../../backend/testing/testClient';
import type { NewEventMutationVariables } from '../../renderer/data/generated/graphql';
import type { RunningApplication } from './application';
import { settings } from '../../settings/testPorts';

const PASSWORD = 'correct horse';
const TIMEOUT_MS = 30_000;

/** Benchmarks sign up too, so this cannot use the test runner's polling. */
async function until(condition: () => unknown): Promise<void> {
  const deadline = Date.now() + TIMEOUT_MS;
  while (!(await condition())) {
    // The message uses the name of the function, as in "Timed out waiting for codeSent.", so
    // conditions are passed as named constants.
    if (Date.now() > deadline) throw new Error(`Timed out waiting for ${condition.name}.`);
    await wait(50);
  }
}

/** The stand-in for the cloud may start later than the page. */
export async function waitForCloud({ profileFolder, output }: RunningApplication): Promise<void> {
  let failure: unknown;
  // Any HTTP response counts as ready, even an error status, because fetch rejects only when the
  // request itself fails. The last cause is kept for the error below.
  const isCloudReady = () =>
    fetch(`${settings.cloudAccountUrl}/forgot`).then(Boolean, ({ cause }: Error) => {
      failure = cause;
      return false;
    });
  await until(isCloudReady).catch(() => {
    // The journal may not exist yet, and reading it unchecked would hide the real failure.
    const journal = join(profileFolder, 'diagnostics/incidents.jsonl');
    const incidents = existsSync(journal) ? readFileSync(journal, 'utf8') : '';
    throw new Error(
      `The stand-in for the cloud does not respond. Output of the application:\n${output()}\n${incidents}`,
      { cause: failure },
    );
  });
}

/** Sends an operation to the local backend as the signed-in operator. */
export type BackendCall = ReturnType<typeof createTestClient>['call'];

export async function signIn(form: Page): Promise<void> {
  await form.getByLabel('Email').fill('ada@example.com');
  await form.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await form.keyboard.press('Enter');
}

/** Returns a client for the backend. */
export async function signUp(application: RunningApplication) {
  const { page, output } = application;
  await waitForCloud(application);
  // Serves as both condition and value: the empty string is falsy until the code has been printed.
  const codeSent = () => /code is (\d{6})/.exec(output())?.[1] ?? '';

  await page.getByRole('button', { name: 'Create new account', exact: true }).first().click();
  // The same fields serve twice: here they register the account, and after the verification they
  // sign in to it.
  await signIn(page);
  await until(codeSent);
  await page.getByLabel('Verification code').fill(codeSent());
  await page.keyboard.press('Enter');
  await page.getByText('Email verified successfully').waitFor();
  await signIn(page);
  await page.getByText('No events found').waitFor();

  // The empty event list shows that sign-in is complete, so the token is already stored under a
  // key that ends in ".idToken".
  const ownToken = await page.evaluate(() => {
    const key = Object.keys(localStorage).find((name) => name.endsWith('.idToken'))!;
    return localStorage.getItem(key)!;
  });
  return createTestClient({ port: () => settings.backendPort, ownToken, failures: [] });
}

/** Creates an event without the welcome guide. */
export async function prepareEvent(
  call: BackendCall,
  event: NewEventMutationVariables['event'],
): Promise<string> {
  const event_token: string = await call('NewEvent', { event });
  await call('SaveEventConfiguration', { event_token, event_info: { welcome_guide: { dismissed: true } } });
  return event_token;
}
