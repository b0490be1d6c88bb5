import type { Locator, Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { startApplication, type RunningApplication } from './support/application';
import { button, type } from './support/operator';
import { openPreparedRace, type PreparedRace } from './support/preparedRace';

const RUNNERS = 12;

let application: RunningApplication;
let page: Page;
let call: PreparedRace['call'];
let event_token: string;
let race_token: string;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  ({ call, event_token, race_token } = await openPreparedRace(application, RUNNERS));
});
afterEach(() => application?.stop());

const group = (name: string) => page.getByRole('group', { name, exact: true });
const row = (text: string) =>
  page.getByRole('region', { name: 'Passings' }).getByRole('row').filter({ hasText: text });
const countsOf = async (checkpoint: string) => /\d+ \/ \d+/.exec(await group(checkpoint).innerText())?.[0];
const storedPassings = () => call('GetPassingsFeed', { event_token });

async function totalsOnScreen(): Promise<number[]> {
  const text = await page.getByRole('tabpanel').innerText();
  return [/^Passings\s+(\d+)$/m, /\d+ of (\d+)/].map((pattern) => Number(pattern.exec(text)?.[1]));
}

async function choose(passing: Locator, entry: string): Promise<void> {
  await passing.click({ button: 'right' });
  await page.getByRole('menuitem', { name: entry }).click();
}

/** The returned function sends a reading for a chip or bib. */
async function startRace(process_passings: boolean) {
  await call('SaveRace', {
    event_token,
    race_token,
    race: { process_passings, start_timestamp: '2026-05-01T10:00:00.000Z' },
  });
  const checkpoints = await call('GetCheckpointsList', { event_token });
  return (checkpoint: string, time: string, chipOrBib: { bib?: string; chip?: string }) => {
    const { checkpoint_token } = checkpoints.find(({ name }) => name === checkpoint)!;
    return call('AddPassingExt', {
      passing: { event_token, checkpoint_token, timestamp: `2026-05-01T${time}.000Z`, ...chipOrBib },
    });
  };
}

it('updates the number of passings after each reset', async () => {
  const [{ checkpoints }] = (await call('GetRacesList', { event_token })) as [{ checkpoints: object[] }];
  const course = checkpoints.map((place) =>
    Object.fromEntries(Object.entries(place).filter(([name]) => /^(checkpoint_|lap_id)/.test(name))),
  );
  await call('NewRace', {
    event_token,
    race: { name: '5K', timing_format: 'CLASSICAL', checkpoints: course },
  });
  const second = (await call('GetRacesList', { event_token })).find(({ name }) => name === '5K')!.race_token;
  const participants = ['101', '102', '103'].map((bib) => ({ bib, name: `Walker ${bib}` }));
  await call('NewParticipantsFromList', { event_token, race_token: second, participants, clean: false });

  await button('Event Dashboard').click();
  await page.getByText('No passings to show').waitFor();
  if (!(await page.getByRole('menuitem', { name: 'Simulate' }).isVisible()))
    await button('Open menu').click();
  await page.getByRole('menuitem', { name: 'Simulate' }).click();
  const simulator = page.getByRole('region', { name: 'Race simulation' });
  await simulator.getByRole('combobox').click();
  await type('10K[Enter]5K[Enter]');
  await page.keyboard.press('Escape');
  await button('50×').click();
  await simulator.getByRole('button', { name: 'Start' }).click();

  await row('VALID').first().waitFor();
  await button('Show race clocks').click();
  await expect
    .poll(() => page.getByRole('region', { name: 'Race clocks' }).getByText('Simulation time').count())
    .toBe(2);
  await page.getByRole('region', { name: 'Race clocks' }).getByRole('button', { name: 'Collapse' }).click();
  await expect.poll(() => simulator.innerText(), { timeout: 120_000 }).toContain('Simulation completed');

  const stored = await storedPassings();
  const finishers = stored.filter((passing) => passing.lap_id === 9999 && passing.status === 'VALID').length;
  expect(finishers).toBe(13);
  await expect.poll(totalsOnScreen).toEqual([stored.length, stored.length]);
  await expect.poll(() => countsOf('Half way')).toBe('13 / 2');
  const finishTiles = page.getByRole('region', { name: 'Races' }).getByRole('group', { name: 'Finish' });
  await expect
    .poll(async () => (await finishTiles.allInnerTexts()).map((text) => text.split(/\n+/)[1]))
    .toEqual(['10', '3']);

  // Another window resets one race while the dashboard's tab is hidden. Then the simulator resets both races.
  await page.getByRole('tab', { name: '10K' }).click();
  await call('ResetRace', { event_token, race_token: second });
  await page.getByRole('tab', { name: 'Event Dashboard' }).click();
  const remaining = (await storedPassings()).length;
  await expect.poll(totalsOnScreen).toEqual([remaining, remaining]);
  await simulator.getByRole('button', { name: 'Expand' }).click();
  await simulator.getByRole('button', { name: 'Reset' }).click();
  await expect.poll(totalsOnScreen).toEqual([0, 0]);
}, 300_000);

it('counts ignored passings after they are reprocessed', async () => {
  const read = await startRace(false);
  await button('Event Dashboard').click();
  await read('Start', '10:00:05', { bib: '7' });
  await row('RACE_CLOSED').waitFor();
  await page.getByRole('region', { name: 'Races' }).getByRole('switch').click();
  await page.getByText('Race status saved').waitFor();
  await choose(row('RACE_CLOSED'), 'Reprocess passing');
  await expect.poll(() => countsOf('Start')).toBe('1 / 11');

  await read('Half way', '10:20:00', { bib: '7' });
  await read('Finish', '10:40:00', { chip: 'STRAY7' });
  await row('STRAY7').waitFor();
  await row('Half way').dblclick();
  await page.getByRole('textbox', { name: /^Chip/ }).fill('STRAY7');
  await button('Save').click();
  await page.getByText('All changes saved').waitFor();
  await page.getByRole('complementary').getByRole('button', { name: 'Close' }).click();
  await choose(row('Finish').filter({ hasText: 'Runner 7' }), 'Reprocess passing');
  await expect.poll(() => row('Finish').count()).toBe(2);

  const { items } = await call('GetClassicalRaceProgress', { event_token, race_token });
  expect(items).toMatchObject([
    { bib: '7', participant_status: 'FINISH', current_race_time_millis: 2_400_000 },
  ]);
  await expect.poll(() => page.getByRole('region', { name: 'Races' }).innerText()).toMatch(/#7[^]*40:00/);
});

it('keeps the passings in place if a new one arrives while the operator is scrolling down', async () => {
  const read = await startRace(true);
  for (let bib = 1; bib <= RUNNERS; bib += 1) {
    await read('Start', '10:00:05', { bib: String(bib) });
    await read('Half way', `10:${20 + bib}:00`, { bib: String(bib) });
  }
  await button('Event Dashboard').click();
  const topOf = async (text: string) => (await row(text).boundingBox())?.y;
  await row('10:32:00').hover();
  const before = await topOf('10:28:00');
  await page.mouse.wheel(0, 100);
  await expect.poll(() => topOf('10:28:00')).toBe(before! - 100);

  await read('Finish', '10:50:00', { bib: '12' });
  await expect.poll(async () => (await totalsOnScreen())[0]).toBe(2 * RUNNERS + 1);
  // When the deleted passing disappears, the list has been updated.
  const deleted = (await storedPassings()).find(({ timestamp }) => timestamp?.includes('10:27:00'))!;
  await call('DeletePassings', {
    event_token,
    participant_token: '-',
    passing_tokens: [deleted.passing_token],
  });
  await row('10:27:00').waitFor({ state: 'detached' });
  expect(await topOf('10:28:00')).toBe(before! - 100);
  await page.mouse.wheel(0, -100);
  await row('10:50:00').waitFor();
});

it('resets only the selected checkpoint', async () => {
  const read = await startRace(true);
  for (const bib of ['1', '2', '3']) {
    await read('Start', `10:00:0${bib}`, { bib });
    await read('Half way', `10:2${bib}:00`, { bib });
  }
  await button('Races').click();
  await button('Half way').click();
  await expect.poll(() => countsOf('Half way')).toBe('3 / 9');
  await choose(row('Runner 1'), 'Set passing as Invalidated by user');
  await expect.poll(() => countsOf('Half way')).toBe('2 / 10');

  const { passing_token } = (await storedPassings())[0]!;
  await call('DeletePassings', { event_token, participant_token: '-', passing_tokens: [passing_token] });
  await row('Runner 3').waitFor({ state: 'detached' });
  await expect.poll(() => countsOf('Half way')).toBe('1 / 11');

  expect(await button('Reset checkpoint').isDisabled()).toBe(true);
  await group('Half way').getByRole('switch').click();
  await page.getByText('Checkpoint status updated').waitFor();
  await button('Reset checkpoint').click();
  await button('Accept').click();
  await page.getByText('No passings to show').waitFor();
  await expect.poll(() => countsOf('Half way')).toBe('0 / 12');
  expect((await storedPassings()).map((passing) => passing.checkpoint_name)).toEqual([
    'Start',
    'Start',
    'Start',
  ]);

  await button('Checkpoints').click();
  await button('Races: Start').click();
  await page.getByRole('button').filter({ hasText: '10K' }).click();
  await page.getByRole('tab', { name: 'Start [10K]' }).waitFor();
  await expect.poll(() => row('VALID').count()).toBe(3);
});
