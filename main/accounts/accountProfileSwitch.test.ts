import { EventEmitter } from 'node:events';
import { beforeEach, describe, expect, it, vi } from 'vitest';
import { createMainProcessState } from '../MainProcessState';
import { handleCommitAccountProfile, type AccountProfileServices } from './accountProfileSwitch';

class FakeBackend extends EventEmitter {
  connected = true;
  exitCode: number | null = null;
  signalCode: string | null = null;
  answer: { error?: string; exitCode?: number | null; signal?: string } = {};

  send({ requestId }: { requestId: string }) {
    const { error, exitCode, signal = null } = this.answer;
    queueMicrotask(() => {
      this.emit('message', { type: 'tvk-account-profile-stopped', requestId, error });
      if (exitCode === undefined) return;
      this.exitCode = exitCode;
      this.signalCode = signal;
      this.emit('exit', exitCode, signal);
    });
  }
}

let backend: FakeBackend;
let services: AccountProfileServices;
let rollBack: ReturnType<typeof vi.fn>;
let watchdog: Record<
  'startWatchdog' | 'stopWatchdog' | 'setPageReady' | 'showBackendStoppedDialog',
  ReturnType<typeof vi.fn>
>;
let shell: Record<'relaunch' | 'requestQuit', ReturnType<typeof vi.fn>>;

beforeEach(() => {
  backend = new FakeBackend();
  rollBack = vi.fn();
  watchdog = {
    startWatchdog: vi.fn(),
    stopWatchdog: vi.fn(),
    setPageReady: vi.fn(),
    showBackendStoppedDialog: vi.fn(async () => {}),
  };
  shell = { relaunch: vi.fn(), requestQuit: vi.fn() };
  services = {
    backend,
    shell,
    watchdog,
    state: createMainProcessState('1'),
    diagnostics: {
      endSessionCleanly: vi.fn(),
      recordIncident: vi.fn(),
      mergeSessionContext: vi.fn(),
      log: console,
    },
    profiles: { activate: () => rollBack },
    launchArguments: ['--flag', 'tavik-kv://oauth/callback?code=1'],
  } as unknown as AccountProfileServices;
});

describe("switching to another account's data", () => {
  it('restarts the application without the sign-in callback URL', async () => {
    backend.answer = { exitCode: 0 };
    expect(await handleCommitAccountProfile(services, 'T')).toBe(true);
    expect(shell.relaunch).toHaveBeenCalledWith(['--flag']);
    await vi.waitFor(() => expect(shell.requestQuit).toHaveBeenCalled());
    expect(services.state).toMatchObject({ closeConfirmed: true, shuttingDown: true });
    expect(rollBack).not.toHaveBeenCalled();
  });

  it.each([
    {
      name: 'timing is active',
      answer: { error: 'ACCOUNT_PROFILE_TIMING_ACTIVE' },
      code: 'ACCOUNT_PROFILE_TIMING_ACTIVE',
      dialogs: 0,
    },
    {
      name: 'the backend is killed while it stops',
      answer: { exitCode: null, signal: 'SIGKILL' },
      code: 'ACCOUNT_PROFILE_CLOSE_FAILED',
      dialogs: 1,
    },
    {
      name: 'the backend crashes while it stops',
      answer: { exitCode: 3 },
      code: 'ACCOUNT_PROFILE_CLOSE_FAILED',
      dialogs: 1,
    },
  ])('keeps the current profile when $name', async ({ answer, code, dialogs }) => {
    backend.answer = answer;
    await expect(handleCommitAccountProfile(services, 'T')).rejects.toThrow(code);
    expect(rollBack).toHaveBeenCalledOnce();
    expect(services.state.profileSwitchInProgress).toBe(false);
    expect(watchdog.startWatchdog).toHaveBeenCalled();
    expect(watchdog.showBackendStoppedDialog).toHaveBeenCalledTimes(dialogs);
    expect(shell.relaunch).not.toHaveBeenCalled();
  });

  it('continues timing even if the pointer to the old profile cannot be restored', async () => {
    backend.answer = { error: 'ACCOUNT_PROFILE_STORAGE_BUSY' };
    rollBack.mockImplementation(() => {
      throw new Error('ACCOUNT_PROFILE_TRANSITION_CHANGED');
    });
    await expect(handleCommitAccountProfile(services, 'T')).rejects.toThrow(
      'ACCOUNT_PROFILE_TRANSITION_CHANGED',
    );
    expect(services.state.profileSwitchInProgress).toBe(false);
    expect(watchdog.startWatchdog).toHaveBeenCalled();
  });
});
