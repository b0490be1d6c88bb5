// @vitest-environment happy-dom
import { expect, it, onTestFinished, vi } from 'vitest';
import { createVistrelPlaybackAccess } from './playbackAccess';
import { VideoController } from './VideoController';

/** The test browser has no media source extensions, so the controller uses native playback. */
function controllerOn(canPlay: CanPlayTypeResult) {
  const video = document.createElement('video');
  video.canPlayType = () => canPlay;
  let grants = 0;
  // Each call returns the next token, `token1` and then `token2`, so the URL shows which grant was
  // used.
  const requestGrant = async () => ({
    recordingId: 'r1',
    baseUrl: 'https://example.org/r1/',
    token: `token${++grants}`,
    serverTime: '2001-01-01T00:00:00Z',
    expiresAt: '2001-01-01T00:05:00Z',
  });
  const access = createVistrelPlaybackAccess(requestGrant, 'r1');
  const onError = vi.fn();
  const controller = new VideoController(video, access, { onError, onState() {}, onTime() {} });
  onTestFinished(() => controller.close());
  return { video, access, controller, onError };
}

it('continues at the same position after the token is renewed', async () => {
  const { video, access, controller } = controllerOn('maybe');
  controller.open({ path: 'index.m3u8', paused: true });
  await expect.poll(() => video.src).toBe('https://example.org/r1/index.m3u8?token=token1');
  // Until this event, `snapshot` returns the requested source, and the position set below would
  // have no effect on it.
  video.dispatchEvent(new Event('loadedmetadata'));
  video.currentTime = 42;

  // `token1` is still valid for minutes, so the renewal has to be forced. Otherwise `renew` would
  // find the same token and keep the URL.
  await access.get(true);
  await controller.renew();
  await expect.poll(() => video.src).toContain('token2');
  // The test sends no second metadata event, so the position comes from the source with which the
  // video was reopened.
  expect(controller.snapshot()).toMatchObject({ position: 42, paused: true });
});

it('keeps the requested position if the video fails to load', async () => {
  const { controller, onError } = controllerOn('');
  controller.open({ path: 'index.m3u8', position: 42 });
  await expect.poll(() => onError.mock.lastCall).toEqual([new Error('VISTREL_PLAYBACK_UNSUPPORTED')]);
  // The failure has already stopped the controller, so this is the place that `stop` saved.
  expect(controller.snapshot()?.position).toBe(42);
});
