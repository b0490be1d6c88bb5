import type { EventEmitter } from 'node:events';

/**
 * Everything that the main process needs from the desktop. Tests can run the main process in plain Node with a fake
 * window layer.
 */
export interface DesktopShell extends EventEmitter<ShellEvents> {
  readonly facts: ShellFacts;
  readonly folders: ShellFolders;
  readonly messages: ShellMessages;

  /** Called once, before anything is written. */
  useUserDataFolder(folder: string): void;
  /** Returns false if another copy already uses the same data folder. That copy then receives these arguments. */
  takeInstanceLock(launchArguments: string[]): Promise<boolean>;
  /**
   * Makes the system open this application for URLs of the scheme. The URL arrives as a launch argument or in
   * "open-url". Returns false if a program cannot register itself.
   */
  registerUrlScheme(scheme: string): Promise<boolean>;

  whenReady(): Promise<void>;
  /** Emits "before-quit", closes the windows, and emits "will-quit". */
  requestQuit(): void;
  /** Exits with status 0, without further events. */
  exit(): void;
  /** The application starts again after this process has exited. */
  relaunch(launchArguments: string[]): void;

  createWindow(options: WindowOptions): ShellWindow;
  setApplicationMenu(menu: MenuTemplate): void;

  /** Returns the position of the chosen button. Closing the box or aborting its signal chooses the cancel button. */
  showMessageBox(box: MessageBox, parent?: ShellWindow | null): Promise<number>;
  showSaveDialog(dialog: FileDialog, parent?: ShellWindow | null): Promise<string | null>;
  showOpenDialog(dialog: FileDialog, parent?: ShellWindow | null): Promise<string | null>;

  openInBrowser(url: string): Promise<void>;
  /** Returns an error message, or an empty string on success. */
  openPath(path: string): Promise<string>;
  showInFolder(path: string): void;
  /** `reason` says why nothing was printed. Rejects if the PDF cannot be shown. */
  printPdf(path: string): Promise<PrintResult>;

  /** Returns null if the system has no key store. */
  encryptText(text: string): Promise<string | null>;
  /** Returns null if the text was not encrypted here, or the key store is locked. */
  decryptText(sealed: string): Promise<string | null>;

  processMetrics(): unknown[];
  startCrashReporter(options: {
    productName: string;
    companyName: string;
    extra: Record<string, string>;
  }): void;
  /** The process has a message channel, and ends with the application. */
  startScript(script: string, options: ScriptOptions): ScriptProcess;
}

export interface ShellEvents {
  activate: [];
  'second-instance': [launchArguments: string[]];
  'open-url': [url: string];
  'window-all-closed': [];
  'before-quit': [];
  'will-quit': [];
  suspend: [];
  resume: [];
  'lock-screen': [];
  'unlock-screen': [];
}

export interface ShellFacts {
  packaged: boolean;
  appVersion: string;
  platform: NodeJS.Platform;
  locale: string;
  shell: { name: string; version: string | null };
  engine: { name: string; version: string | null };
  runtime: { name: string; version: string | null };
}

export interface ShellFolders {
  defaultUserData: string;
  documents: string;
  temporary: string;
  crashDumps: string;
}

export interface WindowOptions {
  /** Also the minimum size of the window. */
  width: number;
  height: number;
  /** Environment variables that the bridge script may read. */
  bridgeEnvironment: Record<string, string | undefined>;
}

/** Shows the page of one file and refuses to leave it. Reloading is possible. */
export interface ShellWindow extends EventEmitter<WindowEvents> {
  loadUrl(url: string): void;
  reload(): void;
  show(): void;
  focus(): void;
  restore(): void;
  toggleFullScreen(): void;
  close(): void;
  /** Throws if the page cannot be reached. */
  send(channel: string, ...payload: unknown[]): void;

  isVisible(): boolean;
  isMinimized(): boolean;
  isLoading(): boolean;
  isDestroyed(): boolean;
}

export interface WindowEvents {
  'ready-to-show': [];
  show: [];
  hide: [];
  minimize: [];
  restore: [];
  close: [attempt: { prevent(): void }];
  closed: [];
  unresponsive: [];
  responsive: [];
  'load-started': [];
  'load-finished': [];
  'load-failed': [failure: LoadFailure];
  /** `details` is what the system reports about the end of the page's process. */
  'page-gone': [details: Record<string, unknown>];
  'bridge-script-error': [scriptPath: string, error: Error];
  /** The page tried to open another window. None is created. */
  'open-window': [url: string];
}

export interface LoadFailure {
  errorCode: number;
  errorDescription: string;
  validatedURL: string;
  isMainFrame: boolean;
}

export interface MessageSender {
  window: ShellWindow;
  frame: { id: string; parentId: string | null; url: string };
}

export interface ShellMessages {
  /** The result, or the message of a thrown error, is sent back to the page. */
  onRequest(channel: string, handler: (sender: MessageSender, ...payload: never[]) => unknown): void;
  onNotice(channel: string, handler: (sender: MessageSender, ...payload: never[]) => void): void;
  ignoreNotices(): void;
}

export interface MessageBox {
  type: 'error' | 'warning' | 'info';
  title: string;
  message: string;
  detail: string;
  buttons: string[];
  defaultId: number;
  cancelId: number;
  signal?: AbortSignal;
}

export interface FileDialog {
  title: string;
  /** The proposed path of a file to save, or the folder to open files from. */
  defaultPath?: string;
  filter: { name: string; extension: string };
}

export type PrintResult = { printed: true } | { printed: false; reason: string };

export interface MenuItem {
  label: string;
  accelerator?: string;
  /** One of the system's standard edit and window actions. */
  standardAction?: string;
  run?: () => void;
}

export type MenuTemplate = { label: string; items: (MenuItem | 'separator')[] }[];

export interface ScriptOptions {
  heapLimitMb: number;
  workingFolder: string;
  env: Record<string, string | undefined>;
}

export interface ScriptEvents {
  error: [error: Error];
  exit: [code: number | null, signal: string | null];
  message: [message: unknown];
}

export interface ScriptProcess extends EventEmitter<ScriptEvents> {
  readonly pid?: number;
  readonly exitCode: number | null;
  /** If a signal ended the process, there is no exit code. */
  readonly signalCode: string | null;
  readonly connected: boolean;
  send(message: unknown, onSent: (error: Error | null) => void): void;
  /** Sends the system's default termination request. */
  kill(): boolean;
}
