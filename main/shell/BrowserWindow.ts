/*
 * Drives one browser window through its DevTools session and presents it as a `ShellWindow`.
 * `loadUrl` leads to `open`, which obtains a page, subscribes to its events and then enables them;
 * from there, protocol events and messages from the page change the state and emit the window's
 * own events. `pageProcess` decides whether a crash or a closing is a loss, a step of a reload or
 * the end of the window. The window can outlive its page: after the browser exits, `reload` or
 * `focus` opens a new one.
 */
import { EventEmitter } from 'node:events';
import { setTimeout as wait } from 'node:timers/promises';
import type { BrowserPage, Size } from './BrowserProcess';
import type { MenuTemplate, MessageSender, ShellWindow, WindowEvents, WindowOptions } from './DesktopShell';
import type { DevToolsSession } from './devtools';
import type { InstalledBrowser } from './InstalledBrowser';
import type { PassedKey } from './page/dialogs';
import { decodeMessage, POST_BINDING, RECEIVER, type FromPage, type ToPage } from './pageMessages';

/**
 * Each size report restarts this delay, so the window does not grow while it is still being
 * resized.
 */
const GROW_DELAY_MS = 300;
/** Leaves room for the system's window frame. */
const SMALL_SCREEN_SHARE = 0.9;
/** In the browser's `modifiers`. */
const SHIFT = 8;
/**
 * A page that leaves a trivial command unanswered for this long counts as hung.
 */
const RESPONSE_TIMEOUT_MS = 1_000;

/** The load errors that a local page can cause. Any other error counts as a general failure. */
const LOAD_ERRORS: Record<string, number> = {
  ERR_FAILED: -2,
  ERR_ABORTED: -3,
  ERR_FILE_NOT_FOUND: -6,
  ERR_ACCESS_DENIED: -10,
};

/**
 * A frame without `parentId` is the top frame, whose ID equals the target ID of the page.
 * `unreachableUrl` is set on the browser's error page and holds the URL that failed to load.
 */
interface PageFrame {
  id: string;
  parentId?: string;
  url: string;
  unreachableUrl?: string;
}

/**
 * Shared by two events: one brings `navigationType`, the other `disposition`. `noteNavigation`
 * fills in whichever is absent.
 */
interface Navigation {
  frameId: string;
  url: string;
  navigationType?: string;
  disposition?: string;
}

export interface BrowserWindowDependencies {
  browser: InstalledBrowser;
  bridgeScript: string;
  /** Added to the user agent. */
  product: string;
  /** False when windows run without being shown. */
  hasScreen: boolean;
  onFocus(): void;
  receive(sender: MessageSender, message: FromPage & { type: 'request' | 'notice' }): Promise<ToPage | null>;
}

export class BrowserWindow extends EventEmitter<WindowEvents> implements ShellWindow {
  /**
   * Null before the first page opens, after the browser exits and once the window is closed.
   * Commands sent with `?.` are then dropped.
   */
  private page: BrowserPage | null = null;
  /**
   * The URL last given to `loadUrl`, not the one the page has moved to. Opening the page again
   * starts from here.
   */
  private url = '';
  /**
   * `loading` starts as true so that `focus` does not open a page before `loadUrl` was called.
   * `destroyed` is final.
   */
  private state = { loading: true, connected: false, visible: false, destroyed: false };
  /**
   * `ending` means that `restart` is killing a hung page, `gone` that the page was lost or its
   * closing accepted. Opening, reloading or a new top document leads back to `running`.
   */
  private pageProcess: 'running' | 'ending' | 'gone' = 'running';
  private readonly frames = new Map<string, PageFrame>();
  /**
   * Messages arrive with a context ID only. This map leads to the frame ID, and `frames` from
   * there to the URL.
   */
  private readonly frameOfContext = new Map<number, string>();
  /** Null while the window is closing. */
  private nextUrl: string | null = null;
  private menu: MenuTemplate = [];
  private growTimer?: NodeJS.Timeout;
  /**
   * Stays true when the page is opened again, so the window is maximized for a small screen at
   * most once.
   */
  private hasSize = false;

  constructor(
    private readonly options: WindowOptions,
    private readonly layer: BrowserWindowDependencies,
  ) {
    super();
    const { browser } = layer;
    // The browser reports the targets of all windows, so each window picks out its own. Without a
    // page, no ID matches.
    browser.on('window-closed', (targetId) => targetId === this.page?.targetId && this.noteClosed());
    browser.on(
      'page-crashed',
      (targetId, details) => targetId === this.page?.targetId && this.noteCrash(details),
    );
    browser.on('browser-gone', (details) => {
      // Cleared before the loss is reported, so that a listener that calls `reload` gets a new
      // page instead of a command to the dead one.
      this.page = null;
      this.losePage(details);
    });
  }

  get targetId(): string | undefined {
    return this.page?.targetId;
  }

  loadUrl(url: string): void {
    this.url = url;
    this.openPage();
  }

  reload(): void {
    // After a crash of the whole browser, the window has to be opened again.
    if (this.page) void this.restart(this.page).catch(() => {});
    else this.openPage();
  }

  show(): void {
    this.focus();
  }

  focus(): void {
    // If the browser exited and no dialog could offer to open the window again, opens it now.
    if (!this.page && !this.state.loading) return this.openPage();
    void this.page?.session
      .send('Page.bringToFront')
      .then(() => this.layer.onFocus())
      .catch(() => {});
  }

  restore(): void {
    void this.setBounds({ windowState: 'normal' });
  }

  toggleFullScreen(): void {
    void this.bounds().then((bounds) =>
      this.setBounds({ windowState: bounds?.windowState === 'fullscreen' ? 'normal' : 'fullscreen' }),
    );
  }

  pressKey({ key, code, keyCode, shiftKey, pressedAt }: PassedKey): void {
    // A key that produces a character needs its text: `a` gives "a" and Enter a carriage return.
    // `ArrowLeft` is longer than one character, gets no text and is sent as `rawKeyDown`.
    const text = key === 'Enter' ? '\r' : key.length === 1 ? key : '';
    const event = { key, code, windowsVirtualKeyCode: keyCode, modifiers: shiftKey ? SHIFT : 0 };
    // The protocol counts in seconds, `pressedAt` in milliseconds: 1500 becomes 1.5.
    const press = { ...event, type: text ? 'keyDown' : 'rawKeyDown', timestamp: pressedAt / 1000 } as const;
    void this.page?.session.send('Input.dispatchKeyEvent', { ...press, text }).catch(() => {});
    void this.page?.session.send('Input.dispatchKeyEvent', { ...event, type: 'keyUp' }).catch(() => {});
  }

  setMenu(menu: MenuTemplate): void {
    this.menu = menu;
    this.postToPage({ type: 'menu', menu });
  }

  close(): void {
    if (this.state.destroyed || !this.mayClose()) return;
    // Set before the browser closes the page, so that a crash on the way is not reported as a loss
    // and the closing of a hung page does not open it again.
    this.pageProcess = 'gone';
    // `closed` follows only when the browser reports the target's end. Without a page there is
    // nothing to wait for.
    if (this.page) void this.layer.browser.closeWindow(this.page.targetId);
    else this.markClosed();
  }

  send(channel: string, ...payload: unknown[]): void {
    // Only a missing page is an error here. If the page is there but delivery fails, `postToPage`
    // drops the message.
    if (!this.page) throw new Error('The page cannot be reached.');
    this.postToPage({ type: 'event', channel, payload });
  }

  isVisible = (): boolean => this.state.visible;
  isMinimized = (): boolean => !this.state.visible;
  isLoading = (): boolean => this.state.loading;
  isDestroyed = (): boolean => this.state.destroyed;

  private async restart({ session }: BrowserPage): Promise<void> {
    // A crashed page cannot answer, so it is reloaded without the one-second test.
    if (this.pageProcess === 'gone' || (await isResponding(session))) {
      this.pageProcess = 'running';
      await session.send('Page.reload');
    } else {
      // A hung script would block a normal reload, so the page's process is killed first.
      this.pageProcess = 'ending';
      // The reload itself follows in `noteCrash`, when the browser reports this crash.
      await session.send('Page.crash');
    }
  }

  private noteCrash(details: Record<string, unknown>): void {
    if (this.pageProcess === 'ending') void this.page?.session.send('Page.reload').catch(() => {});
    else this.losePage(details);
  }

  private noteClosed(): void {
    if (this.pageProcess !== 'ending') return this.markClosed();
    // The operator tried to close the window while its page was hung. The browser closes it only now, so it has to be
    // opened again for the reload.
    this.page = null;
    this.openPage();
  }

  private openPage(): void {
    void this.open().catch((error) => this.losePage({ reason: 'launch-failed', error: String(error) }));
  }

  private async open(): Promise<void> {
    this.state.loading = true;
    this.pageProcess = 'running';
    const page = await this.layer.browser.openWindow(this.url, this.options);
    this.page = page;
    const { session } = page;

    // The listeners come before `Page.enable` and `Runtime.enable`, which start the events.
    // `Runtime.enable` also reports the contexts that exist already; if these were missed,
    // messages from them could not be traced to a frame.
    session.onEvent('Page.frameStartedNavigating', (event) => this.noteNavigation(event));
    session.onEvent('Page.frameRequestedNavigation', (event) => this.noteNavigation(event));
    session.onEvent(
      'Page.javascriptDialogOpening',
      ({ type }) => type === 'beforeunload' && this.decideLeaving(),
    );
    session.onEvent('Page.frameClearedScheduledNavigation', () => (this.nextUrl = null));
    session.onEvent('Page.navigatedWithinDocument', () => (this.nextUrl = null));
    session.onEvent('Page.frameNavigated', ({ frame }) => this.noteFrame(frame));
    session.onEvent('Page.frameDetached', ({ frameId }) => this.frames.delete(frameId));
    session.onEvent('Page.loadEventFired', () => this.finishLoad());
    session.onEvent('Page.windowOpen', ({ url }) => this.emit('open-window', url));
    session.onEvent('Runtime.executionContextsCleared', () => this.frameOfContext.clear());
    session.onEvent('Runtime.executionContextCreated', ({ context }) =>
      this.frameOfContext.set(context.id, context.auxData!.frameId!),
    );
    session.onEvent('Runtime.bindingCalled', ({ name, payload, executionContextId }) => {
      if (name === POST_BINDING) this.handleMessage(decodeMessage(payload), executionContextId);
    });

    // The page may have finished loading before the listeners were added.
    const [, { frameTree }] = await Promise.all([
      session.send('Page.enable'),
      session.send('Page.getFrameTree'),
      session.send('Runtime.enable'),
      session.send('Runtime.addBinding', { name: POST_BINDING }),
      this.addProductToUserAgent(session),
    ]);
    // A navigation event received in the meantime is newer than this response.
    if (!this.frames.has(frameTree.frame.id)) this.frames.set(frameTree.frame.id, frameTree.frame);
    // Does nothing if the page has no receiver yet.
    this.postToPage({ type: 'connect' });
    const { protocol } = new URL(this.url);
    // The protocol check excludes a blank or error page, which can be complete too: for a `file:`
    // URL, `about:blank` fails it. If the load event came first, `finishLoad` returns at once.
    const expression = `location.protocol === '${protocol}' && document.readyState === 'complete'`;
    const { result } = await session.send('Runtime.evaluate', { expression });
    if (result.value) this.finishLoad();
  }

  /** Map services refuse clients that do not identify themselves, and a page loaded from a file sends no Referer. */
  private async addProductToUserAgent(session: DevToolsSession): Promise<void> {
    const { userAgent } = await session.send('Browser.getVersion');
    // The override replaces the whole user agent, so the browser's own text has to be repeated in
    // it.
    await session.send('Emulation.setUserAgentOverride', { userAgent: `${userAgent} ${this.layer.product}` });
  }

  private noteNavigation({
    frameId,
    url,
    navigationType = '',
    disposition = 'currentTab',
  }: Navigation): void {
    // A jump within the document or a link that opens elsewhere does not unload this page. Noting
    // it would make a later request to close look like a navigation.
    const leavesPage = !/samedocument/i.test(navigationType) && disposition === 'currentTab';
    if (leavesPage && frameId === this.page?.targetId) this.nextUrl = url;
  }

  /** The browser asks whether it may leave the page, because the window closes or another URL follows. */
  private decideLeaving(): void {
    // Without a next URL, the window is closing and the `close` listeners decide. Otherwise only a
    // reload of the window's own page is accepted, with or without a fragment, and any other URL
    // is refused.
    const accept = this.nextUrl === null ? this.mayClose() : isSamePage(this.nextUrl, this.url);
    // Reset so that the next question, if it comes from closing the window, is not taken for this
    // navigation.
    this.nextUrl = null;
    void this.page?.session.send('Page.handleJavaScriptDialog', { accept }).catch(() => {});
  }

  private mayClose(): boolean {
    let prevented = false;
    // `emit` runs its listeners synchronously, so `prevent` works only if it is called before the
    // listener returns.
    this.emit('close', { prevent: () => void (prevented = true) });
    return !prevented;
  }

  private noteFrame(frame: PageFrame): void {
    this.frames.set(frame.id, frame);
    // A frame inside the page is only recorded. The steps below belong to a new top document.
    if (frame.parentId) return;
    this.nextUrl = null;
    this.pageProcess = 'running';
    this.state.loading = true;
    // The new document's script has to connect again before the load ends, or `finishLoad` reports
    // an error.
    this.state.connected = false;
    this.emit('load-started');
  }

  /** Called when the script of a new document connects. */
  private connectPage(): void {
    this.state.connected = true;
    this.postToPage({ type: 'environment', environment: this.options.bridgeEnvironment });
    this.postToPage({ type: 'menu', menu: this.menu });
    // The browser asks before closing a page only if the operator has used the page. A script that runs as a user
    // gesture counts as use.
    void this.page?.session.send('Runtime.evaluate', { expression: '0', userGesture: true }).catch(() => {});
  }

  private finishLoad(): void {
    // Both the load event and the check at the end of `open` can lead here. Only the first call
    // per document goes on.
    if (!this.state.loading) return;
    this.state.loading = false;
    const failedUrl = this.frames.get(this.page?.targetId ?? '')?.unreachableUrl;
    // The browser's error page loads normally itself, so it has to be told apart here. It leads to
    // `load-failed` and not to `ready-to-show`.
    if (failedUrl) return void this.failLoad(failedUrl);
    if (!this.state.connected) {
      this.emit(
        'bridge-script-error',
        this.layer.bridgeScript,
        new Error('The bridge script did not start.'),
      );
    }
    if (!this.state.visible) {
      this.state.visible = true;
      this.emit('ready-to-show');
    }
    this.emit('load-finished');
  }

  private async failLoad(validatedURL: string): Promise<void> {
    // The browser's own error page knows the reason.
    const expression = 'globalThis.loadTimeDataRaw?.errorCode';
    const answer = await this.page?.session.send('Runtime.evaluate', { expression }).catch(() => undefined);
    const errorDescription = String(answer?.result.value ?? 'ERR_FAILED');
    // An error outside the table, such as `ERR_TIMED_OUT`, keeps its name but gets the code -2. If
    // the page gives no reason, the name is `ERR_FAILED` too.
    const errorCode = LOAD_ERRORS[errorDescription] ?? LOAD_ERRORS.ERR_FAILED!;
    this.emit('load-failed', { errorCode, errorDescription, validatedURL, isMainFrame: true });
  }

  private losePage(details: Record<string, unknown>): void {
    // When the browser exits, pending commands to the page fail too. The loss must be reported only once.
    if (this.state.destroyed || this.pageProcess === 'gone') return;
    this.state.loading = false;
    // Set before the event, so that a listener can call `reload` at once without its new state
    // being overwritten.
    this.pageProcess = 'gone';
    this.emit('page-gone', details);
  }

  private markClosed(): void {
    if (this.state.destroyed) return;
    this.state.destroyed = true;
    this.page = null;
    // A pending growth would otherwise still run after the window has closed.
    clearTimeout(this.growTimer);
    this.emit('closed');
  }

  private handleMessage(message: FromPage, contextId: number): void {
    if (message.type === 'connected') {
      this.connectPage();
    } else if (message.type === 'request' || message.type === 'notice') {
      // A message whose context or frame is unknown is dropped, because its sender cannot be
      // named.
      const frame = this.frames.get(this.frameOfContext.get(contextId) ?? '');
      if (!frame) return;
      // The URL comes from the browser's record of the frame, not from the message, so a page
      // cannot state another one.
      const sender = {
        window: this,
        frame: { id: frame.id, parentId: frame.parentId ?? null, url: frame.url },
      };
      // The answer goes to the context that asked, which may belong to an inner frame. A null
      // answer sends nothing.
      void this.layer.receive(sender, message).then((answer) => answer && this.postToPage(answer, contextId));
    } else if (message.type === 'visibility') {
      this.state.visible = message.visible;
      this.emit(message.visible ? 'restore' : 'minimize');
    } else if (message.type === 'focus') {
      this.layer.onFocus();
    } else if (message.type === 'open-window') {
      this.emit('open-window', message.url);
    } else if (message.type === 'menu-item') {
      this.chooseMenuItem(message.menu, message.item);
    } else if (message.type === 'size') {
      this.keepSize(message);
    } else if (message.type === 'script-error') {
      const { name, message: text, stack } = message;
      this.emit(
        'bridge-script-error',
        this.layer.bridgeScript,
        Object.assign(new Error(text), { name, stack }),
      );
    }
  }

  private chooseMenuItem(menu: number, position: number): void {
    // The page sends positions in the menu last passed to `setMenu`. A position that does not
    // exist there is ignored, as is a separator.
    const item = this.menu[menu]?.items[position];
    if (!item || item === 'separator') return;
    if (item.standardAction === 'performMiniaturize:') void this.setBounds({ windowState: 'minimized' });
    else if (item.standardAction === 'performClose:') this.close();
    else if (item.standardAction === 'arrangeInFront:') this.focus();
    else if (item.standardAction === 'paste:') this.paste();
    else item.run?.();
  }

  /** Simulates a key press, because the page's scripts may not read the clipboard. */
  private paste(): void {
    void this.page?.session
      .send('Input.dispatchKeyEvent', { type: 'rawKeyDown', commands: ['paste'] })
      .catch(() => {});
  }

  private postToPage(message: ToPage, contextId?: number): void {
    // JSON is also a valid JavaScript expression, so the message can stand directly in the call.
    // Without a context ID, the code runs in the top document.
    const expression = `globalThis.${RECEIVER}?.(${JSON.stringify(message)})`;
    void this.page?.session.send('Runtime.evaluate', { expression, contextId }).catch(() => {});
  }

  /** On a small screen, the window starts maximized and has a smaller minimum size. */
  private keepSize({ width, height, free }: Size & { free: Size }): void {
    clearTimeout(this.growTimer);
    if (!this.layer.hasScreen) return;
    const wanted = this.options;
    // With 1320 × 925 wanted, a free area of 1920 × 1040 allows up to 1728 × 936 and leaves the
    // minimum as wanted. A free area of 1280 × 720 lowers it to 1152 × 648.
    const smallest = {
      width: Math.min(wanted.width, Math.round(free.width * SMALL_SCREEN_SHARE)),
      height: Math.min(wanted.height, Math.round(free.height * SMALL_SCREEN_SHARE)),
    };
    const isFirst = !this.hasSize;
    this.hasSize = true;
    if (isFirst && (wanted.width > free.width || wanted.height > free.height)) {
      // The protocol does not accept a size together with `maximized`, hence two calls. The size
      // comes first, so that the window fits the screen when it is restored later.
      return void this.setBounds(smallest).then(() => this.setBounds({ windowState: 'maximized' }));
    }
    if (width >= smallest.width && height >= smallest.height) return;
    // Only the side that is too small grows: with a minimum of 1320 × 925, a window of 1500 × 720
    // becomes 1500 × 925.
    const size = { width: Math.max(width, smallest.width), height: Math.max(height, smallest.height) };
    this.growTimer = setTimeout(() => void this.growTo(size), GROW_DELAY_MS);
  }

  private async growTo(size: Size): Promise<void> {
    const bounds = await this.bounds();
    // Read only after the delay, since the state may have changed by then. A minimized, maximized
    // or full-screen window keeps its size.
    if (bounds?.windowState === 'normal') await this.setBounds(size);
  }

  private async bounds(): Promise<{ windowState?: string } | undefined> {
    const found = await this.page?.session.send('Browser.getWindowForTarget').catch(() => undefined);
    return found?.bounds;
  }

  private async setBounds(
    bounds: Partial<Size> & { windowState?: 'normal' | 'minimized' | 'maximized' | 'fullscreen' },
  ): Promise<void> {
    // Held in a constant, so that the window ID and the command below belong to the same page even
    // if `this.page` changes during the wait.
    const { page } = this;
    const found = await page?.session.send('Browser.getWindowForTarget').catch(() => undefined);
    if (found)
      await page?.session
        .send('Browser.setWindowBounds', { windowId: found.windowId, bounds })
        .catch(() => {});
  }
}

async function isResponding(session: DevToolsSession): Promise<boolean> {
  // A command that fails counts as a response too, since only silence suggests a hung page.
  const answer = session.send('Runtime.evaluate', { expression: '0' }).catch(() => {});
  return Promise.race([answer.then(() => true), wait(RESPONSE_TIMEOUT_MS, false)]);
}

function isSamePage(url: string, page: string): boolean {
  // Only the first URL loses its fragment: `a.html#b` matches `a.html`, but a `page` that itself
  // contains a fragment matches nothing.
  return url.split('#')[0] === page;
}
