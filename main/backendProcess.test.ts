import { describe, expect, it, vi } from 'vitest';
import { backendEnvironment, backendHeapLimitMb, stopBackendForProfileSwitch } from './backendProcess';
import { FakeScript } from './shell/FakeShell';

it.each([
  ['1024', 2048],
  ['4096.9', 4096],
  ['0', 3072],
  ['-5', 3072],
  ['abc', 3072],
  ['Infinity', 3072],
  ['', 3072],
  [undefined, 3072],
])('limits the heap for TVK_BACKEND_MAX_OLD_SPACE_MB=%s to %i MB', (value, limit) => {
  expect(backendHeapLimitMb({ TVK_BACKEND_MAX_OLD_SPACE_MB: value })).toBe(limit);
});

it('passes its environment variables to the backend', () => {
  const place = { packaged: false, diagnosticsDirectory: '/d', diagnosticsSessionId: 'SES-1' };
  const inherited = { PATH: '/bin', TVK_LIVE_TIMING_V2: '', TVK_PACKAGED: 'true' };
  expect(backendEnvironment(inherited, { ...place, dataFolder: '/profile/data' })).toMatchObject({
    PATH: '/bin',
    TVK_LIVE_TIMING_V2: 'enabled',
    TVK_PACKAGED: 'false',
    TVK_DATA_DIR: '/profile/data',
    TVK_STAGE_PROFILE_DIR: '/profile',
    TVK_DIAGNOSTICS_SESSION_ID: 'SES-1',
  });
});

describe('stopping the backend to switch accounts', () => {
  type Reply = { requestId?: string; error?: string } | null;

  async function stop(reply: Reply, exitCode: number | null): Promise<string> {
    const backend = new FakeScript({ heapLimitMb: 1, workingFolder: '', env: {} });
    const outcome = stopBackendForProfileSwitch(backend, 50).then(
      () => 'stopped',
      (error: Error) => error.message,
    );
    const { requestId } = backend.sent[0] as { requestId: string };
    if (reply) backend.emit('message', { type: 'tvk-account-profile-stopped', requestId, ...reply });
    if (exitCode !== null) backend.end(exitCode);
    const result = await outcome;
    expect(backend.listenerCount('message')).toBe(0);
    return result;
  }

  it.each([
    ['stops', {}, 0, 'stopped'],
    ['agrees to stop, but exits with an error', {}, 3, 'ACCOUNT_PROFILE_CLOSE_FAILED'],
    ['exits without a reply', null, 0, 'ACCOUNT_PROFILE_CLOSE_FAILED'],
    ['replies to another request', { requestId: 'other' }, null, 'ACCOUNT_PROFILE_CLOSE_PENDING'],
    ['is timing a race', { error: 'ACCOUNT_PROFILE_TIMING_ACTIVE' }, null, 'ACCOUNT_PROFILE_TIMING_ACTIVE'],
    ['refuses for another reason', { error: 'OTHER' }, null, 'ACCOUNT_PROFILE_CLOSE_FAILED'],
  ])(
    'reports whether the accounts can be switched when the backend %s',
    async (_case, reply, exitCode, outcome) => {
      expect(await stop(reply, exitCode)).toBe(outcome);
    },
  );

  it('fails immediately if the backend has already exited', async () => {
    const backend = new FakeScript({ heapLimitMb: 1, workingFolder: '', env: {} });
    backend.end(1);
    const send = vi.spyOn(backend, 'send');
    await expect(stopBackendForProfileSwitch(backend)).rejects.toThrow('ACCOUNT_PROFILE_BACKEND_UNAVAILABLE');
    expect(send).not.toHaveBeenCalled();
  });
});
