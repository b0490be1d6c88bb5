import { afterEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './application';

let application: RunningApplication | undefined;
afterEach(() => application?.stop());

it('opens the window with the page', async () => {
  application = await startApplication();
  expect(await application.page.title()).toBe('TVK');
});
