/*
 * Builds the application menu as plain template data, with one layout for macOS and another for
 * other platforms. `buildMenu` picks the layout from the platform the shell reports, and the
 * caller passes the result on to the shell. An entry either carries a `run` callback, which acts
 * on the window or shell given to the constructor, or names a standard action and has no callback
 * here.
 */
import type { DesktopShell, MenuTemplate, ShellWindow } from '../shell/DesktopShell';

export class ApplicationMenu {
  constructor(
    private readonly mainWindow: ShellWindow,
    private readonly shell: DesktopShell,
    private readonly helpUrl: string,
  ) {}

  buildMenu(): MenuTemplate {
    // Any platform other than `darwin`, which is macOS, gets the default template with its `Ctrl`
    // shortcuts.
    return this.shell.facts.platform === 'darwin' ? this.buildDarwinTemplate() : this.buildDefaultTemplate();
  }

  buildDarwinTemplate(): MenuTemplate {
    return [
      {
        label: 'TVK',
        items: [
          { label: 'About TAVIK Korvel', run: this.openHelp },
          { label: 'Quit', accelerator: 'Command+Q', run: () => this.shell.requestQuit() },
        ],
      },
      {
        label: 'Edit',
        items: [
          { label: 'Undo', accelerator: 'Command+Z', standardAction: 'undo:' },
          { label: 'Redo', accelerator: 'Shift+Command+Z', standardAction: 'redo:' },
          'separator',
          { label: 'Cut', accelerator: 'Command+X', standardAction: 'cut:' },
          { label: 'Copy', accelerator: 'Command+C', standardAction: 'copy:' },
          { label: 'Paste', accelerator: 'Command+V', standardAction: 'paste:' },
          { label: 'Select All', accelerator: 'Command+A', standardAction: 'selectAll:' },
        ],
      },
      {
        label: 'View',
        items: [{ label: 'Toggle Full Screen', accelerator: 'Ctrl+Command+F', run: this.toggleFullScreen }],
      },
      {
        label: 'Window',
        items: [
          { label: 'Minimize', accelerator: 'Command+M', standardAction: 'performMiniaturize:' },
          { label: 'Close', accelerator: 'Command+W', standardAction: 'performClose:' },
          'separator',
          { label: 'Bring All to Front', standardAction: 'arrangeInFront:' },
        ],
      },
      { label: 'Help', items: [{ label: 'Learn More', run: this.openHelp }] },
    ];
  }

  buildDefaultTemplate(): MenuTemplate {
    return [
      {
        label: '&File',
        items: [
          { label: '&Open', accelerator: 'Ctrl+O' },
          { label: '&Close', accelerator: 'Ctrl+W', run: () => this.mainWindow.close() },
        ],
      },
      {
        label: '&View',
        items: [{ label: 'Toggle &Full Screen', accelerator: 'F11', run: this.toggleFullScreen }],
      },
      { label: 'Help', items: [{ label: 'Learn More', run: this.openHelp }] },
    ];
  }

  /**
   * The templates pass this callback and `openHelp` on as bare references. Arrow functions keep
   * `this` bound to the menu, while ordinary methods would lose it when the entry runs.
   */
  private readonly toggleFullScreen = () => this.mainWindow.toggleFullScreen();
  /**
   * A browser that cannot be opened is ignored. Without the `catch`, the failure would become an
   * unhandled rejection.
   */
  private readonly openHelp = () => void this.shell.openInBrowser(this.helpUrl).catch(() => {});
}
