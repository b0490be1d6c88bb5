import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { createTestClient } from '../../backend/testing/testClient';
import type { NewEventMutationVariables } from '../../renderer/data/generated/graphql';
import type { RunningApplication } from './application';
import { settings } from '../../settings/testPorts';

const PASSWORD = 'correct horse';
const PATIENCE_MS = 30_000;

/** Not the test runner's own polling: benchmarks sign up too. */
async function until(isSo: () => unknown): Promise<void> {
  const deadline = Date.now() + PATIENCE_MS;
  while (!(await isSo())) {
    if (Date.now() > deadline) throw new Error(`Waited in vain for ${isSo.name}.`);
    await wait(50);
  }
}

/** The stand-in for the cloud may need a moment longer than the page, and a test types faster than anybody. */
export async function cloudStarted({ profileFolder, output }: RunningApplication): Promise<void> {
  let failure: unknown;
  const isCloudThere = () =>
    fetch(`${settings.cloudAccountUrl}/forgot`).then(Boolean, ({ cause }: Error) => {
      failure = cause;
      return false;
    });
  await until(isCloudThere).catch(() => {
    const journal = join(profileFolder, 'diagnostics/incidents.jsonl');
    const incidents = existsSync(journal) ? readFileSync(journal, 'utf8') : '';
    throw new Error(
      `The stand-in for the cloud does not answer. The application wrote:\n${output()}\n${incidents}`,
      { cause: failure },
    );
  });
}

/** Sends an operation to the local backend as the operator who is signed in. */
export type BackendCall = ReturnType<typeof createTestClient>['call'];

/** Sends the operator's e-mail and password in the form that a page shows. */
export async function signIn(form: Page): Promise<void> {
  await form.getByLabel('Email').fill('ada@example.com');
  await form.getByLabel('Password', { exact: true }).fill(PASSWORD);
  await form.keyboard.press('Enter');
}

/** Makes an account of the stand-in cloud and signs in with it, as a newcomer does. Answers his way to the backend. */
export async function signUp(application: RunningApplication) {
  const { page, output } = application;
  await cloudStarted(application);
  const codeSent = () => /code is (\d{6})/.exec(output())?.[1] ?? '';

  await page.getByRole('button', { name: 'Create new account', exact: true }).first().click();
  await signIn(page);
  await until(codeSent);
  await page.getByLabel('Verification code').fill(codeSent());
  await page.keyboard.press('Enter');
  await page.getByText('Email verified successfully').waitFor();
  await signIn(page);
  await page.getByText('No events found').waitFor();

  const ownToken = await page.evaluate(() => {
    const key = Object.keys(localStorage).find((name) => name.endsWith('.idToken'))!;
    return localStorage.getItem(key)!;
  });
  return createTestClient({ port: () => settings.backendPort, ownToken, failures: [] });
}

/** Makes an event through the backend, for an operator who needs no guide. Answers its token. */
export async function prepareEvent(
  call: BackendCall,
  event: NewEventMutationVariables['event'],
): Promise<string> {
  const event_token: string = await call('NewEvent', { event });
  await call('SaveEventConfiguration', { event_token, event_info: { welcome_guide: { dismissed: true } } });
  return event_token;
}
