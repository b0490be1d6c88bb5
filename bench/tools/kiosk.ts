/*
 * Unlocks a kiosk page and measures how long it takes to show a result. The first bib is timed
 * from before the page loads, and the returned function times later results on the same page.
 */
import { setTimeout as pause } from 'node:timers/promises';
import type { Browser } from 'playwright-core';

const MAX_WAIT_MS = 180_000;

export async function openKiosk(browser: Browser, url: string, code: string, firstBib: string) {
  const page = await browser.newPage();
  const begin = performance.now();
  await page.goto(url);
  await page.getByLabel('Access code').fill(code);
  await page.getByRole('button', { name: /^Unlock/ }).click();
  const figure = page.locator('.result-figure').first();

  /** Returns the seconds from `since` until the kiosk shows the wanted result. */
  async function secondsUntil(
    bib: string,
    isWanted: (result: string) => boolean,
    since: number,
  ): Promise<number> {
    while (performance.now() - since < MAX_WAIT_MS) {
      const field = page.getByLabel('Bib number');
      if (await field.isVisible()) {
        // The bib is entered again on each pass, so a result that changes later is still noticed.
        await field.fill(bib);
        await page.keyboard.press('Enter');
        if ((await figure.isVisible()) && isWanted(await figure.innerText()))
          return (performance.now() - since) / 1000;
      }
      await pause(100);
    }
    // Exceeds any finite limit that a caller compares it with.
    return Infinity;
  }

  return { secondsUntil, opened: await secondsUntil(firstBib, Boolean, begin) };
}
