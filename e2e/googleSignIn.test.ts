import { execFileSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';

const EMAIL = 'ada@example.com';

let folder: string;
let application: RunningApplication | undefined;
/** Keeps the user's real desktop settings unchanged. */
let desktop: Record<string, string>;

beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'tvk-google-'));
  desktop = {
    XDG_DATA_HOME: join(folder, 'share'),
    XDG_CONFIG_HOME: join(folder, 'config'),
    TVK_TEST_PROFILE_DIR: join(folder, 'profile'),
    TVK_DEVELOPMENT: '',
  };
});
afterEach(async () => {
  await application?.stop();
  rmSync(folder, { recursive: true, force: true, maxRetries: 5 });
});

/** Replaces the system browser with a script that records the address. */
function recordOpenedAddress(): { path: string; address: () => string } {
  const file = join(folder, 'opened');
  const programs = join(folder, 'programs');
  mkdirSync(programs);
  // Uses printf without a newline so that the recorded text can be used as an address unchanged.
  writeFileSync(join(programs, 'xdg-open'), `#!/bin/sh\nprintf %s "$1" > "${file}"\n`, { mode: 0o755 });
  // The folder with the script comes first in the search path, so it wins over the real xdg-open
  // while other programs are still found.
  return {
    path: programs + delimiter + process.env.PATH,
    // Returns an empty text until the script has run, which lets the caller poll it.
    address: () => (existsSync(file) ? readFileSync(file, 'utf8') : ''),
  };
}

async function signInOnHostedPage(browser: Page, address: string): Promise<string> {
  await browser.goto(address);
  await browser.getByLabel('Email').fill(EMAIL);
  // Starts listening before the click, or a fast response could be missed. The callback is taken
  // from the location header, so the page itself need not follow it.
  const answer = browser.waitForResponse((response) => response.request().method() === 'POST');
  await browser.getByRole('button', { name: 'Continue with Google' }).click({ noWaitAfter: true });
  return (await answer).headers().location!;
}

function openWithSystem(address: string): void {
  // The search path is not replaced here, so the system's own xdg-open runs and looks up the
  // handler in the temporary desktop folders.
  execFileSync('xdg-open', [address], { env: { ...process.env, DISPLAY: ':0', ...desktop }, stdio: 'pipe' });
}

it.runIf(process.platform === 'linux')('signs in with Google through the system browser', async () => {
  const systemBrowser = recordOpenedAddress();
  application = await startApplication({
    profileFolder: desktop.TVK_TEST_PROFILE_DIR,
    env: { ...desktop, PATH: systemBrowser.path },
  });
  const { page } = application;
  await page.getByRole('button', { name: 'Continue with Google' }).click();
  await expect.poll(systemBrowser.address).toMatch(/^http/);

  const browserPage = await page.context().newPage();
  const callback = await signInOnHostedPage(browserPage, systemBrowser.address());
  await browserPage.close();
  openWithSystem(callback);
  await page.getByText('No events found').waitFor();

  // A reload shows that the sign-in was kept and not just displayed once.
  await page.reload();
  await page.getByText('No events found').waitFor();

  // The browser's history or another page may open the used address again.
  openWithSystem(callback);
  await page.reload();
  await page.getByText('No events found').waitFor();
});
