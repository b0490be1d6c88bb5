import type { EventEmitter } from 'node:events';

/**
 * The window layer: all that the main process needs of the desktop. The main process gets it as an argument and
 * knows no window toolkit, so its modules run in plain Node with a fake one.
 */
export interface DesktopShell extends EventEmitter<ShellEvents> {
  readonly facts: ShellFacts;
  readonly folders: ShellFolders;
  readonly messages: ShellMessages;

  /** Keeps the shell's own files in this folder. Called once, before anything is written. */
  useUserDataFolder(folder: string): void;
  /** False when another copy runs on the same folder; that copy has then received these arguments. */
  takeInstanceLock(launchArguments: string[]): Promise<boolean>;
  /**
   * Has the system open this application for addresses of the scheme; false where a program cannot do that.
   * An address then comes as launch argument or by "open-url".
   */
  registerUrlScheme(scheme: string): Promise<boolean>;

  whenReady(): Promise<void>;
  /** Ends the application in order: "before-quit", the windows close, "will-quit". */
  requestQuit(): void;
  /** Ends the process with status 0, without further notices. */
  exit(): void;
  /** Starts the application again, with these arguments, once this process has ended. */
  relaunch(launchArguments: string[]): void;

  createWindow(options: WindowOptions): ShellWindow;
  setApplicationMenu(menu: MenuTemplate): void;

  /** Answers the position of the chosen button; closing the box or its signal choose the cancel button. */
  showMessageBox(box: MessageBox, parent?: ShellWindow | null): Promise<number>;
  /** The chosen path, or null when cancelled. */
  showSaveDialog(dialog: FileDialog, parent?: ShellWindow | null): Promise<string | null>;
  showOpenDialog(dialog: FileDialog, parent?: ShellWindow | null): Promise<string | null>;

  openInBrowser(url: string): Promise<void>;
  /** Opens a file or folder with the system's application for it; answers an error text, empty when it opened. */
  openPath(path: string): Promise<string>;
  showInFolder(path: string): void;
  /** Asks for a printer and prints the PDF; `reason` tells why nothing was printed. Fails when it cannot be shown. */
  printPdf(path: string): Promise<PrintResult>;

  /** Encrypts a text with the system's key store; null where there is none. */
  encryptText(text: string): Promise<string | null>;
  /** Null when the text was not encrypted here, or the key store is locked. */
  decryptText(sealed: string): Promise<string | null>;

  /** Memory and processor figures of each of the application's processes, as last measured. */
  processMetrics(): unknown[];
  startCrashReporter(options: {
    productName: string;
    companyName: string;
    extra: Record<string, string>;
  }): void;
  /** Runs a script in a process of its own, with a message channel. It ends with the application. */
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
  /** What the application runs on, as diagnostic reports name it. */
  shell: { name: string; version: string | null };
  engine: { name: string; version: string | null };
  runtime: { name: string; version: string | null };
}

export interface ShellFolders {
  /** Where the system keeps this application's data unless told otherwise. */
  defaultUserData: string;
  documents: string;
  temporary: string;
  crashDumps: string;
}

export interface WindowOptions {
  /** Also the smallest size that the operator can give the window. */
  width: number;
  height: number;
  /** Environment variables that the bridge script may read. */
  bridgeEnvironment: Record<string, string | undefined>;
}

/** A window that shows the page of one file and refuses to leave it; reloading stays possible. */
export interface ShellWindow extends EventEmitter<WindowEvents> {
  loadUrl(url: string): void;
  reload(): void;
  show(): void;
  focus(): void;
  restore(): void;
  toggleFullScreen(): void;
  /** A close attempt: "close" comes first and can prevent it. */
  close(): void;
  /** Sends an event to the page. Fails when the page cannot be reached. */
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
  /** The page's process has ended; `details` is what the system says about it. */
  'page-gone': [details: Record<string, unknown>];
  'bridge-script-error': [scriptPath: string, error: Error];
  /** The page wants to open a window of its own; none is created. */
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

/** What pages ask and tell through the bridge script. */
export interface ShellMessages {
  /** The answer, or the message of the error that was thrown, goes back to the page. */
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
  /** One of the system's own edit and window actions. */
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
  /** The signal that ended it; then there is no exit code. */
  readonly signalCode: string | null;
  readonly connected: boolean;
  send(message: unknown, onSent: (error: Error | null) => void): void;
  /** Sends the system's default termination request. */
  kill(): boolean;
}
