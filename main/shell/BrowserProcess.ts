/*
 * Starts an installed browser as a child process, controls it over a DevTools pipe and hands out
 * an attached session for each window it opens. A window is matched to its request by URL:
 * `findWindow` waits for a page target whose URL begins with the requested one, and `attachTo`
 * then opens a session for it. Later windows wait for the first. The child's end resolves `ended`,
 * which in turn rejects a search that is still waiting.
 */
import { spawn, type ChildProcess } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { existsSync, mkdirSync, readlinkSync, rmdirSync, unlinkSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { Readable, Writable } from 'node:stream';
import { browserSwitches, crashDumpsIn, windowSwitches, type BrowserPlace } from './browserSwitches';
import { DevToolsPipe, type DevToolsSession } from './devtools';

export interface Size {
  width: number;
  height: number;
}

export interface BrowserPage {
  targetId: string;
  session: DevToolsSession;
}

interface TargetInfo {
  targetId: string;
  type: string;
  url: string;
}

/**
 * `error` comes with `launch-failed`; `exitCode` and `signal` come with `browser-exited`, where
 * one of the two is null.
 */
interface EndDetails extends Record<string, unknown> {
  reason: 'launch-failed' | 'browser-exited';
  error?: string;
  exitCode?: number | null;
  signal?: string | null;
}

interface BrowserProcessEvents {
  'window-closed': [targetId: string];
  'page-crashed': [targetId: string, details: Record<string, unknown>];
  ended: [details: EndDetails];
}

const END_TIMEOUT_MS = 3_000;

/** One run of the installed browser, which ends with its last window. */
export class BrowserProcess extends EventEmitter<BrowserProcessEvents> {
  readonly protocol: DevToolsSession;
  readonly ended: Promise<EndDetails>;
  private readonly pipe: DevToolsPipe;
  private readonly child: ChildProcess;
  /** Each further launch exits once the running browser has opened its window. */
  private readonly launches = new Set<ChildProcess>();
  private readonly firstWindow: Promise<BrowserPage>;

  constructor(
    private readonly place: BrowserPlace,
    url: string,
    size: Size,
  ) {
    super();
    // Both steps must precede the spawn: a running browser would own the socket, and might already
    // have written the file that `setPreferences` leaves alone if it exists.
    removeStaleSocket(place.folder);
    setPreferences(place.folder);
    this.child = spawn(place.executable, [...browserSwitches(place, size), `--app=${url}`], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
      env: { ...process.env, BREAKPAD_DUMP_LOCATION: crashDumpsIn(place.folder) },
      // Ctrl+C in the terminal must reach only this process, which then ends the others in order.
      detached: process.platform !== 'win32',
    });
    // The first three streams are ignored. Descriptor 3 carries commands to the browser, and
    // descriptor 4 brings back its answers and events.
    const [, , , toBrowser, fromBrowser] = this.child.stdio;
    this.pipe = new DevToolsPipe(toBrowser as Writable, fromBrowser as Readable);
    this.protocol = this.pipe.browser;

    this.ended = new Promise((resolve) => {
      const end = (details: EndDetails) => {
        resolve(details);
        this.emit('ended', details);
      };
      this.child.on('error', (error) => end({ reason: 'launch-failed', error: error.message }));
      this.child.on('exit', (exitCode, signal) => end({ reason: 'browser-exited', exitCode, signal }));
    });
    this.protocol.onEvent('Target.targetDestroyed', ({ targetId }) => this.emit('window-closed', targetId));
    this.protocol.onEvent('Target.targetCrashed', ({ targetId, status, errorCode }) =>
      this.emit('page-crashed', targetId, { reason: status, exitCode: errorCode }),
    );
    // Runs up to its first wait at once, so its listeners are in place before discovery is
    // switched on below. Discovery also reports targets that exist already, so an early window is
    // not missed.
    this.firstWindow = this.attachTo(url);
    // Only marks a rejection as handled. Callers of `first` and `openWindow` still receive it from
    // the same promise.
    this.firstWindow.catch(() => {});
    void this.protocol.send('Target.setDiscoverTargets', { discover: true }).catch(() => {});
  }

  first(): Promise<BrowserPage> {
    return this.firstWindow;
  }

  async openWindow(url: string, size: Size): Promise<BrowserPage> {
    // Until the first window exists, a second launch would not find this browser.
    await this.firstWindow;
    // The search starts before the window is requested, so that the creation event cannot come too
    // early.
    const opened = this.attachTo(url);
    if (this.place.headless) {
      await this.protocol.send('Target.createTarget', { url: url, newWindow: true, ...size });
    } else {
      this.launchWindow(url);
    }
    return opened;
  }

  async end(): Promise<void> {
    for (const launch of this.launches) launch.kill();
    void this.protocol.send('Browser.close').catch(() => {});
    // A browser that ignores the request to close is killed after three seconds. If it has ended
    // already, `ended` is resolved and the timer is cleared at once.
    const force = setTimeout(() => this.child.kill('SIGKILL'), END_TIMEOUT_MS);
    await this.ended;
    clearTimeout(force);
  }

  private launchWindow(url: string): void {
    const switches = [...windowSwitches(this.place), `--app=${url}`];
    const launch = spawn(this.place.executable, switches, { stdio: 'ignore' });
    this.launches.add(launch);
    // Without a listener, a failed launch would throw its `error` event as an uncaught exception.
    launch.on('error', () => {});
    launch.on('exit', () => this.launches.delete(launch));
  }

  private async attachTo(url: string): Promise<BrowserPage> {
    const targetId = await this.findWindow(url);
    const { sessionId } = await this.protocol.send('Target.attachToTarget', { targetId, flatten: true });
    return { targetId, session: this.pipe.session(sessionId) };
  }

  private findWindow(url: string): Promise<string> {
    return new Promise((resolve, reject) => {
      const look = ({ targetInfo }: { targetInfo: TargetInfo }) => {
        // A target can be reported before it has its final URL, so changes are examined as well as
        // creations. The prefix match also accepts an added fragment: `index.html#a` is found for
        // `index.html`.
        if (targetInfo.type !== 'page' || !targetInfo.url.startsWith(url)) return;
        this.protocol.off('Target.targetCreated', look).off('Target.targetInfoChanged', look);
        resolve(targetInfo.targetId);
      };
      this.protocol.onEvent('Target.targetCreated', look).on('Target.targetInfoChanged', look);
      // Has no effect once a window was found, because the promise is settled by then. A browser
      // killed by SIGKILL gives "signal SIGKILL", one that exits by itself gives, for example,
      // "code 1".
      void this.ended.then(({ error, exitCode, signal }) => {
        const how = error ?? (signal ? `signal ${signal}` : `code ${exitCode}`);
        reject(new Error(`${this.place.executable} exited before it opened a window (${how}).`));
      });
    });
  }
}

/** A killed browser leaves its socket behind, in a separate temporary folder. */
function removeStaleSocket(browserFolder: string): void {
  try {
    const socket = readlinkSync(join(browserFolder, 'SingletonSocket'));
    // The link's target names the temporary folder. Both entries have to go first, because
    // `rmdirSync` removes only an empty folder.
    for (const name of ['SingletonSocket', 'SingletonCookie']) unlinkSync(join(dirname(socket), name));
    rmdirSync(dirname(socket));
  } catch {
    // Usually there is no such socket.
  }
}

/** Downloads ask for a location, as in any application. The browser's own download notice would be cut off. */
const PREFERENCES = {
  download: { prompt_for_download: true },
  download_bubble: { partial_view_enabled: false },
};

function setPreferences(browserFolder: string): void {
  const file = join(browserFolder, 'Default', 'Preferences');
  // From its first run on, the browser maintains this file itself.
  if (existsSync(file)) return;
  try {
    mkdirSync(dirname(file), { recursive: true, mode: 0o700 });
    writeFileSync(file, JSON.stringify(PREFERENCES));
  } catch {
    // The window opens without these preferences, too.
  }
}
