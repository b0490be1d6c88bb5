import { afterEach, expect, it } from 'vitest';
import type { DesktopBridge } from '../main/bridge/DesktopBridge';
import { startApplication, type RunningApplication } from './application';

declare const desktopBridge: DesktopBridge;

let application: RunningApplication | undefined;
afterEach(() => application?.stop());

it('opens the window with the page, and closes it through the guard', async () => {
  application = await startApplication();
  const { page, ended } = application;
  expect(await page.evaluate(() => desktopBridge.getAppVersion())).toMatch(/^\d+\.\d+\.\d+/);

  const asked = page.evaluate(async () => {
    await desktopBridge.markAppCloseGuardReady();
    await new Promise<void>((resolve) => desktopBridge.onAppCloseRequested(resolve));
    desktopBridge.acknowledgeAppCloseRequested();
  });
  await page.evaluate(() => desktopBridge.getAppVersion());
  void page.close({ runBeforeUnload: true }).catch(() => {});
  await asked;

  void page.evaluate(() => desktopBridge.confirmAppClose()).catch(() => {});
  expect(await ended).toBe(0);
});
