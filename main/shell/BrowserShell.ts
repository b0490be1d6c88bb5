/*
 * Provides the desktop shell's windows, dialogs, scripts and text encryption on top of an
 * installed browser. The browser, the vault and the dialog layer are created on first use and keep
 * the user data folder of that moment, so `useUserDataFolder` has to be called before anything
 * needs them. Ending takes two stages: `requestQuit` asks the windows and emits `will-quit` if
 * none is left, while `exit` closes the browser and the scripts, then ends this process or starts
 * its successor.
 */
import { spawn } from 'node:child_process';
import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import type { Size } from './BrowserProcess';
import { crashDumpsIn } from './browserSwitches';
import { BrowserWindow } from './BrowserWindow';
import type {
  DesktopShell,
  FileDialog,
  MenuTemplate,
  MessageBox,
  PrintResult,
  ScriptOptions,
  ScriptProcess,
  ShellEvents,
  ShellFacts,
  ShellFolders,
  ShellWindow,
  WindowOptions,
} from './DesktopShell';
import { DialogWindows } from './DialogWindows';
import { browserFolder } from './findBrowser';
import { InstalledBrowser } from './InstalledBrowser';
import { releaseInstanceLock, takeInstanceLock } from './instanceLock';
import { MessageRouter } from './MessageRouter';
import { openCommand, runOpener, showInFolderCommand } from './openWithSystem';
import { openPrintWindow } from './printWindow';
import { ScriptProcesses } from './scriptProcess';
import { systemFolders } from './systemFolders';
import { systemKeyStore } from './systemKeyStore';
import { TextVault } from './TextVault';
import { registerUrlScheme } from './urlScheme';

export interface BrowserShellOptions {
  appVersion: string;
  packaged: boolean;
  program: string;
  browser: string;
  headless: boolean;
  openDebuggingPort: boolean;
  firstPage: { url: string; size: Size };
  pageScripts: string;
  /** No dialog can show the error if the first window cannot open. */
  onNoWindow(error: Error): void;
}

/** The window layer for an installed Chromium, Chrome or Edge, which it controls over the debugging pipe. */
export class BrowserShell extends EventEmitter<ShellEvents> implements DesktopShell {
  readonly facts: ShellFacts;
  readonly folders: ShellFolders = systemFolders();
  readonly messages = new MessageRouter();

  private userData = this.folders.defaultUserData;
  private readonly scripts = new ScriptProcesses();
  private readonly windows = new Set<BrowserWindow>();
  private installedBrowser?: InstalledBrowser;
  private openVault?: TextVault;
  private openDialogs?: DialogWindows;
  private browserMetrics: unknown[] = [];
  /**
   * True only while `requestQuit` runs, so that a listener that requests the quit again does not
   * start a second round.
   */
  private isQuitting = false;
  private isEnding = false;
  /**
   * Set by `relaunch`, which starts nothing itself. `exit` reads it once everything is closed.
   */
  private nextLaunch: string[] | null = null;

  constructor(private readonly options: BrowserShellOptions) {
    super();
    this.facts = {
      packaged: options.packaged,
      appVersion: options.appVersion,
      platform: process.platform,
      // Computed only when needed, because it takes half as long as starting this program.
      get locale() {
        return Intl.DateTimeFormat().resolvedOptions().locale;
      },
      shell: { name: 'Browser', version: null },
      engine: { name: 'V8', version: null },
      runtime: { name: 'Node', version: process.versions.node },
    };
  }

  useUserDataFolder(folder: string): void {
    this.userData = folder;
    // Changes the existing `folders` object, so code that already holds it sees the new path too.
    this.folders.crashDumps = crashDumpsIn(browserFolder(this.options.browser, folder));
  }

  async takeInstanceLock(launchArguments: string[]): Promise<boolean> {
    const { firstPage, onNoWindow } = this.options;
    const isFirst = await takeInstanceLock(this.userData, launchArguments, (later) =>
      this.emit('second-instance', later),
    );
    const reportFailure = async (error: Error) => {
      // While the shell is ending, a window that fails to open is a consequence of closing the
      // browser and not worth reporting.
      if (this.isEnding) return;
      await this.scripts.end();
      onNoWindow(error);
    };
    // Not awaited, so that the caller learns about the lock without waiting for the window. A
    // later instance prepares no window.
    if (isFirst) this.browser.prepareWindow(firstPage.url, firstPage.size).catch(reportFailure);
    return isFirst;
  }

  registerUrlScheme(scheme: string): Promise<boolean> {
    return registerUrlScheme(scheme, [process.execPath, this.options.program]);
  }

  async whenReady(): Promise<void> {}

  requestQuit(): void {
    if (this.isQuitting) return;
    this.isQuitting = true;
    this.emit('before-quit');
    // A window that reports `closed` during this loop deletes itself from the set, which iterating
    // over a `Set` permits.
    for (const window of this.windows) window.close();
    // A window that is still open has prevented the quit.
    this.isQuitting = false;
    if (this.windows.size === 0) this.emit('will-quit');
  }

  exit(): void {
    if (this.isEnding) return;
    this.isEnding = true;
    // Reads the field and not the `browser` getter, which would create a browser object just to
    // close it. `finally` ends the process even if one of the two steps fails.
    void Promise.all([this.installedBrowser?.close(), this.scripts.end()]).finally(() => {
      if (this.nextLaunch) relaunchNow(this.nextLaunch);
      else process.exit(0);
    });
  }

  relaunch(launchArguments: string[]): void {
    this.nextLaunch = launchArguments;
  }

  createWindow(options: WindowOptions): ShellWindow {
    const window = new BrowserWindow(options, {
      browser: this.browser,
      bridgeScript: this.options.pageScripts,
      product: `TVK/${this.options.appVersion}`,
      hasScreen: !this.options.headless,
      // The dialog layer is looked up only when a window gets the focus, so creating a window does
      // not create it.
      onFocus: () => this.dialogs.raise(),
      receive: (sender, message) => this.messages.receive(sender, message),
    });
    this.windows.add(window);
    window.once('ready-to-show', () => void this.noteVersions());
    window.on('closed', () => {
      this.windows.delete(window);
      // Emitted later, so that all other listeners have handled the closing of this window.
      if (this.windows.size === 0) queueMicrotask(() => this.emit('window-all-closed'));
    });
    return window;
  }

  setApplicationMenu(menu: MenuTemplate): void {
    // Reaches only the windows that exist now. One created later has an empty menu until the next
    // call.
    for (const window of this.windows) window.setMenu(menu);
  }

  showMessageBox(box: MessageBox, parent?: ShellWindow | null): Promise<number> {
    return this.dialogs.showMessageBox(box, asBrowserWindow(parent));
  }

  showSaveDialog(dialog: FileDialog, parent?: ShellWindow | null): Promise<string | null> {
    return this.dialogs.showSaveDialog(dialog, asBrowserWindow(parent));
  }

  showOpenDialog(dialog: FileDialog, parent?: ShellWindow | null): Promise<string | null> {
    return this.dialogs.showOpenDialog(dialog, asBrowserWindow(parent));
  }

  encryptText(text: string): Promise<string | null> {
    return this.vault.encrypt(text);
  }

  decryptText(sealed: string): Promise<string | null> {
    return this.vault.decrypt(sealed);
  }

  async openInBrowser(url: string): Promise<void> {
    // The opener reports a failure as text instead of throwing. This method turns it into a
    // rejection, `openPath` hands the text to its caller, and `showInFolder` drops it.
    const error = await runOpener(openCommand(url));
    if (error) throw new Error(error);
  }

  openPath(path: string): Promise<string> {
    return runOpener(openCommand(path));
  }

  showInFolder(path: string): void {
    void runOpener(showInFolderCommand(path));
  }

  async printPdf(path: string): Promise<PrintResult> {
    if (this.options.headless) return { printed: false, reason: 'This computer has no display.' };
    await openPrintWindow(this.browser, path);
    return { printed: true };
  }

  /**
   * The first call returns only the entry for this process. Once the browser has answered, the
   * next call adds the figures that the first one requested. Without an answer, the previous
   * figures stay.
   */
  processMetrics(): unknown[] {
    // The browser responds later, so this call returns the previous figures.
    void this.browser.ask('SystemInfo.getProcessInfo').then((answer) => {
      if (answer) this.browserMetrics = answer.processInfo;
    });
    const main = { type: 'main', id: process.pid, memory: process.memoryUsage(), cpu: process.cpuUsage() };
    return [main, ...this.browserMetrics];
  }

  startCrashReporter(): void {}

  startScript(script: string, options: ScriptOptions): ScriptProcess {
    return this.scripts.start(script, options);
  }

  private async noteVersions(): Promise<void> {
    const answer = await this.browser.ask('Browser.getVersion');
    // Both versions are null until the first window is ready, and become null again if the browser
    // gives no answer.
    this.facts.shell.version = answer?.product ?? null;
    this.facts.engine.version = answer?.jsVersion ?? null;
  }

  /**
   * All windows, dialogs and print windows share this one instance. Its folder is fixed at the
   * first access.
   */
  private get browser(): InstalledBrowser {
    return (this.installedBrowser ??= new InstalledBrowser({
      executable: this.options.browser,
      folder: browserFolder(this.options.browser, this.userData),
      headless: this.options.headless,
      openDebuggingPort: this.options.openDebuggingPort,
    }));
  }

  private get vault(): TextVault {
    return (this.openVault ??= new TextVault(systemKeyStore(join(this.userData, 'key-store'))));
  }

  private get dialogs(): DialogWindows {
    return (this.openDialogs ??= new DialogWindows(
      this.browser,
      this.options.pageScripts,
      this.facts.locale,
    ));
  }
}

function asBrowserWindow(window: ShellWindow | null | undefined): BrowserWindow | undefined {
  // Any other implementation of `ShellWindow` counts as no parent, just like null.
  return window instanceof BrowserWindow ? window : undefined;
}

/** Stays alive as the parent of the new process, so that the terminal keeps waiting. */
function relaunchNow(launchArguments: string[]): void {
  // The new process could not take the lock while this one holds it, and would count as a second
  // instance.
  releaseInstanceLock();
  // Keeps Node's own options and the program's path but replaces its arguments: `node --x main.js
  // a`, relaunched with `b`, becomes `node --x main.js b`.
  const next = spawn(process.execPath, [...process.execArgv, process.argv[1]!, ...launchArguments], {
    stdio: 'inherit',
  });
  for (const signal of ['SIGINT', 'SIGTERM'] as const) {
    // Earlier handlers would end this process on a signal or act on a shell that is already
    // closed. From here on, a signal is only passed to the new process.
    process.removeAllListeners(signal);
    process.on(signal, () => next.kill(signal));
  }
  // The code is null if a signal ended the new process, which is reported as 1.
  next.on('exit', (code) => process.exit(code ?? 1));
}
