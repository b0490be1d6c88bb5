import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import type { RunningApplication } from './application';

const PASSWORD = 'correct horse';

/** Makes an account of the stand-in cloud and signs in with it, as a newcomer does. */
export async function signInAsNewOperator({ page, output }: RunningApplication): Promise<void> {
  const fillAccount = async () => {
    await page.getByLabel('Email').fill('ada@example.com');
    await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
    await page.keyboard.press('Enter');
  };
  const codeSent = () => /code is (\d{6})/.exec(output())?.[1] ?? '';

  await page.getByRole('button', { name: 'Create new account', exact: true }).first().click();
  await fillAccount();
  await expect.poll(codeSent).not.toBe('');
  await page.getByLabel('Verification code').fill(codeSent());
  await page.keyboard.press('Enter');
  await page.getByText('Email verified successfully').waitFor();
  await fillAccount();
  await page.getByText('No events found').waitFor();
}

/** Sends an operation to the local backend as the operator who is signed in. */
export async function askBackend(page: Page, query: string, variables: object = {}): Promise<unknown> {
  const { data, errors } = await page.evaluate(async (body) => {
    const tokenKey = Object.keys(localStorage).find((key) => key.endsWith('.idToken'))!;
    const response = await fetch('http://localhost:5001/graphql', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: localStorage.getItem(tokenKey)! },
      body,
    });
    return (await response.json()) as { data: Record<string, unknown>; errors?: unknown };
  }, JSON.stringify({ query, variables }));
  expect(errors).toBeUndefined();
  return Object.values(data)[0];
}
