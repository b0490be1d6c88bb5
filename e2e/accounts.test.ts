import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { afterAll, afterEach, beforeAll, describe, expect, it } from 'vitest';
import { startApplication, type ApplicationOptions, type RunningApplication } from './support/application';
import { waitForCloud } from './support/operator';
import { settings, sparePort } from '../settings/testPorts';

const EMAIL = 'ada@example.com';
const PASSWORD = 'correct horse';
const TOKEN_SECONDS = 10;

let profileFolder: string;
let application: RunningApplication;
let page: Page;

beforeAll(() => {
  profileFolder = mkdtempSync(join(tmpdir(), 'tvk-accounts-'));
});
afterEach(() => application.stop());
afterAll(() => rmSync(profileFolder, { recursive: true, force: true, maxRetries: 5 }));

async function start(env: ApplicationOptions['env']) {
  application = await startApplication({ profileFolder, env });
  page = application.page;
}

const button = (name: string) => page.getByRole('button', { name, exact: true });

async function fillAccount(email = EMAIL) {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Password', { exact: true }).fill(PASSWORD);
}

async function createAccount(email = EMAIL) {
  await waitForCloud(application);
  await button('Create new account').first().click();
  await fillAccount(email);
  await page.keyboard.press('Enter');
  await page.getByLabel('Verification code').fill(await codeFromTerminal(email));
  await page.keyboard.press('Enter');
  await page.getByText('Email verified successfully').waitFor();
}

async function signIn(email = EMAIL) {
  await waitForCloud(application);
  await fillAccount(email);
  await page.keyboard.press('Enter');
}

async function signOut() {
  await button('SIGN OUT').click();
  await button('Accept').click();
}

async function codeFromTerminal(email: string): Promise<string> {
  const findCode = () => new RegExp(`${email}\\s+.* code is (\\d{6})`).exec(application.output())?.[1] ?? '';
  await expect.poll(findCode).not.toBe('');
  return findCode();
}

async function createEvent(name: string) {
  await button('NEW EVENT').click();
  await page.getByLabel('Name').fill(name);
  await page.getByLabel('Start date').pressSequentially('27122026');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name }).waitFor();
  // The button appears once the menu of the opened event has closed.
  await button('Open menu').click();
  await page.getByRole('menuitem', { name: 'Select Event' }).click();
  await page.getByText('27 Dec 2026').waitFor();
}

describe('accounts', () => {
  it('lets a new user create an account and sign in', async () => {
    await start({ TVK_CLOUD_TOKEN_SECONDS: String(TOKEN_SECONDS) });
    await createAccount();

    await page.getByLabel('Password', { exact: true }).fill('wrong password');
    await page.keyboard.press('Enter');
    await page.getByText('Incorrect username or password.').waitFor();
    expect(await page.getByLabel('Email').inputValue()).toBe(EMAIL);

    await signIn();
    await page.getByText('No events found').waitFor();
    await signOut();
    await signIn();
    await page.getByText('No events found').waitFor();
    await createEvent('City Run');
  });

  it('opens an event without internet, even if the session token has expired', async () => {
    await wait(TOKEN_SECONDS * 1000);
    // Nothing listens at this address. TVK does not start its stand-in cloud if a cloud address is set.
    await start({
      TVK_PAGE_CLOUD_URL: `http://localhost:${sparePort()}`,
      TVK_PAGE_USER_POOL_ISSUER: settings.userPool.issuer,
    });
    await page.getByText('City Run').click();
    await page.getByRole('heading', { name: 'City Run' }).waitFor();
  });

  it('shows each account only its own events', async () => {
    await start({});
    await page.getByText('City Run').waitFor();
    await signOut();
    await createAccount('bob@example.com');
    page = await application.restartBy(() => signIn('bob@example.com'));
    await page.getByText('No events found').waitFor();
    await createEvent('Lake Swim');

    await signOut();
    page = await application.restartBy(() => signIn());
    await page.getByText('City Run').waitFor();
    expect(await page.getByText('Lake Swim').count()).toBe(0);

    await signOut();
    page = await application.restartBy(() => signIn('bob@example.com'));
    await page.getByText('Lake Swim').waitFor();
  });
});
