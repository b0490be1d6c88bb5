/*
 * Checks that race results reach the public web page, by a manual publish and by automatic
 * publishing, and that a deleted team cup disappears from it. The tests start from a prepared race
 * with three runners, switch on publishing in the interface, and then fetch the public link
 * directly, outside the application. The last test kills the cloud process and starts another on
 * the same data to prove that results recorded in between are caught up.
 */
import { spawn, type ChildProcess } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { createDefaultTeamCup } from '../renderer/domain/rules/teamCup';
import { processesOf, startApplication, type RunningApplication } from './support/application';
import { button } from './support/operator';
import { portsEnvironment } from '../settings/testPorts';
import { openPreparedRace, startWithFinish, type PreparedRace } from './support/preparedRace';

/** Automatic publication waits several seconds before it publishes, and before it retries after a failure. */
const PUBLISHING_TIMEOUT = { timeout: 40_000 };

let application: RunningApplication;
let page: Page;
let race: PreparedRace;
/**
 * Set by the test that restarts the cloud and left undefined by the others, hence the optional
 * call in the cleanup. The test spawns this process itself, so it also has to kill it.
 */
let restartedCloud: ChildProcess | undefined;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  race = await openPreparedRace(application, 3);
});
afterEach(async () => {
  restartedCloud?.kill();
  await application?.stop();
});

/** The returned function reads the public page. */
async function publishEvent() {
  const offer = page.getByRole('switch', { name: 'Publish event' });
  // The switch may be out of sight, in which case the publish button has to be clicked first to
  // reveal it.
  if (!(await offer.isVisible())) await button('Publish to TAVIK Omnivo').click();
  await offer.click();
  await button('Accept').click();
  const link = await page.getByRole('link', { name: /\/event\/city-run-/ }).innerText();
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  // Style blocks, tags and runs of white space each collapse into one space, so table cells become
  // plain words: "<td>1</td><td>2</td>" reads as " 1 2 ". The page is fetched anew on each call,
  // which lets the tests poll the function.
  return async () => (await (await fetch(link)).text()).replace(/(<style>[^<]*|<[^>]*>|\s)+/g, ' ');
}

async function publishAutomatically() {
  // The event is published first, because this step yields the link that the returned reader
  // needs.
  const publicPage = await publishEvent();
  await page.getByRole('switch', { name: 'Auto publish' }).click();
  return publicPage;
}

it('publishes the results of a race from its results tab', async () => {
  const publicPage = await publishEvent();
  await page.keyboard.press('Escape');
  const finish = await startWithFinish(race);
  await finish('2', '10:41:07');
  await button('Results').click();
  await page.getByRole('listitem').getByTitle('10K', { exact: true }).click();
  await page.keyboard.press('Escape');
  // The result must be on the podium before the click on Publish, otherwise the publication could
  // go out without the finisher.
  await page.getByRole('region', { name: 'Podiums' }).getByText('Runner 2').waitFor();
  await button('Publish').click();
  await page.getByText('Leaderboard results published to Cloud').waitFor();
  await expect.poll(publicPage, PUBLISHING_TIMEOUT).toContain('1 2 Runner 2 M 1 41:07');
});

it('removes a deleted team cup from the public page', async () => {
  const { call, event_token, race_token } = race;
  // The bibs become 10, 11 and 12. The finish loop below also uses them as minutes, so these three
  // finish at 10:10:00, 10:11:00 and 10:12:00.
  const participants = ['F', 'M', 'M'].map((gender, index) => ({
    bib: `1${index}`,
    name: 'Owl',
    gender,
    team: 'Owls',
  }));
  await call('NewParticipantsFromList', { event_token, race_token, participants, clean: false });
  const finish = await startWithFinish(race);
  for (const { bib } of participants) await finish(bib, `10:${bib}:00`);
  // The defaults are spread first, so the name and the race rules given here replace the default
  // ones.
  const team_cup = { ...createDefaultTeamCup(), name: 'Club Cup', raceRules: [{ raceToken: race_token }] };
  await call('SaveTeamCup', { event_token, team_cup });
  const publicPage = await publishEvent();
  await page.keyboard.press('Escape');
  await button('Team Cups').click();
  await page.getByText('1 team eligible').click();
  await page.keyboard.press('Escape');
  await button('Publish').click();
  await page.getByText('Leaderboard results published to Cloud').waitFor();
  // This first check proves that the cup was public. Without it, the final check for its absence
  // would pass even if the cup had never been published.
  expect(await publicPage()).toMatch(/Club Cup.* 1 Owls/);

  await button('Team Cups').click();
  await button('Edit Club Cup').click();
  await button('Delete').click();
  await page.getByText('Team cup deleted').waitFor();
  // Publish is not clicked again after the deletion, so the page has to change without a further
  // manual step.
  await expect.poll(publicPage, PUBLISHING_TIMEOUT).not.toContain('Club Cup');
});

it('publishes a new finisher automatically', async () => {
  const publicPage = await publishAutomatically();
  await page.getByRole('img', { name: 'Websocket connected' }).waitFor();
  const finish = await startWithFinish(race);
  await finish('2', '10:41:07');
  await expect.poll(publicPage, PUBLISHING_TIMEOUT).toContain('1 2 Runner 2 M 1 41:07');
  await page.getByText(/Auto published #\d/).waitFor();
  // A manual publish shows a message that contains this text. A count of zero means that the
  // automatic publication did not show it too.
  expect(await page.getByText('published to Cloud').count()).toBe(0);
});

// The test can find the stand-in's process only on Linux.
it.runIf(process.platform === 'linux')(
  'publishes the missing results once the cloud is reachable again',
  async () => {
    const publicPage = await publishAutomatically();
    const finish = await startWithFinish(race);
    // On Linux this file holds the command line of a process, which tells the cloud process apart
    // from the others that belong to the profile folder.
    const isStandIn = (pid: string) => readFileSync(`/proc/${pid}/cmdline`, 'utf8').includes('cloud.js');
    process.kill(Number(processesOf(application.profileFolder).find(isStandIn)), 'SIGKILL');

    // This finish is recorded while the cloud is down, so it is the result that has to be
    // published later.
    await finish('3', '10:39:00');
    await page.getByText('Auto publish error').waitFor(PUBLISHING_TIMEOUT);
    await page.getByRole('img', { name: /Websocket disconnected/ }).waitFor();

    // The ports and the data folder must be the ones the killed process used. Otherwise the link
    // read earlier would not lead to the same event. Later entries override those from
    // process.env.
    const env = {
      ...process.env,
      ...portsEnvironment,
      TVK_CLOUD_DIR: join(application.profileFolder, 'cloud'),
    };
    restartedCloud = spawn(process.execPath, ['dist/programs/cloud.js'], { env, stdio: 'ignore' });
    await expect.poll(publicPage, PUBLISHING_TIMEOUT).toContain('1 3 Runner 3 M 1 39:00');
    // The error has to vanish by itself once publishing works again; nothing in the test dismisses
    // it.
    await page.getByText('Auto publish error').waitFor({ state: 'detached' });
    await page.getByRole('img', { name: 'Websocket connected' }).waitFor(PUBLISHING_TIMEOUT);
  },
);
