import { spawn } from 'node:child_process';
import { once } from 'node:events';
import type { Page } from 'playwright-core';
import { afterEach, beforeEach, expect, it } from 'vitest';
import { beginRecording, readPlaylist } from '../cloud/cameras/practice/practiceCamera';
import { startApplication, type RunningApplication } from './support/application';
import { addCloudDevice, button, dialogsClosed, type } from './support/operator';
import { portsEnvironment, settings } from '../settings/testPorts';
import { openPreparedRace, startWithFinish } from './support/preparedRace';

/**
 * Three two-second segments at ten frames per second. The brightness of a frame shows its time. The frames are not
 * stored in display order, as in the videos of real cameras.
 */
const CLOCK = 'e2e/support/clock-footage/clock.m3u8';
/** The venue is at UTC+5:30. */
const at = (time: string) => Date.parse(`2026-05-01T${time}+05:30`);

let application: RunningApplication;
let page: Page;
let key: string;
let recording: Awaited<ReturnType<typeof beginRecording>>;

beforeEach(async () => {
  application = await startApplication();
  page = application.page;
  const browser = await page.context().newCDPSession(page);
  await browser.send('Emulation.setTimezoneOverride', { timezoneId: 'Asia/Kolkata' });
  const finish = await startWithFinish(await openPreparedRace(application, 4));
  await finish('1', '10:40:01');
  await finish('2', '10:40:30');
  await finish('3', '10:41:03');
  await finish('4', '10:20:00');
  key = await addCloudDevice(application, 'Finish camera', 'Vistrel');
});
afterEach(() => application?.stop());

const dock = () => page.getByRole('region', { name: 'Race Videos' });
const card = () => page.getByRole('article', { name: 'Finish camera' });
const entry = (name: string) => page.getByRole('menuitem', { name });
const shows = (text: string) => dock().getByText(text).first().waitFor();

/** Computed from the brightness of the picture. */
const secondOnScreen = () =>
  page.evaluate(() => {
    const video = document.querySelector('video');
    if (!video || video.readyState < video.HAVE_CURRENT_DATA) return null;
    const canvas = document.createElement('canvas').getContext('2d')!;
    canvas.drawImage(video, 0, 0);
    const brightnessOfAFrame = (3 * 255) / 219;
    return Math.round(canvas.getImageData(4, 4, 1, 1).data[1]! / brightnessOfAFrame) / 10;
  });

async function watchPassing(raceTime: string) {
  await page.getByRole('gridcell', { name: raceTime }).first().click({ button: 'right' });
  await entry('Watch video').click();
}

async function assignAndRecord() {
  await button('Devices').click();
  await page.getByText('No devices assigned to the event').waitFor();
  expect(await dock().count()).toBe(0);

  await button('Cloud devices').click();
  await page.getByText('Finish camera').click();
  await page.getByLabel('Assign checkpoint').fill('Finish');
  await type('[Enter]');
  await button('Save').click();
  await dialogsClosed();
  await page.keyboard.press('Escape');
  await card().getByText('No active recording').waitFor();

  const [first, second] = readPlaylist(CLOCK);
  recording = await beginRecording(settings.cloudUrl, key);
  await recording.upload(first!, at('10:40:00'));
  await recording.upload(second!, at('10:41:00'));
  await card().getByRole('button', { name: 'Watch' }).click();
  await shows('Safely recorded: 0m 4s');
  await expect.poll(async () => (await secondOnScreen()) ?? 0).toBeGreaterThan(3);
  await card().getByText('Recording', { exact: true }).waitFor();
  await button('Close video dock').click();
}

/** One passing has footage, one is in a gap, one is before the recording, and the footage of one arrives late. */
async function openPassings() {
  await button('Event Dashboard').click();
  await watchPassing('40:01');
  await expect.poll(secondOnScreen).toBe(1);
  await shows('2026-05-01 05:10:01');

  await watchPassing('40:30');
  await shows('No footage was recorded at this time.');
  await button('Next recorded interval').click();
  await shows('2026-05-01 05:11:0');

  await watchPassing('20:00');
  await shows('No footage was recorded at this time.');
  expect(await page.locator('video').count()).toBe(0);

  await watchPassing('41:03');
  await shows('Footage for this time is not stored yet.');
  await recording.upload(readPlaylist(CLOCK)[2]!, at('10:41:02'));
  await expect.poll(secondOnScreen).toBe(5);
  await shows('2026-05-01 05:11:03');
}

async function playOn() {
  await button('Play video').click();
  await shows('Buffering…');
  await recording.upload(readPlaylist(CLOCK)[0]!, at('10:41:04'));
  await shows('2026-05-01 05:11:05');
  await watchPassing('41:03');
  await expect.poll(secondOnScreen).toBe(5);
}

/** The video returns to the same picture after a denied request, an unreachable server, and being minimized. */
async function recoverFromFailures() {
  await page.route('**/playback/**', (route) =>
    route.continue({ headers: { ...route.request().headers(), authorization: 'Bearer old' } }),
  );
  await shows('Playback access expired or was denied.');
  await page.route('**/playback/**', (route) => route.abort());
  await shows('Could not load this recording.');
  expect(await secondOnScreen()).toBeNull();
  await page.unrouteAll();
  await expect.poll(secondOnScreen).toBe(5);

  await button('Minimize video').click();
  await expect.poll(secondOnScreen).toBeNull();
  await page.route('**/*.m3u8', (route) => route.continue({ headers: { authorization: 'Bearer old' } }), {
    times: 1,
  });
  await button('Expand video').click();
  await expect.poll(secondOnScreen).toBe(5);
  await shows('Replay · Paused');
}

/** The footage of the finish must stay available there after the camera moves to another checkpoint. */
async function endAndMove() {
  await button('Camera actions').click();
  await entry('End recording').click();
  await button('End recording').click();
  await dialogsClosed();
  await shows('No active recording');
  await button('Close video dock').click();

  await page.getByRole('tab', { name: 'Devices' }).click();
  await card().getByRole('button', { name: 'More' }).click();
  await entry('Change checkpoint').click();
  await page.getByLabel('Assign checkpoint').fill('Half way');
  await type('[Enter]');
  await button('Save').click();
  await dialogsClosed();
  await page.getByRole('tab', { name: 'Event Dashboard' }).click();
  await watchPassing('40:01');
  await expect.poll(secondOnScreen).toBe(1);
  await dock().getByText('Finish', { exact: true }).waitFor();
  await button('Close video dock').click();
}

async function filmAndRemove() {
  const camera = spawn(process.execPath, ['dist/programs/camera.js', CLOCK, '--key', key], {
    env: { ...process.env, ...portsEnvironment },
  });
  expect(await once(camera, 'exit')).toEqual([0, null]);
  await page.getByRole('tab', { name: 'Devices' }).click();
  await card().getByText('2', { exact: true }).waitFor();

  await card().getByRole('button', { name: 'More' }).click();
  await entry('Remove from event').click();
  await button('Remove from event').click();
  await page.getByText('No devices assigned to the event').waitFor();
}

it('records the finish and shows the video of a passing', { timeout: 240_000 }, async () => {
  await assignAndRecord();
  await openPassings();
  await playOn();
  await recoverFromFailures();
  await endAndMove();
  await filmAndRemove();
});
