import { join } from 'node:path';
import { afterEach, expect, it } from 'vitest';
import { addTestJudge } from '../cloud/testing/testJudge';
import { startApplication, type RunningApplication } from './support/application';
import { button, type } from './support/operator';
import { settings } from '../settings/testPorts';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

let application: RunningApplication;
afterEach(() => application?.stop());

it('applies a penalty from a judge exactly once', async () => {
  application = await startApplication();
  const { page } = application;
  const race = await openPreparedRace(application, 3);
  const { call, event_token } = race;
  const finish = await startWithFinish(race);
  await finish('1', '10:40:00');
  await finish('2', '10:40:20');

  const { company_api_token, checkpoints } = await call('GetEventConfiguration', { event_token });
  const cloud = { url: settings.cloudUrl, folder: join(application.profileFolder, 'cloud') };
  const judge = addTestJudge(cloud, company_api_token!, null);
  // Index 1 is the checkpoint called "Half way", the name that the log shows beside the judge.
  const device = { checkpoints: [checkpoints![1]!.checkpoint_token], bounce_time: 10 };
  expect(await call('AddCloudDevice', { event_token, device_token: judge.device_token, device })).toBe(
    'SUCCESS',
  );
  await page.getByRole('img', { name: 'Websocket connected' }).waitFor();
  // The side menu covers the dock.
  await page.keyboard.press('Escape');

  const penalty = {
    action_id: '1',
    action_type: 'PENALTY_BONUS',
    bib: '1',
    seconds: 30,
    judge_name: 'Bo',
    reason: 'Cut the corner',
  };
  await judge.post(penalty);
  // The same action_id marks this as a repeat, not as a second penalty.
  await judge.post(penalty);
  const dock = page.getByRole('region', { name: 'Race Notifications' });
  // Playwright rejects a wait that matches two elements, so a doubled entry would fail here.
  await dock.getByText('#1 · Runner 1').waitFor();
  await dock.getByText('#1 · Runner 1').click();
  await expect
    .poll(() => dock.getByRole('log').innerText())
    .toMatch(/\+30s[^]*Bo • Half way\s+Cut the corner/);
  // Runner 1 finished in 40:00 and falls behind the 40:20 of runner 2 with 40:30. A penalty
  // applied twice would show 41:00.
  const secondRow = page.locator('.ag-row[row-index="1"]');
  const second = async () => (await secondRow.allInnerTexts()).join(' ');
  await expect.poll(second).toMatch(/Runner 1[^]*40:30/);

  // Sending a message refetches all actions of the judges, including the penalty.
  await button('Team Chat').click();
  await dock.getByRole('textbox').click();
  await type('Seen, thank you[Enter]');
  await dock.getByRole('log').getByText('Seen, thank you').waitFor();
  expect(await judge.chat()).toEqual(['Race control: Seen, thank you']);
  await dock.getByText('Race Notifications (2)').waitFor();
  const runner = (await call('GetParticipantsList', { event_token })).find(({ bib }) => bib === '1');
  expect(runner?.penalty_or_reward_time_seconds).toBe(30);
});
