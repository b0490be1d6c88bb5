/*
 * Runs end-to-end checks of the home screen and the footer: the update offer, the news without a
 * cloud, and the withdrawal of an agent's access. Tests get their application from start, which
 * also registers its shutdown, so a test can run two applications one after the other. The news
 * test relies on this and carries state from the first to the second through a shared profile
 * folder.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished } from 'vitest';
import { startApplication, type ApplicationOptions } from './support/application';
import { button, signInAsNewOperator } from './support/operator';
import { settings, sparePort } from '../settings/testPorts';

/**
 * The stop hook is tied to the running test, so it also runs when an assertion fails. Vitest calls
 * such hooks in reverse order of registration.
 */
async function start(options?: ApplicationOptions) {
  const application = await startApplication(options);
  onTestFinished(() => application.stop());
  return application;
}

it('offers an update without opening its installer automatically', async () => {
  const { page } = await start({ env: { TVK_UPDATE_SIMULATOR: 'true' } });
  await page.getByRole('button', { name: /Version .* is available/ }).click();
  await page.getByRole('heading', { name: /Version .* is available/ }).waitFor();
  // A locator searches again at each use, so the same one proves that no address is shown before
  // the click and that one appears after it.
  const address = page.getByText(/releases\/download\/.*\.(exe|dmg)/);
  expect(await address.count()).toBe(0);
  await page.getByRole('button', { name: 'Download installer' }).click();
  await address.waitFor();
});

it('shows the last downloaded news while the cloud is unreachable', async () => {
  const profileFolder = mkdtempSync(join(tmpdir(), 'tvk-test-'));
  // Registered before either application starts, so the folder is removed after both have stopped.
  onTestFinished(() => rmSync(profileFolder, { recursive: true, force: true, maxRetries: 5 }));
  // The tags must appear as plain text. If the page rendered them as markup, its text would be
  // "Laps at last" and the search would fail.
  const title = 'Laps <b>at last</b>';
  const news = [{ id: '1', title, summary: 'Time a race over laps.', timestamp: '2026-12-01T10:00:00Z' }];
  mkdirSync(join(profileFolder, 'cloud'));
  writeFileSync(join(profileFolder, 'cloud', 'news.json'), JSON.stringify(news));

  const online = await start({ profileFolder });
  await online.page.getByText(title).waitFor();
  await online.stop();

  const offline = await start({
    profileFolder,
    env: { TVK_PAGE_CLOUD_URL: `http://localhost:${sparePort()}` },
  });
  await offline.page.waitForResponse(async (response) =>
    (await response.text()).includes('getPublishedTvkNews'),
  );
  await offline.page.getByText(title).waitFor();
});

it("lets the operator revoke an agent's access from the footer", async () => {
  const application = await start();
  const { page } = application;
  await signInAsNewOperator(application);
  await button('Agent access: Beta access full').waitFor();
  const home = (await page.getByRole('main').boundingBox())!;
  expect(home.height, 'the home screen fits its window').toBeLessThanOrEqual(925);

  const post = async (form: Record<string, string>) =>
    (
      await fetch(`${settings.connector.baseUrl}/link`, { method: 'POST', body: new URLSearchParams(form) })
    ).text();
  const email = 'ada@example.com';
  // The lookbehind keeps just the six digits. Signing up has already printed one code, so the
  // request below makes two, and index 1 is the new one.
  const codes = () => application.output().match(/(?<=code is )\d{6}/g)!;
  await post({ email });
  await expect.poll(codes).toHaveLength(2);
  const session = /name="session" value="(\w+)"/.exec(await post({ email, code: codes()[1]! }))![1]!;
  await post({ session, read_data: 'on', duration: '7d' });
  // Reports what was visible before the focus event, so a success shows up one round after the
  // event that caused it.
  const returnToWindow = async () => {
    const isShown = await button('Agent access: Authorized').isVisible();
    if (!isShown) await page.evaluate(() => window.dispatchEvent(new Event('focus')));
    return isShown;
  };
  await expect.poll(returnToWindow, { interval: 3000 }).toBe(true);

  await button('Agent access: Authorized').click();
  const panel = page.getByRole('tooltip');
  await panel.getByText('Read race data').waitFor();
  await panel.getByRole('button', { name: 'Disconnect' }).click();
  await button('Disconnect ChatGPT').click();
  await button('Agent access: Beta access full').waitFor();
  // After a reload the label cannot come from state kept in the page's memory.
  await page.reload();
  await button('Agent access: Beta access full').waitFor();
});
