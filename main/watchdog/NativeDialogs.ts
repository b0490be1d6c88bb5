import type { DiagnosticReports } from '../diagnostics/DiagnosticReports';
import type { Diagnostics } from '../diagnostics/Diagnostics';
import { usableWindow, type MainProcessState } from '../MainProcessState';
import type { DesktopShell, MessageBox } from '../shell/DesktopShell';
import { dialogTexts, type DialogButton, type DialogTexts } from './dialogTexts';

interface Question {
  type: MessageBox['type'];
  title: keyof DialogTexts;
  message: keyof DialogTexts;
  /** What the text speaks of, such as a file: it stands for {{subject}}. */
  subject?: string;
  /** Named in the dialog, so that the operator can tell it to support. */
  incidentId: string | null;
  buttons: DialogButton[];
  cancel: DialogButton;
  signal?: AbortSignal;
}

/** What the backend tells of stored data that it cannot read. */
export interface DamagedData {
  file: string;
  /** Left out, at least; without a number the whole file was set aside. */
  records?: number;
  event?: string;
}

/** The main process's own questions to the operator, and the two things that several of them offer. */
export class NativeDialogs {
  private readonly portFreed = new AbortController();

  constructor(
    private readonly shell: DesktopShell,
    private readonly state: MainProcessState,
    private readonly diagnostics: Diagnostics,
    private readonly reports: DiagnosticReports,
  ) {}

  async ask({
    type,
    title,
    message,
    subject = '',
    incidentId,
    buttons,
    cancel,
    signal,
  }: Question): Promise<DialogButton> {
    const texts = this.texts();
    const incident = incidentId ? `\n\n${texts.rendererDetail}${incidentId}` : '';
    const chosen = await this.shell.showMessageBox(
      {
        type,
        title: texts[title],
        message: texts[title],
        detail: texts[message].replace('{{subject}}', () => subject) + incident,
        buttons: buttons.map((button) => texts[button]),
        defaultId: 0,
        cancelId: buttons.indexOf(cancel),
        signal,
      },
      usableWindow(this.state),
    );
    return buttons[chosen] ?? cancel;
  }

  /** The backend goes on without them, and the operator must know where they are. */
  async tellDamagedData({ file, records, event }: DamagedData): Promise<void> {
    const { incidentId } = this.diagnostics.recordIncident('damaged-data', { file, records });
    const choice = await this.ask({
      type: 'warning',
      title: 'damageTitle',
      message: records ? 'damagedRecordsMessage' : 'damagedFileMessage',
      subject: event ? `${event}: ${records}\n${file}` : file,
      incidentId,
      buttons: ['dismiss', 'save'],
      cancel: 'dismiss',
    });
    if (choice === 'save') await this.saveReport(incidentId);
  }

  /** The backend tries on, and begins once the port is free: then the dialog goes by itself. */
  async tellPortTaken(port: number, isTaken: boolean): Promise<void> {
    if (!isTaken) return this.portFreed.abort();
    this.diagnostics.recordIncident('backend-port-taken', { port });
    const choice = await this.ask({
      type: 'error',
      title: 'portTakenTitle',
      message: 'portTakenMessage',
      subject: String(port),
      incidentId: null,
      buttons: ['dismiss', 'close'],
      cancel: 'dismiss',
      signal: this.portFreed.signal,
    });
    if (choice === 'close') this.closeApplication();
  }

  /** A report that cannot be written is told and goes on as if cancelled: what follows must not depend on it. */
  async saveReport(incidentId: string | null): Promise<void> {
    const window = usableWindow(this.state);
    try {
      await this.reports.saveDiagnosticReportAs(window, incidentId);
    } catch (error) {
      this.diagnostics.log.error('[diagnostics] failed to save report', error);
      await this.shell.showMessageBox(
        {
          type: 'error',
          title: this.texts().saveFailedTitle,
          message: this.texts().saveFailedTitle,
          detail: error instanceof Error ? error.message : String(error),
          buttons: ['OK'],
          defaultId: 0,
          cancelId: 0,
        },
        window,
      );
    }
  }

  /** Closes the window, and with it the application, without asking the page. */
  closeApplication(): void {
    this.state.closeConfirmed = true;
    usableWindow(this.state)?.close();
  }

  private texts(): DialogTexts {
    return dialogTexts(this.shell.facts.locale);
  }
}
