/*
 * Tests how UpdateChecker limits its requests and how UpdateSimulator plays its scenarios. The
 * checker runs on fake timers with stubbed requests, the simulator on a temporary directory with
 * no delay.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, it, onTestFinished, vi } from 'vitest';
import { UpdateChecker } from './UpdateChecker';
import { UpdateSimulator } from './UpdateSimulator';

const common = {
  currentVersion: '1.1.8',
  channel: { releasesUrl: 'https://example.com/tvk', apiUrl: 'https://example.com/releases' },
  onChange() {},
  warn() {},
};

it('checks for updates at most once a minute', async () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  // The first request succeeds and later ones fail, so checkFailed below can only come from a
  // second request.
  const fetchReleases = vi.fn().mockResolvedValueOnce([]).mockRejectedValue(new Error('offline'));
  const checker = new UpdateChecker({
    ...common,
    enabled: true,
    platform: 'win32',
    architecture: 'x64',
    fetchReleases,
    // An unreadable cache must not keep the checker from starting.
    readCache: () => Promise.reject(new Error('unreadable')),
    writeCache: async () => {},
    openExternal() {},
  });
  await checker.start();
  // The start, two simultaneous checks and 59 more seconds may cause one request in total.
  const [{ lastCheckedAt }] = await Promise.all([checker.check(), checker.check()]);
  await vi.advanceTimersByTimeAsync(59_000);
  expect(fetchReleases).toHaveBeenCalledTimes(1);

  await vi.advanceTimersByTimeAsync(6 * 3600 * 1000);
  // The failed request must leave lastCheckedAt at the time of the first one.
  expect(await checker.getState()).toMatchObject({ checkFailed: true, checking: false, lastCheckedAt });
  checker.stop();
  // A timer left after stop() would be counted here.
  expect(vi.getTimerCount()).toBe(0);
});

it('simulates available, missing and installed updates', async () => {
  const directory = mkdtempSync(join(tmpdir(), 'tvk-updates-'));
  onTestFinished(() => rmSync(directory, { recursive: true }));
  const start = () => new UpdateSimulator({ ...common, directory, target: 'linux-x64', delayMs: 0 });
  const simulator = start();
  const play = (scenario: string) => simulator.configure({ scenario, target: 'darwin-arm64' });

  expect((await simulator.check()).release?.assetName).toMatch(/Setup-1\.1\.9\.exe$/);
  expect(await play('missing-installer')).toMatchObject({ release: null, checkFailed: false });
  expect(await simulator.openRelease(true)).toBe(false);
  expect(await play('installed')).toMatchObject({ release: null, installedRelease: { version: '1.1.9' } });
  await expect(play('other')).rejects.toThrow('Invalid update simulator settings');
  await play('available');
  await play('offline');

  // A second simulator on the same directory still plays 'offline' and knows release 1.1.9, so
  // both must outlive the first instance.
  expect(await start().check()).toMatchObject({ checkFailed: true, release: { version: '1.1.9' } });
});
