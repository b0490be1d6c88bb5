import { createServer } from 'node:http';
import type { Locator } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { sparePort } from '../settings/testPorts';
import { openPreparedRace } from './support/preparedRace';

const receivedRequests = new Set<string>();
/** Knows only one place and has no map tiles. */
const mapService = createServer(({ url = '', headers }, response) => {
  receivedRequests.add(
    `${url.split(/[/?]/)[1]} ${/TVK\/\d/.test(headers['user-agent'] ?? '') ? 'named' : 'nameless'}`,
  );
  response.writeHead(url.startsWith('/tiles') ? 404 : 200, { 'Access-Control-Allow-Origin': '*' });
  response.end(JSON.stringify(url.startsWith('/reverse') ? { display_name: 'Riverside' } : []));
});

let application: RunningApplication;
beforeEach(async () => {
  const port = sparePort();
  await new Promise<void>((resolve) => mapService.listen(port, '127.0.0.1', resolve));
  const env = {
    TVK_PAGE_MAP_TILE_URL: `http://127.0.0.1:${port}/tiles/{z}/{x}/{y}.png`,
    TVK_PAGE_MAP_PLACE_SEARCH_URL: `http://127.0.0.1:${port}/search`,
  };
  application = await startApplication({ env });
});
afterEach(async () => {
  await application?.stop();
  mapService.close();
});

/** From west to east. */
const points = Array.from(
  { length: 11 },
  (_, index) => `<trkpt lat="${50 + (index % 2) / 200}" lon="${8 + index / 100}"/>`,
);
const GPX = `<gpx><trk><trkseg>${points.join('')}</trkseg></trk></gpx>`;

async function middleOf(shape: Locator): Promise<number> {
  const { x, width } = (await shape.boundingBox())!;
  return x + width / 2;
}

it('shows the leader moving along an imported course', async () => {
  const { page } = application;
  const { call, event_token, race_token } = await openPreparedRace(application, 30);
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  const upload = (name: string, text: string) =>
    page
      .locator('input[accept^=".gpx"]')
      .setInputFiles({ name, mimeType: 'text/xml', buffer: Buffer.from(text) });
  const handles = page.locator('.course-designer-vertex-icon');
  expect(await button('Live Map').isDisabled()).toBe(true);

  await button('Segments').click();
  await button('Races').click();
  await page.getByRole('button', { name: 'Course Designer' }).click();
  await page.mouse.click(900, 300);
  await page.getByLabel('Event location').fill('Nowhere');
  await button('Save location').click();
  await page.getByText('The location could not be found.').waitFor();

  await upload('river.GPX', GPX);
  await page.getByText('Route imported').waitFor();
  await page.getByText('Riverside').waitFor();
  await upload('broken.gpx', GPX.slice(0, -9));
  await page.getByText('The file could not be parsed as valid XML.').waitFor();
  await upload('moon.gpx', GPX.replace('lat="50"', 'lat="95"'));
  await page.getByText('The imported route has coordinates out of range.').waitFor();
  expect([...receivedRequests].sort()).toEqual(['reverse named', 'search named', 'tiles named']);

  await handles.nth(3).dblclick();
  await expect.poll(() => handles.count()).toBe(10);
  for (const [name, index] of [
    ['Start', 0],
    ['Half way', 3],
    ['Finish', 9],
  ] as const) {
    await button('Checkpoints').last().click();
    await page
      .getByRole('listitem')
      .filter({ hasText: name })
      .getByRole('button', { name: 'Place', exact: true })
      .click();
    await handles.nth(index).click();
  }
  await button('Save course').click();
  await page.getByText('Course designer changes saved').waitFor();

  // The guide opens the live map, although the dashboard was opened before there was a course.
  const pins = page.locator('.live-tracking-checkpoint-pin');
  await call('SaveEventConfiguration', { event_token, event_info: { welcome_guide: { dismissed: false } } });
  await button('Open predictive tracking').click();
  await pins.first().waitFor();
  await button('Dashboard').click();
  await button('Live Map').click();
  await expect.poll(() => pins.count()).toBe(3);
  const [halfWay, finish] = [await middleOf(pins.nth(1)), await middleOf(pins.nth(2))];
  if (!(await page.getByRole('menuitem', { name: 'Simulate' }).isVisible()))
    await button('Open menu').click();
  await page.getByRole('menuitem', { name: 'Simulate' }).click();
  const simulator = page.getByRole('region', { name: 'Race simulation' });
  await simulator.getByRole('combobox').click();
  const race = page.getByRole('option', { name: '10K' });
  if ((await race.getAttribute('aria-selected')) !== 'true') await race.click();
  await page.keyboard.press('Escape');
  await button('50×').click();
  await simulator.getByRole('button', { name: 'Start' }).click();
  await simulator.getByRole('button', { name: 'Expand' }).click();

  // Waits until the leader is between the half-way point and the finish.
  const dots = page.getByRole('img', { name: /^#\d+ Runner/ });
  const leader = async () => {
    const [first] = (await call('GetClassicalRaceProgress', { event_token, race_token }))!.items!;
    return page.getByRole('img', { name: `#${first!.bib} ${first!.name}`, exact: true });
  };
  await expect.poll(() => dots.count()).toBe(10);
  await expect.poll(async () => middleOf(await leader())).toBeGreaterThan(halfWay + 40);
  await simulator.getByRole('button', { name: 'Pause' }).click();
  expect(await middleOf(await leader())).toBeLessThan(finish - 10);
  await simulator.getByRole('button', { name: 'Collapse' }).click();
  await (await leader()).dispatchEvent('click');
  const card = page.getByRole('tooltip', { name: /^#\d+ Runner/ });
  expect(await card.innerText()).toMatch(/RACE LEADER[^]*Half way[^]*Finish/);

  await button('Dashboard').click();
  await page
    .getByRole('row')
    .getByText(/Runner \d+/)
    .first()
    .dblclick();
  await page.getByRole('tab', { name: 'Race', exact: true }).dispatchEvent('click');
  const panel = page.getByRole('region', { name: 'Live tracking' });
  await expect.poll(() => panel.innerText()).toMatch(/Last\s+Half way\s+Next\s+Finish[^]*PROJECTED/);
}, 240_000);
