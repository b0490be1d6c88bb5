import type { DiagnosticReports } from '../diagnostics/DiagnosticReports';
import type { Diagnostics } from '../diagnostics/Diagnostics';
import { usableWindow, type MainProcessState } from '../MainProcessState';
import type { DesktopShell, MessageBox } from '../shell/DesktopShell';
import { dialogTexts, type DialogButton, type DialogTexts } from './dialogTexts';

interface Question {
  type: MessageBox['type'];
  title: keyof DialogTexts;
  message: keyof DialogTexts;
  /** Replaces {{subject}}, for example with a file. */
  subject?: string;
  /** The operator can give this id to support. */
  incidentId: string | null;
  buttons: DialogButton[];
  cancel: DialogButton;
  signal?: AbortSignal;
}

export interface DamagedData {
  file: string;
  /** The minimum number of skipped records. If missing, the backend stopped using the whole file. */
  records?: number;
  event?: string;
}

export class NativeDialogs {
  private readonly portFreed = new AbortController();

  constructor(
    private readonly shell: DesktopShell,
    private readonly state: MainProcessState,
    private readonly diagnostics: Diagnostics,
    private readonly reports: DiagnosticReports,
  ) {}

  async showShellMessageBox({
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

  /** The backend continues without the damaged data, and the operator must know where it is. */
  async showDamagedDataDialog({ file, records, event }: DamagedData): Promise<void> {
    const { incidentId } = this.diagnostics.recordIncident('damaged-data', { file, records });
    const choice = await this.showShellMessageBox({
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

  /** The backend keeps trying to open the port. Once it succeeds, the dialog closes. */
  async showPortTakenDialog(port: number, isTaken: boolean): Promise<void> {
    if (!isTaken) return this.portFreed.abort();
    this.diagnostics.recordIncident('backend-port-taken', { port });
    const choice = await this.showShellMessageBox({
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

  /** Shows a failure and does not reject, because the caller must continue. */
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

  /** Closes the window without asking the page. */
  closeApplication(): void {
    this.state.closeConfirmed = true;
    usableWindow(this.state)?.close();
  }

  private texts(): DialogTexts {
    return dialogTexts(this.shell.facts.locale);
  }
}
