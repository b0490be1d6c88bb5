import { EventEmitter } from 'node:events';
import { mkdirSync, mkdtempSync, readFileSync, symlinkSync, writeFileSync } from 'node:fs';
import { rm } from 'node:fs/promises';
import { createServer } from 'node:http';
import { Server } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { settings } from '../settings/testPorts';
import { FakeShell } from './shell/FakeShell';
import { startApplication } from './startApplication';

let root: string;
let shell: FakeShell;

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'tvk-main-'));
  shell = new FakeShell(root);
  mkdirSync(join(root, 'screens'));
  writeFileSync(join(root, 'screens', 'index.html'), 'screens');
});
afterEach(async () => {
  vi.useRealTimers();
  shell.requestQuit();
  shell.emit('window-all-closed');
  // The application may still be writing a report.
  await rm(root, { recursive: true, force: true, maxRetries: 5 });
});

async function start({ args = [] as string[], env = {} } = {}) {
  const running = await startApplication({
    shell,
    settings,
    env: { TVK_TEST_PROFILE_DIR: join(root, 'profile'), ...env },
    launchArguments: args,
    process: new EventEmitter() as NodeJS.Process,
    places: {
      pageUrl: 'file:///index.html',
      backendScript: 'backend.js',
      cloudScript: 'cloud.js',
      screensBuilds: [join(root, 'screens')],
    },
  });
  const { state } = running!;
  const window = shell.windows[0]!;
  window.finishLoad();
  return { state, window, backend: shell.scripts[0]! };
}

const nextBox = (title: string) =>
  vi.waitFor(() => {
    const found = shell.boxes.find(({ box }) => box.title === title);
    if (!found) throw new Error(`No box "${title}" among ${shell.boxes.map(({ box }) => box.title).join()}`);
    shell.boxes.splice(shell.boxes.indexOf(found), 1);
    return found;
  });

const readSession = () =>
  JSON.parse(readFileSync(join(root, 'profile/diagnostics/session-state.json'), 'utf8'));
const incidentKinds = () =>
  readFileSync(join(root, 'profile/diagnostics/incidents.jsonl'), 'utf8')
    .trim()
    .split('\n')
    .map((line) => JSON.parse(line).kind);
const screensInfo = () =>
  shell.request('get-screens-server-info') as Promise<{ running: boolean; port: number }>;
const screensRunning = () =>
  vi.waitFor(async () => expect(await screensInfo()).toMatchObject({ running: true }));

describe('startup', () => {
  it('refuses a relative path as the profile folder', async () => {
    await expect(start({ env: { TVK_TEST_PROFILE_DIR: 'profile' } })).rejects.toThrow(
      'TVK_TEST_PROFILE_DIR must be an absolute isolated path.',
    );
    expect(shell.scripts).toEqual([]);
  });

  it('accepts a home folder that is a symbolic link', async () => {
    symlinkSync(root, join(root, 'home'), 'junction');
    await start({ env: { TVK_TEST_PROFILE_DIR: join(root, 'home', 'new', 'profile') } });
    await screensRunning();
  });

  it('does not start the backend if another copy of the application is running', async () => {
    shell.takeInstanceLock = async () => false;
    await expect(start()).rejects.toThrow();
    expect([shell.scripts, shell.windows]).toEqual([[], []]);
  });

  function endLastSessionUncleanly() {
    mkdirSync(join(root, 'profile/diagnostics'), { recursive: true });
    const lastSession = { cleanShutdown: false, latestIncidentId: 'INC-LAST' };
    writeFileSync(join(root, 'profile/diagnostics/session-state.json'), JSON.stringify(lastSession));
  }

  it('serves the live screens even if the crash dialog cannot be shown', async () => {
    endLastSessionUncleanly();
    shell.showMessageBox = () => Promise.reject(new Error('The browser exited before it opened a window.'));
    await start();
    await screensRunning();
  });

  it('shows the backend failure before the crash of the previous session', async () => {
    endLastSessionUncleanly();
    shell.whenReady = async () => shell.scripts[0]!.end(1);

    const { backend } = await start();
    expect(backend.exitCode).toBe(1);
    const backendBox = await nextBox('The TVK local backend stopped');
    expect(shell.boxes).toEqual([]);
    backendBox.answer('Not now');
    const sessionBox = await nextBox('TVK did not close correctly');
    expect(await screensInfo()).toMatchObject({ running: false, port: settings.screensPort });

    // A report that cannot be saved shows an error, but must not keep the screens from starting.
    shell.savePath = join(root, 'missing', 'report.txt');
    sessionBox.answer('Save report');
    (await nextBox('The report could not be saved')).answer('OK');
    await screensRunning();
  });

  it('serves the live screens on the next port if the default port is taken', async () => {
    const other = createServer().listen(settings.screensPort);
    await start();
    await screensRunning();
    const port = settings.screensPort + 1;
    expect(await screensInfo()).toMatchObject({ port, localUrl: `http://localhost:${port}` });
    other.close();
  });

  it('serves the live screens on the next port if Windows reserves the default port', async () => {
    vi.spyOn(Server.prototype, 'listen').mockImplementationOnce(function (this: Server) {
      const denied = Object.assign(new Error(), { code: 'EACCES' });
      setImmediate(() => this.emit('error', denied));
      return this;
    });
    await start();
    await screensRunning();
    expect(await screensInfo()).toMatchObject({ port: settings.screensPort + 1 });
  });
});

describe('sign-in callbacks', () => {
  const url = 'tavik-kv://oauth/callback?code=1';

  it('keeps the URL from the launch arguments until the page fetches it', async () => {
    const { window } = await start({ args: ['--flag', url] });
    expect(window.received).toContainEqual(['oauth-callback-url', url]);
    expect(await shell.request('consume-oauth-callback-url')).toBe(url);
    expect(await shell.request('consume-oauth-callback-url')).toBeNull();
  });

  it('accepts a URL from a second launch and focuses the window', async () => {
    const { window } = await start();
    window.minimized = true;
    shell.emit('second-instance', [url]);
    expect(window.done.slice(-2)).toEqual(['restore', 'focus']);
    expect(window.received.at(-1)).toEqual(['oauth-callback-url', url]);
    shell.emit('second-instance', []);
    expect(window.received).toHaveLength(1);
  });
});

describe('the URL scheme of sign-in callbacks', () => {
  const refuse = async () => Promise.reject(new Error('xdg-mime is missing'));
  it.each([
    ['registered', true, undefined, { nativeCallbackAvailable: true, development: false }],
    ['refused by the system', true, refuse, { nativeCallbackAvailable: false, development: false }],
    [
      'not registered in a development run',
      false,
      undefined,
      { nativeCallbackAvailable: false, development: true },
    ],
  ])(
    'is reported to the page as available only if its registration succeeded: %s',
    async (_case, packaged, register, capabilities) => {
      shell.facts.packaged = packaged;
      if (register) shell.registerUrlScheme = register;
      await start();
      expect(await shell.request('get-oauth-capabilities')).toMatchObject(capabilities);
    },
  );
});

describe('closing', () => {
  it('closes immediately if the page has no close guard', async () => {
    const { window, backend } = await start();
    await screensRunning();
    window.close();
    expect(shell.hasEnded).toBe(true);
    expect(backend.terminations).toBe(1);
    expect(await screensInfo()).toBeNull();
    expect(readSession()).toMatchObject({ cleanShutdown: true });
  });

  it('sends the page only one close request until the page responds', async () => {
    const { window } = await start();
    await shell.request('mark-app-close-guard-ready');
    window.close();
    window.close();
    expect(window.received).toEqual([['app-close-requested']]);

    shell.notify('app-close-request-received');
    window.close();
    expect(window.received).toHaveLength(2);
    expect(await shell.request('confirm-app-close', false)).toBe(false);
    expect(window.isDestroyed()).toBe(false);
    expect(await shell.request('confirm-app-close')).toBe(true);
    expect(shell.hasEnded).toBe(true);
  });

  it('shows a dialog if the page does not respond within four seconds', async () => {
    const { window, backend } = await start();
    await shell.request('mark-app-close-guard-ready');
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    window.close();
    vi.advanceTimersByTime(4_000);
    vi.useRealTimers();
    (await nextBox('The TVK interface did not respond to the close request')).answer('Close TVK');
    await vi.waitFor(() => expect(shell.hasEnded).toBe(true));
    expect(backend.terminations).toBe(1);
  });

  it('closes a reloaded page without asking until the page sets its close guard again', async () => {
    const { window } = await start();
    await shell.request('mark-app-close-guard-ready');
    window.finishLoad();
    window.close();
    expect(shell.hasEnded).toBe(true);
  });

  it('stops the backend only once when the operator quits twice', async () => {
    const { backend } = await start();
    shell.requestQuit();
    shell.requestQuit();
    expect(shell.hasEnded).toBe(true);
    expect(backend.terminations).toBe(1);
  });
});

describe('failures while running', () => {
  it('shows only one dialog when the backend stops', async () => {
    const { backend } = await start();
    backend.end(1);
    backend.emit('error', new Error('late'));
    const { box, answer } = await nextBox('The TVK local backend stopped');
    expect(box.detail).toContain('Incident code: INC-');
    expect(shell.boxes).toEqual([]);
    answer('Not now');
    expect(incidentKinds()).toEqual([
      'backend-process-exit',
      'backend-process-stopped',
      'backend-process-error',
    ]);
  });

  it('reports which step delays the start of the stand-in cloud', async () => {
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
    const terminal = vi.spyOn(process.stdout, 'write').mockReturnValue(true);
    await start();
    shell.scripts[1]!.emit('message', 'preparing its keys');
    vi.advanceTimersByTime(10_000);
    expect(terminal.mock.lastCall).toEqual([expect.stringContaining('still preparing its keys')]);

    await start();
    shell.scripts[3]!.emit('message', null);
    vi.advanceTimersByTime(10_000);
    expect(terminal).toHaveBeenCalledOnce();
    terminal.mockRestore();
  });

  it('records damaged data and the exit of the stand-in cloud as incidents', async () => {
    const { backend } = await start();
    const terminal = vi.spyOn(process.stdout, 'write').mockReturnValue(true);
    shell.scripts[1]!.end(1);
    expect(terminal).toHaveBeenCalledWith(expect.stringContaining('Timing continues'));
    terminal.mockRestore();
    backend.emit('message', { type: 'tvk-damaged-data', file: '/data/events.damaged.sqlite' });
    const { box, answer } = await nextBox('TVK found damaged data');
    expect(box.detail).toContain('/data/events.damaged.sqlite');
    answer('Not now');
    expect(incidentKinds()).toEqual(['cloud-process-exit', 'damaged-data']);
  });

  it('reloads a crashed page even if the crash report cannot be saved', async () => {
    const { window } = await start();
    window.emit('page-gone', { reason: 'crashed' });
    shell.savePath = join(root, 'missing', 'report.txt');
    (await nextBox('The TVK interface encountered a problem')).answer('Save and reload interface');
    (await nextBox('The report could not be saved')).answer('OK');
    await vi.waitFor(() => expect(window.done).toContain('reload'));
  });

  it('replaces the crash dialog if the page crashes again', async () => {
    const { window } = await start();
    window.emit('page-gone', { reason: 'crashed' });
    const first = await nextBox('The TVK interface encountered a problem');
    window.emit('page-gone', { reason: 'killed' });
    const second = await nextBox('The TVK interface encountered a problem');
    expect([first.box.signal?.aborted, second.box.signal?.aborted]).toEqual([true, false]);
    window.finishLoad();
    expect(second.box.signal?.aborted).toBe(true);
    expect(window.done).not.toContain('reload');
  });

  it('ignores aborted page loads and failed frames', async () => {
    const { window } = await start();
    const failure = { errorCode: -3, errorDescription: '', validatedURL: '', isMainFrame: true };
    window.emit('load-failed', failure);
    window.emit('load-failed', { ...failure, errorCode: -6, isMainFrame: false });
    await new Promise((resolve) => setTimeout(resolve, 20));
    expect(shell.boxes).toEqual([]);
  });
});

describe('the desktop bridge', () => {
  it("refuses requests that do not come from the main window's page", async () => {
    const { window } = await start();
    const stranger = { window: shell.createWindow(), frame: { id: 'x', parentId: null, url: '' } };
    shell.windows.pop();
    const frame = { window, frame: { id: 'inner', parentId: 'page', url: '' } };
    expect(await shell.requestFrom(stranger, 'get-app-version')).toBeNull();
    expect(await shell.requestFrom(stranger, 'open-external-url', 'https://example.org')).toBe(false);
    expect(await shell.requestFrom(stranger, 'confirm-app-close', true)).toBe(false);
    expect(await shell.requestFrom(frame, 'get-app-version')).toBe('1.1.8');
    await expect(shell.requestFrom(frame, 'prepare-account-profile', 'token')).rejects.toThrow(
      'ACCOUNT_PROFILE_UNAVAILABLE',
    );
    expect(shell.opened).toEqual([]);
  });

  it('opens only web addresses in the browser', async () => {
    const { window } = await start();
    expect(await shell.request('open-external-url', 'https://example.org/a b')).toBe(true);
    await expect(shell.request('open-external-url', 'file:///etc/passwd')).rejects.toThrow(
      'Only http and https URLs can be opened externally.',
    );
    window.emit('open-window', 'http://example.org/');
    window.emit('open-window', 'file:///etc/passwd');
    expect(shell.opened).toEqual(['https://example.org/a%20b', 'http://example.org/']);

    shell.openError = 'No browser';
    window.emit('open-window', 'http://example.org/');
    await expect.poll(() => window.received).toContainEqual(['link-not-opened', 'http://example.org/']);
  });
});
