import { EventEmitter } from 'node:events';
import { BrowserProcess, type BrowserPage, type Size } from './BrowserProcess';
import type { BrowserPlace } from './browserSwitches';

interface BrowserEvents {
  'window-closed': [targetId: string];
  'page-crashed': [targetId: string, details: Record<string, unknown>];
  /** The whole browser exited while it had windows. */
  'browser-gone': [details: Record<string, unknown>];
}

export class InstalledBrowser extends EventEmitter<BrowserEvents> {
  private running: BrowserProcess | null = null;
  /** Two browsers cannot use the same folder, so a new one waits until the last one has exited. */
  private lastEnding: Promise<void> = Promise.resolve();
  private readonly windows = new Set<string>();
  private openingWindows = 0;
  private prepared: { url: string; page: Promise<BrowserPage> } | null = null;

  constructor(private readonly place: BrowserPlace) {
    super();
  }

  /** Opens the first window early, so that its page loads while the main process starts. */
  prepareWindow(url: string, size: Size): Promise<BrowserPage> {
    const page = this.openWindow(url, size);
    this.prepared = { url, page };
    return page;
  }

  /** The window has no tabs and no address bar. Every window needs a different URL. */
  async openWindow(url: string, size: Size): Promise<BrowserPage> {
    const { prepared } = this;
    if (prepared?.url === url) {
      this.prepared = null;
      return prepared.page;
    }
    this.openingWindows++;
    try {
      if (!this.running) await this.lastEnding;
      const page = this.running
        ? await this.running.openWindow(url, size)
        : await this.start(url, size).first();
      this.windows.add(page.targetId);
      return page;
    } finally {
      this.openingWindows--;
    }
  }

  /** Returns null if the browser is not running or does not know the command. */
  async ask<Question extends 'Browser.getVersion' | 'SystemInfo.getProcessInfo'>(question: Question) {
    const answer = await this.running?.protocol.send(question).catch(() => null);
    return answer ?? null;
  }

  async placeWindow(targetId: string, size: Size, overTargetId: string | undefined): Promise<void> {
    if (!this.running) return;
    const { protocol } = this.running;
    const { windowId } = await protocol.send('Browser.getWindowForTarget', { targetId });
    const over = overTargetId
      ? await protocol.send('Browser.getWindowForTarget', { targetId: overTargetId }).catch(() => null)
      : null;
    const { left, top, width, height } = { left: 0, top: 0, width: 0, height: 0, ...over?.bounds };
    const middle = over && {
      left: Math.max(0, Math.round(left + (width - size.width) / 2)),
      top: Math.max(0, Math.round(top + (height - size.height) / 3)),
    };
    await protocol.send('Browser.setWindowBounds', { windowId, bounds: { ...size, ...middle } });
  }

  /** Resolves once the window has closed, whatever the cause. */
  windowGone(targetId: string): Promise<null> {
    return new Promise((resolve) => {
      const closed = (closedId: string) => closedId === targetId && settle();
      const settle = () => {
        this.off('window-closed', closed).off('browser-gone', settle);
        resolve(null);
      };
      this.on('window-closed', closed).on('browser-gone', settle);
    });
  }

  /** Asks the browser itself, because the event of a closed window may not have arrived yet. */
  async hasWindow(targetId: string): Promise<boolean> {
    const info = this.running?.protocol.send('Target.getTargetInfo', { targetId });
    return Boolean(await info?.catch(() => null));
  }

  async closeWindow(targetId: string): Promise<void> {
    if (!this.running || !this.windows.has(targetId)) return;
    const gone = this.windowGone(targetId);
    await this.running.protocol.send('Target.closeTarget', { targetId }).catch(() => {});
    await gone;
  }

  async close(): Promise<void> {
    this.retire();
    await this.lastEnding;
  }

  private start(url: string, size: Size): BrowserProcess {
    const started = new BrowserProcess(this.place, url, size);
    this.running = started;
    started.on('window-closed', (targetId) => {
      if (!this.windows.delete(targetId)) return;
      if (this.windows.size === 0 && this.openingWindows === 0) this.retire();
      this.emit('window-closed', targetId);
    });
    started.on('page-crashed', (targetId, details) => this.emit('page-crashed', targetId, details));
    started.on('ended', (details) => {
      if (this.running !== started) return;
      this.running = null;
      // A caller that waits for its first window gets the error from `openWindow`.
      const hadWindows = this.windows.size > 0;
      this.windows.clear();
      if (hadWindows) this.emit('browser-gone', details);
    });
    return started;
  }

  private retire(): void {
    const { running } = this;
    if (!running) return;
    this.running = null;
    this.windows.clear();
    this.lastEnding = running.end();
  }
}
