import { spawn, type ChildProcess } from 'node:child_process';
import { EventEmitter, once } from 'node:events';
import type { Readable, Writable } from 'node:stream';
import { browserSwitches, windowSwitches, type BrowserPlace } from './browserSwitches';
import { DevToolsPipe, type DevToolsSession } from './devtools';

export interface Size {
  width: number;
  height: number;
}

/** One window of the browser, as the debugging protocol sees it. */
export interface BrowserPage {
  targetId: string;
  session: DevToolsSession;
}

interface TargetInfo {
  targetId: string;
  type: string;
  url: string;
  openerId?: string;
}

interface RunningBrowser {
  process: ChildProcess;
  pipe: DevToolsPipe;
}

const CLOSE_TIMEOUT_MS = 3_000;

interface BrowserEvents {
  /** The operator or the page closed a window. */
  'window-closed': [targetId: string];
  'page-crashed': [targetId: string, details: Record<string, unknown>];
  /** The whole browser ended without being asked to. */
  'browser-gone': [details: Record<string, unknown>];
}

/** The installed browser, as a source of application windows. It is started with its first window. */
export class InstalledBrowser extends EventEmitter<BrowserEvents> {
  private running: RunningBrowser | null = null;
  private windowCount = 0;
  private isClosing = false;

  constructor(private readonly place: BrowserPlace) {
    super();
  }

  get pid(): number | undefined {
    return this.running?.process.pid;
  }

  /** Opens a window without tabs or address bar, with an empty page in it. */
  async openWindow(size: Size, background: string): Promise<BrowserPage> {
    const startPage = emptyPage(++this.windowCount, background);
    const isFirst = !this.running;
    const running = (this.running ??= this.start(startPage, size));
    const opened = this.findTarget(running, startPage);
    if (isFirst) {
      void running.pipe.browser.send('Target.setDiscoverTargets', { discover: true }).catch(() => {});
    } else {
      await this.openFurtherWindow(running, startPage, size);
    }
    const targetId = await opened;
    const { sessionId } = await running.pipe.browser.send('Target.attachToTarget', {
      targetId,
      flatten: true,
    });
    return { targetId, session: running.pipe.session(sessionId) };
  }

  async closeWindow(targetId: string): Promise<void> {
    await this.running?.pipe.browser.send('Target.closeTarget', { targetId }).catch(() => {});
  }

  /** Ends the browser after it has saved the pages' storage. */
  async close(): Promise<void> {
    const { running } = this;
    this.isClosing = true;
    if (!running || running.process.exitCode !== null || running.process.signalCode !== null) return;
    const ended = once(running.process, 'exit');
    const force = setTimeout(() => running.process.kill('SIGKILL'), CLOSE_TIMEOUT_MS);
    void running.pipe.browser.send('Browser.close').catch(() => {});
    await ended;
    clearTimeout(force);
  }

  private start(startPage: string, size: Size): RunningBrowser {
    const child = spawn(
      this.place.executable,
      [...browserSwitches(this.place, size), `--app=${startPage}`],
      // Of its own process group: Ctrl+C in the terminal must reach only this process, which ends the rest in order.
      { stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'], detached: process.platform !== 'win32' },
    );
    const [, , , toBrowser, fromBrowser] = child.stdio;
    const pipe = new DevToolsPipe(toBrowser as Writable, fromBrowser as Readable);
    const running = { process: child, pipe };

    const gone = (details: Record<string, unknown>) => {
      if (this.running !== running) return;
      this.running = null;
      if (!this.isClosing) this.emit('browser-gone', details);
    };
    child.on('error', (error) => gone({ reason: 'launch-failed', error: error.message }));
    child.on('exit', (exitCode, signal) => gone({ reason: 'browser-exited', exitCode, signal }));
    pipe.browser.on('Target.targetDestroyed', ({ targetId }) => this.emit('window-closed', targetId));
    pipe.browser.on('Target.targetCrashed', ({ targetId, status, errorCode }) =>
      this.emit('page-crashed', targetId, { reason: status, exitCode: errorCode }),
    );
    return running;
  }

  private async openFurtherWindow(running: RunningBrowser, startPage: string, size: Size): Promise<void> {
    if (this.place.headless) {
      await running.pipe.browser.send('Target.createTarget', { url: startPage, newWindow: true, ...size });
      return;
    }
    // A second launch hands its window to the running browser and ends.
    const launch = spawn(this.place.executable, [...windowSwitches(this.place), `--app=${startPage}`], {
      stdio: 'ignore',
    });
    launch.on('error', () => {});
  }

  private findTarget({ pipe, process: child }: RunningBrowser, url: string): Promise<string> {
    return new Promise((resolve, reject) => {
      const look = ({ targetInfo }: { targetInfo: TargetInfo }) => {
        if (targetInfo.type !== 'page' || targetInfo.url !== url) return;
        stop();
        resolve(targetInfo.targetId);
      };
      const fail = () => {
        stop();
        reject(new Error('The browser ended before it opened a window.'));
      };
      const stop = () => {
        pipe.browser.off('Target.targetCreated', look).off('Target.targetInfoChanged', look);
        child.off('exit', fail).off('error', fail);
      };
      pipe.browser.on('Target.targetCreated', look).on('Target.targetInfoChanged', look);
      child.on('exit', fail).on('error', fail);
    });
  }
}

function emptyPage(number: number, background: string): string {
  return `data:text/html,<title>TVK</title><body style="background:${encodeURIComponent(background)}">#${number}`;
}
