/*
 * Checks that nothing important is covered or out of reach when the window is small. A single test
 * prepares a race with one finish, then resizes the window and walks through the areas of the
 * menu. `edges` and `overlap` turn element positions into comparable rectangles, and the checks
 * poll them until the layout has settled. The last part saves a participant with a used bib, and
 * then needs buttons and tabs while the error message is still visible.
 */
import { setTimeout as wait } from 'node:timers/promises';
import type { Locator } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

const NAME = 'Half Marathon of the City';
/** Scrolling a tab into view takes 300 ms. */
const SCROLL_WAIT_MS = 600;
/** Messages stay on the page longer than this. The test therefore fails if a message covers the button. */
const SHORT_TIMEOUT = { timeout: 3000 };

let application: RunningApplication;
beforeEach(async () => {
  application = await startApplication();
});
afterEach(() => application?.stop());

/**
 * Positions are relative to the window. A hidden element has no box, so the destructuring throws
 * an error instead of comparing wrong values.
 */
async function edges(locator: Locator) {
  const { x, y, width, height } = (await locator.boundingBox())!;
  return { left: x, top: y, right: x + width, bottom: y + height };
}

async function overlap(one: Locator, other: Locator): Promise<boolean> {
  const [a, b] = [await edges(one), await edges(other)];
  // Rectangles that only touch do not overlap: if one ends at 100 and the other begins at 100,
  // `100 < 100` is false.
  return a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom;
}

it('keeps clocks, fields, tabs and buttons reachable in a small window', async () => {
  const { page } = application;
  const race = await openPreparedRace(application, 3);
  const { call, event_token, race_token } = race;
  const finish = await startWithFinish(race);
  await finish('1', '10:40:00');
  await call('SaveRace', { event_token, race_token, race: { name: NAME } });
  await call('SaveEventConfiguration', { event_token, event_info: { status: 'PUBLISHED' } });
  await page.setViewportSize({ width: 1093, height: 614 });

  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const menu = page.locator('aside');
  const focusedField = page.locator('input:focus');
  const dock = page.getByRole('region', { name: 'Race Notifications' });
  // Counts first, because `overlap` would wait for a field if none had the focus. The dock with
  // the notifications must not cover the focused field.
  const isFieldUncovered = async () =>
    (await focusedField.count()) === 1 && !(await overlap(focusedField, dock));

  await page.getByRole('heading', { name: NAME }).waitFor();
  await expect.poll(() => overlap(button('Publish'), page.getByRole('timer'))).toBe(false);
  await expect.poll(isFieldUncovered).toBe(true);

  await page.setViewportSize({ width: 800, height: 614 });
  const search = page.getByRole('textbox', { name: 'Search' });
  // At a width of 800, the right edge of the search field must still be inside the window.
  await expect.poll(async () => (await edges(search)).right).toBeLessThan(800);
  await page.setViewportSize({ width: 1093, height: 614 });

  // Each pair names an area and the entry to choose in its menu. With null, the area is opened
  // without choosing an entry.
  for (const [area, entry] of [
    ['Settings', null],
    ['Results', NAME],
    ['Segments', NAME],
    ['Participants', NAME],
    ['Checkpoints', 'Half way'],
    ['Checkpoints', 'Finish'],
  ] as const) {
    await button(area).click();
    if (entry) await menu.getByText(entry, { exact: true }).first().click();
    await page.mouse.move(600, 400);
    await wait(SCROLL_WAIT_MS);
    const [tab, bar] = [
      await edges(page.getByRole('tab', { selected: true }).first()),
      await edges(page.locator('.MuiTabs-scroller').first()),
    ];
    // The selected tab must end inside the visible part of the tab bar. The extra pixel allows for
    // fractional positions.
    expect(tab.right, area).toBeLessThan(bar.right + 1);
  }
  await expect.poll(isFieldUncovered).toBe(true);

  await button('Participants').click();
  await button('Add participants').click();
  await menu.getByRole('button', { name: 'Add New', exact: true }).click();
  await page.getByLabel('Name *', { exact: true }).fill('Zoë');
  // The prepared race already uses bib 1, so saving fails and shows a message.
  await page.getByLabel('Bib number').fill('1');
  await button('Save and close').click();
  await page.getByText('The selected bib number is already in use').waitFor();
  // A click waits until the button can receive it. If the message covered the button, the short
  // time limit would expire first.
  await button('Save and close').click(SHORT_TIMEOUT);
  await button('Cancel').click();
  await page.mouse.move(600, 300);
  await page.getByRole('tab', { name: 'Settings' }).click(SHORT_TIMEOUT);
});
