import { EventEmitter } from 'node:events';
import { join } from 'node:path';
import type {
  DesktopShell,
  FileDialog,
  MenuTemplate,
  MessageBox,
  MessageSender,
  PrintResult,
  ScriptEvents,
  ScriptOptions,
  ScriptProcess,
  ShellEvents,
  ShellFacts,
  ShellFolders,
  ShellWindow,
  WindowEvents,
} from './DesktopShell';
import { MessageRouter } from './MessageRouter';

/** A window layer without a desktop, in which tests simulate the operator. */
export class FakeShell extends EventEmitter<ShellEvents> implements DesktopShell {
  readonly facts: ShellFacts = {
    packaged: false,
    appVersion: '1.1.8',
    platform: 'linux',
    locale: 'en-US',
    shell: { name: 'Shell', version: '1' },
    engine: { name: 'Engine', version: null },
    runtime: { name: 'Runtime', version: '20' },
  };
  readonly folders: ShellFolders;
  readonly messages = new MessageRouter();

  readonly windows: FakeWindow[] = [];
  readonly scripts: FakeScript[] = [];
  readonly opened: string[] = [];
  readonly boxes: { box: MessageBox; answer: (button: string) => void }[] = [];
  menu: MenuTemplate = [];
  savePath: string | null = null;
  openError = '';
  printResult: PrintResult = { printed: true };
  hasEnded = false;

  constructor(readonly root: string) {
    super();
    this.folders = {
      defaultUserData: join(root, 'TVK'),
      documents: root,
      temporary: root,
      crashDumps: join(root, 'crashes'),
    };
  }

  useUserDataFolder(): void {}
  takeInstanceLock = async (): Promise<boolean> => true;
  registerUrlScheme = async (): Promise<boolean> => true;
  whenReady = async (): Promise<void> => {};

  requestQuit(): void {
    this.emit('before-quit');
    for (const window of this.windows) window.close();
    if (this.windows.every((window) => window.isDestroyed())) this.emit('will-quit');
  }

  exit(): void {
    this.hasEnded = true;
  }

  relaunch(): void {}

  createWindow(): FakeWindow {
    const window = new FakeWindow();
    this.windows.push(window);
    return window;
  }

  setApplicationMenu(menu: MenuTemplate): void {
    this.menu = menu;
  }

  showMessageBox(box: MessageBox): Promise<number> {
    return new Promise((resolve) => {
      box.signal?.addEventListener('abort', () => resolve(box.cancelId));
      this.boxes.push({ box, answer: (button) => resolve(box.buttons.indexOf(button)) });
    });
  }

  showSaveDialog = async (_dialog: FileDialog): Promise<string | null> => this.savePath;
  showOpenDialog = async (_dialog: FileDialog): Promise<string | null> => this.savePath;
  encryptText = async (text: string): Promise<string | null> => text;
  decryptText = async (text: string): Promise<string | null> => text;

  async openInBrowser(url: string): Promise<void> {
    if (this.openError) throw new Error(this.openError);
    this.opened.push(url);
  }

  async openPath(path: string): Promise<string> {
    this.opened.push(path);
    return this.openError;
  }

  showInFolder(path: string): void {
    this.opened.push(path);
  }

  printPdf = async (): Promise<PrintResult> => this.printResult;
  processMetrics = (): unknown[] => [];
  startCrashReporter(): void {}

  startScript(_script: string, options: ScriptOptions): ScriptProcess {
    const script = new FakeScript(options);
    this.scripts.push(script);
    return script;
  }

  async request(channel: string, ...payload: unknown[]): Promise<unknown> {
    return this.requestFrom({ window: this.windows.at(-1)!, frame: PAGE_FRAME }, channel, ...payload);
  }

  async requestFrom(sender: MessageSender, channel: string, ...payload: unknown[]): Promise<unknown> {
    const answer = await this.messages.receive(sender, { type: 'request', id: 1, channel, payload });
    if (answer?.type === 'failure') throw new Error(answer.message);
    return answer?.type === 'answer' ? answer.value : undefined;
  }

  notify(channel: string, ...payload: unknown[]): void {
    const sender = { window: this.windows.at(-1)!, frame: PAGE_FRAME };
    void this.messages.receive(sender, { type: 'notice', channel, payload });
  }
}

const PAGE_FRAME = { id: 'page', parentId: null, url: 'file:///index.html' };

export class FakeWindow extends EventEmitter<WindowEvents> implements ShellWindow {
  readonly received: unknown[][] = [];
  readonly done: string[] = [];
  minimized = false;
  destroyed = false;

  loadUrl = (): void => this.note('load');
  reload = (): void => this.note('reload');
  show = (): void => this.note('show');
  focus = (): void => this.note('focus');
  restore = (): void => this.note('restore');
  toggleFullScreen = (): void => this.note('full-screen');

  close(): void {
    let prevented = false;
    if (this.destroyed) return;
    this.emit('close', { prevent: () => void (prevented = true) });
    if (prevented) return;
    this.destroyed = true;
    this.emit('closed');
  }

  finishLoad(): void {
    this.emit('load-started');
    this.emit('load-finished');
  }

  send(...message: unknown[]): void {
    this.received.push(message);
  }

  isVisible = (): boolean => !this.minimized;
  isMinimized = (): boolean => this.minimized;
  isLoading = (): boolean => false;
  isDestroyed = (): boolean => this.destroyed;

  private note(action: string): void {
    this.done.push(action);
  }
}

export class FakeScript extends EventEmitter<ScriptEvents> implements ScriptProcess {
  readonly pid = 1;
  exitCode: number | null = null;
  signalCode: string | null = null;
  connected = true;
  readonly sent: unknown[] = [];
  terminations = 0;

  constructor(readonly options: ScriptOptions) {
    super();
  }

  send(message: unknown, onSent: (error: Error | null) => void): void {
    this.sent.push(message);
    onSent(null);
  }

  kill(): boolean {
    this.terminations++;
    return true;
  }

  end(code: number | null, signal: string | null = null): void {
    this.exitCode = code;
    this.signalCode = signal;
    this.emit('exit', code, signal);
  }
}
